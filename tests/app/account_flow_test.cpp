/*
 * Plays through signing in, takeovers, ended sessions, password recovery and a forced update by
 * pressing texts on the screen and reading what it shows. A scripted server stands behind the
 * game: a test lays down an answer for a path, acts, lets time pass and then looks at the screen
 * or at the requests that were sent. An answer has to be laid down before the step that asks for
 * it, and time moves just when the rehearsal is played.
 */
#include <gtest/gtest.h>

#include "app/orvalis.h"
#include "engine/net/scripted_net.h"
#include "engine/rehearsal.h"

namespace {

// The game gets this address through the device's settings, and answer puts it before its paths,
// so both sides must use the same constant.
const std::string SERVER = "https://conta.example/api/v1";

// The whole game with a scripted server, played by touching and reading the screen.
struct AccountFlowTest : testing::Test {
  // The order of these members matters: app comes from the rehearsal, and net is a reference into
  // app.
  Rehearsal rehearsal;
  const App app = rehearsal.app();
  ScriptedNet& net = static_cast<ScriptedNet&>(app.net);
  std::shared_ptr<Own<Orvalis>> game;

  AccountFlowTest() {
    // Must come before the game is made, which is given the app with these settings. The default
    // answer lets a sign-in succeed.
    static_cast<ScriptedDevice&>(app.device).settings = {{"ORVALIS_API_URL", SERVER}};
    answer("/auth/login_account", R"({"auth_token": "secret", "player_id": "7", "display_name": "Ana",
        "email": "ana@email.example", "session_expires_unix": 1799000000})");
    game = std::make_shared<Own<Orvalis>>(app);
    // The stage's function holds its own share of the game.
    app.stage.shows([game = game] { return Part(*game); });
    rehearsal.play(0.1);
  }
  // Takes the stage's share back, so that the member is the last owner and the game goes before
  // the app and the rehearsal, which were made earlier.
  ~AccountFlowTest() override { app.stage.shows({}); }

  Account& account() { return (*game)->services().account; }
  // The tests count on an answer staying until another is laid down for the same path: one sign-in
  // answer serves two sign-ins.
  void answer(const std::string& path, const std::string& body, int status = 200, Seconds delay = 0) {
    net.answer(SERVER + path, {Reply::ARRIVED, status, body}, delay);
  }
  // Goes through the requests to the end, so the latest match wins. If none was sent the body is
  // empty, and a search in it finds nothing.
  std::string asked_last(const std::string& path) const {
    std::string body;
    for (const Request& it : net.asked)
      if (it.url.ends_with(path)) body = it.body;
    return body;
  }
  bool sees(const char* text) { return app.stage.sees(text); }
  // A text that isn't there is reported but pressed all the same. The 0.4 seconds after each press
  // give the screen time to change.
  void taps(std::initializer_list<const char*> texts) {
    for (const char* text : texts) {
      EXPECT_TRUE(sees(text)) << text;
      app.stage.press(text), app.stage.release();
      rehearsal.play(0.4);
    }
  }
  void types(const char* field, const char* text) {
    taps({field});
    app.stage.type(text);
    rehearsal.play(0.1);
  }
  // Goes to the account directly, past the sign-in screen.
  void signs_in() {
    account().login_account({.identifier = "Ana", .password = "segredo"}).start([](const AccountAnswer&) {});
    rehearsal.play(4);  // sooner, a notice is taken for an echo of this sign-in
  }
  void is_taken_over() {
    account().session_kicked_other_device(
        Record().set("account_id", "7").set("security_lock_token", "key").set("kicking_device_id", "other"));
    rehearsal.play(0.4);
  }
};

