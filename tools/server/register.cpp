#include "server/register.h"

#include "catalogue/weather_config.h"
#include "network/characters.h"
#include "social/ranking_points.h"

namespace {

constexpr int MOST_RANKED = 100;
constexpr int MOST_BLOCKS = 1000;        // of one player. Phones keep older ones by themselves
constexpr int64_t MOST_NOTES = 500'000;  // of each kind: a GB, if all are long
constexpr int64_t MOST_OF_ONE = 100;     // account, of each kind: they go with it, while everybody waits
constexpr int LONGEST_NOTE = 600;        // letters, in all of its columns

constexpr const char* TABLES[] = {
    "CREATE TABLE IF NOT EXISTS blocks (player TEXT, nickname TEXT, target TEXT, at INTEGER, PRIMARY KEY "
    "(player, nickname))",
    "CREATE TABLE IF NOT EXISTS bans (nickname TEXT, ban_type TEXT, is_permanent INTEGER, banned_at TEXT, "
    "reason TEXT, source TEXT)"};

// What is only written down, for whoever runs the server: a table for each question, a column for each key.
constexpr struct Notes {
  Route route;
  const char* table;
  std::array<const char*, 7> keys;
} NOTES[] = {
    {Route::REPORT,
     "reports",
     {"reported_nickname", "reported_device_id", "context", "reason", "message_excerpt"}},
    {Route::APP_OPEN,
     "starts",
     {"device_id", "platform", "install_source", "app_version", "device_model", "locale", "is_first_open"}},
    {Route::CLIENT_LOG,
     "push_troubles",
     {"device_id", "platform", "stage", "error", "status_code", "app_version"}},
    {Route::REGISTER_PUSH,
     "push_tokens",
     {"push_token", "device_id", "platform", "nickname", "app_version", "locale"}}};

// Of what phones tell there's soon a lot, and everybody else would wait until all of it was read.
constexpr const char* INDICES[] = {
    "CREATE INDEX IF NOT EXISTS push_tokens_by_token ON push_tokens (push_token)",
    "CREATE INDEX IF NOT EXISTS push_tokens_by_device ON push_tokens (device_id)",
    "CREATE INDEX IF NOT EXISTS push_tokens_by_player ON push_tokens (player)",
    "CREATE INDEX IF NOT EXISTS push_troubles_by_player ON push_troubles (player)",
    "CREATE INDEX IF NOT EXISTS starts_by_player ON starts (player)",
    "CREATE INDEX IF NOT EXISTS reports_by_player ON reports (player)",
    "CREATE INDEX IF NOT EXISTS blocks_by_time ON blocks (player, at)",
    "CREATE INDEX IF NOT EXISTS blocks_by_both ON blocks (player, target)",
    "CREATE INDEX IF NOT EXISTS blocks_by_target ON blocks (target)",
    "CREATE INDEX IF NOT EXISTS blocks_by_name ON blocks (nickname)",
    "CREATE INDEX IF NOT EXISTS outbox_by_email ON outbox (email)"};

// Whoever deletes his account leaves nothing behind but what he has reported, without his name, and the
// receipts, of which each pays once. His nickname is free again, so nobody blocks it any more.
constexpr const char* FORGETS =
    "CREATE TRIGGER forget AFTER DELETE ON players BEGIN "
    "DELETE FROM outbox WHERE email = OLD.email; "
    "DELETE FROM push_tokens WHERE player = OLD.id; "
    "DELETE FROM push_troubles WHERE player = OLD.id; "
    "DELETE FROM starts WHERE player = OLD.id; "
    "DELETE FROM blocks WHERE player = OLD.id OR target = OLD.id OR nickname = OLD.nickname; "
    "UPDATE reports SET player = '' WHERE player = OLD.id; END";

// The same as ranking_points(). An index can't call it, or nobody else could open the base and delete a
// player.
std::string points() {
  return format_text(
      "{} + max({} * ifnull(json_extract(profile, '$.player_level'), 0), "
      "{} * ifnull(json_extract(profile, '$.trophies'), 0))",
      FIRST_POINTS,
      POINTS_A_LEVEL,
      POINTS_A_TROPHY);
}
constexpr const char* RANKED =
    "nickname, id, json_extract(profile, '$.player_level'), json_extract(profile, '$.selected_character'), "
    "json_extract(profile, '$.trophies')";

const Notes* find_notes(Route route) {
  const auto it = std::ranges::find(NOTES, route, &Notes::route);
  return it == std::end(NOTES) ? nullptr : it;
}

std::string joined(const Notes& notes, const std::function<std::string(const char*)>& part) {
  std::string all;
  for (const char* key : notes.keys)
    if (key) all += ", " + part(key);
  return all;
}

std::string as_text(const Record& value) {
  return value.kind(nullptr) == Record::TEXT ? trimmed(value.text(nullptr)) : value.written();
}

int most_of(const Record& question, int usual, int most) {
  const int asked = std::atoi(question.text("limit").c_str());  // an address holds texts
  return std::clamp(asked > 0 ? asked : usual, 1, most);
}

}  // namespace

