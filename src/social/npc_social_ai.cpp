/*
 * Finds out what a player's line is about and picks what a bot says. The line passes through
 * normalize_text() and tokenize(), and classify_message_intent() compares the result with the
 * table of signs. BotLines supplies the pool for the intent, greeting or event. All three kinds of
 * speech end in pick_non_repeating(), whose memory of recent lines is shared by the bots that
 * speak through one object.
 */
#include "social/npc_social_ai.h"

#include <sstream>

#include "engine/text/characters.h"
#include "social/plain_letters.h"

namespace {

constexpr size_t MAX_RECENT_MEMORY = 18;

using Words = std::initializer_list<std::string_view>;

// Tokens must equal a word, so "ez" isn't found in "vez". Phrases are sought in the running text
// and may end inside a word: "foca no" also finds "foca nos". Both meet normalised text, so they
// must be written in small letters without accents.
struct IntentSigns {
  ChatIntent intent;
  Words tokens;   // whole words
  Words phrases;  // anywhere in the line
};

// The first that has a sign in the line is the one.
// clang-format off
constexpr IntentSigns INTENTS[] = {
    {ChatIntent::DESAFIO_X1,
     {"x1", "1x1", "1v1", "duelo", "solar"},
     {"vem tranquilo", "vem x1", "bora x1", "cai dentro"}},
    {ChatIntent::PROVOCACAO,
     {"noob", "nb", "lixo", "fraco", "ruim", "patinho", "pato", "ez", "facil", "chorao", "chora", "bot", "bots",
      "ia"},
     {"muito fraco", "muito ruim", "chora mais", "tudo noob"}},
    {ChatIntent::ELOGIO_AVATAR,
     {"roupa", "avatar", "skin", "traje", "elmo", "capacete", "asa", "asas", "armadura", "lendario", "lendaria",
      "estiloso", "estilosa"},
     {"bela roupa", "belo avatar", "que roupa", "que avatar", "skin linda", "avatar top", "armadura top",
      "muito estiloso"}},
    {ChatIntent::PEDIDO_AJUDA,
     {"socorro", "salva", "salvar", "cercado", "morrendo", "help"},
     {"me ajuda", "me salva", "preciso de ajuda", "salva aqui", "to sem vida"}},
    {ChatIntent::CLIMA_VENTO,
     {"tornado", "furacao", "espelho", "thor", "solaris", "orbital", "satelite", "clima", "tempestade", "nevasca",
      "vulcao", "tempestade solar"},
     {"olha o vento", "forca do vento", "cuidado com o vento", "vento virou", "vento contra", "vento forte",
      "olhem o vento"}},
    {ChatIntent::RECLAMACAO_DESCULPA,
     {"lag", "lagado", "travou", "sorte", "cagado", "cagada", "roubado", "hack", "aimbot", "dedo", "ping"},
     {"que lag", "ta lagando", "pura sorte", "vento roubado", "que vento"}},
    {ChatIntent::TATICO,
     {"foca", "focar", "foco", "bungee", "buraco", "cavalo", "dual", "ss", "high", "angulo", "vento", "ajuda",
      "time", "alvo", "cobertura", "delay"},
     {"foca nele", "foca no", "high angle", "preciso de cobertura", "quebra o chao", "administra o delay"}},
    {ChatIntent::COMEMORACAO,
     {"vencemos", "ganhamos", "campeao", "amassamos", "vitoria", "uhul", "vamooo", "baile"},
     {"gg wp", "partida insana", "vitoria nossa", "ja ganhamos", "que baile"}},
    {ChatIntent::ELOGIO_GG,
     {"gg", "ggwp", "boa", "jogou", "nice", "lindo", "mito", "brabo", "wp", "carregou", "monstro", "calibrado"},
     {"bom tiro", "mandou bem", "mandou muito bem", "jogou muito", "que tiro"}},
    {ChatIntent::CUMPRIMENTO,
     {"suave", "tranquilo", "firmeza", "blz"},
     {"tudo bem", "td bem", "como vai", "como ta", "tudo certo", "tamo junto"}},
    {ChatIntent::SAUDACAO,
     {"oi", "ola", "salve", "slv", "eae", "opa", "bora", "go", "pronto", "boa tarde", "boa noite", "boa sorte"},
     {"bom dia", "bora vencer", "so bora"}}};
// clang-format on

// Each counts as one word: "boa" praises a shot, but "boa noite" doesn't.
constexpr std::pair<std::string_view, std::string_view> PAIRS[] = {
    {"boa", "tarde"}, {"boa", "noite"}, {"boa", "sorte"}, {"tempestade", "solar"}};

// "Olá, Você!" becomes "ola, voce!". Punctuation stays until tokenize() cuts there; a character
// without a plain counterpart turns into a blank.
std::string normalize_text(const std::string& text) {
  std::vector<inside::Character> characters;
  inside::read_characters(text, characters);
  std::string plain;
  for (const inside::Character& it : characters)
    if (it.begins) plain += plain_letter(it.code);
  return trimmed(plain);
}

// "ia" may be a verb, as in "eu ia atirar" and "ia te acertar". Otherwise it means an AI.
bool is_verb(const std::vector<std::string>& words, size_t at) {
  // In "ia te acertar", "te" is skipped and "acertar" ends in "ar": a verb. "ia ruim" is none, nor
  // is an "ia" that ends the line.
  constexpr std::string_view BETWEEN[] = {"me", "te", "se", "lhe", "nos", "so", "ja"};
  size_t next = at + 1;
  if (next < words.size() && std::ranges::count(BETWEEN, words[next])) ++next;
  if (next == words.size() || words[next].size() < 3) return false;
  constexpr std::string_view ENDS[] = {"ar", "er", "ir"};
  return std::ranges::any_of(ENDS, [&](auto end) { return words[next].ends_with(end); });
}

// "boa noite, time" gives "boa noite" and "time": the second word of a pair is skipped, so that
// neither half counts by itself. An "ia" that is a verb is dropped here, or it would pass for talk
// about bots.
std::vector<std::string> tokenize(std::string text) {
  for (char& letter : text)
    if (!std::isalnum(uint8_t(letter))) letter = ' ';
  std::istringstream from(text);
  std::vector<std::string> words, tokens;
  for (std::string word; from >> word;) words.push_back(word);
  for (size_t at = 0; at < words.size(); ++at) {
    const bool is_pair =
        at + 1 < words.size() &&
        std::ranges::count(PAIRS, std::pair<std::string_view, std::string_view>(words[at], words[at + 1]));
    if (words[at] == "ia" && is_verb(words, at)) continue;
    tokens.push_back(is_pair ? words[at] + " " + words[at + 1] : words[at]);
    at += is_pair;
  }
  return tokens;
}

bool has_any_token(const std::vector<std::string>& tokens, Words words) {
  return std::ranges::any_of(words, [&](auto word) { return std::ranges::count(tokens, word) > 0; });
}
bool has_any_phrase(const std::string& text, Words phrases) {
  return std::ranges::any_of(phrases, [&](auto phrase) { return text.find(phrase) != text.npos; });
}

}  // namespace

