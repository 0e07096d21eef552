/*
 * Shows the latest news about a broken connection as a coloured plate with a short text. A table
 * gives the plate and the wording for each kind of news. picture() asks for the news whenever it's
 * called and keeps none of it, so the banner is empty as soon as its source has nothing to tell.
 */
#include "battle/online/reconnect_banner.h"

#include "battle/rules/combatant_state.h"
#include "kit/captions.h"
#include "network/characters.h"
#include "social/word_filter.h"

namespace {

constexpr double WIDEST = 900, MARGIN = 20;
constexpr int LONGEST_NAME = 20;  // letters

constexpr Plate AMBER_PLATE = {.rim = 0xfcd34d, .body = 0x422006, .border = 0xb45309, .radius = 12},
                GREEN_PLATE = {.rim = 0x86efac, .body = 0x052e16, .border = 0x15803d, .radius = 12},
                RED_PLATE = {.rim = 0xfca5a5, .body = 0x450a0a, .border = 0xb91c1c, .radius = 12};

// Cleans first, so that the limit counts what will be drawn. It counts characters and not bytes,
// since accented letters take two: 20 characters stay as they are, 21 become the first 20 with
// "…".
std::string shortened(const std::string& nick) {
  const std::string clean = sanitize_combat_name(sanitize_text(nick));
  return count_characters(clean) > LONGEST_NAME ? first_characters(clean, LONGEST_NAME) + "…" : clean;
}

struct Row {
  const Plate& plate;
  std::string (*text)(const ConnectionNews&, const std::string& nick);
};

// clang-format off
const Row ROWS[] = {  // by ConnectionNews::Kind
    {AMBER_PLATE, [](const ConnectionNews& it, const std::string& nick) { return format_text(
        "📡 Sinal de {} caiu ({}/2 pausas da equipe) • JOGO PAUSADO: {}s para reconectar",
        nick, it.disconnect_number, it.seconds_left); }},
    {AMBER_PLATE, [](const ConnectionNews& it, const std::string& nick) { return format_text(
        "📡 {} desconectou ({}ª vez — SEM PAUSA) • Partida segue normal! Prazo p/ voltar: {}s",
        nick, it.disconnect_number, it.seconds_left); }},
    {GREEN_PLATE, [](const ConnectionNews&, const std::string& nick) { return format_text(
        "✅ {} reconectou à partida!", nick); }},
    {RED_PLATE, [](const ConnectionNews&, const std::string& nick) { return format_text(
        "🚫 {} não reconectou em 45s • Eliminado por Abandono (-15🏆 -100 XP -100🪙)", nick); }},
    {RED_PLATE, [](const ConnectionNews&, const std::string& nick) { return format_text(
        "🏳️ {} ABANDONOU A PARTIDA!", nick); }},
    {AMBER_PLATE, [](const ConnectionNews& it, const std::string&) { return format_text(
        "⚠️ Conexão local caiu durante a pausa • Tentando reconectar ({}s p/ destravar)...", it.seconds_left); }},
    {AMBER_PLATE, [](const ConnectionNews& it, const std::string&) { return format_text(
        "⚠️ Conexão local oscilou durante a pausa • Tentando reconectar ({}s p/ destravar)...", it.seconds_left); }},
    {RED_PLATE, [](const ConnectionNews&, const std::string&) { return std::string(
        "⚠️ Sem conexão com o servidor após 15s • Pausa encerrada automaticamente para destravar a partida!"); }},
};
// clang-format on

}  // namespace

std::string ReconnectBanner::text(const ConnectionNews& news) {
  // The kind is the index, without a range check: ROWS needs one row for each value of
  // ConnectionNews::Kind, in the same order.
  return ROWS[news.kind].text(news, shortened(news.nick));
}

Part ReconnectBanner::picture() {
  // Asked once, so that plate and text belong to the same news. A second call could already find
  // it expired.
  const std::optional<ConnectionNews> news = _news();
  if (!news) return {};
  // A widget 800 wide leaves 760 for the plate. The text gets 32 less, 728, for the two 16s of
  // .inside, so these must change together.
  const double room = std::min(WIDEST, size().x - 2 * MARGIN);
  return part(
      ROWS[news->kind].plate,
      {.least = {0, HEIGHT},
       .across = CENTRE,
       .down = BEGIN,
       .lay = ROW,
       .inside = {16, 4, 16, 6},
       .pack = CENTRE},
      Wrapped{caption(text(*news), 15, 0xfef08a), room - 32, 2});
}
