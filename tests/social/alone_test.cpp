/*
 * Starts a lone player again and again over one in-memory disk and checks what survives: accounts,
 * sessions, coins, an older session file and push tokens. The first tests give him no server
 * address, so his account opens from the disk alone and no request may go out. The later ones set
 * an address and start him again, and then a scripted server's answer decides, with the kept
 * account as a fallback when it fails. Nearly every step lets stage time pass, since saving and
 * sending take place while the stage advances.
 */
#include "one_player.h"

namespace {

struct Alone : OnePlayer {
  Alone() : OnePlayer(false) {}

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
  // The balance starts at 1200, so these 300 make the 1500 that must still be there after a logout
  // and a new login.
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
  // start() keeps the list of requests, so this covers all the starts above.
  EXPECT_TRUE(net.asked.empty());
}

TEST_F(Alone, deletes_an_account_only_with_its_password_and_nobody_elses_profile) {
  join("Ana");
  player->game->add_coins(300);
  // Deleting needs both the password and the word "excluir", and each of these two tries has one
  // of them wrong.
  EXPECT_FALSE(answer(player->account->delete_account("outra123", "excluir")).ok);
  EXPECT_FALSE(answer(player->account->delete_account("segredo", "apagar")).ok);
  EXPECT_EQ(player->game->coins(), 1500);
  player->account->logout();
  live(0.1), start();  // signed out, it's still his
  EXPECT_FALSE(answer(player->account->delete_account("outra123", "excluir")).ok);
  // The spaces around the word don't matter. The 300 coins go with the account, which leaves the
  // 1200 of a new profile.
  EXPECT_TRUE(answer(player->account->delete_account("segredo", " excluir ")).ok);
  EXPECT_EQ(player->game->coins(), 1200);
  EXPECT_FALSE(disk->files.contains("cloud_auth.dat"));
  start();
  EXPECT_FALSE(player->account->holder().has_registered_account);
}

TEST_F(Alone, takes_over_the_session_of_an_older_version) {
  // The player goes before the files are changed, so that nothing of his can write the newer file
  // back after it is erased.
  player.reset();
  disk->files.erase("cloud_auth.dat");
  disk->files["cloud_auth.cfg"] =
      "[auth]\ndisplay_name=\"Bia\"\nemail=\"BIA@x.com\"\nauth_token=\"local30d_1\"\nhas_registered_account="
      "true\n"
      "session_expires_unix=1990000000\n";
  start();
  // The address comes over in lower case, but the file's "true" for a registered account doesn't.
  // The old file is replaced by the new one in the same start.
  EXPECT_EQ(player->account->holder().email, "bia@x.com");
  EXPECT_FALSE(player->account->holder().has_registered_account);
  EXPECT_TRUE(disk->files.contains("cloud_auth.dat"));
  EXPECT_FALSE(disk->files.contains("cloud_auth.cfg"));
}

TEST_F(Alone, plays_among_bots_and_is_told_why_there_are_no_rooms) {
  // A wish for just any match isn't refused: he isn't let into a room, but the refusal is empty
  // and he ends up among bots. Asking for a certain room or for the list does need a reason, since
  // bots can't stand in for those.
  const RoomAnswer quick = answer(player->room->enter({}));
  EXPECT_FALSE(quick.entered);
  EXPECT_EQ(quick.refusal, "");
  EXPECT_EQ(player->room->where(), RoomLink::WITH_BOTS);
  EXPECT_NE(answer(player->room->enter({.kind = RoomWish::BY_NUMBER, .target = "#7"})).refusal, "");
  EXPECT_NE(answer(player->room->list_open_rooms()).refusal, "");

  std::vector<std::string> heard;
  struct Listener : Living {
    Listener(Schedule& schedule, Chat& chat, std::vector<std::string>& heard) : Living(schedule) {
      listen(chat.heard, [&](Chat::Place, const ChatLine& line) {
        heard.push_back(line.nickname + ": " + line.text);
      });
    }
  };
  // Declared after the list it writes to, so it is gone before the list is.
  const Own<Listener> listener(stage, *player->social.chat, heard);
  player->social.chat->say(" oi ");
  player->social.chat->say("  ");
  EXPECT_EQ(heard, std::vector<std::string>{"Piloto: oi"});
}

TEST_F(Alone, lets_nobody_in_whom_the_server_refuses_and_its_last_player_if_it_fails) {
  // The fixture's player was built without an address, so he has to start again to find this one.
  device.settings = {{"ORVALIS_API_URL", SERVER}};
  start();
  server_says("auth/register_account", R"({"access_token": "t", "player_id": "7"})");
  EXPECT_TRUE(join("Ana").ok);
  EXPECT_EQ(player->profile_link->account(), std::string("7 ") + SERVER);

  // The password is right for the account on the disk, yet a refusal by the server stands: its own
  // text is passed on and the lock is reported.
  server_says("auth/login_account", R"({"detail": "Não!", "account_security_locked": true})", 423);
  const AccountAnswer refused = answer(player->account->login_account({"Ana", "segredo"}));
  EXPECT_EQ(refused.text, "Não!");
  EXPECT_TRUE(refused.is_locked);
  // A failing server isn't a refusal, so the account kept here decides: "segredo" opens it and
  // "errado" doesn't.
  server_says("auth/login_account", "", 500);
  EXPECT_TRUE(answer(player->account->login_account({"Ana", "segredo"})).ok);
  EXPECT_FALSE(answer(player->account->login_account({"Ana", "errado"})).ok);
  // A reply with status 200 but no token signs nobody in, and Ana stays the holder instead of Bia.
  server_says("auth/login_account", "{}");  // without a token
  EXPECT_FALSE(answer(player->account->login_account({"Bia", "segredo"})).ok);
  EXPECT_EQ(player->account->holder().display_name, "Ana");

  player->account->logout();
  live(0.1);
  // The token is still the one from registering, as no login since then brought another.
  const Request& last = net.asked.back();
  EXPECT_TRUE(last.url.ends_with("/auth/logout"));
  EXPECT_TRUE(
      std::ranges::count(last.headers, std::pair<std::string, std::string>("Authorization", "Bearer t")));
  // The same password and the same failure let her in before the logout. After it, only the server
  // can.
  server_says("auth/login_account", "", 500);
  EXPECT_FALSE(answer(player->account->login_account({"Ana", "segredo"})).ok);
}

TEST_F(Alone, tells_of_its_first_start_until_it_is_heard_and_where_news_can_be_sent) {
  struct Android : ScriptedDevice {
    std::string system_name() const override { return "Android"; }
  } phone;
  ScriptedPushPlugin push;
  phone.settings = {{"ORVALIS_API_URL", SERVER}};
  // Forgetting the old requests first makes the counts below belong to a single start.
  const auto begin = [&] {
    player.reset();
    net.asked.clear();
    player.emplace(stage, *files, *resources, phone, random, net, true, &push);
    live(8);
  };
  // The second start still says it is the first, because a 201 doesn't count as heard. The 200
  // does, so the third start says it isn't.
  for (const auto& [status, is_first] : {std::pair(201, true), {200, true}, {200, false}}) {
    server_says("analytics", "", status);
    begin();
    ASSERT_EQ(asked("analytics/app-open").size(), 1u);
    // The default is the opposite of what is expected, so a missing flag fails too.
    EXPECT_EQ(asked("analytics/app-open")[0].flag("is_first_open", !is_first), is_first);
  }

  server_says("notifications", "");
  push.token = "too short";
  begin();
  EXPECT_TRUE(asked("notifications/register-token").empty());
  push.token = "long enough to be one";
  begin();
  EXPECT_EQ(asked("notifications/register-token").size(), 1u);
  begin();
  EXPECT_EQ(asked("notifications/register-token").size(), 0u);  // the server knows it
  // With no token left to ask the plugin for, the one sent next can only come from its signal.
  push.token.clear();
  push.push_token_received("one that is only brought");
  live(0.1);
  EXPECT_EQ(asked("notifications/register-token").back().text("push_token"), "one that is only brought");
  server_says("auth/register_account", R"({"auth_token": "t"})");
  // Signing in sends the known token once more, now under her name.
  join("Ana");
  live(0.1);
  EXPECT_EQ(asked("notifications/register-token").back().text("nickname"), "Ana");
  // Logging out withdraws the token from the server and drops the file that remembered it as sent.
  player->account->logout();
  live(0.1);
  EXPECT_EQ(asked("notifications/unregister-token").size(), 1u);
  EXPECT_FALSE(disk->files.contains("push_token_sync_state.json"));
}

}  // namespace
