/*
 * Plays the list of rooms against scripted replies. A test sets what an address will answer, calls
 * the entry or touches the screen, lets time pass, and then looks at the stage, the entry's status
 * and the requests that went out. Replies arrive as the rehearsal is played on, so a check made
 * before that sees what the entry says while it waits. After a granted join the test itself opens
 * the newest peer, which completes the entry.
 */
#include "menu/room_entry.h"

#include <gtest/gtest.h>

#include "app/orvalis.h"
#include "engine/net/scripted_net.h"
#include "engine/rehearsal.h"
#include "menu/rooms_browser.h"

namespace {

constexpr const char *ROOMS = "https://salas.example/api/v1/rooms",
                     *JOIN = "https://salas.example/api/v1/rooms/join";

// The list of rooms, with a scripted server.
struct RoomEntryTest : testing::Test {
  // Members are destroyed in reverse order, so the entry goes before the maps and the game it was
  // given, and the rehearsal under them all goes last.
  Rehearsal rehearsal;
  const App app = rehearsal.app();
  // The cast is unchecked: it holds only as long as the rehearsal's app carries a ScriptedNet.
  ScriptedNet& net = static_cast<ScriptedNet&>(app.net);
  std::shared_ptr<Own<Orvalis>> game;
  MapLoader maps{app.resources};
  std::shared_ptr<Own<RoomEntry>> kept;
  // Points into what kept owns, so it is good for as long as kept is.
  RoomEntry* entry = nullptr;
  int entered = 0;

  RoomEntryTest() {
    // Set before the game is made, with the same base as ROOMS and JOIN, so that its requests meet
    // the scripted replies.
    static_cast<ScriptedDevice&>(app.device).settings = {{"ORVALIS_API_URL", "https://salas.example/api/v1"}};
    game = std::make_shared<Own<Orvalis>>(app);
    kept = std::make_shared<Own<RoomEntry>>((*game)->services(), maps);
    entry = &**kept;
    app.stage.listen(entry->entered, [this](bool) { ++entered; });
    net.answer(
        "https://salas.example/api/v1/auth",
        {Reply::ARRIVED,
         200,
         R"({"auth_token": "t", "player_id": "ana", "display_name": "Ana", "email": "ana@x.com",
             "session_expires_unix": 1799000000})"});
    (*game)->services().account.login_account({.identifier = "Ana", .password = "segredo"}).start([](auto) {
    });
    // The sign-in needs time for its reply. Checking it here shows a failed one at its source and
    // not as a puzzle in some later test.
    rehearsal.play(0.2);
    EXPECT_TRUE((*game)->services().account.is_signed_in());
  }
  void opens_browser() {
    // The closure given to the stage shares ownership, so the browser lives until something else
    // is shown.
    const auto browser = std::make_shared<Own<RoomsBrowser>>((*game)->services(), *entry);
    app.stage.shows([browser] { return Part(*browser); });
    rehearsal.play(0.5);
  }
  // Runs before any member is destroyed, so nothing is left on the stage that still refers to the
  // entry.
  ~RoomEntryTest() override { app.stage.shows({}); }

