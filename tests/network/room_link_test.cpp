/*
 * Plays a phone's way into a room, through cuts and out again, with scripted answers and a
 * scripted socket. An answer over HTTP gives the seat, then the test opens the socket with
 * line().open(), and only then has the player entered. The tests look at where the link stands,
 * what it told its listeners, which frames it sent and how many sockets it tried. OnlineMatches
 * goes on from there into a running match, whose events are taken from the link's row.
 */
#include <gmock/gmock.h>

#include "phone.h"

namespace {

using testing::ElementsAre;
using enum RoomEvent;

// Ana's device_id is the player_id that sign_in() gets, so this phone sits in seat 0 and is the
// host. The text has no outer braces, so that with_room_7() can put other fields before it. Those
// must end with a comma.
constexpr const char* ROOM_7 = R"("room": {"room_id": "room_7", "room_number": 7, "status": "WAITING",
    "team_size": 1, "host_slot_idx": 0, "has_remote_human": true, "participants": [
    {"slot_idx": 0, "display_name": "Ana", "device_id": "7", "is_bot": false},
    {"slot_idx": 4, "display_name": "Bia", "device_id": "8", "is_bot": false}]})";

std::string with_room_7(const std::string& more = "") {
  return "{" + more + ROOM_7 + "}";
}
const std::string ROOM_7_UPDATED = R"({"event": "room_updated", "payload": )" + with_room_7() + "}";

struct RoomLinks : testing::Test {
  Phone phone;
  std::vector<std::string> told;
  Own<Listener> lobby{phone.schedule};

  void SetUp() override {
    phone.sign_in();
    // This also answers for the longer addresses below it, such as /rooms/matchmake. Tests that
    // need another answer there script that address by itself.
    phone.server_says("/rooms/", with_room_7());
    lobby->listen(phone->room->kicked, [this] { told.push_back("kicked"); });
    lobby->listen(phone->room->match_started, [this] { told.push_back("match started"); });
    lobby->listen(phone->room->rematch_ready, [this] { told.push_back("rematch"); });
    lobby->listen(phone->room->refused, [this](const std::string& why) { told.push_back(why); });
  }
  // The newest socket, which changes whenever the link tries again. There must be one already, so
  // let some time play after a wish before calling this.
  ScriptedNet::Peer& line() { return *phone.net.peers.back(); }
  // Leaves the player in room_7 with an open socket. A failed ASSERT ends only this function, not
  // the test that called it.
  void enter() {
    std::optional<RoomAnswer> got;
    phone->room->enter({}).start([&](RoomAnswer it) { got = it; });
    phone.play(0.1);
    ASSERT_FALSE(got);  // he hears nothing yet
    line().open();
    phone.play(0.1);
    ASSERT_TRUE(got && got->entered);
  }
  std::vector<std::string> said() {  // by the socket since the last time
    // Taking the frames out means that the next call tells only of newer ones. Whoever still needs
    // their text must copy heard first.
    std::vector<std::string> events;
    for (const std::string& frame : std::exchange(line().heard, {}))
      events.push_back(Record::read(frame)->text("event"));
    return events;
  }
  int leaves() { return int(phone.asked("/rooms/room_7/leave").size()); }
};

TEST_F(RoomLinks, give_the_seat_back_when_the_socket_never_opens) {
  // Nobody opens the socket, so the link has to give up by itself within the 60 seconds of
  // wait_for(). By then the server has given a seat, which would stay taken without the leave.
  const RoomAnswer answer = phone.wait_for(phone->room->enter({}));
  EXPECT_FALSE(answer.entered);
  EXPECT_EQ(phone->room->where(), RoomLink::WITH_BOTS);
  EXPECT_EQ(leaves(), 1);
}

