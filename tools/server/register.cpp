#include "server/register.h"

#include "catalogue/weather_config.h"
#include "network/settings.h"

constexpr const char* TABLES[] = {
    "CREATE TABLE IF NOT EXISTS reports (at INTEGER, player TEXT, nickname TEXT, target TEXT, context TEXT, "
    "reason TEXT, excerpt TEXT)",
    "CREATE TABLE IF NOT EXISTS blocks (player TEXT, nickname TEXT, target TEXT, at INTEGER, PRIMARY KEY "
    "(player, nickname))",
    "CREATE TABLE IF NOT EXISTS bans (nickname TEXT, ban_type TEXT, is_permanent INTEGER, banned_at TEXT, "
    "reason TEXT, source TEXT)"};

Register::Register(std::shared_ptr<Database> base) : _its_base(std::move(base)) {
  for (const char* table : TABLES) _base.tell(table);
}

static int most_of(const Record& question, int usual, int most) {
  const int asked = std::atoi(question.text("limit").c_str());  // an address holds texts
  return std::clamp(asked > 0 ? asked : usual, 1, most);
}

ServerAnswer Register::answer(Route route, const Record& question, const Player& player, double now) {
  const auto text = [&](const char* key, int most = 64) { return trimmed(question.text(key, "", most)); };
  switch (route) {
    case Route::GAME_CONFIG:
      return {
          200,
          Record()
              .set("weather", written(WeatherConfig()))
              .set(
                  "version_policy",
                  Record().set("force_update_enabled", false).set("latest_version", GAME_VERSION))};
    case Route::REPORT:
      _base.tell(
          "INSERT INTO reports VALUES (?, ?, ?, ?, ?, ?, ?)",
          {int64_t(now),
           player.id,
           text("reported_nickname"),
           text("reported_device_id"),
           text("context"),
           text("reason", 200),
           text("message_excerpt", 400)});
      return {200, Record().set("message", "Denúncia recebida. Obrigado por cuidar do jogo!")};
    case Route::BLOCK:
      _base.tell(
          "INSERT OR REPLACE INTO blocks VALUES (?, ?, ?, ?)",
          {player.id, text("blocked_nickname"), text("blocked_device_id"), int64_t(now)});
      return {};
    case Route::UNBLOCK:
      _base.tell(
          "DELETE FROM blocks WHERE player = ? AND nickname = ?", {player.id, text("blocked_nickname")});
      return {};
    case Route::BLOCKS:
      return blocks_of(player);
    case Route::LEADERBOARD:
      return ranking(most_of(question, 30, 100));
    case Route::BANS:
      return punishments(most_of(question, 50, 200));
    default:
      return {};  // what phones tell of themselves isn't kept
  }
}

ServerAnswer Register::blocks_of(const Player& player) {
  std::vector<Record> blocks;
  for (const auto& row : _base.ask("SELECT nickname, target, at FROM blocks WHERE player = ?", {player.id}))
    blocks.push_back(Record()
                         .set("nickname", row.text(0))
                         .set("device_id", row.text(1))
                         .set("blocked_at_unix", double(row.number(2))));
  return {200, Record().set("blocks", blocks)};
}

ServerAnswer Register::ranking(int most) {
  constexpr int BEGINNER = 1000;
  std::vector<Record> players;
  const auto rows = _base.ask(
      "SELECT nickname, id, json_extract(profile, '$.player_level') AS level, json_extract(profile, "
      "'$.selected_character'), json_extract(profile, '$.trophies') AS trophies FROM players WHERE profile "
      "<> '' ORDER BY trophies DESC, level DESC, nickname LIMIT ?",
      {int64_t(most)});
  for (const auto& row : rows)
    players.push_back(Record()
                          .set("nickname", row.text(0))
                          .set("device_id", row.text(1))
                          .set("player_level", double(row.number(2)))
                          .set("selected_character", row.text(3))
                          .set("rating_points", double(BEGINNER + row.number(4)))
                          .set("trophies", double(row.number(4))));
  return {200, Record().set("leaderboard", players)};
}

ServerAnswer Register::punishments(int most) {
  std::vector<Record> bans;
  for (const auto& row : _base.ask(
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
