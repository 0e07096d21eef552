/*
 * Checks how rooms are found, entered, shared, kept and closed. Tests on Gathering run whole games
 * of several guests over a network that can be cut, and wait until all phones show the same room.
 * Tests on RoomServer leave out phones and network: they ask the routes directly, open lines by
 * hand and move the clock themselves, which lets hundreds of players or many minutes pass quickly.
 * Most of these are about fairness among strangers: who is led to whom, who is kept out, and for
 * how long.
 */
#include <gtest/gtest.h>

#include "server/full_room.h"
#include "server/meeting.h"

namespace {

// What a player sees of the room: who sits where, and who is the host.
std::string seen_by(Guest& guest) {
  // Gives the host's seat and then the eight seats in order, with "-" for a bot. "4: - - - - Bia
  // Caio - -" means that Bia in seat 4 is the host, and Caio sits next to her in the second team,
  // whose seats are 4 to 7.
  const NextMatch& match = guest->game->next_match;
  std::string all = std::to_string(int(match.room_host_slot_idx)) + ":";
  for (const RosterEntry& entry : match.seats) all += entry.is_bot ? " -" : " " + entry.nickname;
  return all;
}

// All rooms of the server, without network and phones: a test says what each player asks and sends.
struct RoomServer {
  // The rooms are made from the schedule and the random numbers, so both have to be declared above
  // them: members are built in this order.
  Schedule schedule;
  Random random{1};
  const Own<Rooms> rooms{schedule, random};

  using Line = std::shared_ptr<FullRoom::Line>;
  struct Entered {
    std::string room;  // empty: refused
    // There is a line even after a refusal, but then it was opened for an empty room id.
    Line line;
  };
  ServerAnswer ask(Route way, const Player& player, const Record& wish = {}, const std::string& room = "") {
    return rooms->answer(way, room, wish, player, "1.0");
  }
  // Does what a phone does in two steps: it asks for a seat, then opens a line to the room in the
  // answer. A test that wants a seated player without a connection calls ask() alone.
  Entered enter(Route way, const Player& player, const Record& wish = {}, bool is_ready = false) {
    const std::string room = ask(way, player, wish).record.text("room_id");
    const Entered entered = {room, connect(player, room)};
    if (is_ready) say(entered.line, "loadout_update");
    return entered;
  }
  Line connect(const Player& player, const std::string& room) {
    const Line line = std::make_shared<FullRoom::Line>();
    rooms->came(line, player, room);
    return line;
  }
  // Each event carries is_ready, whatever it is, but neither a seat nor a time stamp. Tests that
  // need those write to the rooms themselves.
  void say(const Line& line, const char* event) {
    rooms->said(line, Record().set("event", event).set("is_ready", true).written());
  }
  // Counts whole seconds. For shorter moments, tests advance the schedule directly.
  void wait(int seconds) {
    for (; seconds > 0; --seconds) schedule.advance(1);
  }
};

struct Gathering : testing::Test {
  Meeting meeting;
  // These are the guests whose phones all_see() compares. Whoever has left or is cut off must be
  // taken out first, or the wait would fail because of his old view. The meeting owns the guests
  // and this holds just pointers, so references to them stay good after an erase.
  std::vector<Guest*> guests;

