#include <gtest/gtest.h>

#include "engine/core/runtime.h"
#include "engine/net/scripted_net.h"
#include "social/online_player.h"

namespace {

// A phone on which the game starts and ends, and a network on which a test says who is there.
struct Alone : testing::Test {
  const std::shared_ptr<MemoryDisk> disk = std::make_shared<MemoryDisk>();
  const std::unique_ptr<Files> files = files_on(disk), resources = files_on(std::make_shared<MemoryDisk>());
  ScriptedDevice device;
  Random random{1};
  Schedule schedule;
  ScriptedNet net{schedule};
  std::optional<OnlinePlayer> player;

  Alone() { start(); }
  void start() {
    player.reset();
    player.emplace(schedule, *files, *resources, device, random, net);
    live(0.1);
  }
  void live(Seconds time) {
    for (; time > 0; time -= 1 / 60.0) {
      schedule.advance(1 / 60.0);
      engine::inside::wait_for_workers();
    }
  }
  template <class T>
  T answer(inside::Later<T> asked) {
    const auto got = std::make_shared<std::optional<T>>();
    asked.start([got](T it) { *got = std::move(it); });
    for (int i = 0; i < 3000 && !*got; ++i) live(1 / 60.0);
    EXPECT_TRUE(*got);
    return got->value_or(T{});
  }

