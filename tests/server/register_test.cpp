/*
 * Asks the server's routes for accounts, blocks, reports, notes of app starts, ranking and bans,
 * and compares the answers with what lies in the database. Requests go over the network of the
 * meeting as a phone's would. Where a test needs many or old rows, it opens the same database
 * itself and writes them by hand, then sends one or two real requests, so that the server's own
 * clearing up has to run on them.
 */
#include <gmock/gmock.h>

#include "server/meeting.h"

namespace {

struct Registers : testing::Test {
  Meeting meeting;
  const std::unique_ptr<Net> net = meeting.net();

  // Sends the record as the body, or an empty body if the record has no keys, and puts the token
  // into the bearer header even if it's empty. The answer comes back as a record with the HTTP
  // status added under "http". A body that can't be read becomes an empty record, so a test can
  // still look at the status.
  Record ask(
      const char* method, const std::string& path, const Record& record, const std::string& token = "") {
    const Reply reply = meeting.answer(net->ask(
        {.url = meeting.address() + path,
         .method = method,
         .body = record.keys().empty() ? "" : record.written(),
         .headers = {{"Authorization", "Bearer " + token}}}));
    return Record::read(reply.body).value_or(Record()).set("http", reply.status);
  }
  Record new_guest(const char* nickname) {
    return ask("POST", "/auth/device", Record().set("nickname", nickname).set("platform", "android"));
  }
};

TEST_F(Registers, keep_blocks_and_reports) {
  const std::string ana = new_guest("Ana").text("auth_token");
  const Record rude = new_guest("Ana");  // that name is taken
  // The second Ana gets another display name, and it's this one by which she is listed and
  // unblocked below.
  const std::string id = rude.text("player_id"), name = rude.text("display_name");
  EXPECT_NE(name, "Ana");
  EXPECT_EQ(ask("GET", "/moderation/blocks", {}).number("http", 0, 0, 999), 401);

  const auto blocked = [&](const char* path) {
    std::vector<std::string> names;
    for (const Record& it : ask("GET", path, {}, ana).list("blocks")) names.push_back(it.text("nickname"));
    return names;
  };
  ask("POST", "/moderation/block", Record().set("target_user_id", id), ana);
  EXPECT_THAT(blocked("/moderation/blocked"), testing::ElementsAre(name));
  ask("POST", "/moderation/unblock", Record().set("blocked_nickname", name), ana);
  EXPECT_THAT(blocked("/moderation/blocks"), testing::IsEmpty());

  const char* const thanks = "Denúncia recebida. Obrigado por cuidar do jogo!";
  // Pasted into a statement, this quote would end the string, and the rest would run as SQL. The
  // last check finds the words stored as plain text.
  const Record report = Record().set("target_user_id", id).set("reason", "x'); DROP TABLE reports; --");
  // Whoever reports the same player again gets the same thanks.
  for (int time = 0; time < 2; ++time)
    EXPECT_EQ(ask("POST", "/moderation/report", report, ana).text("message"), thanks);
  EXPECT_NE(meeting.stored().find("DROP TABLE reports"), std::string::npos);
}

// Otherwise somebody could block name after name all day long, and all would wait while these are read.
TEST_F(Registers, keep_only_the_newest_blocks_and_one_for_each_player) {
  const Record ana = new_guest("Ana");
  const std::string id = ana.text("player_id"), token = ana.text("auth_token");
  Database base(meeting.settings.database);
  // The last column is the time by which the rows are sorted below, so "old1" is the oldest.
  for (int i = 1; i <= 1500; ++i)
    base.tell("INSERT INTO blocks VALUES (?, ?, '', ?)", {id, "old" + std::to_string(i), int64_t(i)});
  // Both requests name player 7, so Bea replaces Bia. What stays is old502 to old1500, which are
  // 999 rows, and Bea as the thousandth. Had Bia been kept too, the first would be old503.
  for (const char* name : {"Bia", "Bea"})
    ask("POST",
        "/moderation/block",
        Record().set("blocked_nickname", name).set("target_user_id", "7"),
        token);
  const auto rows = base.ask("SELECT nickname FROM blocks WHERE player = ? ORDER BY at", {id});
  ASSERT_EQ(rows.size(), 1000u);
  EXPECT_EQ(rows[0].text(0), "old502");
  EXPECT_EQ(rows[999].text(0), "Bea");
}

// Otherwise somebody could fill the disk with notes, and then nobody can sign in.
TEST_F(Registers, keep_only_the_newest_notes_and_cut_long_ones) {
  Database base(meeting.settings.database);
  // The wide gap between the row numbers does for a full table, without two million inserts: the
  // new note comes after row 2000000, and row 1 has to go.
  base.tell("INSERT INTO starts (rowid, locale) VALUES (1, 'old'), (2000000, 'newer')");
  Record start;
  for (const char* key : {"device_id", "device_model", "locale"}) start.set(key, std::string(400, 'x'));
  ask("POST", "/analytics/app-open", start);
  const auto rows = base.ask("SELECT locale, length(device_id || device_model || locale) FROM starts");
  ASSERT_EQ(rows.size(), 2u);
  EXPECT_EQ(rows[0].text(0), "newer");
  // Of 3 * 400 = 1200 characters that were sent, 600 are kept.
  EXPECT_EQ(rows[1].number(1), 600);
}

// They're deleted with his account, and everybody waits for that.
TEST_F(Registers, keep_few_notes_of_each_player) {
  const Record ana = new_guest("Ana");
  const std::string id = ana.text("player_id");
  Database base(meeting.settings.database);
  // The rows of Ana and of nobody take turns, so a limit that counted all rows together would show
  // in the numbers below.
  for (int i = 1; i <= 105; ++i)
    for (const std::string& player : {id, std::string()})  // "": nobody was signed in
      base.tell("INSERT INTO starts (player, locale) VALUES (?, ?)", {player, std::to_string(i)});
  for (const std::string& token : {ana.text("auth_token"), std::string()})
    ask("POST", "/analytics/app-open", Record().set("locale", "new"), token);
  const auto rows = base.ask("SELECT locale FROM starts WHERE player = ? ORDER BY rowid", {id});
  ASSERT_EQ(rows.size(), 100u);
  // With the new note Ana has 105 + 1 = 106, and the newest 100 stay, so 1 to 6 are gone. The
  // notes without a player aren't cut at this number: all 106 are there.
  EXPECT_EQ(rows[0].text(0), "7");
  EXPECT_EQ(rows[99].text(0), "new");
  EXPECT_EQ(base.ask("SELECT 1 FROM starts WHERE player = ''").size(), 106u);
}

TEST_F(Registers, tell_everybody_who_is_best_and_who_was_punished) {
  for (const auto& [name, trophies] : {std::pair("Ana", 3), {"Bia", 40}, {"Caio", 0}}) {
    Guest& guest = meeting.guest(name);
    guest->game->add_trophies(trophies);
    meeting.play(3);
    const auto points = [&] {
      const std::vector<RankingRow> rows = guest->social.ranking->rows();
      // The player's own row has to be in the ranking, since what is found is used without a look
      // at the end.
      return std::ranges::find(rows, true, &RankingRow::is_own)->player.points;
    };
    // The phone reckons the points by itself at first. After the refresh they must be the same, or
    // the player would see his rank jump.
    const int64_t reckoned_by_phone = points();
    guest->social.ranking->refresh_ranking();
    meeting.play(1);
    EXPECT_EQ(points(), reckoned_by_phone);
  }
  std::vector<std::string> best;
  for (const Record& it : ask("GET", "/leaderboard?limit=2", {}).list("leaderboard"))
    best.push_back(it.text("nickname") + " " + std::to_string(int(it.number("rating_points", 0, 0, 1e6))));
  EXPECT_THAT(best, testing::ElementsAre("Bia 1600", "Ana 1350"));

  Database by_hand(meeting.settings.database);
  by_hand.tell("INSERT INTO bans VALUES ('Zé', 'chat', 1, '31/12/2026', 'ofensas', 'moderação')");
  EXPECT_TRUE(by_hand.tell("DELETE FROM players WHERE nickname = 'Caio'"));
  const std::vector<Record> bans = ask("GET", "/bans", {}).list("bans");
  ASSERT_EQ(bans.size(), 1u);
  EXPECT_EQ(bans[0].text("nickname"), "Zé");
  EXPECT_TRUE(bans[0].flag("is_permanent", false));
  EXPECT_TRUE(ask("GET", "/game-config", {}).record("weather").has("solar_wind_enabled"));
}

}  // namespace