ChatIntent NPCSocialAI::classify_message_intent(const std::string& text) {
  const std::string plain = normalize_text(text);
  const std::vector<std::string> tokens = tokenize(plain);
  // The order of the table decides. "boa noite, time" has signs of both TATICO and SAUDACAO and is
  // TATICO, which stands earlier. "me ajuda" is PEDIDO_AJUDA, while "ajuda" alone is TATICO.
  for (const IntentSigns& it : INTENTS)
    if (has_any_token(tokens, it.tokens) || has_any_phrase(plain, it.phrases)) return it.intent;
  return ChatIntent::GERAL;
}

// A line with "bot" or "ia" as a word gets a denial whatever its intent: "x1, bot" is a DESAFIO_X1
// and is denied all the same. Tactics and calls for help are answered in the team's channel, but
// only by an ally and outside the lobby.
NPCSocialAI::Reply NPCSocialAI::generate_contextual_reply(
    const std::string& player_text, const BotSpeaker& bot) {
  const ChatIntent intent = classify_message_intent(player_text);
  const std::string plain = normalize_text(player_text);
  const bool is_accused = has_any_token(tokenize(plain), {"bot", "bots", "ia"});
  const bool is_secret = intent == ChatIntent::TATICO || intent == ChatIntent::PEDIDO_AJUDA;
  return {
      .text = pick_non_repeating(is_accused ? BotLines::denials() : BotLines::answers(intent, bot, plain)),
      .channel = is_secret && bot.is_ally && !bot.is_lobby ? ChatChannel::TEAM : ChatChannel::ALL};
}

std::string NPCSocialAI::generate_lobby_join_greeting(BotPersonality who) {
  return pick_non_repeating(BotLines::greetings(who));
}

std::string NPCSocialAI::generate_match_event_comment(
    MatchEventType event,
    const BotSpeaker& bot,
    const std::string& victim,
    const std::vector<std::string>& said) {
  BotLines::Pool pool = BotLines::remarks(event, bot, victim);
  // Lines in `said` are out for good, whereas recent ones may return when nothing else is left. An
  // empty pool must stop here, as pick_non_repeating() needs a line to take.
  std::erase_if(pool, [&](const std::string& line) { return std::ranges::count(said, line) > 0; });
  return pool.empty() ? "" : pick_non_repeating(pool);
}

// `pool` must not be empty. Lines among the last 18 are passed over; if that leaves none, the
// whole pool is open again and a line may be repeated. The one picked enters the memory and, once
// it's full, pushes out the oldest.
std::string NPCSocialAI::pick_non_repeating(const BotLines::Pool& pool) {
  BotLines::Pool fresh = pool;
  std::erase_if(
      fresh, [&](const std::string& line) { return std::ranges::count(_recent_messages, line) > 0; });
  if (fresh.empty()) fresh = pool;
  const std::string line = fresh[size_t(_random.pick(int(fresh.size())))];
  _recent_messages.push_back(line);
  if (_recent_messages.size() > MAX_RECENT_MEMORY) _recent_messages.erase(_recent_messages.begin());
  return line;
}
