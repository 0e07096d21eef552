/*
 * Keeps the ranking and the punishments as the server last gave them, and turns the ranking into
 * rows. Each of the two refresh methods starts a task; a usable answer replaces the old list, any
 * other changes nothing. Until a ranking has come, rows() falls back on first_rows(), which
 * surrounds the player with bots. His own row is in either result: own() makes it from the game's
 * data, and is_own() recognises it among those listed.
 */
#include "social/ranking.h"

#include "catalogue/bots.h"
#include "profile/room.h"
#include "profile/seat_names.h"
#include "social/nicknames.h"
#include "social/ranking_points.h"

namespace {

constexpr int MOST_PLAYERS = 30, MOST_PUNISHMENTS = 50, LONGEST_NAME = 48, LONGEST_REASON = 400;
constexpr int FIRST_ROWS = 10;
constexpr const char* USUAL_REASON = "Violação detectada pelo Escudo Anti-Cheat";

std::string text_of(
    const Record& record, const char* key, const char* otherwise = "", int most = LONGEST_NAME) {
  return trimmed(record.text(key, otherwise, most));
}

std::string shown_mobile(const std::string& id) {
  const auto mobile = VehicleDefinitions::find_vehicle(lower_case(id));
  return mobile ? (*mobile)->name : id;
}

// Takes out each occurrence. No sign may be empty, as it would be found for ever. Where one sign
// begins another, the longer must come first, or its tail stays behind.
std::string without(std::string text, std::initializer_list<std::string_view> signs) {
  for (const std::string_view sign : signs)
    for (size_t at; (at = text.find(sign)) != text.npos;) text.erase(at, sign.size());
  return trimmed(text);
}

// Such as "Bot" and "bot_7", but not "Botafogo".
bool is_bots_name(const std::string& nickname) {
  const std::string name = lower_case(nickname);
  if (!name.starts_with("bot")) return false;
  // From 0x80 on, the byte is part of a character such as "â", so "Botânico" is no bot. "bot"
  // alone is treated as if a blank followed.
  const auto next = uint8_t(name.size() > 3 ? name[3] : ' ');
  return next < 0x80 && !std::isalpha(next);
}

std::string shown_reason(std::string reason) {
  if (reason.starts_with("Motivo:")) reason = trimmed(reason.substr(7));
  for (const std::string_view old :
       {"Modificação de binário Android", "modificação de binário Android", "modificação de binário android"})
    for (size_t at; (at = reason.find(old)) != reason.npos;)
      reason.replace(at, old.size(), "Modificação não autorizada do cliente");
  // Checked last, so that a bare "Motivo:" gets the usual reason too.
  return reason.empty() ? USUAL_REASON : reason;
}

Punishment read_punishment(const Record& record) {
  const std::string type = text_of(record, "ban_type", "PERMANENTE");
  // If is_permanent is missing, the type decides; if that is missing too, the punishment counts as
  // permanent.
  Punishment it = {
      .nickname = text_of(record, "nickname", "Infrator"),
      .is_permanent = record.flag("is_permanent", upper_case(type).find("PERM") != type.npos),
      .date = without(text_of(record, "banned_at_formatted"), {"📅"}),
      .reason = shown_reason(text_of(record, "reason", "", LONGEST_REASON)),
      .source = without(text_of(record, "system_source"), {"🛡️", "🛡"})};
  // "⏳ TEMPORÁRIO (3 DIAS)" tells its own length and loses only the hourglass. A temporary type
  // without a bracket is shown as seven days.
  it.term = it.is_permanent               ? "PERMANENTE"
            : type.find('(') != type.npos ? without(type, {"⏳"})
                                          : "TEMPORÁRIO (7 DIAS)";
  if (it.date.empty()) it.date = "—";
  if (it.source.empty()) it.source = "Escudo Anti-Cheat VPS";
  return it;
}

}  // namespace

// Nine names, as the tenth row is the player's. They are drawn once, so that the rows keep their
// names from one call to the next.
Ranking::Ranking(Schedule& schedule, Api& api, const GlobalGame& game, Random& random)
    : Living(schedule),
      _api(api),
      _game(game),
      _bots(Bots::pick_unique_nicknames(FIRST_ROWS - 1, {game.player_nickname}, random)) {}

// The server

void Ranking::refresh_ranking() {
  // A call while a request is under way does nothing, so two answers can't overtake each other.
  if (!_asks_for_ranking.running()) _asks_for_ranking = ask_for_ranking();
}
void Ranking::refresh_punishments() {
  if (!_asks_for_punishments.running()) _asks_for_punishments = ask_for_punishments();
}

static bool is_list(const Answer& reply, const char* key) {  // a missing one counts as empty
  return reply.ok && reply.data.kind(nullptr) == Record::RECORD &&
         (!reply.data.has(key) || reply.data.kind(key) == Record::LIST);
}

