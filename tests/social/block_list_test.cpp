#include "social/block_list.h"

#include <gtest/gtest.h>

#include "engine/core/runtime.h"
#include "engine/net/scripted_net.h"
#include "social/online_player.h"

namespace {

constexpr const char *THERE = "http://localhost:1/api/v1/moderation/",
                     *ITS_FILE = "orvalis_blocked_users.json";

struct Blocking : testing::Test {
  const std::shared_ptr<MemoryDisk> disk = std::make_shared<MemoryDisk>();
  const std::unique_ptr<Files> files = files_on(disk), resources = files_on(std::make_shared<MemoryDisk>());
  ScriptedDevice device;
  Random random{1};
  Schedule schedule;
  ScriptedNet net{schedule};
  std::optional<OnlinePlayer> player;

  Blocking() {
    device.settings = {{"ORVALIS_API_URL", "http://localhost:1/api/v1"}};
    start();
  }
  void start() {
    player.reset();
    player.emplace(schedule, *files, *resources, device, random, net);
    live();
  }
  void live() {
    for (int frame = 0; frame < 30; ++frame) schedule.advance(1 / 60.0), inside::wait_for_workers();
  }
  BlockList& blocks() { return *player->social.blocks; }
  void server_lists(const char* blocks) {
    net.answer(std::string(THERE) + "blocks", {Reply::ARRIVED, 200, blocks});
  }
  int times_told(const char* what) {
    return int(std::ranges::count_if(
        net.asked, [&](const Request& it) { return it.url == std::string(THERE) + what; }));
  }
};

TEST_F(Blocking, finds_him_by_his_name_wherever_he_sits_and_by_his_phone) {
  EXPECT_TRUE(blocks().block_player("2P • Ana", "phone"));
  for (const char* label : {"ana", "[2P] ANA", "5P Ana"}) EXPECT_TRUE(blocks().is_blocked(label));
  EXPECT_TRUE(blocks().is_blocked("Outra", " phone "));
  for (const char* nobody : {"Sistema", "VOCÊ", "voce", " "})
    EXPECT_FALSE(blocks().block_player(nobody));
  EXPECT_EQ(blocks().count(), 1);
  live(), start();
  EXPECT_TRUE(blocks().is_blocked("Ana"));

  blocks().block_player("Ana de novo", "phone");
  EXPECT_TRUE(blocks().unblock_player("Ana"));
  EXPECT_FALSE(blocks().is_blocked("x", "phone"));  // though another entry had the same
  EXPECT_FALSE(blocks().unblock_player("Ana"));
}

TEST_F(Blocking, lasts_and_ends_as_the_player_wishes_whenever_the_server_hears_of_it) {
  server_lists(R"({"blocks": [{"nickname": "Beto", "device_id": "b"}, "Caio", 7]})");
  blocks().sync_from_server();
  live();
  EXPECT_TRUE(blocks().is_blocked("Beto"));
  EXPECT_TRUE(blocks().is_blocked("Caio"));

  blocks().unblock_player("Beto");  // nobody listens
  live(), start();
  blocks().sync_from_server();
  live();
  EXPECT_FALSE(blocks().is_blocked("Beto"));
  EXPECT_GE(times_told("unblock"), 2);

  net.answer(std::string(THERE) + "unblock", {Reply::ARRIVED, 200, "{}"});
  blocks().sync_from_server();
  live();
  const int told = times_told("unblock");
  server_lists(R"([{"nickname": "Beto"}])");  // blocked again, on another phone
  blocks().sync_from_server();
  live();
  EXPECT_EQ(times_told("unblock"), told);
  EXPECT_TRUE(blocks().is_blocked("Beto"));
}

TEST_F(Blocking, reads_older_lists_and_keeps_aside_what_makes_no_sense) {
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
  blocks().block_player("Ana");
  live();
  EXPECT_TRUE(std::ranges::any_of(disk->files, [](const auto& it) { return it.second == "{..."; }));
}

}  // namespace