TEST_F(RoomLinks, send_nobody_to_look_at_his_network_who_only_has_to_sign_in) {
  phone->account->logout();
  for (const RoomWish::Kind kind : {RoomWish::NEW_ROOM, RoomWish::BY_NUMBER})
    EXPECT_EQ(
        phone.wait_for(phone->room->enter({.kind = kind, .target = "7"})).refusal,
        "Entre na sua conta para continuar.");
}

TEST_F(RoomLinks, forget_a_wish_that_came_too_late) {
  phone.server_says("/rooms/matchmake", with_room_7(), 200, 2);
  // The answer takes 2 seconds, and the player leaves after 1. The seat that comes at second 2 is
  // given back once, and no socket is opened for it.
  phone->room->enter({}).start([](RoomAnswer) {});
  phone.play(1);
  phone->room->leave();
  phone.play(2);
  EXPECT_EQ(phone->room->where(), RoomLink::NOWHERE);
  EXPECT_EQ(leaves(), 1);
  EXPECT_TRUE(phone.net.peers.empty());
}

// The phone finds its network after some seconds, and the answer takes some more. If that's too late for the
// player to wait, his seat is still kept.
TEST_F(RoomLinks, lead_to_the_last_room_or_leave_it_alone) {
  // What counts is the sum, from the wish on: 0 + 1 and 4 + 1 are in time, while 4.5 + 1.5 and 0.5
  // + 5.5 make 6 seconds and are too late.
  const struct {
    Seconds wakes, answers;
    bool enters;
  } LINES[] = {{0, 1, true}, {4, 1, true}, {4.5, 1.5, false}, {0.5, 5.5, false}};
  for (const auto& it : LINES) {
    SCOPED_TRACE(it.wakes);
    phone.start(), phone.sign_in();
    // An empty Reply stands for a phone without network. The link must ask again by itself to get
    // the answer scripted below.
    phone.net.answer(std::string(SERVER) + "/rooms/reconnect-check", Reply());
    phone->room->enter({.kind = RoomWish::LAST_ROOM}).start([](RoomAnswer) {});
    phone.play(it.wakes);
    phone.server_says("/rooms/reconnect-check", with_room_7(R"("found": true, )"), 200, it.answers);
    // These are ten seconds, well past the limit, in which a socket is opened soon after it
    // appears.
    for (int i = 0; i < 100; ++i, phone.play(0.1))
      if (!phone.net.peers.empty()) line().open();
    EXPECT_EQ(phone->room->where() == RoomLink::IN_ROOM, it.enters);
    EXPECT_EQ(leaves(), 0);
  }
}

// The player opens the sign-in, say, while the room still tells of his match.
TEST_F(RoomLinks, turn_back_at_the_door_of_the_last_match) {
  phone.server_says(
      "/rooms/reconnect-check", R"({"found": true, "room": {"room_id": "room_7", "status": "PLAYING"}})");
  phone->room->enter({.kind = RoomWish::LAST_ROOM}).start([](RoomAnswer it) { EXPECT_FALSE(it.entered); });
  phone.play(0.1), line().open(), phone.play(0.1);
  EXPECT_EQ(phone->room->where(), RoomLink::IN_ROOM);
  // The socket is open, but the room hasn't yet told how the match stands. Staying away now closes
  // the link without a leave, so the seat is kept.
  phone->room->stay();
  phone.play(0.1);
  EXPECT_EQ(phone->room->where(), RoomLink::NOWHERE);
  EXPECT_EQ(leaves(), 0);
}

TEST_F(RoomLinks, lead_into_no_match_that_has_ended_meanwhile) {
  phone.server_says(
      "/rooms/reconnect-check", R"({"found": true, "room": {"room_id": "room_7", "status": "PLAYING"}})");
  std::optional<RoomAnswer> got;
  phone->room->enter({.kind = RoomWish::LAST_ROOM}).start([&](const RoomAnswer& it) { got = it; });
  phone.play(0.1), line().open();
  // The check said PLAYING, but the socket's word is newer. He enters the lobby, not a match.
  line().say(with_room_7(R"("event": "room_returned_to_lobby", )"));
  phone.play(5);
  ASSERT_TRUE(got && got->entered);
  EXPECT_FALSE(got->is_playing);
  EXPECT_THAT(told, ElementsAre("rematch"));
}