Task Ranking::ask_for_ranking() {
  const Answer reply = co_await _api.ask(Route::LEADERBOARD, Record().set("limit", MOST_PLAYERS));
  if (!is_list(reply, "leaderboard")) co_return;
  std::vector<Listed> listed;
  for (const Record& it : reply.data.list("leaderboard", MOST_PLAYERS)) {
    if (it.kind(nullptr) != Record::RECORD) continue;
    const int level = int(it.number("player_level", Ranks::MIN_LEVEL, Ranks::MIN_LEVEL, Ranks::MAX_LEVEL));
    // Stands in for a missing rating: level 5 with 20 trophies gives 1000 + 300 + 600 = 1900.
    const double usual_points = 1000 + it.number("trophies", 0, 0, 1e9) * 15 + level * 120;
    const Listed player = {
        {.nickname = text_of(it, "nickname"),
         .level = level,
         .mobile = shown_mobile(text_of(it, "selected_character", "toy_soldier")),
         .points = int64_t(it.number("rating_points", usual_points, -1e15, 1e15))},
        text_of(it, "device_id", "", 200)};
    const std::string& name = player.player.nickname;
    // Bots' names are left out, but a player who calls himself "Bot" still finds his own row.
    if (!name.empty() && (!is_bots_name(name) || is_own(player))) listed.push_back(player);
  }
  // An empty list is an answer too: rows() then shows the player alone, and no more bots.
  _listed = listed;
}

Task Ranking::ask_for_punishments() {
  const Answer reply = co_await _api.ask(Route::BANS, Record().set("limit", MOST_PUNISHMENTS));
  if (!is_list(reply, "bans")) co_return;
  _punishments.clear();
  for (const Record& it : reply.data.list("bans", MOST_PUNISHMENTS))
    if (it.kind(nullptr) == Record::RECORD) _punishments.push_back(read_punishment(it));
}

// The rows

RankedPlayer Ranking::own() const {
  // A name that belongs to nobody becomes empty, which keeps is_own() from matching by it.
  const std::string name = trimmed(_game.player_nickname);
  return {
      .nickname = is_nobodys_name(name) || name == SOMEBODY ? "" : name,
      .level = _game.player_level(),
      .mobile = _game.profile().selected_character->name,
      .points = ranking_points(_game.player_level(), _game.trophies())};
}

bool Ranking::is_own(const Listed& it) const {
  const PlayerIds ids = _api.ids();
  const std::string name = own().nickname;
  return is_same_device(it.device_id, ids.account) || is_same_device(it.device_id, ids.device) ||
         (!name.empty() && lower_case(it.player.nickname) == lower_case(name));
}

std::vector<RankingRow> Ranking::rows() const {
  if (!_listed) return first_rows();
  std::vector<RankingRow> rows;
  bool is_listed = false;
  for (const Listed& it : *_listed) {
    // Only the first match is marked, though one row may fit by device and another by name.
    const bool is_player = !is_listed && is_own(it);
    rows.push_back({int(rows.size()) + 1, it.player, is_player});
    is_listed |= is_player;
  }
  // The number merely continues the list: after 30 listed players he stands at 31.
  if (!is_listed) rows.push_back({int(rows.size()) + 1, own(), true});
  return rows;
}

// One of each level around the player's. He has a bot above him, unless his level is the highest; a beginner
// sees how far he can climb.
std::vector<RankingRow> Ranking::first_rows() const {
  constexpr int LOWEST_PLACE = 8;  // that is seen without scrolling
  const auto mobiles = MobileId::all();
  const RankedPlayer own = this->own();
  // At level 3 the top is 8 and he's sixth, below levels 8 to 4. At level 1 he's eighth, still
  // within LOWEST_PLACE. At level 7 the top is also 8, and he's second.
  const int highest = std::clamp(own.level + 1, LOWEST_PLACE, Ranks::MAX_LEVEL);
  const int own_place = highest - own.level + 1;
  std::vector<RankingRow> rows;
  for (int place = 1; place <= FIRST_ROWS; ++place) {
    // With a top of 8, places 9 and 10 would come to levels 0 and -1.
    const int level = Ranks::clamp_level(highest - place + 1);
    // His row takes no name from _bots, so the index falls back by one after it: if he's sixth,
    // place 5 takes name 4 and place 7 takes name 5. A bot's trophies are his, scaled by level:
    // 100 at level 4 become 200 at level 8.
    if (place == own_place)
      rows.push_back({place, own, true});
    else
      rows.push_back(
          {place,
           {.nickname = _bots[size_t(place > own_place ? place - 2 : place - 1)],
            .level = level,
            .mobile = mobiles[size_t(place * 3) % mobiles.size()]->name,
            .points = ranking_points(level, _game.trophies() * level / own.level)},
           false});
  }
  return rows;
}
