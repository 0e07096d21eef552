/*
 * Checks the list of blocked players by name and device, across restarts, against a server that
 * may be behind, and with files of several shapes. What the player does changes the local list at
 * once. sync_from_server then brings in the server's blocks and repeats the unblocks it hasn't
 * confirmed, so an old reply can't undo his choice.
 */
#include "one_player.h"

namespace {

constexpr const char* ITS_FILE = "orvalis_blocked_users.json";

struct Blocking : OnePlayer {
  BlockList& blocks() { return *social().blocks; }
};

TEST_F(Blocking, finds_him_by_his_name_wherever_he_sits_and_by_his_phone) {
  // The seat is dropped and case ignored, so "2P • Ana" is also "[2P] ANA" and "5P Ana". The
  // device alone is enough under another name.
  EXPECT_TRUE(blocks().block_player("2P • Ana", "phone"));
  for (const char* label : {"ana", "[2P] ANA", "5P Ana"}) EXPECT_TRUE(blocks().is_blocked(label));
  EXPECT_TRUE(blocks().is_blocked("Outra", " phone "));
  for (const char* nobody : {"Sistema", "VOCÊ", "voce", " "}) EXPECT_FALSE(blocks().block_player(nobody));
  EXPECT_EQ(blocks().count(), 1);
  live(0.5), start();
  EXPECT_TRUE(blocks().is_blocked("Ana"));

  blocks().block_player("Ana de novo", "phone");
  EXPECT_TRUE(blocks().unblock_player("Ana"));
  EXPECT_FALSE(blocks().is_blocked("x", "phone"));  // though another entry had the same
  EXPECT_FALSE(blocks().unblock_player("Ana"));
}

TEST_F(Blocking, lasts_and_ends_as_the_player_wishes_whenever_the_server_hears_of_it) {
  // Entries may be objects or bare names, and the stray 7 mustn't cost the others.
  server_says("moderation/blocks", R"({"blocks": [{"nickname": "Beto", "device_id": "b"}, "Caio", 7]})");
  blocks().sync_from_server();
  live(0.5);
  EXPECT_TRUE(blocks().is_blocked("Beto"));
  EXPECT_TRUE(blocks().is_blocked("Caio"));

  blocks().unblock_player("Beto");  // nobody listens
  live(0.5), start();
  // The server still lists Beto, but the unconfirmed unblock outlives the restart and wins. It is
  // sent again, hence at least two requests.
  blocks().sync_from_server();
  live(0.5);
  EXPECT_FALSE(blocks().is_blocked("Beto"));
  EXPECT_GE(asked("moderation/unblock").size(), 2u);

  server_says("moderation/unblock", "{}");
  blocks().sync_from_server();
  live(0.5);
  // Once the unblock is confirmed it isn't sent again, and from then on a block listed by the
  // server counts anew.
  const size_t told = asked("moderation/unblock").size();
  server_says("moderation/blocks", R"([{"nickname": "Beto"}, "Duda"])");  // blocked again, on another phone
  blocks().sync_from_server();
  live(0.5);
  EXPECT_EQ(asked("moderation/unblock").size(), told);
  EXPECT_TRUE(blocks().is_blocked("Beto"));
  EXPECT_TRUE(blocks().is_blocked("Duda"));
}

TEST_F(Blocking, reads_older_lists_and_keeps_aside_what_makes_no_sense) {
  // Each text is paired with the entries it should give. In the second, "blocked_users" gives two
  // and "blocks" isn't added to them. In the fourth, two spellings of one name count once.
  constexpr std::pair<const char*, int> FILES[] = {
      {"", 0},
      {R"({"blocked_users": ["3P Ana", {"blocked_nickname": "Bia"}], "blocks": ["Caio"]})", 2},
      {R"({"blocks": ["Caio", null, {"blocked_device_id": "x"}]})", 1},
      {R"(["Caio", "CAIO"])", 1},
      {R"({"blocked_users": "Ana"})", 0},
      {"{...", 0}};
  for (const auto& [text, count] : FILES) {
    player.reset();
    disk->files = {{ITS_FILE, text}};
    start();
    EXPECT_EQ(blocks().count(), count) << text;
  }
  // The last file above was the broken one. Saving a new list mustn't destroy its text, which has
  // to remain under some name.
  blocks().block_player("Ana");
  live(0.5);
  EXPECT_TRUE(std::ranges::any_of(disk->files, [](const auto& it) { return it.second == "{..."; }));
}

}  // namespace