TEST_F(RoomLinks, forget_the_last_room_for_one_that_was_chosen) {
  phone->room->enter({.kind = RoomWish::LAST_ROOM}).start([](RoomAnswer) {});
  phone.play(0.5);
  phone.server_says("/rooms/join", with_room_7(), 200, 3);
  phone->room->enter({.kind = RoomWish::BY_NUMBER, .target = "7"}).start([](RoomAnswer) {});
  // The chosen room answers after 3 seconds. The 5 seconds below carry the test past the time at
  // which the first wish would have given up, which mustn't touch the new room.
  phone.play(3.2);
  line().open();
  phone.play(5);
  EXPECT_EQ(phone->room->where(), RoomLink::IN_ROOM);
  EXPECT_EQ(leaves(), 0);
}

// Here the question about the last room is still unanswered.
TEST_F(RoomLinks, make_a_new_room_without_waiting_for_the_last_one) {
  phone.net.answer(std::string(SERVER) + "/rooms/reconnect-check", Reply(), 6);
  phone->room->enter({.kind = RoomWish::LAST_ROOM}).start([](RoomAnswer it) { EXPECT_FALSE(it.entered); });
  phone.play(0.1);
  phone->room->enter({.kind = RoomWish::NEW_ROOM}).start([](RoomAnswer it) { EXPECT_TRUE(it.entered); });
  // Ten seconds are enough for the old question to fail at second 6, when the player is already in
  // his new room.
  phone.play(0.1), line().open(), phone.play(10);
  EXPECT_EQ(phone->room->where(), RoomLink::IN_ROOM);
}

// At first at once, before the room has noticed. Outside a match they then try ever more rarely, but at once
// when the game returns to the glass.
TEST_F(RoomLinks, come_back_by_themselves) {
  enter();
  EXPECT_THAT(said(), ElementsAre("join_room", "loadout_update"));
  line().close();
  EXPECT_EQ(phone->room->where(), RoomLink::CUT_OFF);
  // The first try came at once, so this already closes the second socket. A second later there's a
  // third.
  line().close(), phone.play(1);
  EXPECT_FALSE(line().left);
  for (int seconds = 0; seconds < 600; ++seconds) {
    phone.play(1);
    // A socket that has left isn't closed again while the link waits for its next try.
    if (!line().left) line().close();
  }
  const size_t tries = phone.net.peers.size();
  // Ten minutes of tries at a steady pace of one a second would make hundreds.
  EXPECT_LT(tries, 25u);
  phone.device.background(false);
  // The new socket is there without any time being played.
  EXPECT_EQ(phone.net.peers.size(), tries + 1);
  line().open();
  EXPECT_EQ(phone->room->where(), RoomLink::IN_ROOM);
  EXPECT_THAT(said(), ElementsAre("join_room", "loadout_update"));

  phone->game->begin_match();
  line().close();
  for (int seconds = 0; seconds < 35; ++seconds) {
    phone.play(1);
    if (!line().left) line().close();
  }
  // One socket came when the game returned, so at least eight more must come in these 35 seconds,
  // about one every four. In a match the waits don't grow as they do outside.
  EXPECT_GE(phone.net.peers.size(), tries + 9);
  line().close(4404);
}

// Otherwise all phones that a busy server sends away would be back at once, and keep it busy.
TEST_F(RoomLinks, take_their_time_when_too_many_come) {
  enter();
  // A hundred rounds of 0.2 seconds make 20 seconds. Coming back at once after each goodbye would
  // take about a hundred sockets. The line is opened in between, and even that mustn't make the
  // link hasty again.
  for (int times = 0; times < 100; ++times) {
    line().close(Goodbye::TOO_MUCH, "too many are coming");
    phone.play(0.1);
    line().open();
    phone.play(0.1);
  }
  EXPECT_LT(phone.net.peers.size(), 8u);
  // The wait has a limit too: after 4 more seconds there must be a socket to open.
  phone.play(4);
  line().open();
  EXPECT_EQ(phone->room->where(), RoomLink::IN_ROOM);
}

