/*
 * Runs the account, the profile link and the room of a whole phone against a scripted server, to
 * settle whose session counts, when it ends and what is remembered. A test sets the answers by
 * path, makes a request, lets simulated time pass and then looks at the phone's state or at the
 * requests it sent. phone.start() begins anew with what was stored, so whatever is expected after
 * it must have been kept.
 */
#include <gmock/gmock.h>

#include "phone.h"

namespace {

TEST(Sessions, last_whatever_a_server_takes_for_a_token) {
  Phone phone;
  const std::string token(3000, 'x');
  phone.server_says("/auth/login_account", R"({"email": "ana@x.com", "auth_token": ")" + token + R"("})");
  phone.wait_for(phone->account->login_account({.identifier = "ana@x.com", .password = "123456"}));
  phone.play(0.1);
  phone.start();
  EXPECT_EQ(phone->game->player_nickname, "ana");  // the server has told no name, nor an id
  // The account is remembered by e-mail and server together, so the same e-mail on another server
  // is a different account.
  EXPECT_EQ(phone->profile_link->account(), std::string("ana@x.com ") + SERVER);
  phone.wait_for(phone->api.ask(Route::LIST_ROOMS));
  EXPECT_THAT(
      phone.net.asked.back().headers, testing::Contains(testing::Pair("Authorization", "Bearer " + token)));
}

// Otherwise the owner of another server could use the session of everybody who tries his.
TEST(Sessions, are_kept_from_every_other_server) {
  Phone phone;
  const SignIn login = {.identifier = "Ana", .password = "123456"};
  // Starts the phone on the given server and tells whether any request carried the session of the
  // first one, those sent while starting included. The list is cleared before, so that requests
  // from earlier starts don't count.
  const auto starts_at = [&](const char* address, const char* plays_online = "true") {
    phone.net.asked.clear();
    phone.device.settings = {{"ORVALIS_API_URL", address}, {"ORVALIS_ENABLE_CLOUD_SYNC", plays_online}};
    phone.start();
    phone.play(3);
    if (!phone->account->is_signed_in())
      phone.wait_for(phone->account->login_account(login));  // that server doesn't answer
    phone.wait_for(phone->api.ask(Route::LIST_ROOMS));
    return std::ranges::any_of(phone.net.asked, [](const Request& it) {
      return std::ranges::count(
          it.headers, std::pair<std::string, std::string>("Authorization", "Bearer secret"));
    });
  };
  phone.sign_in();
  EXPECT_FALSE(starts_at("http://localhost:2/api/v1"));
  EXPECT_FALSE(phone->account->is_signed_in());
  EXPECT_FALSE(starts_at("http://localhost:2/api/v1", "false"));
  // Here the header has to be found, which also shows that the search in starts_at() is able to
  // find it.
  EXPECT_TRUE(starts_at(SERVER));
}

TEST(Takeovers, count_unless_the_player_himself_is_meant) {
  const struct {
    Seconds after_sign_in;
    const char* notice;
    bool counts;
  } CASES[] = {
      {1, R"({"kicking_device_id": "other"})", false},
      {1, R"({"kicking_device_id": "other", "force_kick_override": true})", true},
      {3, R"({"kicking_device_id": "other"})", true},
      {3, R"({"lock_token": "secret"})", false},  // that's his own session
      {3, R"({"new_device_id": "7_ana@x.com"})", false},
      {3, R"({"new_device_id": "77"})", true},
      {3, "{}", true},
  };
  for (const auto& it : CASES) {
    Phone phone;
    phone.sign_in();
    phone.play(it.after_sign_in - 0.1);
    phone->account->session_kicked_other_device(*Record::read(it.notice));
    EXPECT_EQ(phone->account->takeover().has_value(), it.counts) << it.notice;
    EXPECT_EQ(phone->account->is_signed_in(), !it.counts) << it.notice;
  }
}

// The server has done what he asked for, but no answer has come. Or he has a new password, and has signed in
// with it while the server was away.
TEST(Takeovers, are_not_suspected_by_who_may_have_ended_his_session_himself) {
  const auto signs_in = [](Phone& phone, const char* password) {
    phone.wait_for(phone->account->login_account({"Ana", password}));
  };
  const auto recovers = [](Phone& phone) {
    phone.wait_for(phone->account->recover_password({"Ana", false, "123123", "654321", "654321"}));
  };
  // He signs in again and hears nothing; he recovers his password and hears nothing; or the
  // recovery succeeds and the server is away when he signs in with the new password.
  const std::function<void(Phone&)> WAYS[] = {
      [&](Phone& phone) { signs_in(phone, "123456"); },
      recovers,
      [&](Phone& phone) {
        phone.server_says("/auth/recover-password", "{}"), recovers(phone);
        phone.net.answer(std::string(SERVER) + "/auth/login_account", {Reply::UNREACHABLE});
        signs_in(phone, "654321");
      }};
  for (const auto& way : WAYS) {
    SCOPED_TRACE(&way - WAYS);
    Phone phone;
    phone.sign_in();
    // A timeout leaves open whether the server has done its part. The third way sets answers of
    // its own over these two.
    for (const char* path : {"/auth/login_account", "/auth/recover-password"})
      phone.net.answer(std::string(SERVER) + path, {Reply::TIMED_OUT});
    way(phone);
    phone.play(3);
    bool is_asked = false;  // by the menu, to sign in
    const Own<Listener> menu{phone.schedule};
    // Plays the menu's part: it closes the session when it hears that the session is forgotten. No
    // takeover may be reported, and the session must stay closed after a restart.
    menu->listen(phone->account->forgotten, [&] { is_asked = true, phone->account->close_session(); });
    phone->account->session_kicked_other_device({});
    EXPECT_TRUE(is_asked);
    EXPECT_FALSE(phone->account->takeover());
    phone.play(1), phone.start();
    EXPECT_FALSE(phone->account->is_signed_in());
  }
}

// The notice's token proves whose account it is; without one, that of the session which has just ended.
TEST(Takeovers, leave_the_room_in_good_order_and_can_be_answered_with_a_lock) {
  for (const std::string token : {"theirs", ""}) {
    Phone phone;
    phone.sign_in();
    phone.server_says("/rooms/", R"({"room": {"room_id": "room_7", "status": "WAITING"}})");
    phone->room->enter({}).start([](RoomAnswer) {});
    phone.play(0.1);
    phone.net.peers.back()->open();
    // Gets past the first moments after signing in, in which such a notice would not count.
    phone.play(3);
    phone.net.peers.back()->say(
        R"({"event": "session_kicked_other_device", "payload": {"lock_token": ")" + token + R"("}})");
    phone.play(0.1);
    // He leaves once, and with the token of the session that is ending, so the token has to last
    // until this request is made.
    ASSERT_EQ(phone.asked("/rooms/room_7/leave").size(), 1u);
    EXPECT_THAT(
        phone.asked("/rooms/room_7/leave")[0].headers,
        testing::Contains(testing::Pair("Authorization", "Bearer secret")));

    EXPECT_FALSE(phone.wait_for(phone->account->lock_compromised_account()).ok);
    EXPECT_TRUE(phone->account->takeover());  // the server hasn't heard it, so he can ask again
    phone.server_says("/auth/lock-account", "{}");
    EXPECT_TRUE(phone.wait_for(phone->account->lock_compromised_account()).ok);
    // Takes the last request, as the failed attempt before may be in the list too.
    const Record asked = *Record::read(phone.asked("/auth/lock-account").back().body);
    EXPECT_EQ(asked.text("security_lock_token"), token.empty() ? "secret" : token);
    EXPECT_EQ(asked.text("account_id"), "ana@x.com");
    EXPECT_FALSE(phone->account->takeover());
  }
}

TEST(Recovery, of_somebody_else_leaves_the_phones_own_password) {
  Phone phone;
  phone.sign_in();
  phone.server_says("/auth/recover-password", "{}");
  const auto changes = [&](const std::string& whose) {
    const AccountAnswer answer = phone.wait_for(phone->account->recover_password(
        {.identifier = whose, .new_password = "outra123", .confirm_password = "outra123"}));
    EXPECT_EQ(answer.text, "Senha redefinida com sucesso! Faça login com sua nova senha.");
  };
  phone.server_says("/auth/login_account", "", 503);  // so the phone decides
  // Signs in by nickname, while the second change below names the account by e-mail. Both have to
  // lead to the same stored password.
  const auto opens = [&](const std::string& password) {
    return phone.wait_for(phone->account->login_account({.identifier = "ana", .password = password})).ok;
  };
  // Bia's recovery succeeds as well, but it must not touch the password stored for Ana.
  changes("Bia");
  EXPECT_TRUE(opens("123456"));
  changes("ana@x.com");
  EXPECT_FALSE(opens("123456"));
  EXPECT_TRUE(opens("outra123"));
}

TEST(Recovery, of_his_own_account_lets_nobody_suspect_an_intruder_later) {
  Phone phone;
  phone.sign_in();
  phone.server_says("/auth/recover-password", "{}");
  phone.wait_for(phone->account->recover_password({"Ana", false, "123123", "654321", "654321"}));
  phone.start();
  // What the recovery has settled must outlast the restart: a sync answered with "kicked" may not
  // be taken for somebody else's sign-in.
  phone.server_says("/profile/sync", R"({"status": "kicked"})", 401);
  phone.play(3);
  EXPECT_FALSE(phone->account->takeover());
}

TEST(Purchases, are_only_refused_by_who_has_looked_at_them) {
  // Only a 402 or an explicit false is a refusal, and a 200 without that field is enough to
  // verify. 401, 426 and 500 tell nothing about the purchase itself, so it stays UNKNOWN instead
  // of being refused.
  const struct {
    int status;
    const char* body;
    PurchaseAnswer::Outcome outcome;
  } CASES[] = {
      {200, "{}", PurchaseAnswer::VERIFIED},
      {200, R"({"verified": false})", PurchaseAnswer::REFUSED},
      {402, "{}", PurchaseAnswer::REFUSED},
      {401, "{}", PurchaseAnswer::UNKNOWN},
      {426, "{}", PurchaseAnswer::UNKNOWN},
      {500, "", PurchaseAnswer::UNKNOWN},
  };
  Phone phone;
  std::optional<PurchaseAnswer::Outcome> outcome;
  // The answer comes by callback while time is played, so outcome lies outside and outlives the
  // call.
  const auto check = [&] {
    phone->profile_link->verify_purchase(
        {.product_id = "gems_100", .purchase_token = "p"},
        [&](const PurchaseAnswer& answer) { outcome = answer.outcome; });
    phone.play(0.1);
    return outcome;
  };
  EXPECT_EQ(check(), PurchaseAnswer::UNKNOWN);  // nobody has signed in
  phone.sign_in();
  for (const auto& it : CASES) {
    phone.server_says("/billing", it.body, it.status);
    EXPECT_EQ(check(), it.outcome) << it.status;
  }
}

}  // namespace