Register::Register(std::shared_ptr<Database> database, Record version_policy)
    : _version_policy(std::move(version_policy)), _database(std::move(database)) {
  for (const char* table : TABLES) _database->tell(table);
  for (const Notes& notes : NOTES) {
    const std::string columns = joined(notes, [](const char* key) { return std::string(key) + " TEXT"; });
    _database->tell(
        format_text("CREATE TABLE IF NOT EXISTS {} (at INTEGER, player TEXT{})", notes.table, columns));
  }
  for (const char* index : INDICES) _database->tell(index);
  _database->tell("DROP TRIGGER IF EXISTS forget");  // an older server's reads all notes each time
  _database->tell(FORGETS);
  // It holds all of the ranking, or each question would read every profile, and everybody else would wait.
  _database->tell("DROP INDEX IF EXISTS best");  // points may be reckoned otherwise by now
  _database->tell(
      format_text("CREATE INDEX best ON players ({} DESC, {}) WHERE profile <> ''", points(), RANKED));
}

bool Register::takes_notes(Route route) {
  return find_notes(route) || route == Route::BLOCK;
}

ServerAnswer Register::answer(Route route, const Record& question, const Player& player, double now) {
  const auto text = [&](const char* key) { return trimmed(question.text(key, "", 64)); };
  if (find_notes(route)) return write_down(route, question, player, now);
  switch (route) {
    case Route::GAME_CONFIG:
      return {200, Record().set("weather", written(WeatherConfig())).set("version_policy", _version_policy)};
    case Route::UNREGISTER_PUSH:
      _database->tell(
          "DELETE FROM push_tokens WHERE push_token = ? OR device_id = ?",
          {text("push_token"), text("device_id")});
      return {};
    case Route::BLOCK:
      return block(text("blocked_nickname"), text("blocked_device_id"), player, now);
    case Route::UNBLOCK:
      _database->tell(
          "DELETE FROM blocks WHERE player = ? AND (nickname = ? OR (target = ? AND target <> ''))",
          {player.id, text("blocked_nickname"), text("blocked_device_id")});
      return {};
    case Route::BLOCKS:
    case Route::BLOCKED:
      return blocks_of(player);
    case Route::LEADERBOARD:
      return ranking(most_of(question, 30, MOST_RANKED));
    case Route::BANS:
      return punishments(most_of(question, 50, 200));
    default:
      return {};  // an item that was bought, say: its price stands in the profile
  }
}

ServerAnswer Register::write_down(Route route, const Record& question, const Player& player, double now) {
  const Notes& notes = *find_notes(route);
  std::vector<Database::Value> values = {int64_t(now), player.id};
  int left = LONGEST_NOTE;
  for (const char* key : notes.keys) {
    if (!key) continue;
    const std::string text = question.has(key) ? first_characters(as_text(question.value(key)), left) : "";
    left -= count_characters(text);
    values.push_back(text);
  }
  if (route == Route::REGISTER_PUSH)  // it moves along with its phone
    _database->tell("DELETE FROM push_tokens WHERE push_token = ? OR device_id = ?", {values[2], values[3]});
  _database->tell(  // few at a time: there may be millions, and everybody would wait
      format_text(
          "DELETE FROM {} WHERE rowid IN "
          "(SELECT rowid FROM {} WHERE rowid <= (SELECT max(rowid) FROM {}) - ? LIMIT 10)",
          notes.table,
          notes.table,
          notes.table),
      {MOST_NOTES});
  _database->tell(
      format_text(
          "DELETE FROM {} WHERE rowid IN (SELECT rowid FROM {} WHERE player = ? AND player <> '' "
          "ORDER BY rowid DESC LIMIT 10 OFFSET ?)",
          notes.table,
          notes.table),
      {player.id, MOST_OF_ONE - 1});
  const std::string places = joined(notes, [](const char*) { return "?"; });
  if (!_database->tell(format_text("INSERT INTO {} VALUES (?, ?{})", notes.table, places), values))
    return refuse(503, "O servidor não conseguiu anotar. Tente de novo.");
  if (route != Route::REPORT) return {};
  return {200, Record().set("message", "Denúncia recebida. Obrigado por cuidar do jogo!")};
}