TEST_F(RoomLinks, do_not_wait_long_for_an_answer_that_got_lost) {
  enter();
  phone->game->begin_match();
  line().close();
  phone.play(9);  // in a tunnel: nobody answers, and nobody refuses
  // The closed one and three tries. An unanswered try has to be given up after a few seconds, or
  // the link would hang on the first.
  EXPECT_EQ(phone.net.peers.size(), 4u);
  line().open();
  EXPECT_EQ(phone->room->where(), RoomLink::IN_ROOM);
}

TEST_F(RoomLinks, end_when_the_server_has_no_seat_any_more) {
  enter();
  line().close();
  // The first close leads to a new try at once, and this one refuses it with 4404. That ends the
  // link for good: after 100 seconds there are still two sockets.
  line().close(4404);
  EXPECT_EQ(phone->room->where(), RoomLink::NOWHERE);
  phone.play(100);
  EXPECT_EQ(phone.net.peers.size(), 2u);

  for (const bool is_among_bots : {false, true}) {  // with them he plays on
    enter();
    phone->game->begin_match();
    // Set after begin_match(), as it decides what a lost seat means. In a match of the room he's
    // told farewell, among bots he hears nothing.
    phone->game->next_match.is_online_room_match = !is_among_bots;
    line().close(4404);
    EXPECT_EQ(phone->room->take_farewell().empty(), is_among_bots);
  }
}

TEST_F(RoomLinks, do_not_follow_a_room_that_threw_the_player_out) {
  enter();
  // The target is the player_id and the email of sign_in(), joined by an underscore. The message
  // also carries the room with his seat still in it, which mustn't take him back in.
  line().say(
      std::string(R"({"event": "player_kicked", "payload": {"target_player_id": "7_ana@x.com", )") + ROOM_7 +
      "}}");
  EXPECT_EQ(phone->room->where(), RoomLink::NOWHERE);
  EXPECT_EQ(phone->game->profile().active_online_room_id, "");
  EXPECT_FALSE(phone->game->next_match.is_online_room_match);
  EXPECT_THAT(told, ElementsAre("kicked"));
  EXPECT_EQ(phone->room->take_farewell(), "⚠️ O líder da sala expulsou você.");
}

TEST_F(RoomLinks, tell_an_abandon_again_until_somebody_hears_it) {
  enter();
  // With a 503 nobody has heard the leave, so the link has to remember it beyond the end of the
  // match.
  phone.server_says("/rooms/room_7/leave", "", 503);
  phone->game->begin_match();
  line().close();
  phone->room->abandon();
  phone->game->end_match();
  phone.play(1);
  EXPECT_EQ(leaves(), 1);
  // Asking for the last room first repeats the leave. As long as that fails, the wish is refused
  // and the server isn't asked about the room.
  EXPECT_FALSE(phone.wait_for(phone->room->enter({.kind = RoomWish::LAST_ROOM})).entered);
  EXPECT_GT(leaves(), 1);
  EXPECT_TRUE(phone.asked("/rooms/reconnect-check").empty());  // it would lead him back

  phone.server_says("/rooms/room_7/leave", "{}");
  // The leave is heard now, but the server still names room_7. A room he has abandoned isn't
  // entered even then.
  phone.server_says("/rooms/reconnect-check", with_room_7(R"("found": true, )"));
  EXPECT_FALSE(phone.wait_for(phone->room->enter({.kind = RoomWish::LAST_ROOM})).entered);
  EXPECT_EQ(phone->room->where(), RoomLink::NOWHERE);
}