TEST_F(AccountFlowTest, keeps_a_takeovers_notice_until_the_lock_has_worked) {
  signs_in();
  taps({"OPÇÕES"});
  is_taken_over();
  EXPECT_FALSE(sees("VOLTAR AO MENU"));
  // The back key must not dismiss the notice; the press on its button below fails if it does.
  app.stage.press(KEY_BACK), app.stage.release(KEY_BACK);
  // The lock fails first. Its reason has to be shown and the notice has to stay, so that the
  // player can try again.
  answer("/auth/lock-account", R"({"detail": "Tente mais tarde."})", 503);
  taps({"SIM, BLOQUEAR MINHA CONTA"});
  EXPECT_TRUE(sees("❌ Tente mais tarde."));
  answer("/auth/lock-account", "{}");
  taps({"SIM, BLOQUEAR MINHA CONTA"});
  // The token that came with the takeover is what the lock has to send back.
  EXPECT_NE(asked_last("/auth/lock-account").find("\"key\""), std::string::npos);
  EXPECT_FALSE(sees("CONTA ACESSADA"));

  answer("/auth/login_account", R"({"account_security_locked": true})", 403);
  types("••••", "segredo");
  taps({"ENTRAR NO JOGO >"});
  // The server would now let her in, but the screen must first offer to unlock the account.
  answer("/auth/login_account", R"({"auth_token": "secret", "player_id": "7"})");
  EXPECT_TRUE(sees("🔓 DESBLOQUEAR CONTA E ENTRAR >"));
  taps({"••••"});
  // Enter in the password field has to do the same as the unlock button, including the
  // confirmation checked below.
  app.stage.press(KEY_ENTER), app.stage.release(KEY_ENTER);
  rehearsal.play(0.4);
  EXPECT_NE(asked_last("/auth/login_account").find("\"unlock_confirmed\":true"), std::string::npos);
  EXPECT_TRUE(sees("OPÇÕES"));
  EXPECT_TRUE(account().is_signed_in());
}

TEST_F(AccountFlowTest, tells_of_a_takeover_before_it_asks_for_a_password) {
  signs_in();
  (*game)->begin();
  is_taken_over();
  EXPECT_TRUE(sees("CONTA ACESSADA"));
  taps({"NÃO, APENAS SAIR"});
  EXPECT_TRUE(sees("LOGIN"));
  taps({"VOLTAR AO MENU", "OPÇÕES"});
  // Choosing just to leave also settles the takeover, so it can't come up again later.
  EXPECT_FALSE(account().takeover());
}

// Else she'd play on without knowing that nothing is saved on the server any more.
TEST_F(AccountFlowTest, asks_once_to_sign_in_when_the_server_has_ended_the_session) {
  signs_in();
  // Earning coins is what makes the game save to the server; two seconds leave time for the
  // request and its answer.
  const auto earns = [&] {
    (*game)->services().game.add_coins(10);
    rehearsal.play(2);
  };
  // The same status 401, but from a network in between and not from the game's server. Its text is
  // what tells them apart, and it must not end the session.
  answer("/profile/sync", R"({"detail": "Entre na rede do hotel."})", 401);
  earns();
  EXPECT_FALSE(sees("ENTRAR NO JOGO >"));
  answer("/profile/sync", R"({"detail": "Entre na sua conta para continuar."})", 401);
  earns();
  EXPECT_TRUE(sees("Entre na sua conta para continuar."));
  taps({"VOLTAR AO MENU"});
  // The server refuses again, but the player has already turned the question down.
  earns();
  EXPECT_FALSE(sees("ENTRAR NO JOGO >"));
  answer("/profile/sync", "{}");
  signs_in();
  // Three gains of 10 on top of 1200 make 1230, so what was earned while the server refused isn't
  // lost.
  EXPECT_NE(asked_last("/profile/sync").find("\"coins\":1230"), std::string::npos);
}

TEST_F(AccountFlowTest, offers_the_lesson_also_to_players_who_do_not_stay_signed_in) {
  account()
      .login_account({.identifier = "Ana", .password = "segredo", .remember_me_30d = false})
      .start([](const AccountAnswer&) {});
  rehearsal.play(1);
  // The check is inside taps, which fails if the button isn't on the screen.
  taps({"INICIAR TREINO"});
}

