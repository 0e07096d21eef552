/*
 * Puts together the terms of use or the privacy policy as one flat list of styled runs for a text
 * control. terms() and privacy() give the wording as sections of bullets, and bullet() splits each
 * sentence where a link, an address or a name with its own look belongs. legal_text() picks one of
 * the two, fills in the addresses from the network settings, and joins headings and bullets with
 * line breaks. The place from which the text is opened changes only the title and the order within
 * the contact line.
 */
#include "menu/legal_text.h"

namespace {

using Run = RichText::Run;

// A row for each place, a column for each kind.
constexpr const char* TITLES[][2] = {
    {"📜 TERMOS DE USO (EULA) & REGRAS DE CONDUTA UGC", "🔒 POLÍTICA DE PRIVACIDADE & PROTEÇÃO LGPD"},
    {"📜 TERMOS DE USO (EULA) & REGRAS UGC", "🔒 POLÍTICA DE PRIVACIDADE & DIREITOS LGPD"},
};

constexpr double BOLD = 0.5;
constexpr Colour HEADING = 0xfde047, WARNING = 0xf87171, WORDS = 0xe2e8f0, CONTACT = 0x67e8f9,
                 PAGE = 0x93c5fd;

// DELETION_KEY describes the way to the key in the options, so its words have to follow the labels
// there. Both texts use it beside the web address for deletion.
const Run GAME = {"Orvalis", WORDS, BOLD},
          DELETION_KEY = {"Opções e Conta -> 🗑️ EXCLUIR MINHA CONTA", WORDS, BOLD};

// The colour stands last so that a section can leave it out and get HEADING. Only the section on
// offences in terms() sets another.
struct Section {
  const char* heading;
  std::vector<std::vector<Run>> bullets;
  Colour colour = HEADING;
};

// Each {} is a value with a look of its own.
template <std::same_as<Run>... Values>
std::vector<Run> bullet(Pattern<sizeof...(Values)> pattern, const Values&... values) {
  // Plain runs and values take turns, with a plain one at both ends. "Página oficial: {}" with one
  // value gives three runs: the words, the value, and an empty run for what follows the {}. The
  // loop relies on the pattern having one {} for each value.
  std::vector<Run> runs;
  std::string_view rest = pattern.text;
  for (const Run& value : std::initializer_list<Run>{values...}) {
    // The position counts from the start of rest, which shrinks with each value, so each search
    // meets the next {} and not the same one again.
    const size_t at = rest.find("{}");
    runs.push_back({std::string(rest.substr(0, at)), WORDS});
    runs.push_back(value);
    // The 2 is the length of "{}", which is dropped along with the words before it.
    rest.remove_prefix(at + 2);
  }
  // What follows the last {}. For a bullet without values the loop doesn't run, and this is the
  // whole sentence.
  runs.push_back({std::string(rest), WORDS});
  return runs;
}

// The three runs arrive with their look already set, and bullet() copies them, so the result
// doesn't depend on the arguments living on. Where a bullet has two gaps, the order of the values
// decides which goes where: support before page, DELETION_KEY before deletion.
std::vector<Section> terms(const Run& support, const Run& page, const Run& deletion) {
  return {
      {"1. LICENÇA DE USO (EULA) E ELEGIBILIDADE (+13 ANOS)",
       {bullet(
            "Ao criar uma conta ou entrar no jogo, você recebe da QUESSA uma licença para usar o {}. Ela é "
            "só sua, não vale para fins comerciais e pode ser cancelada se você quebrar estas regras.",
            GAME),
        bullet("Você precisa ter 13 anos ou mais. Se ainda não tem 18, leia isto com um responsável."),
        bullet("Suporte e contato oficial: {} | Termos completos: {}", support, page)}},
      {"2. TOLERÂNCIA ZERO PARA OFENSAS, ASSÉDIO E CONTEÚDO UGC",
       {bullet("Chat e apelidos são conteúdo dos jogadores (UGC). Neles não aceitamos discurso de ódio, "
               "racismo, assédio, bullying, ameaças, spam nem ofensas."),
        bullet("Alguém passou do limite? Toque em 🛡️ no chat: ali você denuncia ou bloqueia qualquer "
               "jogador. As mensagens de quem você bloqueia somem na hora."),
        bullet("Avaliamos cada denúncia em até 24 horas. Se for justa, o conteúdo sai e a conta responsável "
               "é banida.")},
       WARNING},
      {"3. INTEGRIDADE COMPETITIVA E COMPRAS DIGITAIS",
       {bullet("Quem joga e mira é você. São proibidos bots, macros, programas que calculam a mira, pacotes "
               "de rede adulterados e mudanças no jogo sem autorização."),
        bullet("Gemas, Gold e itens de visual são licenciados só para uso dentro do jogo. Fora dele, não "
               "valem dinheiro.")}},
      {"4. ENCERRAMENTO E EXCLUSÃO DE CONTA",
       {bullet(
           "Você pode encerrar e excluir sua conta quando quiser, em {} ou em {}. É para sempre: progresso, "
           "gemas, Gold e itens vão junto.",
           DELETION_KEY,
           deletion)}},
  };
}

// Takes the same parameters in the same order as terms(), which lets legal_text() choose between
// the two and call either with one list of arguments.
std::vector<Section> privacy(const Run& support, const Run& page, const Run& deletion) {
  return {
      {"1. CONTROLADOR DE DADOS E CANAL OFICIAL DE SUPORTE (LGPD)",
       {bullet("A QUESSA faz o {} e, como controladora, responde pelos seus dados.", GAME),
        bullet("Suporte oficial e encarregado de dados (DPO): {}", support),
        bullet("Página oficial: {}", page)}},
      {"2. MINIMIZAÇÃO DE DADOS COLETADOS (LEI Nº 13.709/2018)",
       {bullet("Sua conta online usa só o mínimo: apelido, e-mail, senha e um código da sessão ou do "
               "aparelho. Guardamos apenas um hash criptográfico da senha, nunca a própria senha."),
        bullet("O nome completo é 100% opcional. Ele só ajuda o suporte a atender você."),
        bullet("A cada início, o jogo informa o modelo e o idioma do aparelho, a própria versão e de onde "
               "foi instalado. Celulares registram também um código para receber avisos ou, se isso falhar, "
               "o erro."),
        bullet("O servidor recebe ainda seu progresso, partidas, compras, mensagens do chat, bloqueios e "
               "denúncias. Uma denúncia leva junto um trecho da conversa."),
        bullet("Todos veem seu apelido, visual, nível, lugar no ranking e punições. Não use seu nome "
               "verdadeiro como apelido."),
        bullet(
            "Não vendemos nem alugamos seus dados, e não os passamos a outras empresas para propaganda.")}},
      {"3. FINALIDADE E SEGURANÇA CRIPTOGRÁFICA",
       {bullet("Tudo o que o jogo troca com os servidores oficiais é criptografado com TLS (HTTPS e WSS)."),
        bullet("Com seus dados, você entra, joga, guarda o progresso na nuvem e recebe suporte e avisos. Nós "
               "conferimos recibos contra fraudes, protegemos o jogo e fazemos estatísticas. Não os usamos "
               "para mais nada.")}},
      {"4. DIREITOS DO TITULAR E EXCLUSÃO PERMANENTE DE CONTA",
       {bullet(
            "Guardamos seus dados enquanto a conta existir. Você pode excluir a conta e todos os dados dela "
            "para sempre, quando quiser, em {} ou em {}.",
            DELETION_KEY,
            deletion),
        bullet(
            "Quer ver, corrigir, copiar ou excluir seus dados, ou usar outro direito do art. 18 da LGPD? "
            "Escreva para {}. Se não resolvermos, você pode reclamar à ANPD, que fiscaliza essa lei.",
            support)}},
  };
}

}  // namespace