// Some only know the other's id.
ServerAnswer Register::block(
    std::string nickname, const std::string& target, const Player& player, double now) {
  if (nickname.empty())
    for (const auto& row : _database->ask("SELECT nickname FROM players WHERE id = ?", {target}))
      nickname = row.text(0);
  if (nickname.empty()) return refuse(404, "Este piloto não existe.");
  _database->tell("DELETE FROM blocks WHERE player = ? AND target = ? AND target <> ''", {player.id, target});
  _database->tell(
      "INSERT OR REPLACE INTO blocks VALUES (?, ?, ?, ?)", {player.id, nickname, target, int64_t(now)});
  _database->tell(
      "DELETE FROM blocks WHERE player = ? AND at < "
      "(SELECT at FROM blocks WHERE player = ? ORDER BY at DESC LIMIT 1 OFFSET ?)",
      {player.id, player.id, int64_t(MOST_BLOCKS - 1)});
  return {};
}

ServerAnswer Register::blocks_of(const Player& player) {
  std::vector<Record> blocks;
  for (const auto& row : _database->ask(
           "SELECT nickname, target, at FROM blocks WHERE player = ? ORDER BY at DESC LIMIT ?",
           {player.id, int64_t(MOST_BLOCKS)}))
    blocks.push_back(Record()
                         .set("nickname", row.text(0))
                         .set("device_id", row.text(1))
                         .set("blocked_at_unix", double(row.number(2))));
  return {200, Record().set("blocks", blocks)};
}

// Many may ask at once, so it's only made anew when something has changed.
ServerAnswer Register::ranking(int most) {
  const std::lock_guard lock(_mutex);
  const int64_t changes = _database->ask("SELECT total_changes()")[0].number(0);
  if (std::exchange(_ranked_at, changes) != changes) _ranking = best_players();
  const auto end = _ranking.begin() + std::min(most, int(_ranking.size()));
  return {200, Record().set("leaderboard", std::vector<Record>(_ranking.begin(), end))};
}

std::vector<Record> Register::best_players() {
  std::vector<Record> players;
  const auto rows = _database->ask(
      format_text(
          "SELECT {}, {} FROM players WHERE profile <> '' ORDER BY {} DESC, nickname LIMIT ?",
          RANKED,
          points(),
          points()),
      {int64_t(MOST_RANKED)});
  for (const auto& row : rows)
    players.push_back(Record()
                          .set("nickname", row.text(0))
                          .set("device_id", row.text(1))
                          .set("player_level", double(row.number(2)))
                          .set("selected_character", row.text(3))
                          .set("trophies", double(row.number(4)))
                          .set("rating_points", double(row.number(5))));
  return players;
}

ServerAnswer Register::punishments(int most) {
  std::vector<Record> bans;
  for (const auto& row : _database->ask(
           "SELECT nickname, ban_type, is_permanent, banned_at, reason, source FROM bans ORDER BY rowid DESC "
           "LIMIT ?",
           {int64_t(most)}))
    bans.push_back(Record()
                       .set("nickname", row.text(0))
                       .set("ban_type", row.text(1))
                       .set("is_permanent", row.number(2) != 0)
                       .set("banned_at_formatted", row.text(3))
                       .set("reason", row.text(4))
                       .set("system_source", row.text(5)));
  return {200, Record().set("bans", bans)};
}