  Guest& come(const std::string& name) { return *guests.emplace_back(&meeting.guest(name)); }
  // Waits until every phone in guests shows this room. If that doesn't happen, it notes what each
  // of them shows instead, and returns false, so that the caller's EXPECT gives the line of the
  // test.
  bool all_see(const std::string& room) {
    const bool do_they = meeting.until(
        [&] { return std::ranges::all_of(guests, [&](Guest* it) { return seen_by(*it) == room; }); });
    for (Guest* it : guests)
      if (!do_they) ADD_FAILURE() << seen_by(*it) << " instead of " << room;
    return do_they;
  }
};

TEST_F(Gathering, all_see_the_same_room) {
  Guest &ana = come("Ana"), &bia = come("Bia"), &caio = come("Caio");
  ana->game->next_match.match_team_size = bia->game->next_match.match_team_size = 2;
  EXPECT_TRUE(meeting.answer(ana->room->enter({})).entered);
  EXPECT_EQ(ana->room->where(), RoomLink::IN_ROOM);
  EXPECT_TRUE(meeting.answer(bia->room->enter({})).entered);
  // Caio has set no team size. He comes by the number of Ana's room, written with "#" as players
  // see it.
  const std::string number = "#" + std::to_string(ana->game->next_match.active_room_number);
  EXPECT_TRUE(meeting.answer(caio->room->enter({.kind = RoomWish::BY_NUMBER, .target = number})).entered);
  EXPECT_TRUE(all_see("0: Ana Caio - - Bia - - -"));
  EXPECT_TRUE(bia->game->next_match.is_online_room_match);

  // Teams are filled in turns, so Ana has seat 0, Bia 4 and Caio 1. He now moves to the first free
  // seat of the other team, which is 5.
  caio->room->send(RoomEvent::SWITCH_TEAM);
  EXPECT_TRUE(all_see("0: Ana - - - Bia Caio - -"));
  ana->room->leave();
  guests.erase(guests.begin());
  // The host's part goes to a person, not to the bot that now has seat 0.
  EXPECT_TRUE(all_see("4: - - - - Bia Caio - -"));

  for (const char* anybody : {"cai", "5"})  // a part of a name, or a seat where a bot may have been until now
    bia->room->send(RoomEvent::KICK_PLAYER, Record().set("target_player_id", anybody));
  meeting.play(0.5);
  EXPECT_EQ(caio->room->where(), RoomLink::IN_ROOM);
  // The whole name is enough, in small letters too, while "cai" above hit nobody.
  bia->room->send(RoomEvent::KICK_PLAYER, Record().set("target_player_id", "caio"));
  EXPECT_TRUE(meeting.until([&] { return caio->room->where() == RoomLink::NOWHERE; }));
  guests.pop_back();
  EXPECT_TRUE(all_see("4: - - - - Bia - - -"));
}

TEST_F(Gathering, a_killed_game_finds_its_seat_for_a_while) {
  Guest &ana = come("Ana"), &bia = come("Bia");
  meeting.answer(ana->room->enter({}));
  meeting.answer(bia->room->enter({}));
  ASSERT_TRUE(all_see("0: Ana - - - Bia - - -"));
  ana.kill_game();
  guests.erase(guests.begin());
  meeting.play(5);
  EXPECT_TRUE(all_see("4: Ana - - - Bia - - -"));  // somebody has to be the host
  ana.start_game();
  // Her game has forgotten everything, but the server still keeps her seat after 5 s. With it she
  // gets back the host's part, so the view begins with 0 again.
  EXPECT_TRUE(meeting.answer(ana->room->enter({.kind = RoomWish::LAST_ROOM})).entered);
  guests.push_back(&ana);
  EXPECT_TRUE(all_see("0: Ana - - - Bia - - -"));

  ana.kill_game();
  guests.pop_back();
  // After 46 s, the seat has gone to a bot, and there is no last room to go back to.
  meeting.play(46);
  EXPECT_TRUE(all_see("4: - - - - Bia - - -"));
  ana.start_game();
  EXPECT_FALSE(meeting.answer(ana->room->enter({.kind = RoomWish::LAST_ROOM})).entered);
}

TEST_F(Gathering, a_lost_connection_comes_back_by_itself) {
  Guest &ana = come("Ana"), &bia = come("Bia");
  meeting.answer(ana->room->enter({}));
  meeting.answer(bia->room->enter({}));
  ana.net.cut();
  EXPECT_EQ(ana->room->where(), RoomLink::CUT_OFF);
  // Six seconds are enough for Bia to become host, but too few for Ana to lose her seat.
  meeting.play(6);
  EXPECT_TRUE(bia->game->next_match.is_local_player_room_host());
  bia->room->send(RoomEvent::KICK_PLAYER, Record().set("target_player_id", "ana"));  // in vain: it's Ana's
  ana.net.mend();
  EXPECT_TRUE(meeting.until([&] { return ana->room->where() == RoomLink::IN_ROOM; }));
  EXPECT_TRUE(all_see("0: Ana - - - Bia - - -"));

  ana.net.cut();  // for so long that a bot has her seat
  meeting.play(46);
  ana.net.mend();
  // The phone comes back on its own, learns that its seat is gone, and gives up instead of trying
  // on and on.
  EXPECT_TRUE(meeting.until([&] { return ana->room->where() == RoomLink::NOWHERE; }));
}

TEST_F(Gathering, seven_agree_whatever_happens_to_some_of_them) {
  for (const char* name : {"Ana", "Bia", "Caio", "Davi", "Enzo", "Fabi", "Gil"}) {
    Guest& guest = come(name);
    guest->game->next_match.match_team_size = 4;
    EXPECT_TRUE(meeting.answer(guest->room->enter({})).entered);
  }
  // They came in the order of the alphabet and were seated in turns: Ana 0, Bia 4, Caio 1, Davi 5,
  // Enzo 2, Fabi 6, Gil 3. That leaves seat 7 for Gil's move.
  EXPECT_TRUE(all_see("0: Ana Caio Enzo Gil Bia Davi Fabi -"));
  // Taken now, because the erases below shift the places in the vector.
  Guest &ana = *guests[0], &caio = *guests[2], &davi = *guests[3], &gil = *guests[6];
  gil->room->send(RoomEvent::SWITCH_TEAM);
  EXPECT_TRUE(all_see("0: Ana Caio Enzo - Bia Davi Fabi Gil"));
  ana->room->send(RoomEvent::KICK_PLAYER, Record().set("target_player_id", "enzo"));
  guests.erase(guests.begin() + 4);
  EXPECT_TRUE(all_see("0: Ana Caio - - Bia Davi Fabi Gil"));

  // Both are cut off together. Caio is back after 20 s and keeps seat 1. Davi stays away for 20 +
  // 30 = 50 s and loses seat 5.
  caio.net.cut(), davi.net.cut();
  meeting.play(20);
  caio.net.mend();
  std::erase(guests, &davi);
  meeting.play(30);
  EXPECT_TRUE(all_see("0: Ana Caio - - Bia - Fabi Gil"));
  ana.kill_game();
  std::erase(guests, &ana);
  meeting.play(46);
  // Ana's seat has passed to a bot as well, and Caio in seat 1 is the next person who can be host.
  EXPECT_TRUE(all_see("1: - Caio - - Bia - Fabi Gil"));
}

TEST_F(Gathering, a_newcomer_meets_whoever_has_risen_here_at_his_new_level) {
  Guest &ana = come("Ana"), &bia = come("Bia");
  meeting.answer(ana->room->enter({}));
  ana->room->send(RoomEvent::START_MATCH);
  meeting.play(1);
  // She rises after she has entered, so the level that the room learned at that time is out of
  // date. Bia comes later still and has to see the new one, 4.
  ana->game->apply_xp_delta_with_demotion(840);
  ana->room->send(RoomEvent::RETURN_TO_LOBBY);
  meeting.play(1);
  meeting.answer(bia->room->enter({}));
  ASSERT_TRUE(all_see("0: Ana - - - Bia - - -"));
  EXPECT_EQ(bia->game->next_match.seats[Seat{0}].level, 4);
}

TEST_F(Gathering, a_newcomer_shares_his_name_with_no_bot) {
  Guest& ana = come("Ana");
  meeting.answer(ana->room->enter({}));
  // The newcomer takes the name of a bot that already sits in seat 7. He gets seat 4, and the bot
  // has to give up the name: the count below finds it once.
  const std::string name = ana->game->next_match.seats[Seat{7}].nickname;
  Guest& newcomer = come(name);
  meeting.answer(newcomer->room->enter({}));
  ASSERT_TRUE(all_see("0: Ana - - - " + name + " - - -"));
  EXPECT_EQ(std::ranges::count(ana->game->next_match.seats, name, &RosterEntry::nickname), 1);
}

TEST_F(Gathering, whoever_comes_from_an_old_room_is_heard_in_a_new_one) {
  Guest& ana = come("Ana");
  meeting.answer(ana->room->enter({}));
  meeting.play(60);
  ana->room->choose({.team_size = 2});
  meeting.play(1);
  ana->room->leave();
  ASSERT_TRUE(meeting.answer(ana->room->enter({.kind = RoomWish::NEW_ROOM})).entered);
  ana->room->send(RoomEvent::START_MATCH);
  // The start has no keys until the server's answer is there. It comes only if the event was taken
  // in the new room, after a long minute in the old one.
  EXPECT_TRUE(meeting.until([&] { return !ana->room->match_start().keys().empty(); }));
}

TEST_F(Gathering, nobody_is_led_back_to_a_host_who_never_begins) {
  Guest &idle = come("Ana"), &bia = come("Bia"), &caio = come("Caio");
  for (Guest* it : {&idle, &bia, &caio}) EXPECT_TRUE(meeting.answer((*it)->room->enter({})).entered);
  bia->room->choose({.is_ready = true});
  // Bia was ready for 15 s, and Ana began nothing. So the next quick match leads her to Caio, not
  // back to Ana.
  meeting.play(15);
  bia->room->leave();
  meeting.play(0.1);
  EXPECT_TRUE(meeting.answer(bia->room->enter({})).entered);
  EXPECT_EQ(bia->game->next_match.active_room_number, caio->game->next_match.active_room_number);

  bia.net.cut();  // for so long that a bot has her seat
  meeting.play(50);
  bia.net.mend();
  EXPECT_TRUE(meeting.until([&] { return bia->room->where() == RoomLink::NOWHERE; }));
  const RoomWish back = {.kind = RoomWish::BY_NUMBER, .target = caio->room->room_id()};
  // To lose a seat by a broken connection isn't to be thrown out, so she may come back by the
  // room's id.
  EXPECT_TRUE(meeting.answer(bia->room->enter(back)).entered);
}

// Ana has told her friends the PIN in another app. Then her battery was empty.
TEST(Rooms, wait_for_their_owner_as_long_as_friends_would) {
  RoomServer server;
  // The third field is the address from which somebody plays. Many rules below count by it, so
  // players who should pass for strangers get different ones.
  const Player ana = {"a", "Ana", "here"}, bia = {"b", "Bia", "there"};
  // One record does for both ways: "pin" is for whoever opens the room, "room_target" and
  // "password" are for whoever joins it.
  const Record pin = Record().set("pin", "4711").set("room_target", "1").set("password", "4711");
  // Ana's line ends at once, so the room has to last for 400 s without anybody connected.
  server.rooms->left(server.enter(Route::CREATE_ROOM, ana, pin).line);
  server.wait(400);
  const auto [room, line] = server.enter(Route::JOIN_ROOM, bia, pin);
  EXPECT_FALSE(room.empty());
  // Asks for a start and reads the last frame, which holds either the start or a refusal. Sixty
  // seconds after Bia has come, the owner is still waited for. After 60 + 60 = 120 s, Bia can
  // begin without her.
  const auto begins = [&] {
    server.say(line, "start_match");
    return line->frames.back().find("match_started") != std::string::npos;
  };
  server.wait(60);
  EXPECT_FALSE(begins());
  server.wait(60);
  EXPECT_TRUE(begins());
}

TEST_F(Gathering, nobody_comes_into_a_private_room_without_its_pin) {
  Guest &ana = come("Ana"), &bia = come("Bia");
  EXPECT_TRUE(
      meeting.answer(ana->room->enter({.kind = RoomWish::NEW_ROOM, .name = "Nossa", .pin = "4711"})).entered);
  const RoomList list = meeting.answer(bia->room->list_open_rooms());
  ASSERT_EQ(list.rooms.size(), 1u);
  EXPECT_TRUE(list.rooms[0].is_private);
  const std::string id = list.rooms[0].room_id;
  // One without a PIN, one with a single wrong digit: both get the same refusal.
  for (const char* pin : {"", "4712"})
    EXPECT_EQ(
        meeting.answer(bia->room->enter({.kind = RoomWish::BY_NUMBER, .target = id, .pin = pin})).refusal,
        "A senha da sala está errada.");
  // A quick match doesn't lead into Ana's private room, though it has a free seat, but to another
  // one.
  EXPECT_TRUE(meeting.answer(bia->room->enter({})).entered);
  EXPECT_NE(bia->room->room_id(), id);
  EXPECT_TRUE(
      meeting.answer(bia->room->enter({.kind = RoomWish::BY_NUMBER, .target = id, .pin = "4711"})).entered);
}

TEST_F(Gathering, no_room_passes_for_another) {
  Guest &ana = come("Ana"), &bia = come("Bia");
  // Such a name looks like the number of a room, and somebody could be lured into the wrong one by
  // it. It's listed as empty.
  for (Guest* it : {&ana, &bia})
    EXPECT_TRUE(
        meeting.answer((*it)->room->enter({.kind = RoomWish::NEW_ROOM, .name = "Sala #001"})).entered);
  for (const ListedRoom& it : meeting.answer(bia->room->list_open_rooms()).rooms) EXPECT_EQ(it.name, "");
}

TEST(Rooms, have_no_back_door_into_a_private_one) {
  RoomServer server;
  const Player ana = {"a", "Ana"}, bia = {"b", "Bia"};
  // The path names room_1 as well, so routes that take the room from there are tried too.
  const auto ask = [&](Route route, const Player& who, const Record& record) {
    return server.ask(route, who, record, "room_1").record;
  };
  ask(Route::CREATE_ROOM, ana, Record().set("pin", "4711").set("team_size", 2));
  // Goes through the routes by their order in the enum, so a new one is tried here if it stands
  // between these two. Each gets four ways to name Ana's room, by id, number with and without "#",
  // and host, under every key that could hold it.
  for (int route = int(Route::LIST_ROOMS); route <= int(Route::REMATCH); ++route)
    for (const char* target : {"room_1", "#001", "1", "Ana"}) {
      Record record;
      for (const char* key :
           {"room_id", "room_target", "preferred_room_id", "target_player_id", "pin", "password"})
        record.set(key, target);
      const Record answer = ask(Route(route), bia, record);
      EXPECT_NE(answer.text("room_id"), "room_1") << route;
      // An answer may mention other rooms, but it mustn't show who sits in this one.
      EXPECT_FALSE(
          answer.record("room").has("participants") && answer.record("room").text("room_id") == "room_1");
    }
  // Whoever has no seat can't listen in by opening a line to a known id either: it's closed with
  // 4404.
  EXPECT_EQ(server.connect(bia, "room_1")->closed_with, 4404);
  const auto try_pin = [&](const Player& who, const char* pin) {
    const Record wish = Record().set("room_target", "1").set("password", pin);
    return ask(Route::JOIN_ROOM, who, wish).text("room_id") == "room_1";
  };
  // Ten wrong PINs are enough to be shut out for a while. The loop above has sent wrong ones too,
  // so this doesn't measure the exact limit.
  for (int time = 0; time < 10; ++time) EXPECT_FALSE(try_pin(bia, "4712"));
  EXPECT_FALSE(try_pin(bia, "4711"));  // she has tried too often
  server.schedule.advance(60);
  EXPECT_TRUE(try_pin(bia, "4711"));

  // 12 addresses with 10 guesses each make 120 wrong PINs for one room. The limit must count by
  // who guesses, not by room, or Caio couldn't come in with the right one.
  for (const char* home : {"1", "2", "3", "4", "5", "6", "7", "8", "9", "10", "11", "12"})
    for (int time = 0; time < 10; ++time) EXPECT_FALSE(try_pin({home, "X", home}, "4712"));
  EXPECT_TRUE(try_pin({"c", "Caio", "far"}, "4711"));  // wrong guesses of others keep no friend out
}

// Ten hosts from one address begin no match, except for a moment against bots. Or they throw out each guest
// before his socket has opened. Still, Ana and Bia soon find each other.
TEST(Rooms, lead_players_past_hosts_who_never_begin_to_each_other) {
  for (const bool throws_out : {false, true}) {
    RoomServer server;
    // Asks for a room and gives its id. Whoever goes on to connect says that he's ready, starts a
    // match and returns to the lobby at once: that's the moment against bots. Where hosts throw
    // guests out, Ana and Bia stop before they have a line, so the server can't expect that they
    // had one.
    const auto seek = [&](const Player& player, bool is_new) {
      const Record wish = Record().set("force_new", is_new);
      const std::string id = server.ask(Route::MATCHMAKE, player, wish).record.text("room_id");
      if (throws_out && !is_new) return id;
      const auto line = server.connect(player, id);
      for (const char* event : {"loadout_update", "start_match", "return_to_lobby"}) server.say(line, event);
      return id;
    };
    std::map<std::string, Player> hosts;  // by room
    for (const char* id : {"0", "1", "2", "3", "4", "5", "6", "7", "8", "9"}) {
      const Player host = {id, id, "far"};
      hosts[seek(host, true)] = host;
    }
    // Ends the stay in this room, either by a kick from its host or by the guest's own leaving.
    const auto go_from = [&](const std::string& room, const Player& player) {
      const Record target = Record().set("target_player_id", player.id);
      server.ask(
          throws_out ? Route::KICK_PLAYER : Route::LEAVE_ROOM,
          throws_out ? hosts[room] : player,
          target,
          room);
    };
    const Player ana = {"a", "Ana", "here"}, bia = {"b", "Bia", "there"};
    std::string anas_room = seek(ana, false), bias_room = seek(bia, false);
    // Eight rounds are fewer than the ten hosts, so it isn't enough to lead them past one bad room
    // after another until none is left.
    for (int times = 0; times < 8 && anas_room != bias_room; ++times) {
      // Guests who are thrown out lose no time, while the others first wait for 15 s.
      server.schedule.advance(throws_out ? 0 : 15);
      go_from(anas_room, ana), anas_room = seek(ana, false);
      go_from(bias_room, bia), bias_room = seek(bia, false);
    }
    EXPECT_EQ(anas_room, bias_room);
  }
}

// Some cheats leave, throw out, or win within seconds. The server can't tell whose fault it is when players
// part so soon, so each of them keeps one of his home's two places among strangers for a while.
TEST(Rooms, lead_one_home_to_only_two_strangers_at_a_time) {
  for (const auto& [way, pause] :
       {std::pair<std::string, Seconds>("goes", 5), {"throws out", 5}, {"wins", 15}}) {
    RoomServer server;
    int met = 0;
    for (int number = 0; number < 12; ++number) {
      const std::string id = std::to_string(number);
      // In each round the cheat has a new account but the same address, and the victim is a new
      // player from a home of his own. So nothing but the cheat's address links the rounds.
      const Player cheat = {"x" + id, "X", "far"}, victim = {id, id, "home " + id};
      const auto [trap, line] = server.enter(Route::CREATE_ROOM, cheat);
      const std::string room = server.enter(Route::MATCHMAKE, victim, {}, true).room;
      // Counts the rounds in which the quick match has led the victim into the trap.
      met += room == trap;
      if (way == "throws out")
        server.ask(Route::KICK_PLAYER, cheat, Record().set("target_player_id", id), trap);
      if (way == "wins") {
        // These are the events of a whole match in a moment: start, one shot, and its result,
        // which names the winner. The stamps rise from event to event.
        Record said = Record().set("slot_idx", 0).set("winner_team", "Aliados");
        for (const auto& [event, stamp] :
             {std::pair("start_match", 1), {"shot_fired", 1000}, {"shot_resolution", 1001}}) {
          server.rooms->said(line, said.set("event", event).set("timestamp_ms", stamp).written());
          server.schedule.advance(0.1);
        }
      }
      server.ask(Route::LEAVE_ROOM, cheat, {}, trap);
      server.ask(Route::LEAVE_ROOM, victim, {}, room);
      server.wait(pause);
    }
    // With two places for the home, four meetings in twelve rounds show that places become free
    // again, but slowly.
    EXPECT_EQ(met, 4) << way;
  }
}

// Nothing begins there, so she looks into the next one, as people do.
TEST(Rooms, are_open_to_whoever_has_just_left_two_others) {
  RoomServer server;
  const Player ana = {"a", "Ana", "here"};
  for (const char* id : {"1", "2", "3"}) server.enter(Route::CREATE_ROOM, {id, id, id});
  for (const char* number : {"1", "2", "3"}) {
    const std::string room = server.enter(Route::JOIN_ROOM, ana, Record().set("room_target", number)).room;
    EXPECT_EQ(room, std::string("room_") + number);
    // Fifteen seconds make this an honest try. After two visits without any stay, the third room
    // would refuse her, as a test further down shows.
    server.wait(15);
    server.ask(Route::LEAVE_ROOM, ana, {}, room);
  }
}

// Some open one room after the other, and throw out whoever comes.
TEST(Rooms, lead_whoever_has_been_thrown_out_to_others) {
  RoomServer server;
  const Player ana = {"a", "Ana", "here"};
  for (const char* id : {"1", "2", "3"}) {
    const Player host = {id, id, id};
    const std::string trap = server.enter(Route::MATCHMAKE, host, Record().set("force_new", true)).room;
    // No other room is open, so Ana has to land in the new trap each time, although she has just
    // been thrown out of the one before.
    EXPECT_EQ(server.enter(Route::MATCHMAKE, ana).room, trap);
    server.ask(Route::KICK_PLAYER, host, Record().set("target_player_id", "a"), trap);
    server.ask(Route::LEAVE_ROOM, host, {}, trap);
  }
  const std::string bias_room = server.enter(Route::MATCHMAKE, {"b", "Bia", "there"}).room;
  // Three kicks in a row don't count against Ana: she still finds Bia.
  EXPECT_EQ(server.enter(Route::MATCHMAKE, ana).room, bias_room);
}

// Each of them waits in a room of his own.
TEST(Rooms, lead_whoever_sits_alone_to_somebody_else_who_does) {
  RoomServer server;
  const Player ana = {"a", "Ana", "here"};
  server.enter(Route::MATCHMAKE, ana);
  // Without this, Bia would be put into Ana's room, and there would be no two lonely players.
  const Record wish = Record().set("force_new", true);
  const std::string bias_room = server.enter(Route::MATCHMAKE, {"b", "Bia", "there"}, wish).room;
  // Ana still has her seat in the first room when she asks again. She isn't just sent back there,
  // but moves to Bia.
  EXPECT_EQ(server.enter(Route::MATCHMAKE, ana).room, bias_room);
}

// A list that is short enough for a slow connection has no place for all rooms.
TEST(Rooms, are_listed_first_where_there_is_a_seat) {
  RoomServer server;
  // All have different homes, so they pair up and fill 70 rooms. Bia's is the 71st and the newest,
  // but the only one with a free seat, so it has to be at the top of a list that is cut short.
  for (int number = 0; number < 140; ++number) {
    const std::string id = std::to_string(number);
    server.enter(Route::MATCHMAKE, {id, id, id});
  }
  const std::string waits = server.enter(Route::CREATE_ROOM, {"b", "Bia", "there"}).room;
  const std::vector<Record> rooms = server.ask(Route::LIST_ROOMS, {"a", "Ana", "here"}).record.list("rooms");
  EXPECT_LT(rooms.size(), 70u);
  EXPECT_EQ(rooms.at(0).text("room_id"), waits);
}

// After two short looks into lobbies she has to wait a moment for the next stranger. But others do play, and
// with a friend's PIN she may come in at once.
TEST(Rooms, are_listed_also_where_a_player_may_not_come_in_yet) {
  RoomServer server;
  const Player ana = {"a", "Ana", "here"};
  for (const char* id : {"1", "2", "3"}) server.enter(Route::CREATE_ROOM, {id, id, id});
  for (const char* number : {"1", "2"}) {
    server.enter(Route::JOIN_ROOM, ana, Record().set("room_target", number));
    // She leaves without any wait, so both visits count as short looks.
    server.ask(Route::LEAVE_ROOM, ana, {}, std::string("room_") + number);
  }
  server.enter(Route::CREATE_ROOM, {"4", "4", "4"}, Record().set("pin", "47"));
  // Refused for now, though room 3 has a free seat. The list still names it with the others, but
  // room 4 comes first, as a PIN would let her in.
  EXPECT_EQ(server.enter(Route::JOIN_ROOM, ana, Record().set("room_target", "3")).room, "");
  const std::vector<Record> rooms = server.ask(Route::LIST_ROOMS, ana).record.list("rooms");
  ASSERT_EQ(rooms.size(), 4u);
  EXPECT_EQ(rooms[0].text("room_id"), "room_4");
}

// The seat of a player without a connection is kept, but nobody could play with him meanwhile.
TEST(Rooms, lead_nobody_to_a_player_without_a_connection) {
  RoomServer server;
  // Takes a seat but opens no line, so each player here is without a connection from the start.
  const auto room_for = [&](const Player& player) {
    return server.ask(Route::MATCHMAKE, player).record.text("room_id");
  };
  const Player ana = {"a", "Ana", "here"}, bia = {"b", "Bia", "there"}, caio = {"c", "Caio", "far"};
  const std::string anas_room = room_for(ana);
  // After 4 s without a line, Ana's room is passed over. Bia has asked just now, and her phone may
  // still be connecting, so Caio is led to her. Ana herself gets her old seat back.
  server.schedule.advance(4);
  const std::string bias_room = room_for(bia);
  EXPECT_NE(bias_room, anas_room);
  EXPECT_EQ(room_for(caio), bias_room);
  EXPECT_EQ(room_for(ana), anas_room);
}

// He was ready, and his connection broke. All would wait for him.
TEST(Rooms, begin_no_match_with_somebody_who_has_just_gone) {
  for (const bool stays : {true, false}) {
    RoomServer server;
    // These two are made in order, so "a" opens the room as host and "b" joins him. Both are ready
    // before the start.
    const auto host = server.enter(Route::MATCHMAKE, {"a", "a", "a"}, {}, true).line,
               guest = server.enter(Route::MATCHMAKE, {"b", "b", "b"}, {}, true).line;
    if (!stays) server.rooms->left(guest);
    server.say(host, "start_match");
    EXPECT_EQ(host->frames.back().find("match_started") != std::string::npos, stays);
  }
}

// In whichever way they look for a room. Where friends meet by a PIN, there may be more.
TEST(Rooms, bring_only_two_of_a_home_to_strangers) {
  RoomServer server;
  const auto enter = [&](Route way, const char* id, const char* home, const Record& wish = {}) {
    return server.enter(way, {id, id, home}, wish).room;
  };
  const Record tag = Record().set("rule_mode", "TAG"), pin = Record().set("pin", "47").set("password", "47");
  // A room that "5" has opened with a PIN. The record is copied, because pin itself serves again
  // for joining.
  const std::string friends = enter(Route::CREATE_ROOM, "5", "5", Record(pin).set("team_size", 2));
  const auto join = [&](const std::string& room, const char* id = "a") {
    return enter(Route::JOIN_ROOM, id, "school", Record(pin).set("room_target", room));
  };
  EXPECT_EQ(join(friends, "b"), friends);
  // With two different strangers, the school takes its two places. "b", who came to friends by
  // PIN, hasn't used up one of them.
  for (const char* id : {"1", "2"})
    EXPECT_EQ(
        enter(Route::MATCHMAKE, id, id),
        enter(Route::MATCHMAKE, (std::string("his ") + id).c_str(), "school"));
  const std::string waits = enter(Route::MATCHMAKE, "3", "3"), own = enter(Route::CREATE_ROOM, "4", "4", tag);
  // The third from the school is kept from strangers in each way: by the room's id, as a preferred
  // room, and by a quick match for the rare rules of the room that "4" has opened.
  EXPECT_EQ(join(waits), "");
  EXPECT_EQ(join(own), "");
  EXPECT_NE(enter(Route::MATCHMAKE, "a", "school", Record().set("preferred_room_id", waits)), waits);
  EXPECT_NE(enter(Route::MATCHMAKE, "a", "school", tag), own);
  // The room with a PIN still takes him, as the limit is just for strangers.
  EXPECT_EQ(join(friends), friends);
}

// Where hundreds play, many share an address with their family or school.
TEST(Homes, have_more_places_the_more_there_are) {
  // Among 12 homes, each has 2 places, and among 300 it has 10. The two questions stand right at
  // the border: with one place fewer taken there is room, with all of them taken there isn't.
  for (const auto& [homes, places] : {std::pair(12, 2), {300, 10}}) {
    Homes all;
    std::vector<std::string> names;
    for (int home = 0; home < homes; ++home) names.push_back(std::to_string(home));
    for (const std::string& home : names) all.count(home, true);
    EXPECT_TRUE(all.has_place_for("1", places - 1, 0, 1));
    EXPECT_FALSE(all.has_place_for("1", places, 0, 1));
  }
}

// Otherwise a stranger among them would hardly have a turn.
TEST(Rooms, seat_no_more_than_a_team_of_one_home_among_strangers) {
  for (const int team_size : {2, 3})
    for (const int come_before_her : {0, team_size, team_size + 1}) {
      RoomServer server;
      const auto room_of = [&](const std::string& id, const char* home) {
        return server.enter(Route::MATCHMAKE, {id, id, home}, Record().set("team_size", team_size)).room;
      };
      int neighbours = 0;
      for (; neighbours < come_before_her; ++neighbours)
        EXPECT_EQ(room_of(std::to_string(neighbours), "far"), "room_1");
      EXPECT_EQ(room_of("ana", "ana") == "room_1", neighbours <= team_size);
      for (; neighbours <= team_size; ++neighbours)
        EXPECT_EQ(room_of(std::to_string(neighbours), "far") == "room_1", neighbours < team_size);
    }
}

// She may be waiting for a friend, and a stranger would take his seat.
TEST(Rooms, lead_nobody_to_an_owner_who_has_just_thrown_somebody_out) {
  RoomServer server;
  const auto enter = [&](Route way, const char* id) { return server.enter(way, {id, id, id}).room; };
  const std::string anas_room = enter(Route::CREATE_ROOM, "ana");
  EXPECT_EQ(enter(Route::MATCHMAKE, "1"), anas_room);
  const Record him = Record().set("target_player_id", "1");
  EXPECT_EQ(server.ask(Route::KICK_PLAYER, {"ana", "ana", "ana"}, him, anas_room).status, 200);
  EXPECT_NE(enter(Route::MATCHMAKE, "2"), anas_room);
  // Otherwise "3" could be led to "2", who would be waiting in room_2.
  server.ask(Route::LEAVE_ROOM, {"2", "2", "2"}, {}, "room_2");
  // After a minute, Ana's room is open to strangers again.
  server.wait(61);
  EXPECT_EQ(enter(Route::MATCHMAKE, "3"), anas_room);
}

// The host has set another team size, and left. His friends have agreed to that. But a stranger is found only
// by players who look for the size that he has looked for himself.
TEST(Rooms, stay_as_friends_have_made_them) {
  for (const char* pin : {"", "47"}) {
    RoomServer server;
    const Record wish = Record().set("pin", pin).set("password", pin).set("room_target", "1");
    const Player host = {"a", "Ana", "here"}, guest = {"b", "Bia", "there"};
    const auto line = server.enter(Route::CREATE_ROOM, host, wish).line;
    server.enter(Route::JOIN_ROOM, guest, wish);
    // Written by hand, because say() has no place for the team size.
    server.rooms->said(line, Record().set("event", "loadout_update").set("team_size", 4).written());
    server.ask(Route::LEAVE_ROOM, host, {}, "room_1");
    const Record room = server.ask(Route::ROOM, guest, {}, "room_1").record.record("room");
    // With a PIN the host's 4 stays. Without one, the room goes back to the size that Bia came
    // with: her wish names none, which counts as 1.
    EXPECT_EQ(room.number("team_size", 0, 0, 4), *pin ? 4 : 1);
  }
}

// Once she has left, the room has another host, who hasn't thrown him out.
TEST(Rooms, take_back_whom_an_earlier_host_has_thrown_out) {
  RoomServer server;
  const Player ana = {"a", "Ana", "here"}, bia = {"b", "Bia", "there"}, caio = {"c", "Caio", "far"};
  const Record wish = Record().set("team_size", 2).set("room_target", "1");
  server.enter(Route::CREATE_ROOM, ana, wish);
  for (const Player& guest : {bia, caio}) server.enter(Route::JOIN_ROOM, guest, wish);
  server.ask(Route::KICK_PLAYER, ana, Record().set("target_player_id", "c"), "room_1");
  // The first time round Ana is still host, and Caio is refused. Then she leaves, and the second
  // time he gets into the same room. Her second leaving finds her gone already.
  for (const char* room : {"", "room_1"}) {
    EXPECT_EQ(server.enter(Route::JOIN_ROOM, caio, wish).room, room);
    server.ask(Route::LEAVE_ROOM, ana, {}, "room_1");
  }
}

// With her PIN, they may come back once right away. Without it, only after some minutes.
TEST(Rooms, take_back_whom_their_owner_has_thrown_out_by_mistake) {
  // Counts how often Bia gets in if Ana throws her out each time: once without a PIN, twice with
  // it. The bound of 5 ends the loop if nobody refuses her.
  for (const auto& [pin, most] : {std::pair("", 1), {"47", 2}}) {
    RoomServer server;
    const Record wish = Record().set("pin", pin).set("password", pin).set("room_target", "1");
    const Player ana = {"a", "Ana", "here"}, bia = {"b", "Bia", "there"};
    server.enter(Route::CREATE_ROOM, ana, wish);
    const auto comes = [&] { return server.ask(Route::JOIN_ROOM, bia, wish).status == 200; };
    int times = 0;
    for (; times < 5 && comes(); ++times)
      server.ask(Route::KICK_PLAYER, ana, Record().set("target_player_id", "b"), "room_1");
    EXPECT_EQ(times, most);
    // After ten minutes the kicks are forgiven in both cases.
    server.wait(600);
    EXPECT_TRUE(comes());
  }
}

// Otherwise a host could gather strangers, and leave each alone with seven bots. Friends may want to play on.
TEST(Rooms, give_the_victory_to_who_is_left_alone_but_among_friends) {
  for (const char* pin : {"", "47"}) {
    RoomServer server;
    const Record wish =
        Record().set("team_size", 4).set("pin", pin).set("password", pin).set("room_target", "1");
    const Player host = {"a", "Ana", "here"}, guest = {"b", "Bia", "there"};
    // The guest is ready and the host needn't be, so the match can start at once.
    const auto hosts_line = server.enter(Route::CREATE_ROOM, host, wish).line,
               guests_line = server.enter(Route::JOIN_ROOM, guest, wish, true).line;
    server.say(hosts_line, "start_match");
    server.wait(1);
    server.ask(Route::LEAVE_ROOM, host, {}, "room_1");
    server.wait(1);
    // With the host gone, the guest has won among strangers. Where there is a PIN, no end is told,
    // and he plays on.
    EXPECT_EQ(guests_line->frames.back().find("match_over") != std::string::npos, !*pin);
  }
}

// Late at night, only these two may be looking for a match.
TEST(Rooms, lead_two_people_to_each_other_as_often_as_they_like) {
  RoomServer server;
  const Player ana = {"a", "Ana", "here"}, bia = {"b", "Bia", "there"};
  for (int time = 0; time < 3; ++time) {
    const std::string room = server.enter(Route::MATCHMAKE, ana).room;
    EXPECT_EQ(server.enter(Route::MATCHMAKE, bia).room, room) << time;
    // They stay together for 100 s each time. Even after two such meetings, Bia must be led to Ana
    // again, not to an empty room.
    server.wait(100);
    for (const Player& it : {ana, bia}) server.ask(Route::LEAVE_ROOM, it, {}, room);
  }
}

// Each looks for a match by the rules that he played by last. Few would find one if these had to be the same.
TEST(Rooms, lead_players_to_each_other_whatever_their_rules) {
  RoomServer server;
  const auto room_of = [&](const char* id, const char* rules) {
    return server.enter(Route::MATCHMAKE, {id, id, id}, Record().set("rule_mode", rules)).room;
  };
  // Different rules don't keep Ana and Bia apart, since there is no better choice for Bia.
  EXPECT_EQ(room_of("ana", "SOLO"), "room_1");
  EXPECT_EQ(room_of("bia", "SCORE"), "room_1");
  // Now two rooms wait, room_2 with SOLO and room_3 with TAG. Where there is a choice, Eva's own
  // rules decide, though the other room is older.
  server.enter(Route::CREATE_ROOM, {"caio", "caio", "caio"}, Record().set("rule_mode", "SOLO"));
  server.enter(Route::CREATE_ROOM, {"davi", "davi", "davi"}, Record().set("rule_mode", "TAG"));
  EXPECT_EQ(room_of("eva", "TAG"), "room_3");
}

// Among strangers, whoever isn't ready in time loses his seat. Friends aren't strangers because Bia, whose
// game was killed, comes back by a quick match.
TEST(Rooms, let_friends_take_their_time) {
  RoomServer server;
  const Record wish =
      Record().set("team_size", 2).set("pin", "47").set("password", "47").set("room_target", "1");
  const Player bia = {"b", "Bia", "there"};
  server.enter(Route::CREATE_ROOM, {"a", "Ana", "here"}, wish);
  server.enter(Route::JOIN_ROOM, bia, wish);
  const auto slow = server.enter(Route::JOIN_ROOM, {"c", "Caio", "far"}, wish).line;
  // Bia still has her seat, so the quick match brings her back to it. That mustn't turn the room
  // into one of strangers.
  EXPECT_EQ(server.enter(Route::MATCHMAKE, bia, Record().set("team_size", 2), true).room, "room_1");
  server.wait(200);
  // Caio hasn't said that he's ready in 200 s, and his line is still open: 0 means that nobody has
  // closed it.
  EXPECT_EQ(slow->closed_with, 0);
}

// Seven guests chose her room themselves, and left when nothing began. Quick matches still lead there.
TEST(Rooms, let_their_owners_take_their_time) {
  RoomServer server;
  const auto enter = [&](Route way, const std::string& id, const Record& wish) {
    return server.enter(way, {id, id, id}, wish, true).room;
  };
  const std::string anas_room = enter(Route::CREATE_ROOM, "ana", {});
  // Seven guests wait for 80 s each, together more than nine minutes, and all are ready. Ana
  // opened the room herself, so their leaving mustn't hide it from quick matches.
  for (const std::string guest : {"1", "2", "3", "4", "5", "6", "7"}) {
    enter(Route::JOIN_ROOM, guest, Record().set("room_target", anas_room));
    server.wait(80);
    server.ask(Route::LEAVE_ROOM, {guest, guest, guest}, {}, anas_room);
  }
  EXPECT_EQ(enter(Route::MATCHMAKE, "bia", {}), anas_room);
}

// Bia is the host while Ana is cut off. Her phone says that she's ready, since hosts always count as ready.
TEST(Rooms, begin_no_match_with_a_guest_who_was_only_ready_as_host) {
  RoomServer server;
  const Player ana = {"a", "Ana", "here"}, bia = {"b", "Bia", "there"};
  const auto anas_line = server.enter(Route::MATCHMAKE, ana).line,
             bias_line = server.enter(Route::MATCHMAKE, bia).line;
  // Ana's line breaks, and after 4 s Bia is the host. What she says then is stored as ready, but
  // it was said as host. When Ana takes her seat back, Bia is a guest again who has never agreed
  // to begin, so the start has to be refused.
  server.rooms->left(anas_line);
  server.schedule.advance(4);
  server.say(bias_line, "loadout_update");
  const auto anas_new_line = server.enter(Route::MATCHMAKE, ana).line;
  server.say(anas_new_line, "start_match");
  EXPECT_NE(anas_new_line->frames.back().find("match_start_rejected"), std::string::npos);
}

TEST(Rooms, are_only_so_many_for_one_address) {
  RoomServer server;
  // Opens a room from one address with a new account, without a line. The tenth of a second
  // between them makes 300 * 0.1 = 30 s, so the first room is still there when the last is opened.
  const auto opens = [&](int number) {
    const std::string id = std::to_string(number);
    server.schedule.advance(0.1);
    return server.ask(Route::CREATE_ROOM, {id, id, "far"}).status == 200;
  };
  for (int i = 0; i < 300; ++i) EXPECT_TRUE(opens(i));
  EXPECT_FALSE(opens(300));
  server.wait(46);  // nobody has come to them
  EXPECT_TRUE(opens(300));
}

// He may have any number of accounts, so his address counts. But two friends may share one, and the host's
// own is that of his family.
TEST(Rooms, keep_out_a_stranger_who_comes_back_with_other_accounts) {
  const struct {
    const char *pin, *address;
    int comes;  // of five accounts
  } cases[] = {{"", "far", 2}, {"", "here", 5}, {"4711", "far", 2}};
  // Five accounts come one after the other, and Ana throws each out. From a strange address, two
  // get in and the rest are refused, with or without a PIN. From her own address all five get in.
  for (const auto& [pin, address, comes] : cases) {
    RoomServer server;
    const Record wish = Record().set("room_target", "1").set("pin", pin).set("password", pin);
    const Player ana = {"a", "Ana", "here"};
    server.ask(Route::CREATE_ROOM, ana, wish);
    int times = 0;
    for (const char* id : {"1", "2", "3", "4", "5"}) {
      times += server.ask(Route::JOIN_ROOM, {id, id, address}, wish).status == 200;
      server.ask(Route::KICK_PLAYER, ana, Record().set("target_player_id", id), "room_1");
    }
    EXPECT_EQ(times, comes) << pin << address;
  }
}

TEST(Rooms, leave_it_to_chance_what_a_rival_drives) {
  RoomServer server;
  std::set<std::string> driven;
  // Twenty hosts open a room each, and the bot in the first seat of the other team is noted.
  // Repeats are normal by chance, so more than five different ones are enough.
  for (int i = 0; i < 20; ++i) {
    const Player host = {"p" + std::to_string(i), "Ana"};
    const Record room = server.ask(Route::CREATE_ROOM, host).record.record("room");
    driven.insert(room.list("participants").at(size_t(first_seat(Team::B))).text("character_id"));
  }
  EXPECT_GT(driven.size(), 5u);
}

// Names the channel too, since the test below has to see where a line was heard, not just who said
// it.
std::vector<std::string> heard_by(Guest& guest) {
  std::vector<std::string> all;
  for (const ChatLine& it : guest->social.chat->lines(Chat::ROOM))
    all.push_back(it.nickname + " (" + name_of(it.channel) + "): " + it.text);
  return all;
}

TEST_F(Gathering, nobody_speaks_as_somebody_else) {
  Guest &ana = come("Ana"), &bia = come("Bia");
  ana->game->next_match.match_team_size = bia->game->next_match.match_team_size = 2;
  meeting.answer(ana->room->enter({}));
  meeting.answer(bia->room->enter({}));
  ana->social.chat->say("oi");
  ana->social.chat->say("só nós", ChatChannel::TEAM);
  // Claims another name, and to be a message of the system. The event adds the system's channel
  // and an empty sender. Bia must still hear it as a plain line of Ana to all.
  const Record forged =
      Record().set("sender_name", "SISTEMA").set("text", "x").set("is_system_broadcast", true);
  ana->room->send(RoomEvent::CHAT_MESSAGE, Record(forged).set("channel", "SISTEMA").set("sender_id", ""));
  // Seat 5 is in Bia's team, so a line to its team would let Ana talk into a chat that isn't hers.
  // It arrives in the channel for all, under the bot's name.
  const Seat bot{5};  // of the other team. She may speak for it, but not to that team alone
  ana->room->send(
      RoomEvent::CHAT_MESSAGE,
      Record().set("text", "atire em mim").set("channel", "EQUIPE").set("slot_idx", int(bot)));
  const std::string by_bot = ana->game->next_match.seats[bot].nickname + " (TODOS): atire em mim";
  EXPECT_TRUE(meeting.until([&] { return heard_by(bia).size() == 3; }));
  // Four lines were sent, and three arrive: the one for Ana's own team is missing.
  EXPECT_EQ(heard_by(bia), (std::vector<std::string>{"Ana (TODOS): oi", "Ana (TODOS): x", by_bot}));
}

TEST_F(Gathering, somebody_with_a_glass_sits_there_too) {
  Rehearsal rehearsal;
  // Davi is made from the parts of this app, so it has to stand before him and is destroyed after
  // him.
  const App app = meeting.app(rehearsal);
  OnlinePlayer davi(app.stage, app.player_files, app.resources, app.device, app.random, app.net);
  EXPECT_TRUE(meeting.answer(davi.account->register_account(registration_of("Davi"))).ok);
  EXPECT_TRUE(meeting.answer(davi.room->enter({})).entered);
  EXPECT_TRUE(meeting.answer(come("Ana")->room->enter({})).entered);
  // Davi isn't among the guests, so it's Ana's phone that shows him in seat 0 as host.
  EXPECT_TRUE(all_see("0: Davi - - - Ana - - -"));
}

}  // namespace
