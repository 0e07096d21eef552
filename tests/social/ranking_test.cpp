/*
 * Checks the table of players and the list of punishments, both built from server replies that may
 * be malformed. A refresh sends a request, and the rows change only when a usable reply arrives,
 * so time must pass before they are read. The player has a row of his own with or without a list
 * from the server.
 */
#include "social/ranking.h"

#include "one_player.h"

namespace {

using testing::ElementsAre;

struct Ranked : OnePlayer {
  Ranking& ranking() { return *social().ranking; }
  void refresh(const char* list, int status = 200) {
    server_says("leaderboard", list, status);
    ranking().refresh_ranking();
    live(0.2);
  }
  std::vector<std::string> rows() {
    std::vector<std::string> all;
    for (const RankingRow& it : ranking().rows())
      all.push_back(format_text(
          "#{} {} {} {}{}",
          it.place,
          it.player.nickname,
          it.player.level,
          it.player.points,
          it.is_own ? " *" : ""));
    return all;
  }
};

TEST_F(Ranked, shows_the_player_wherever_he_stands) {
  player->game->player_nickname = "Botelho";
  const std::vector<RankingRow> first = ranking().rows();
  // No server list has come yet, and still there are ten rows in falling order, one of them his.
  ASSERT_EQ(first.size(), 10u);
  EXPECT_EQ(std::ranges::count(first, true, &RankingRow::is_own), 1);
  EXPECT_TRUE(std::ranges::is_sorted(first, std::greater(), [](auto& it) { return it.player.points; }));
  const int64_t points = std::ranges::find(first, true, &RankingRow::is_own)->player.points;

  // None of these is a usable list, and a 404 doesn't count even with a proper one, so the ten
  // rows stay.
  for (const char* wrong : {R"({"leaderboard": {}})", "[]", "oops"}) refresh(wrong);
  refresh(R"({"leaderboard": []})", 404);
  EXPECT_EQ(ranking().rows().size(), 10u);

  // The number, "Bot_7" and the blank name are left out, but "Botafogo" stays though it begins the
  // same way. Caio has no "gp", and his 2500 comes from what he does have. "botelho" is the
  // player's row whatever the case, and his level 30 is shown as 24.
  refresh(R"({"leaderboard": [7, {"nickname": "Bot_7"}, {"nickname": "Caio", "level": 10, "trophies": 20},
              {"nickname": "Botafogo", "gp": 950}, {"nickname": "botelho", "gp": 900, "player_level": 30},
              {"nickname": " "}]})");
  EXPECT_THAT(rows(), ElementsAre("#1 Caio 10 2500", "#2 Botafogo 1 950", "#3 botelho 24 900 *"));
  // An object without any list is accepted as an empty table, which leaves only him with his own
  // points.
  refresh("{}");
  EXPECT_THAT(rows(), ElementsAre(format_text("#1 Botelho 1 {} *", points)));
}

TEST_F(Ranked, asks_once_at_a_time) {
  // The second and third calls find the first still under way and send nothing.
  for (int i = 0; i < 3; ++i) ranking().refresh_ranking();
  live(0.2);
  EXPECT_EQ(asked("leaderboard?limit=30").size(), 1u);
}

TEST_F(Ranked, lists_punishments_without_inventing_any) {
  // The 3 is skipped and "nick" serves as a name. Missing fields get defaults, and the signs and
  // "Motivo: " are cut off. For Rui the flag outweighs the type: not permanent means 7 days, and
  // his reason is put in general words.
  server_says("bans", R"x({"bans": [3, {"nick": "Zé"},
      {"nickname": "Bia", "ban_type": "⏳ TEMPORÁRIO (3 DIAS)", "reason": "Motivo: Spam", "banned_at_formatted": "📅 02/09"},
      {"nickname": "Rui", "type": "PERMANENTE", "is_permanent": false,
       "reason": "Modificação de binário Android detectada"}]})x");
  ranking().refresh_punishments();
  live(0.2);
  std::vector<std::string> all;
  for (const Punishment& it : ranking().punishments())
    all.push_back(it.nickname + "|" + it.term + "|" + it.date + "|" + it.reason);
  EXPECT_THAT(
      all,
      ElementsAre(
          "Zé|PERMANENTE|—|Violação detectada pelo Escudo Anti-Cheat",
          "Bia|TEMPORÁRIO (3 DIAS)|02/09|Spam",
          "Rui|TEMPORÁRIO (7 DIAS)|—|Modificação não autorizada do cliente detectada"));
}

}  // namespace