TEST_F(AccountFlowTest, stays_at_the_sign_in_when_the_last_room_answers_late) {
  constexpr const char* FOUND = R"({"found": true, "room": {"room_id": "abc", "status": "WAITING"}})";
  // Signing in plays 4 seconds and the two taps 0.8, so an answer delayed by 5 arrives when the
  // player is back at the sign-in.
  answer("/rooms/reconnect-check", FOUND, 200, 5);
  (*game)->services().game.mark_tutorial_completed();
  signs_in();
  taps({"OPÇÕES", "TROCAR DE CONTA"});
  // Two more seconds, enough for the late answer. Should the game connect to the room after all,
  // the connection is opened, so that the mistake would show on the screen.
  for (int i = 0; i < 20; ++i, rehearsal.play(0.1))
    if (!net.peers.empty()) net.peers.back()->open();
  EXPECT_TRUE(sees("LOGIN"));
}

TEST_F(AccountFlowTest, hides_the_sign_in_at_once_when_it_has_worked) {
  (*game)->begin();
  rehearsal.play(4), taps({"AVANÇAR"});
  types("piloto@email", "Ana"), types("••••", "segredo");
  // Pressed by hand, because taps would play 0.4 seconds and skip the very frames that are to be
  // checked.
  app.stage.press("ENTRAR NO JOGO >"), app.stage.release();
  for (int frame = 0; frame < 60; ++frame) {
    rehearsal.play(1 / 60.0);
    EXPECT_FALSE(sees("ENTRAR NO JOGO >")) << frame;
  }
  EXPECT_TRUE(sees("OPÇÕES"));
}

TEST_F(AccountFlowTest, fills_the_sign_in_with_a_recovered_password_though_its_window_was_closed) {
  taps({"OPÇÕES", "TROCAR DE CONTA", "RECUPERAR SENHA"});
  types("E-mail ou Apelido da Conta", "Beto"), types("Nova Senha (mínimo", "outra1"),
      types("Confirmar Nova", "outra1");
  answer("/auth/recover-password", "{}", 200, 2);
  // The window is closed 0.4 seconds after saving, long before the answer, which takes 2.
  taps({"SALVAR NOVA SENHA", "✕"});
  rehearsal.play(2);
  EXPECT_TRUE(sees("✅ Senha redefinida com sucesso!"));
  taps({"ENTRAR NO JOGO >"});
  const std::string asked = asked_last("/auth/login_account");
  // Nothing was typed into the sign-in itself, so both name and password must have come from the
  // recovery.
  EXPECT_NE(asked.find("\"Beto\""), asked.npos) << asked;
  EXPECT_NE(asked.find("\"outra1\""), asked.npos);
}

TEST_F(AccountFlowTest, knows_at_the_sign_in_whom_the_player_has_blocked_on_another_phone) {
  // The list must be fetched by the sign-in itself, as nothing else asks for it here.
  answer("/moderation/blocks", R"({"blocks": [{"blocked_nickname": "Beto"}]})");
  signs_in();
  EXPECT_TRUE((*game)->services().social.blocks->is_blocked("Beto"));
}

TEST_F(AccountFlowTest, lets_an_old_version_do_nothing_but_fetch_the_new_one) {
  answer("/auth/login_account", R"({"message": "Versão antiga", "min_required_version": "9.0.0"})", 426);
  signs_in();
  EXPECT_TRUE(sees("Necessária: v9.0.0"));
  // Pressed without taps, which would demand that the texts be visible. Neither these nor the back
  // key may lead past the notice.
  for (const char* text : {"OPÇÕES", "JOGAR"}) app.stage.press(text), app.stage.release();
  app.stage.press(KEY_BACK), app.stage.release(KEY_BACK);
  rehearsal.play(0.3);
  EXPECT_FALSE(sees("CONTROLE DE ÁUDIO"));
  taps({"ATUALIZAR NA LOJA AGORA"});
  // Exactly one link: the presses before must not have opened the store.
  EXPECT_EQ(static_cast<ScriptedDevice&>(app.device).links.size(), 1);
}

}  // namespace
