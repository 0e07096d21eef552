/*
 * Holds what bots say, in Portuguese, and narrows it down to the lines that suit one moment.
 * Answers and remarks lie in tables; lines() walks a table from the top and takes the first row
 * whose occasion, side and personality fit the speaker. For an answer, about() then drops the
 * lines whose topic the player hasn't mentioned; for a remark, the victim's name is filled in.
 * Greetings depend on personality alone, denials on nothing. What comes back is a fresh pool to
 * pick from: nothing here draws at random or remembers what was said.
 */
#include "social/bot_lines.h"

namespace BotLines {
namespace {

using enum ChatIntent;
using enum MatchEventType;
using enum BotPersonality;

using Lines = std::initializer_list<const char*>;

// Who says it. An AVENGER has just lost somebody, and knows his name. In the LOBBY, sides don't count.
enum From : uint8_t { ALLY, RIVAL, AVENGER, LOBBY, ANYWHERE };
// Leaves a row's personality unset, which lines() takes as a fit for whoever speaks.
constexpr std::nullopt_t ANY = std::nullopt;

// One row of a table, for a ChatIntent or a MatchEventType. An initializer_list only points to its
// strings, and the array behind it lives as long as the table it's written in. So rows belong in a
// constant at namespace scope, not in a temporary.
template <class Occasion>
struct Row {
  Occasion on;
  From from;
  std::optional<BotPersonality> who;
  Lines lines;
};

// The first row that fits is the one, so ANY personality comes last.
//
// Nobody should be able to tell a bot from a person. So a new line
// - is short and typed by a thumb: it's there two seconds after the question;
// - suits women and men, on either end;
// - can't be seen to be wrong: it knows neither wind nor score, nor whose turn it is, nor what anybody wears;
// - answers all that falls under its row, and in the lobby as well, unless that has a row of its own;
// - or begins with what it takes up: "vento|" is said only to whoever has spoken of the wind.

// clang-format off
constexpr Lines DENIALS = {
    "respeita minha patente fi, jogo Orvalis desde a primeira temporada!",
    "bot? to é na fila do lanche kkk",
    "bot n joga com 8% de bateria",
    "robô eu? minha mãe tb acha kkk",
    "bot n suja a tela de coxinha",
    "digito com um dedo só, q bot é esse",
    "q bot oq, to no celular aqui no sofá",
    "bot nada, só demoro pra achar o ângulo",
};

// Each intent needs a row with ANY for ALLY and one for RIVAL, so that every bot finds an answer.
// LOBBY rows stand above both, as a bot in the lobby is an ally or a rival too and would stop
// there first. Only SAUDACAO and GERAL have them; on other intents a lobby bot answers by its
// side. Each row also keeps at least one line without a topic, or about() could return an empty
// pool.
constexpr Row<ChatIntent> ANSWERS[] = {
    {DESAFIO_X1, ALLY, ANY,
     {"primeiro o time, dps a gente tira x1",
      "x1 só dps dessa, combinado?",
      "deixa esse x1 de sobremesa",
      "bora ganhar junto, dps eu te amasso kkk",
      "se sobrar munição a gente duela"}},
    {DESAFIO_X1, RIVAL, COMPETITIVE,
     {"x1 de Paraquedista ou Monge de Energia? escolhe aí que eu te amasso",
      "no modo SOLO 1v1 você não dura três turnos comigo!",
      "cratera vulcânica ou glaciar? vc escolhe onde cai",
      "aceito, quem perder pede revanche",
      "é comigo mesmo, sem dual e sem choro"}},
    {DESAFIO_X1, RIVAL, ANY,
     {"bora, mas dps n vem falar q foi lag",
      "aceito, traz capacete kkk",
      "fechou, valendo um pastel",
      "deixa só eu alongar o dedão",
      "topo até com vento contra"}},

    {PROVOCACAO, ALLY, TACTICAL,
     {"deixa o chat pra lá, olha o vento",
      "responde com bungee q dói mais",
      "calma, a resposta vai de dual",
      "quem fala muito esquece o delay",
      "cabeça fria, a gente resolve no tiro"}},
    {PROVOCACAO, ALLY, ANY,
     {"kkk guarda essa pro final",
      "se apertar a gente vira",
      "deixa rir, a virada é nossa",
      "isso aí vai render print dps kkk",
      "kkkk agora eu acordei pro jogo"}},
    {PROVOCACAO, RIVAL, COMPETITIVE,
     {"ta muito tryhard no chat, quero ver acertar no vento 26",
      "digitar vc já sabe, agora falta mirar",
      "printa isso pra gente ler no final",
      "cabe muito papo no buraco q eu vou abrir",
      "repete isso dps do meu ss",
      "no meu dual vc me conta o resto",
      "quem fala muito cai primeiro da ilha"}},
    {PROVOCACAO, RIVAL, TACTICAL,
     {"calculando 75 graus aqui só pra te responder na lata",
      "anotado, respondo no meu turno",
      "o vento não lê chat",
      "pode falar, o ângulo eu já tenho",
      "esse papo não baixa teu delay"}},
    {PROVOCACAO, RIVAL, ANY,
     {"calma calabreso kkk a partida nem acabou",
      "nossa, doeu mais q um ss kkk",
      "acordou com o canhão virado foi?",
      "vou contar tudo pra minha vó kkk",
      "isso foi pra mim ou pro vento?",
      "ainda nem errei tudo q eu queria kkk"}},

    {ELOGIO_AVATAR, ALLY, ANY,
     {"obrigado parceiro! além de bonito dá +12% de ataque e defesa kkk",
      "estilo Orvalis raiz né pai, roupa boa já intimida o inimigo!",
      "valeu! to juntando gema pra um set lendário",
      "time estiloso atira melhor kkk",
      "gostou? na loja tem mais"}},
    {ELOGIO_AVATAR, RIVAL, ANY,
     {"valeu! peguei na loja, só n vendiam dó",
      "valeu, mas elogio n segura meu tiro kkk",
      "asa lendária n voa, mas humilha kkk",
      "drip em dia, mira tb",
      "valeu! vou te acertar com carinho"}},

    {PEDIDO_AJUDA, ALLY, TACTICAL,
     {"seguro o da frente, vc respira",
      "vou puxar o foco pra mim",
      "recua pela rampa q eu cubro",
      "dual em quem ta te batendo, aguenta"}},
    {PEDIDO_AJUDA, ALLY, ANY,
     {"aguenta q a cavalaria ta vindo",
      "fica atrás do morro q eu resolvo",
      "calma, ninguém mexe com meu time",
      "to indo, n cai da ilha até lá kkk"}},
    {PEDIDO_AJUDA, RIVAL, ANY,
     {"o foco é vc mesmo, foi mal kkk",
      "pode chamar, o ângulo já ta calculado",
      "ajuda? tenho um dual com teu nome",
      "o thor ouviu e ta do meu lado kkk"}},

    {CLIMA_VENTO, ALLY, ANY,
     {"vento|verdade! o vento virou forte agora, vou compensar 4 graus na mira",
      "boa, vou atirar mais reto então",
      "valeu o toque, já ajusto a mira",
      "to de olho no vento e no thor",
      "se vier tornado eu seguro o tiro"}},
    {CLIMA_VENTO, RIVAL, ANY,
     {"vento|pode vir vento 26 contra que eu acerto na régua mesmo assim!",
      "pode cair o céu q eu acerto igual",
      "até o clima joga comigo kkk",
      "pode ventar, minha bala sabe o caminho",
      "só to esperando o feixe pra soltar o ss"}},

    {RECLAMACAO_DESCULPA, ALLY, ANY,
     {"vento|esse vento ta osso mesmo, compensa mais 3 graus que vai",
      "terreno,morro,errei|o terreno inclinado engana mesmo, olha o True Angle no painel!",
      "acontece até com marechal, segue",
      "relaxa, a próxima é tua",
      "respira, ajusta um tico e vai"}},
    {RECLAMACAO_DESCULPA, RIVAL, COMPETITIVE,
     {"sorte,cagad|chama de sorte mas tomou 250 na lata kkk",
      "placar n aceita desculpa",
      "treinou a mira ou só a desculpa?",
      "na próxima culpa o satélite",
      "reclama menos e calibra mais"}},
    {RECLAMACAO_DESCULPA, RIVAL, ANY,
     {"vento|esse vento de Orvalis não perdoa ninguém kkk",
      "lag, vento, dedo, já ouvi todas kkk",
      "sei, e o cachorro comeu teu dual",
      "foi o estagiário do satélite kkk"}},

    {TATICO, ALLY, TACTICAL,
     {"perfeito! vou usar Tiro 1 pra economizar delay e jogar duas vezes seguidas",
      "fechado, todo mundo no mesmo buraco",
      "certo, seguro o delay e entro junto",
      "boa, high angle se o vento deixar",
      "to nessa, vou cavando pro bungee",
      "beleza, empurro alguém pra ponta e tchau"}},
    {TATICO, ALLY, COMPETITIVE,
     {"deixa comigo q eu finalizo",
      "fechou, meu dual já tem dono",
      "eu derreto a defesa deles, vc assiste",
      "meu ss ta guardado, confia",
      "bora, ninguém ali vê o próximo turno"}},
    {TATICO, ALLY, ANY,
     {"to contigo, vamo nessa",
      "fechou, chefia",
      "vc manda, eu tento acertar kkk",
      "to indo, mas sem promessa kkk",
      "to dentro, se errar foi o vento"}},
    {TATICO, RIVAL, ANY,
     {"fala baixo q eu to lendo kkk",
      "pode vir, a blindagem aguenta",
      "qualquer coisa eu teleporto kkk",
      "já escolhi o morro pra me esconder",
      "manda um q eu devolvo dois, to de dual",
      "valeu por avisar kkk"}},

    {COMEMORACAO, ALLY, ANY,
     {"dual na hora certa é outra coisa",
      "bungee no tempo certo é arte kkk",
      "dps dessa tem mais uma hein",
      "uhuul, q time é esse",
      "aqui é entrosamento, respeita"}},
    {COMEMORACAO, RIVAL, ANY,
     {"gg wp, jogo bom demais",
      "gg! quero revanche hein",
      "wp, dessas eu jogo o dia todo",
      "gg, bora outra nesse nível",
      "jogo pegado, gg! revanche?"}},

    {ELOGIO_GG, ALLY, ANY,
     {"caraca, tiro digno de Marechal Supremo!",
      "valeu! bora manter assim",
      "calibração em dia dá nisso",
      "bom mesmo é o bônus de high angle",
      "tmj! aqui um puxa o outro",
      "mira boa pega igual gripe kkk"}},
    {ELOGIO_GG, RIVAL, COMPETITIVE,
     {"gostei, mas no meu turno n tem amizade",
      "assim q é bom, próximo turno tem mais",
      "nível alto, mas vai ter troco",
      "respeito, agora deixa comigo"}},
    {ELOGIO_GG, RIVAL, ANY,
     {"valeu, vc tb manda bem na mira",
      "mira assim dá gosto de ver",
      "tiro bonito n tem lado",
      "jogar contra mira boa é outra coisa"}},

    {CUMPRIMENTO, ALLY, ANY,
     {"suave, bora ganhar essa junto",
      "tudo na paz, conta comigo",
      "de boa, hj o time ta forte",
      "td joia, só falta a vitória",
      "firmeza! vc chama e eu vou atrás"}},
    {CUMPRIMENTO, RIVAL, ANY,
     {"suave, q seja jogo limpo",
      "de boa no chat, no tiro nem tanto kkk",
      "td certo, quero jogo pegado",
      "tudo bem, q vença a melhor mira",
      "na paz, bom jogo aí"}},

    {SAUDACAO, LOBBY, TACTICAL,
     {"salve, pode iniciar quando quiser",
      "opa, é só dar start",
      "salve, já escolhi o alvo do turno 1",
      "oi, estudei o mapa, pode começar",
      "opa, por mim já vai"}},
    {SAUDACAO, LOBBY, COMPETITIVE,
     {"eae, solta logo q eu to on",
      "salve, hj eu subo de patente",
      "opa, bora q eu quero vitória",
      "bora bora, já aqueci o dedo",
      "salve, vim só pra ganhar"}},
    {SAUDACAO, LOBBY, ANY,
     {"eaeee, essa sala promete",
      "opa opa, só gente boa aqui",
      "salveee, quem trouxe o lanche?",
      "oii, bora explodir umas coisas kkk",
      "salve salve, bom jogo pra geral"}},
    {SAUDACAO, ALLY, ANY,
     {"salve parceria, to no chat da equipe",
      "opa, tamo junto nessa",
      "eae, precisou é só chamar na equipe",
      "oi oi, vc mira e eu cubro",
      "salve! bora fechar essa"}},
    {SAUDACAO, RIVAL, ANY,
     {"opa, boa sorte, vai precisar kkk",
      "salve, bom jogo e boa queda",
      "oi, bom te ver na minha mira",
      "eae, sem ressentimento dps hein",
      "boa sorte aí, o vento é meu amigo"}},

    {GERAL, LOBBY, ANY,
     {"host, inicia antes q eu durma kkk",
      "nem vi, tava babando nas asas lendárias",
      "host, segura aí q vou pegar água",
      "opa, tava vendo o mapa, é de high angle",
      "converso melhor mirando, bora?",
      "só respondo dps do start kkk"}},
    {GERAL, ALLY, ANY,
     {"foco agora, resenha dps kkk",
      "vai digitando, só n cai da ilha",
      "tmj, to de olho no satélite",
      "n dá pra digitar e contar delay kkk",
      "to lendo o vento, já leio o chat"}},
    {GERAL, RIVAL, ANY,
     {"quero ver quem vai sobreviver quando o vento virar 26",
      "digita aí q eu vou mirando",
      "papo bom, mas meu ss n espera kkk",
      "vai falando q eu preparo o bungee",
      "se sobreviver eu respondo kkk"}},
};

// The index is the personality's number, so the lists must follow the order of BotPersonality, and
// a new personality needs a list of its own here.
constexpr Lines GREETINGS[] = {  // by personality
    {"salve time, pronto aqui",
     "tudo certo aqui",
     "itens ok, pode ir",
     "oi, na espera aqui",
     "salve, tudo no jeito"},
    {"bora q hoje to calibrado",
     "pronto, solta a partida host",
     "mira quente, bora",
     "bora q a fila anda",
     "cheguei, pode começar"},
    {"salve", "bora?", "go go", "oi oi", "eaee", "opa"},
};

// A constant, because remarks() must find this very line again to take it out after a plain KILL.
// Reworded here, it changes in both places.
constexpr const char* AFTER_A_FALL = "bungee clássico, mandou pro espaço kkk";

// Sides are seen from whoever caused the event: on a KILL, ALLY is on the killer's side. AVENGER
// has to stand above RIVAL, since a rival who knows the victim's name fits both. These lines don't
// go through about(), so a topic with its bar would be said aloud. "{}" stands for the victim's
// name and belongs only in an AVENGER row, where there is one.
constexpr Row<MatchEventType> REMARKS[] = {
    {BIG_HIT, ALLY, ANY,
     {"nossa que lapada linda! boa!",
      "mlk do céu, q pancada",
      "boaaa, na lata",
      "isso sim é tiro"}},
    {BIG_HIT, RIVAL, COMPETITIVE,
     {"calma que o troco vem de SS agora!",
      "sorte pura, já devolvo",
      "essa foi no susto, espera meu turno"}},
    {BIG_HIT, RIVAL, ANY,
     {"pesado esse dano hein, belo tiro",
      "doeu até aqui kkk",
      "ok, essa eu respeito"}},

    {MISSED_SHOT, ALLY, ANY,
     {"o vento levou no finalzinho, relaxa",
      "a próxima entra, confia",
      "faz parte, ajusta e manda outra"}},
    {MISSED_SHOT, RIVAL, ANY,
     {"obrigado pelo turno grátis kkk",
      "errou o cep kkk",
      "mirou em quem?",
      "a mira foi dar uma volta kkk"}},

    {SELF_HIT, ALLY, ANY,
     {"cuidado com o morro na frente mano kkk",
      "sobe o ângulo antes de soltar",
      "olha o chão na frente antes do tiro"}},
    {SELF_HIT, RIVAL, ANY,
     {"kkk se explodiu sozinho, valeu pela ajuda!",
      "o alvo era vc mesmo? kkk",
      "assim eu nem preciso atirar"}},

    {KILL, ALLY, ANY,
     {"menos um na arena! boa eliminação!",
      AFTER_A_FALL,
      "tchau e bença kkk",
      "essa foi de cinema"}},
    {KILL, AVENGER, ANY,
     {"relaxa {}, a gente vinga vc agora!",
      "agora ficou pessoal, bora",
      "fecha o time q a gente busca"}},
    {KILL, RIVAL, ANY,
     {"levaram um mas ainda tem jogo!",
      "ainda to de pé, segue",
      "calma q ninguém ganhou ainda"}},

    {TIMEOUT, ALLY, ANY,
     {"ih acabou o tempo mano, atira antes dos 3s!",
      "cuidado com o tempo parceiro, +400 de delay pesa",
      "olha o relógio, esse turno voa"}},
    {TIMEOUT, RIVAL, ANY,
     {"dormiu no ponto kkk perdeu a vez!",
      "foi buscar café?",
      "valeu pela pausa, tomei até uma água"}},

    {OTHER, ANYWHERE, ANY, {"partida disputada demais!", "olha esse vento mudando toda hora"}},
};

// clang-format on

bool fits(From from, const BotSpeaker& bot, bool knows_victim) {
  // ALLY and RIVAL exclude each other and one of them fits each speaker, so a pair of such rows
  // leaves no gap. LOBBY asks for the room and not for the side. There's no default, so that the
  // compiler can warn of a new From without a case.
  switch (from) {
    case ALLY:
      return bot.is_ally;
    case RIVAL:
      return !bot.is_ally;
    case AVENGER:
      return !bot.is_ally && knows_victim;
    case LOBBY:
      return bot.is_lobby;
    case ANYWHERE:
      return true;
  }
}

// Cuts the topics at their commas and searches the text for each piece. With "sorte,cagad", at is
// 0 and end 5 for "sorte", then at is 6 and end 11 for "cagad"; at 12 the loop is over. A piece is
// found inside longer words too, so "cagad" serves for "cagada" and "cagado". Topics have no
// blanks around their commas, which would be searched for as well, and never two commas in a row:
// an empty piece is found in any text.
bool takes_up(std::string_view topics, const std::string& text) {  // "sorte,azar": any of them
  for (size_t at = 0; at < topics.size();) {
    // Behind the last comma find() gives npos, which min() turns into the end of the topics.
    const size_t end = std::min(topics.find(',', at), topics.size());
    if (text.find(topics.substr(at, end - at)) != text.npos) return true;
    at = end + 1;
  }
  return false;
}

// What stands before the first bar is a condition and is never said. For a RECLAMACAO_DESCULPA to
// an ally, "foi o vento" yields four of the five lines: the one about the wind, without its
// "vento|", and the three that have no bar. The one for "terreno,morro,errei" stays out.
Pool about(const std::string& text, const Lines& lines) {
  Pool fitting;
  for (const std::string_view line : lines) {
    const size_t bar = line.find('|');
    if (bar == line.npos)
      fitting.emplace_back(line);
    else if (takes_up(line.substr(0, bar), text))
      fitting.emplace_back(line.substr(bar + 1));
  }
  return fitting;
}

// A TACTICAL ally who answers a PROVOCACAO stops at the first of its rows; a COMPETITIVE one fails
// there on personality and takes the next, ALLY with ANY. The result refers into the table, which
// lives as long as the program. ROWS is deduced, so both tables share this search and may grow
// freely.
template <class Occasion, size_t ROWS>
const Lines& lines(
    const Row<Occasion> (&rows)[ROWS], Occasion on, const BotSpeaker& bot, bool knows_victim = false) {
  const auto row = std::ranges::find_if(rows, [&](const Row<Occasion>& it) {
    return it.on == on && fits(it.from, bot, knows_victim) && (!it.who || it.who == bot.personality);
  });
  // There's a row to read as long as each occasion keeps one with ANY for either side, or for
  // ANYWHERE. Without it, this would read past the end of the table.
  return row->lines;
}

}  // namespace

Pool denials() {
  return {DENIALS.begin(), DENIALS.end()};
}

// The player's text must already have the form in which topics are written, since takes_up()
// compares letter by letter.
Pool answers(ChatIntent intent, const BotSpeaker& bot, const std::string& player_text) {
  return about(player_text, lines(ANSWERS, intent, bot));
}

Pool greetings(BotPersonality who) {
  const Lines& lines = GREETINGS[int(who)];
  return {lines.begin(), lines.end()};
}

// BUNGEE_KILL borrows the rows of KILL, since it has none of its own. The one difference is
// AFTER_A_FALL, which is erased after a plain KILL; rows without that line lose nothing. So an
// ally of the killer has four lines after a BUNGEE_KILL and three after a KILL.
Pool remarks(MatchEventType event, const BotSpeaker& bot, const std::string& victim) {
  const Lines& fitting = lines(REMARKS, event == BUNGEE_KILL ? KILL : event, bot, !victim.empty());
  Pool pool(fitting.begin(), fitting.end());
  if (event == KILL) std::erase(pool, AFTER_A_FALL);
  // With the victim "Ana", "relaxa {}, a gente vinga vc agora!" becomes "relaxa Ana, a gente vinga
  // vc agora!". Without a name the AVENGER row isn't chosen, so no line is left with a hole.
  for (std::string& line : pool)
    if (line.find("{}") != line.npos) line = format_all(line, {victim});
  return pool;
}

}  // namespace BotLines