TEST_F(RoomLinks, take_the_penalty_of_whoever_stayed_away_once) {
  phone->game->add_trophies(50);
  lobby->listen(phone->room->penalty(), [this] { told.push_back("penalty"); });
  phone.server_says("/rooms/reconnect-check", R"({"found": false, "abandoned": true, "match_seed": 77})");
  // The server gives the same answer both times, but the penalty for that match is taken once: 50
  // trophies become 35, not 20.
  for (int times = 0; times < 2; ++times) phone.wait_for(phone->room->enter({.kind = RoomWish::LAST_ROOM}));
  EXPECT_THAT(told, ElementsAre("penalty"));
  EXPECT_EQ(phone->game->trophies(), 35);
}

TEST_F(RoomLinks, let_nobody_else_pay_for_whoever_stayed_away) {
  phone.server_says(
      "/rooms/reconnect-check", R"({"found": false, "abandoned": true, "match_seed": 77})", 200, 3);
  // Ana asks, and the answer comes 3 seconds later, when Bia has signed in on the same phone. Her
  // 50 trophies must stay as they are.
  phone->room->enter({.kind = RoomWish::LAST_ROOM}).start([](RoomAnswer) {});
  phone.play(0.1);
  phone.server_says(
      "/auth/login_account", R"({"auth_token": "other", "player_id": "8", "display_name": "Bia"})");
  phone.wait_for(phone->account->login_account({.identifier = "Bia", .password = "123456"}));
  phone->game->add_trophies(50);
  phone.play(5);
  EXPECT_EQ(phone->game->trophies(), 50);
}

TEST_F(RoomLinks, tell_a_new_hat_wherever_it_was_chosen) {
  enter();
  // Throws away the frames of entering, so that only the hat's are seen below.
  said();
  phone->game->select_character("energy_monk");
  phone.play(0.1);
  // Coins change the profile too, but nothing that the room shows, so no second loadout_update may
  // follow.
  phone->game->add_coins(5);
  EXPECT_THAT(said(), ElementsAre("loadout_update"));
  line().say(ROOM_7_UPDATED);  // which is older
  EXPECT_EQ(phone->game->profile().selected_character, MobileId("energy_monk"));
  EXPECT_EQ(phone->game->next_match.local_player().character_id, MobileId("energy_monk"));
}

// For a few seconds, the room's news may be older than that. Then they count.
TEST_F(RoomLinks, hold_what_was_chosen_while_the_room_was_looked_for) {
  phone.server_says("/rooms/matchmake", with_room_7(), 200, 2);
  phone->room->enter({}).start([](RoomAnswer) {});
  // What is chosen before there's a socket waits, and leaves as a single loadout_update when the
  // line opens.
  phone.play(1);
  phone->game->select_character("energy_monk");
  phone->room->choose({.team_size = 3});
  phone->room->choose({.team_size = 2});
  phone.play(1.1);
  line().open();
  EXPECT_THAT(said(), ElementsAre("join_room", "loadout_update"));
  line().say(ROOM_7_UPDATED);
  // The room still says 1, but his choice of 2 holds. After 4 more seconds the same message
  // counts.
  EXPECT_EQ(phone->game->next_match.match_team_size, 2);
  phone.play(4);
  line().say(ROOM_7_UPDATED);
  EXPECT_EQ(phone->game->next_match.match_team_size, 1);
}

// Some servers never answer. Others return to each what he has said, at any time.
TEST_F(RoomLinks, hold_what_was_chosen_last_though_only_an_echo_comes) {
  enter();
  said();
  for (const int size : {3, 2}) phone->room->choose({.team_size = size});
  // Long enough for the few seconds of holding to pass, so only the recognised echo can protect
  // the choice.
  phone.play(10);
  // The first echo says 3, which is older than his 2. Taking the frames out also lets the check
  // below see that an echo is answered with nothing, or the two sides would go on forever.
  for (const std::string& word : std::exchange(line().heard, {})) {
    line().say(word);
    EXPECT_EQ(phone->game->next_match.match_team_size, 2);
  }
  EXPECT_THAT(said(), ElementsAre());
}