  // The text in more goes in unchanged after the numbered rooms, so it has to bring its own comma,
  // and count must then be at least 1. A count of 0 gives an empty list.
  void lists(int count, const char* more = "") {
    std::string rooms;
    for (int i = 1; i <= count; ++i)
      rooms += (i > 1 ? ", " : "") + Record().set("room_number", i).set("host_nickname", "Beto").written();
    net.answer(ROOMS, {Reply::ARRIVED, 200, "{\"rooms\": [" + rooms + more + "]}"});
  }
  // Requests for the list itself don't count, as their address is shorter than JOIN.
  int joins_asked() {
    return int(std::ranges::count_if(net.asked, [](const Request& it) { return it.url.starts_with(JOIN); }));
  }
};

TEST_F(RoomEntryTest, counts_all_rooms_but_those_of_blocked_hosts) {
  // 231 rooms arrive, one of them Chato's. The screen counts the other 230, while rooms() holds no
  // more than 200 of them.
  lists(230, R"(, {"room_number": 900, "host_nickname": "Chato"})");
  (*game)->services().social.blocks->block_player("Chato");
  opens_browser();
  EXPECT_TRUE(app.stage.sees("230 SALAS ONLINE"));
  EXPECT_EQ(entry->rooms().size(), 200u);

  lists(1);
  entry->refresh();
  // No time has passed since refresh(), so this is the status before the reply.
  EXPECT_EQ(entry->status(), "⏳ Consultando salas abertas na VPS...");
  rehearsal.play(0.2);
  EXPECT_TRUE(app.stage.sees("1 SALA ONLINE"));

  net.answer(ROOMS, {Reply::ARRIVED, 503, R"({"detail": "Em manutenção."})"});
  entry->refresh();
  rehearsal.play(0.2);
  // The server's own words are shown, and the room listed before is gone.
  EXPECT_TRUE(app.stage.sees("⚠️ Em manutenção."));
  EXPECT_TRUE(app.stage.sees("Nenhuma sala aberta no momento."));
}

TEST_F(RoomEntryTest, enters_once_and_says_why_not) {
  lists(0);
  opens_browser();
  // A blank number is refused on the spot, without asking the server.
  entry->join("  ");
  EXPECT_TRUE(app.stage.sees("⚠️ Informe o número da sala (Ex: #001 ou 5)."));
  EXPECT_EQ(joins_asked(), 0);

  // The last argument holds the reply back by 1, so at 0.5 the entry is still waiting and at 1.5
  // it has the refusal.
  net.answer(JOIN, {Reply::ARRIVED, 403, R"({"detail": "Senha incorreta."})"}, 1);
  // The last two calls come while the first is under way. They must neither send another join nor
  // replace the status that names #007.
  entry->join("#007", "0000"), entry->join("8"), entry->create();
  rehearsal.play(0.5);
  EXPECT_TRUE(entry->is_entering());
  EXPECT_TRUE(app.stage.sees("⏳ Entrando na sala #007..."));
  rehearsal.play(1);
  EXPECT_TRUE(app.stage.sees("❌ Senha incorreta."));
  EXPECT_FALSE(entry->is_entering());
  EXPECT_EQ(joins_asked(), 1);

  net.answer(
      JOIN, {Reply::ARRIVED, 200, R"({"room_id": "abc", "room": {"room_id": "abc", "status": "WAITING"}})"});
  entry->join("#007", "1234");
  app.stage.shows({});  // the player closes the list
  rehearsal.play(0.2);
  // Has to stop the test here, because back() on an empty list is undefined.
  ASSERT_FALSE(net.peers.empty());
  net.peers.back()->open();
  rehearsal.play(0.2);
  EXPECT_EQ(entered, 1);
}

TEST_F(RoomEntryTest, keeps_the_menu_from_starting_anything_else_meanwhile) {
  lists(0);
  // The reply is held back by 5. After Enter the taps take 0.2 + 0.4 + 0.8 = 1.4 up to the first
  // look at the status and 1.2 more up to the second, 2.6 in all, so both fall within the wait.
  // Playing 4 more passes its end.
  net.answer(
      JOIN,
      {Reply::ARRIVED, 200, R"({"room_id": "abc", "room": {"room_id": "abc", "status": "WAITING"}})"},
      5);
  (*game)->services().game.mark_tutorial_completed();
  app.stage.shows([game = game] { return Part(*game); });
  // Every key must be on screen before it is pressed, and a missing one is named. The 0.4 gives
  // the screen time to change before the next.
  const auto taps = [this](std::initializer_list<const char*> keys) {
    for (const char* key : keys) {
      EXPECT_TRUE(app.stage.sees(key)) << key;
      app.stage.press(key), app.stage.release();
      rehearsal.play(0.4);
    }
  };
  rehearsal.play(0.4), taps({"SALAS ONLINE", "Ex: #001 ou 5"});
  app.stage.type("7"), app.stage.press(KEY_ENTER), app.stage.release(KEY_ENTER);
  rehearsal.play(0.2), taps({"FECHAR"});
  taps({"OPÇÕES", "TUTORIAL (COMO JOGAR)"});
  EXPECT_TRUE(app.stage.sees("⏳ Entrando na sala 7..."));
  taps({"VOLTAR AO MENU", "TROCAR MOBILE", "IR PARA O LOBBY"});
  EXPECT_TRUE(app.stage.sees("⏳ Entrando na sala 7..."));
  // Neither the lesson nor the lobby has opened, although both were tapped.
  EXPECT_FALSE((*game)->battle() || app.stage.sees("TROCAR MAPA"));
  rehearsal.play(4), net.peers.back()->open(), rehearsal.play(1);
  EXPECT_TRUE(app.stage.sees("TROCAR MAPA"));
}

TEST_F(RoomEntryTest, makes_no_room_with_a_rude_name) {
  lists(0);
  entry->form.name.text = "Sala da PORRA";
  entry->create();
  EXPECT_TRUE(entry->status().starts_with("🚫"));
  EXPECT_FALSE(entry->is_entering());

  // The spaces and brackets are taken off the name, and a PIN of blanks counts as none, so the
  // room is public.
  entry->form.name.text = " [Duelo] ";
  entry->form.pin.text = "   ";
  entry->form.team_size = 2;
  entry->create();
  rehearsal.play(0.1);
  ASSERT_FALSE(net.asked.empty());
  const Record asked = *Record::read(net.asked.back().body);
  EXPECT_EQ(asked.text("name"), "Duelo");
  EXPECT_EQ(asked.text("mode"), "2v2");
  // The default is true, so a request that left the flag out would fail too.
  EXPECT_FALSE(asked.flag("is_private", true));
}

// And not that he was cut off.
TEST_F(RoomEntryTest, tells_who_has_done_nothing_why_he_is_out_and_what_it_costs) {
  net.answer(JOIN, {Reply::ARRIVED, 200, R"({"room_id": "abc", "room": {"room_id": "abc"}})"});
  entry->join("#007");
  rehearsal.play(0.2);
  // He has to be in the room before the connection closes, or there would be nothing to be put out
  // of.
  net.peers.back()->open();
  rehearsal.play(0.2);
  net.peers.back()->close(4408);
  // No time is played between the close and this, so the answer is ready when the game asks what
  // became of the match.
  net.answer(
      "https://salas.example/api/v1/rooms/reconnect-check",
      {Reply::ARRIVED, 200, R"({"found": false, "abandoned": true, "match_seed": 77})"});
  app.stage.shows([game = game] { return Part(*game); });
  rehearsal.play(1);
  EXPECT_TRUE(app.stage.sees("sem atirar e saiu da partida. (-15"));
}

}  // namespace