LegalText legal_text(LegalText::Kind kind, LegalText::Place place, const NetworkSettings& settings) {
  // One address serves three uses below: the link within the text, the contact line, and the page
  // that the browser opens. They agree because all come from here.
  const std::string& page = kind == LegalText::TERMS ? settings.terms_url : settings.privacy_url;
  // The enum values are the indexes, so the order in Place and Kind must match the rows and
  // columns of TITLES: OPTIONS with PRIVACY reads TITLES[1][1]. The contact line names the page
  // first at sign-in, and the support address first in the options.
  LegalText document = {
      .title = TITLES[place][kind],
      .text = {.style = {.size = 15, .across = BEGIN, .down = BEGIN, .lines = 1000, .line_gap = 2}},
      .contact = place == LegalText::SIGN_IN
                     ? format_text("Página Oficial: {}  •  Suporte: {}", page, settings.support_email)
                     : format_text("Suporte Oficial / DPO: {}  •  Link: {}", settings.support_email, page),
      .page = page};
  // A reference, so that the loop appends to the document itself and not to a copy.
  std::vector<Run>& runs = document.text.runs;
  // The vector returned by the chosen function lives until the loop ends. The runs passed to it
  // don't need to, as the bullets hold copies.
  for (const Section& section : (kind == LegalText::TERMS ? terms : privacy)(
           {settings.support_email, CONTACT, BOLD}, {page, PAGE}, {settings.delete_account_url, PAGE})) {
    // Only the first heading finds runs empty and starts without a break. For the others, one
    // newline ends the last bullet and the second leaves a blank line.
    runs.push_back({std::string(runs.empty() ? "" : "\n\n") + section.heading, section.colour, BOLD});
    for (const std::vector<Run>& bullet : section.bullets) {
      // The newline stands before the bullet, not after it, so the document doesn't end in an
      // empty line.
      runs.push_back({"\n• ", WORDS});
      runs.insert(runs.end(), bullet.begin(), bullet.end());
    }
  }
  return document;
}