TEST_F(RoomLinks, say_once_more_what_nobody_may_have_heard_as_the_line_broke) {
  enter();
  phone->room->choose({.map = "mapa_04"});
  // The frame with the map may have been lost with the line. So it goes out again after the
  // return, but only once, as the next ten quiet seconds show.
  line().close(), phone.play(10), line().open();
  EXPECT_EQ(Record::read(line().heard.back())->record("payload").text("map_id"), "mapa_04");
  EXPECT_THAT(said(), ElementsAre("join_room", "loadout_update"));
  phone.play(10);
  EXPECT_THAT(said(), ElementsAre());
}

TEST_F(RoomLinks, forget_what_only_the_host_may_choose_when_he_no_longer_is) {
  enter();
  phone->room->choose({.map = "mapa_04"});
  // Seat 4 becomes host, and the choice is forgotten. When seat 0 is host again, the old mapa_04
  // mustn't come back over the room's mapa_02.
  for (const char* host : {"4", "0"}) {
    line().say(
        std::string(R"({"event": "room_updated", "payload": {"map_id": "mapa_02", "host_slot_idx": )") +
        host + "}}");
    EXPECT_EQ(phone->game->next_match.selected_map, "mapa_02");
  }
}

// Also if he has led the match for a host who was cut off, and is back.
TEST_F(RoomLinks, begin_a_rematch_unready_but_dressed) {
  enter();
  for (const char* host : {"4", "0"}) {
    line().say(
        std::string(R"({"event": "room_updated", "payload": {"host_slot_idx": )") + host +
        R"(, "participants": [
        {"slot_idx": 0, "display_name": "Ana", "device_id": "7", "is_bot": false, "is_ready": true},
        {"slot_idx": 4, "display_name": "Bia", "device_id": "8", "is_bot": false}]}})");
    phone->game->select_character("toy_soldier");
    // Stands between two choices of a character: the ready sign that the room has just given is
    // dropped, while the later choice still goes out.
    phone->room->send(RETURN_TO_LOBBY);
    phone->game->select_character("energy_monk");
    phone.play(0.1);
    const Record told = Record::read(line().heard.back())->record("payload");
    // The default is true, so a frame that leaves the field out fails here as well.
    EXPECT_FALSE(told.flag("is_ready", true)) << host;
    EXPECT_EQ(told.text("character_id"), "energy_monk");
  }
}

TEST_F(RoomLinks, keep_what_the_room_has_said_since_it_was_asked) {
  enter();
  // This answer comes a second later and knows nothing of Bia being ready. The socket tells that
  // after half a second, and the older answer mustn't undo it.
  phone.server_says("/rooms/room_7/rematch", with_room_7(), 200, 1);
  phone->room->send(RETURN_TO_LOBBY);
  phone.play(0.5);
  line().say(R"({"event": "room_updated", "payload": {"participants": [
      {"slot_idx": 4, "display_name": "Bia", "device_id": "8", "is_bot": false, "is_ready": true}]}})");
  phone.play(1);
  EXPECT_THAT(told, ElementsAre("rematch"));
  EXPECT_TRUE(phone->game->next_match.seats[Seat{4}].is_ready);
}