  AccountAnswer join(const std::string& name, const std::string& password = "segredo") {
    return answer(player->account->register_account(
        {.display_name = name,
         .email = name + "@x.com",
         .password = password,
         .confirm_password = password,
         .accepted_terms = true}));
  }
};

TEST_F(Alone, makes_an_account_that_lasts_and_opens_with_its_own_password) {
  EXPECT_EQ(join("Jo").text, "O Apelido no Jogo deve ter entre 3 e 24 caracteres.");
  EXPECT_TRUE(join("Ana").ok);
  EXPECT_EQ(player->game->player_nickname, "Ana");
  player->game->add_coins(300);
  live(0.5);
  start();
  EXPECT_TRUE(player->account->has_valid_30_day_session());
  EXPECT_EQ(player->account->get_session_remaining_days(), 30);
  EXPECT_EQ(player->game->next_match.local_player().nickname, "Ana");
  EXPECT_EQ(
      player->profile_link->account(),
      "");  // no server knows him: the first that does takes the profile over

  player->account->logout();
  live(0.1);
  start();
  EXPECT_FALSE(player->account->has_valid_30_day_session());
  EXPECT_EQ(player->account->holder().display_name, "Ana");
  EXPECT_FALSE(answer(player->account->login_account({"ana", "Segredo"})).ok);
  EXPECT_TRUE(answer(player->account->login_account({" ANA@x.com", "segredo", false})).ok);
  EXPECT_EQ(player->game->coins(), 1500);
  start();  // it was for a day, and doesn't last into the next start
  EXPECT_FALSE(player->account->is_signed_in());
  EXPECT_TRUE(net.asked.empty());
}

TEST_F(Alone, deletes_an_account_only_with_its_password_and_nobody_elses_profile) {
  join("Ana");
  player->game->add_coins(300);
  EXPECT_FALSE(answer(player->account->delete_account("outra123", "excluir")).ok);
  EXPECT_FALSE(answer(player->account->delete_account("segredo", "apagar")).ok);
  EXPECT_EQ(player->game->coins(), 1500);
  EXPECT_TRUE(answer(player->account->delete_account("segredo", " excluir ")).ok);
  EXPECT_EQ(player->game->coins(), 1200);
  EXPECT_FALSE(disk->files.contains("cloud_auth.dat"));
  start();
  EXPECT_FALSE(player->account->holder().has_registered_account);
}

TEST_F(Alone, takes_over_the_session_of_an_older_version) {
  player.reset();
  disk->files.erase("cloud_auth.dat");
  disk->files["cloud_auth.cfg"] =
      "[auth]\ndisplay_name=\"Bia\"\nemail=\"BIA@x.com\"\nauth_token=\"local30d_1\"\nhas_registered_account="
      "true\n"
      "session_expires_unix=1990000000\n";
  start();
  EXPECT_EQ(player->account->holder().email, "bia@x.com");
  EXPECT_FALSE(player->account->holder().has_registered_account);
  EXPECT_TRUE(disk->files.contains("cloud_auth.dat"));
  EXPECT_FALSE(disk->files.contains("cloud_auth.cfg"));
}

TEST_F(Alone, plays_among_bots_and_is_told_why_there_are_no_rooms) {
  const RoomAnswer quick = answer(player->room->enter({}));
  EXPECT_FALSE(quick.entered);
  EXPECT_EQ(quick.refusal, "");
  EXPECT_EQ(player->room->where(), RoomLink::WITH_BOTS);
  EXPECT_NE(answer(player->room->enter({.kind = RoomWish::BY_NUMBER, .target = "#7"})).refusal, "");
  EXPECT_NE(answer(player->room->list_open_rooms()).refusal, "");

  std::vector<std::string> heard;
  struct Ears : Living {
    Ears(Schedule& schedule, Chat& chat, std::vector<std::string>& heard) : Living(schedule) {
      listen(chat.heard, [&](Chat::Place, const ChatLine& line) {
        heard.push_back(line.nickname + ": " + line.text);
      });
    }
  };
  const Own<Ears> ears(schedule, *player->social.chat, heard);
  player->social.chat->say(" oi ");
  player->social.chat->say("  ");
  EXPECT_EQ(heard, std::vector<std::string>{"Piloto: oi"});
}

TEST_F(Alone, lets_nobody_in_whom_the_server_refuses_and_its_last_player_if_it_fails) {
  device.settings = {{"ORVALIS_API_URL", "http://localhost:1/api/v1"}};
  start();
  const std::string there = "http://localhost:1/api/v1/auth/";
  net.answer(there + "register_account", {Reply::ARRIVED, 200, R"({"access_token": "t", "player_id": "7"})"});
  EXPECT_TRUE(join("Ana").ok);
  EXPECT_EQ(player->profile_link->account(), "7");

  net.answer(
      there + "login_account",
      {Reply::ARRIVED, 423, R"({"detail": "Não!", "account_security_locked": true})"});
  const AccountAnswer refused = answer(player->account->login_account({"Ana", "segredo"}));
  EXPECT_EQ(refused.text, "Não!");
  EXPECT_TRUE(refused.is_locked);
  net.answer(there + "login_account", {Reply::ARRIVED, 500, ""});
  EXPECT_TRUE(answer(player->account->login_account({"Ana", "segredo"})).ok);
  EXPECT_FALSE(answer(player->account->login_account({"Ana", "errado"})).ok);
  net.answer(there + "login_account", {Reply::ARRIVED, 200, "{}"});  // without a token
  EXPECT_FALSE(answer(player->account->login_account({"Bia", "segredo"})).ok);
  EXPECT_EQ(player->account->holder().display_name, "Ana");

  player->account->logout();
  live(0.1);
  const Request& last = net.asked.back();
  EXPECT_TRUE(last.url.ends_with("/auth/logout"));
  EXPECT_TRUE(
      std::ranges::count(last.headers, std::pair<std::string, std::string>("Authorization", "Bearer t")));
  net.answer(there + "login_account", {Reply::ARRIVED, 500, ""});
  EXPECT_FALSE(answer(player->account->login_account({"Ana", "segredo"})).ok);
}

TEST_F(Alone, tells_of_its_first_start_until_it_is_heard_and_where_news_can_be_sent) {
  struct Android : ScriptedDevice {
    std::string system_name() const override { return "Android"; }
  } phone;
  ScriptedPushPlugin push;
  phone.settings = {{"ORVALIS_API_URL", "http://localhost:1/api/v1"}};
  const auto begin = [&] {
    player.reset();
    net.asked.clear();
    player.emplace(schedule, *files, *resources, phone, random, net, true, &push);
    live(8);
  };
  const auto asked = [&](const std::string& path) {
    std::vector<Record> all;
    for (const Request& it : net.asked)
      if (it.url.ends_with(path)) all.push_back(*Record::read(it.body));
    return all;
  };
  const std::string there = "http://localhost:1/api/v1/";
  for (const auto& [status, is_first] : {std::pair(201, true), {200, true}, {200, false}}) {
    net.answer(there + "analytics", {Reply::ARRIVED, status, ""});
    begin();
    ASSERT_EQ(asked("/app-open").size(), 1u);
    EXPECT_EQ(asked("/app-open")[0].flag("is_first_open", !is_first), is_first);
  }

  net.answer(there + "notifications", {Reply::ARRIVED, 200, ""});
  push.token = "too short";
  begin();
  EXPECT_TRUE(asked("/register-token").empty());
  push.token = "long enough to be one";
  begin();
  EXPECT_EQ(asked("/register-token").size(), 1u);
  begin();
  EXPECT_EQ(asked("/register-token").size(), 0u);  // the server knows it
  push.token.clear();
  push.push_token_received("one that is only brought");
  live(0.1);
  EXPECT_EQ(asked("/register-token").back().text("push_token"), "one that is only brought");
  net.answer(there + "auth/register_account", {Reply::ARRIVED, 200, R"({"auth_token": "t"})"});
  join("Ana");
  live(0.1);
  EXPECT_EQ(asked("/register-token").back().text("nickname"), "Ana");
  player->account->logout();
  live(0.1);
  EXPECT_EQ(asked("/unregister-token").size(), 1u);
  EXPECT_FALSE(disk->files.contains("push_token_sync_state.json"));
}

}  // namespace