// The host chooses the places, so nobody depends on computing the same ones.
TEST_F(RoomLinks, begin_a_match_with_all_that_the_others_need) {
  enter();
  // Two seats a side need four places.
  phone->game->next_match.match_team_size = 2;
  std::set<std::string> drawn;
  for (const char* seed :
       {R"({"match_seed": 5})", R"({"match_seed": 5})", R"({"match_seed": 0, "wind_seed": 5})"}) {
    phone->room->send(START_MATCH, *Record::read(seed));
    const Record start = Record::read(line().heard.back())->record("payload");
    EXPECT_EQ(start.numbers("spawn_x_list"), phone->game->next_match.online_spawn_x_list);
    EXPECT_EQ(start.numbers("spawn_x_list").size(), 4u);
    EXPECT_EQ(start.text("map_id"), phone->game->next_match.selected_map);
    drawn.insert(start.value("spawn_x_list").written());
  }
  // Both seeds of 5 give the same places. The third draws others, although its wind_seed is 5, so
  // that field doesn't stand in for a match_seed of 0.
  EXPECT_EQ(drawn.size(), 2u);  // a seed of 0 means chance
}

TEST_F(RoomLinks, say_in_plain_words_why_something_was_refused) {
  enter();
  // Three ways to refuse: a known code gets its own sentence, a reason in plain words is passed
  // on, and without either the event itself decides.
  for (const char* frame :
       {R"({"event": "switch_team_denied", "payload": {"message": "TEAM_FULL"}})",
        R"({"event": "team_switch_denied", "payload": {"reason": "Agora não"}})",
        R"({"event": "match_start_rejected"})"})
    line().say(frame);
  EXPECT_THAT(
      told,
      ElementsAre("⚠️ Time oposto já está completo!", "⚠️ Agora não", "⚠️ Partida recusada pelo servidor."));
}

// A match in a room

std::string frame(const std::string& event, const std::string& payload, int at) {
  // The payload is put in as it is, so it must be valid JSON. The row tells repeats from news by
  // the time given here.
  return R"({"event": ")" + event + R"(", "room_id": "room_7", "payload": )" + payload +
         R"(, "timestamp_ms": )" + std::to_string(at) + "}";
}

struct OnlineMatches : RoomLinks {
  // With keeps_row the room itself sends the first turn and repeats events after a cut. Without it
  // the link has to make do with what match_started says.
  void begin(bool keeps_row) {
    enter();
    line().say(frame(
        "match_started",
        std::string(R"({"match_seed": 5, "map_id": "mapa_02", "team_size": 1, "spawn_x_list": [300, 2000],
            "active_slot_idx": 4, "keeps_row": )") +
            (keeps_row ? "true}" : "false}"),
        1));
    phone->game->begin_match();
  }
  std::vector<RoomEvent> take_all() {
    std::vector<RoomEvent> events;
    while (const auto event = phone->room->row().next_event()) events.push_back(event->event);
    return events;
  }
};

TEST_F(OnlineMatches, go_on_after_a_cut_as_if_there_had_been_none) {
  begin(true);
  EXPECT_THAT(told, ElementsAre("match started"));
  EXPECT_EQ(phone->game->next_match.selected_map, "mapa_02");
  EXPECT_EQ(phone->game->next_match.online_spawn_x_list, (std::vector<double>{300, 2000}));
  EXPECT_THAT(take_all(), ElementsAre());  // the first turn comes as all others do
  line().say(frame("turn_changed", R"({"next_slot_idx": 0, "turn_number": 1})", 10));
  EXPECT_THAT(take_all(), ElementsAre(TURN_CHANGED));
  said();

  line().close();
  // Said into a dead line, so the row holds it. After the return only join_room goes out, and the
  // shot waits until the snapshot shows that its turn still runs.
  phone->room->send(SHOT_FIRED, Record().set("shooter_slot", 0));
  line().open();
  EXPECT_THAT(said(), ElementsAre("join_room"));
  // The room tells of the start again. It's the same match, so listeners mustn't hear of a second
  // one.
  line().say(frame("match_started", R"({"match_seed": 5, "keeps_row": true})", 1));
  line().say(frame("match_snapshot", R"({"turn_number": 1})", 10));
  // A copy, as said() empties heard and the shot's own text is needed for its echo.
  const std::vector<std::string> again = line().heard;
  EXPECT_THAT(said(), ElementsAre("shot_fired"));
  line().say(frame("turn_changed", R"({"next_slot_idx": 0, "turn_number": 1})", 10));
  line().say(again.at(0));  // it comes back, as to all others
  EXPECT_THAT(take_all(), ElementsAre());
  EXPECT_THAT(told, ElementsAre("match started"));
}

TEST_F(OnlineMatches, go_on_from_a_snapshot_when_more_waits_than_a_phone_can_hold) {
  begin(true);
  const std::string long_item = R"({"turn_number": 1, "item_id": ")" + std::string(900'000, 'x') + "\"}";
  // Held by itself, because the link may open a new socket during the loop, and line() would then
  // be that one.
  const std::shared_ptr<ScriptedNet::Peer> first_line = phone.net.peers.back();
  // Ten events of 900,000 letters make about 9 MB. The link lets them go and comes back through a
  // new socket, where the snapshot replaces them.
  for (int at = 10; at < 20; ++at) first_line->say(frame("item_used", long_item, at));
  EXPECT_THAT(take_all(), ElementsAre());
  line().open();
  line().say(frame("match_snapshot", R"({"turn_number": 1})", 30));
  line().say(frame("turn_changed", R"({"next_slot_idx": 0, "turn_number": 1})", 30));
  EXPECT_THAT(take_all(), ElementsAre(MATCH_SNAPSHOT, TURN_CHANGED));
}

TEST_F(OnlineMatches, work_on_a_server_that_knows_nothing_of_rows) {
  begin(false);
  // The first turn is made from match_started, as such a server won't send one.
  EXPECT_THAT(take_all(), ElementsAre(TURN_CHANGED));
  phone->room->send(SHOT_RESOLUTION, Record().set("shooter_slot", 0));
  // This server sends a player's words back to him, and the game still may take the result only
  // once.
  const std::string echo = line().heard.back();
  line().say(echo);
  EXPECT_THAT(take_all(), ElementsAre(SHOT_RESOLUTION));  // once
  // These have neither a payload nor a timestamp, and their fields lie beside the type. Both count
  // as turns, so without a time they aren't taken for repeats of each other.
  for (const char* at_no_time :
       {R"({"type": "turn_end", "next_slot_idx": 4})",
        R"({"type": "remote_turn_ended", "next_slot_idx": 4})"})
    line().say(at_no_time);
  EXPECT_THAT(take_all(), ElementsAre(TURN_CHANGED, TURN_CHANGED));
}

TEST_F(OnlineMatches, tell_at_once_who_is_gone) {
  begin(true);
  std::vector<RoomEvent> heard;
  // This signal comes as the frame arrives, while the row keeps its events until the game asks.
  lobby->listen(phone->room->heard, [&](RoomEvent event, const Record&) { heard.push_back(event); });
  // It names no seat, so Bia is found by her name. A name that nobody has is passed over without a
  // signal.
  line().say(frame("player_disconnected", R"({"display_name": "Bia", "disconnect_number": 1})", 10));
  EXPECT_TRUE(phone->room->attendance().missing.has(Seat{4}));
  line().say(frame("player_disconnected", R"({"display_name": "Nobody"})", 10));  // nobody has that name
  line().say(frame("player_abandoned", R"({"slot_idx": 4, "turn_number": 1})", 11));
  line().say(frame("aim_update", R"({"slot_idx": 0})", 12));  // his own
  EXPECT_THAT(heard, ElementsAre(PLAYER_DISCONNECTED, PLAYER_ABANDONED));
  // Her seat moves from missing to gone, so it's never in both.
  EXPECT_TRUE(phone->room->attendance().gone.has(Seat{4}));
  EXPECT_TRUE(phone->room->attendance().missing.empty());
  // A disconnected player may return, so that is only signalled. The abandon is part of the match
  // and goes through the row as well.
  EXPECT_THAT(take_all(), ElementsAre(PLAYER_ABANDONED));
}

}  // namespace
