/*
 * Tests how the server leads rooms and matches: whose turn is next, what it believes of results,
 * how long it waits for somebody, whom it throws out, and what it tells those who return. Some
 * tests ask a Referee directly. The others speak through the lines of a FullRoom, let its schedule
 * advance, and read what each seat has heard; the last one lets PaperPhones play whole matches.
 * Reading empties a line, so a check sees only what came since the last reading, and tests clear
 * the lines before the part that matters.
 */
#include <gmock/gmock.h>

#include <list>

#include "battle/rules/combatant_state.h"
#include "profile/room.h"
#include "server/paper_phone.h"

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using enum RoomEvent;

// What a phone tells of its player, and the result of his shot if that has hit nobody.
Record state_of(Seat seat) {
  return Record().set("slot_idx", int(seat)).set("delay", 900).set("alive", true);
}
Record result_of(Seat seat) {
  return state_of(seat).set("players", std::vector<Record>{state_of(seat)});
}
// The callers play a round first, because a victory that comes too soon isn't believed.
void win_match(FullRoom& room) {  // for the team that is on turn
  const Seat winner = room.active();
  room.say(winner, SHOT_FIRED, state_of(winner));
  room.say(winner, SHOT_RESOLUTION, result_of(winner).set("winner_team", name_of(team_of(winner))));
}

TEST(Referees, name_the_next_player_and_the_winner_as_the_match_does) {
  // Team sizes repeat after four numbers and modes after three, so twelve numbers bring each size
  // with each mode once.
  for (int number = 0; number < 12; ++number) {
    const int size = 1 + number % TEAM_SEATS;
    const PaperMatch paper = play_on_paper(MatchRuleMode(number % 3), size, 1 + number);
    Referee referee(size);
    for (size_t turn = 0; turn < paper.turns.size(); ++turn) {
      const auto& [seat, said] = paper.turns[turn];
      // Asked before each turn, so a referee that ends the match too early fails here, and not
      // only at the end.
      ASSERT_EQ(referee.winner(), std::nullopt) << number << " " << turn;
      ASSERT_EQ(referee.next(), seat) << number << " " << turn;
      referee.begin_turn();
      // A turn on paper may pass without a shot, and the referee has to know, as it believes less
      // of a result then. The result is the last thing said in a turn.
      const bool has_shot = std::ranges::count(said, SHOT_FIRED, [](const auto& it) { return it.first; });
      referee.hear(said.back().second, seat, seat, has_shot);
    }
    EXPECT_EQ(referee.winner(), paper.winner) << number;
  }
}

// A match with people in all eight seats. It has begun, and the lines are empty, so the first
// events that a test reads are those it has caused itself.
struct Match8 : testing::Test {
  FullRoom room;

  Match8() {
    room.start_match();
    clear();
  }
  void clear() {
    for (const Seat seat : ALL_SEATS) room.heard(seat);
  }
  // This empties the line: a second call gives only what has come in between.
  std::vector<RoomEvent> events(Seat seat) {
    std::vector<RoomEvent> events;
    for (const RoomNews& news : room.heard(seat)) events.push_back(news.event);
    return events;
  }
  Record by(Seat seat) const { return Record().set("slot_idx", int(seat)); }
  // Tells of the shooter alone; the server has to know the other seven by itself.
  Record result(Seat seat, int delay) const {
    return by(seat).set("players", std::vector<Record>{by(seat).set("delay", delay).set("alive", true)});
  }
  void play_turns(int turns, const std::vector<Record>& craters) {
    for (; turns > 0; --turns) {
      const Seat active = room.active();
      room.say(active, SHOT_FIRED, by(active));
      room.say(active, SHOT_RESOLUTION, result(active, 900).set("craters", craters));
      room.play(0.1);
      clear();
    }
  }
  // Gives seat 3, or seat 2 if seat 3 is meant. So it is never the host in seat 0, who may do more
  // than others.
  Seat other_than(Seat seat) const { return seat == Seat{3} ? Seat{2} : Seat{3}; }
};

TEST(Referees, count_as_dead_whoever_has_no_health) {
  // With one seat a team, seats 0 and 4 play. Seat 4 has hp 0, which counts more than its alive
  // flag, so the first team has won.
  Referee referee(1);
  referee.hear(
      *Record::read(R"({"players": [{"slot_idx": 4, "hp": 0, "alive": true}]})"), Seat{0}, Seat{0}, true);
  EXPECT_EQ(referee.winner(), "Aliados");
}

// Otherwise each phone would keep what it has seen itself, and after a cut one has seen less than the others.
TEST(Referees, fill_in_what_a_result_leaves_out) {
  Referee referee(1);
  const Record whole = *Record::read(R"({"thor_level": 3, "heal_pots": [{"x": 7}], "players": [
      {"slot_idx": 4, "x": 500, "hp": 900, "alive": true, "kills": 2, "vehicle_id": "sky_diver"}]})");
  // An empty text for a number, a word for x, null for kills and an unknown vehicle are all
  // unusable, so the values of the result before must take their place. Only y is new and usable,
  // and is taken over.
  const Record partly = *Record::read(R"({"thor_level": "", "players": [
      {"slot_idx": 4, "x": "far", "y": 300, "kills": null, "vehicle_id": "?"}]})");
  referee.hear(whole, Seat{0}, Seat{0}, true);
  // The result names seat 4 alone, but the referee's list also has the other player of the duel,
  // so seat 4 comes second.
  const Record heard = referee.hear(partly, Seat{0}, Seat{0}, true), player = heard.list("players").at(1);
  EXPECT_EQ(heard.number("thor_level", 0, 0, 9), 3);
  EXPECT_EQ(heard.list("heal_pots").size(), 1u);
  EXPECT_EQ(player.number("x", 0, 0, 1e4), 500);
  EXPECT_EQ(player.number("y", 0, 0, 1e4), 300);
  EXPECT_EQ(player.number("kills", 0, 0, 9), 2);
  EXPECT_EQ(player.text("vehicle_id"), "sky_diver");
}

// Otherwise a cheat could give his team new lives in each result, and nobody could beat it.
TEST(Referees, give_no_life_back) {
  Referee referee(1);
  // The first result leaves the team one life. When the second claims two, the referee must still
  // pass on one.
  for (const int told : {1, 2}) {
    const Record heard = referee.hear(Record().set("team_b_score_lives", told), Seat{0}, Seat{0}, true);
    EXPECT_EQ(heard.number("team_b_score_lives", 0, 0, 9), 1);
  }
}

TEST(Referees, count_nobody_who_does_not_play) {
  // Seat 5 has no place in a duel. If its 900 hp counted, the second team would still be alive.
  Referee referee(1);
  referee.hear(
      *Record::read(R"({"players": [{"slot_idx": 4, "hp": 0}, {"slot_idx": 5, "hp": 900, "alive": true}]})"),
      Seat{0},
      Seat{0},
      true);
  EXPECT_EQ(referee.winner(), "Aliados");
}

TEST_F(Match8, gives_whoever_returns_all_that_the_turn_has_brought) {
  const Seat active = room.active(), gone = other_than(active);
  // The move isn't told again to whoever returns, unlike the item and the shot, which is fired
  // while he is away.
  room.say(active, MOVE_UPDATE, by(active).set("x", 500));
  room.say(active, ITEM_USED, by(active).set("item_id", "energy_kit"));
  room.disconnect(gone);
  // A cut is told to the others only after 3 s, so they hear nothing of one that lasts 2 s.
  room.play(2);
  room.say(active, SHOT_FIRED, by(active));
  room.connect(gone);
  EXPECT_THAT(
      events(gone),
      ElementsAre(ROOM_JOINED, MATCH_STARTED, MATCH_SNAPSHOT, TURN_CHANGED, ITEM_USED, SHOT_FIRED));
  EXPECT_THAT(events(other_than(gone)), testing::Not(Contains(PLAYER_DISCONNECTED)));  // it was too short

  room.say(active, SHOT_RESOLUTION, result(active, 900));
  room.play(0.1);
  EXPECT_THAT(events(gone), ElementsAre(SHOT_RESOLUTION, TURN_CHANGED));
  EXPECT_NE(room.active(), active);
}

TEST_F(Match8, gives_whoever_returns_all_of_a_turn_full_of_events) {
  const Seat active = room.active(), gone = other_than(active);
  room.say(active, ITEM_USED, by(active).set("it", std::vector<double>(200)));  // which take much memory
  for (int time = 0; time < 20; ++time)
    room.say(active, ITEM_USED, by(active).set("it", std::string(1200, 'x')));
  // The new Line is empty at first, so only what the server tells again is counted, not what he
  // has heard live. Of the 21 items said, 20 are expected back.
  room.connect(gone);
  EXPECT_EQ(std::ranges::count(events(gone), ITEM_USED), 20);
}

// Whether his game, as it starts again, hears that he has abandoned the match.
bool is_blamed(FullRoom& room, Seat seat) {
  // The question changes the answer: blame is told once, and a second call for the same seat
  // returns false. The default of found is true, so an answer without that key fails too.
  const ServerAnswer told = room.rooms().answer(Route::LAST_ROOM, "", {}, room.player(seat), "1.0");
  EXPECT_FALSE(told.record.flag("found", true));
  return told.record.flag("abandoned", false);
}

TEST_F(Match8, waits_for_the_missing_twice_a_team_and_then_goes_on_without_them) {
  const Seat host{0}, next{1}, third{2};
  // All three sit in the first team. Each cut is told with 45 s left to return, but only the first
  // two stop the match; the team's third finds its pauses used up.
  for (const Seat seat : {host, next, third}) room.disconnect(seat);
  room.play(3.1);
  std::vector<bool> pauses;
  for (const RoomNews& news : room.heard(Seat{3}))
    if (news.event == PLAYER_DISCONNECTED) {
      pauses.push_back(news.record.flag("paused_match", false));
      EXPECT_NEAR(news.record.number("time_left", 0, 0, 99), 45, 0.2);
      // The host's part goes on to the next seat with each loss: after seat 0 it is seat 1, after
      // that seat 2, then seat 3. So the host told of is always one above the seat that was lost.
      EXPECT_EQ(
          news.record.record("room").number("host_slot_idx", 0, 0, 7),
          int(news.record.number("slot_idx", 0, 0, 7)) + 1);
    }
  EXPECT_THAT(pauses, ElementsAre(true, true, false));

  room.connect(next);
  EXPECT_THAT(
      events(next),
      ElementsAre(
          ROOM_JOINED,
          PLAYER_DISCONNECTED,
          PLAYER_DISCONNECTED,
          MATCH_STARTED,
          MATCH_SNAPSHOT,
          TURN_CHANGED));
  // Together with the 3.1 s before, this outlasts the 3 s until a cut is told and the 45 s of
  // waiting. Seat 1 came back in time, seats 0 and 2 are given up.
  room.play(46);
  EXPECT_THAT(events(Seat{3}), ElementsAre(PLAYER_RECONNECTED, PLAYER_ABANDONED, PLAYER_ABANDONED));
  EXPECT_TRUE(is_blamed(room, host));
  EXPECT_FALSE(is_blamed(room, host));
}

TEST(Rooms, blame_nobody_who_played_alone_or_says_himself_that_he_has_left) {
  for (const int people : {1, 2}) {
    FullRoom room(people);
    room.start_match();
    room.disconnect(Seat{0});
    // Longer than the 3 s and 45 s after which a missing player is given up. With two people he
    // says that he leaves only after that, and it still frees him from blame.
    room.play(50);
    if (people == 2) room.leave(Seat{0});
    EXPECT_FALSE(is_blamed(room, Seat{0}));
  }
}

TEST_F(Match8, goes_on_when_somebody_stands_still) {
  const Seat lazy = room.active();
  // The server ends a turn without a shot between 59 and 66 s after its beginning. Once a shot is
  // fired, 36 s without its result are enough, as the second half shows.
  room.play(59);
  EXPECT_THAT(events(lazy), IsEmpty());
  room.play(7);
  EXPECT_THAT(events(lazy), ElementsAre(MATCH_SNAPSHOT, TURN_CHANGED));
  const Seat slow = room.active();
  EXPECT_NE(slow, lazy);
  room.say(slow, SHOT_FIRED, by(slow));
  room.play(36);
  EXPECT_THAT(events(lazy), ElementsAre(SHOT_FIRED, MATCH_SNAPSHOT, TURN_CHANGED));
}

// A player who only lets his turns pass, in time or late, loses his seat. Who shoots now and then keeps it.
TEST(Rooms, let_nobody_shoot_at_a_standing_target_for_long) {
  const struct {
    Seconds turn;
    int shoots_in;  // each ninth of his turns, say
    int lets_pass;  // until he's out, or the test ends
  } cases[] = {{25, 9, 3}, {50, 9, 3}, {25, 2, 8}};
  for (const auto& [turn, shoots_in, lets_pass] : cases) {
    FullRoom room(2, 1);
    room.start_match();
    const Seat idle{0}, other{4};
    int passed = 0;
    for (int turns = 1; turns <= 16 && room.lines[idle]->closed_with == 0; ++turns) {
      const Seat seat = room.active();
      // passed counts all of his turns so far, with or without a shot. With shoots_in 9 the
      // remainder isn't 0 in any of his first eight turns, so he never shoots and is out after
      // three. With 2 he shoots in each second one, and of 16 turns 8 are his.
      const bool lets_it_pass = seat == idle && (passed + 1) % shoots_in;
      room.play(lets_it_pass ? turn : 5);
      // The idle player moves and sends results as well, and loses his seat all the same: only a
      // shot shows that he plays.
      for (int time = 0; time < 2; ++time) room.say(seat, MOVE_UPDATE, state_of(seat));  // with later stamps
      if (!lets_it_pass) room.say(seat, SHOT_FIRED, state_of(seat));
      room.say(seat, SHOT_RESOLUTION, result_of(seat));
      room.play(0.1);
      passed += seat == idle;
    }
    EXPECT_EQ(passed, lets_pass) << turn;
    EXPECT_EQ(room.lines[idle]->closed_with, shoots_in > 8 ? 4408 : 0);
    EXPECT_EQ(room.lines[other]->closed_with, 0);
  }
}

TEST(Rooms, let_who_plays_alone_take_his_time) {
  FullRoom room(1, 1);
  room.start_match();
  // Fifteen minutes of turns that run out would cost him his seat if anybody else had to wait for
  // them.
  room.play(900);
  EXPECT_EQ(room.lines[Seat{0}]->closed_with, 0);
}

// The host has changed the room and left it, before or during the match. Its last guest looked for a duel, so
// others who do must find him.
TEST(Rooms, become_again_what_their_last_guest_has_looked_for) {
  for (const bool plays : {false, true}) {
    FullRoom room(2, 1);
    room.say(Seat{0}, LOADOUT_UPDATE, Record().set("team_size", 4).set("rule_mode", "TAG"));
    room.say(Seat{4}, LOADOUT_UPDATE, Record().set("is_ready", true));
    if (plays) room.say(Seat{0}, START_MATCH, {});
    room.leave(Seat{0});
    room.play(1);
    room.say(Seat{4}, RETURN_TO_LOBBY, {});
    // This is what FullRoom has asked for when it seated both players, and not the TAG match with
    // four a team that the host has made of the room since.
    const Record wish = Record().set("team_size", 1).set("rule_mode", name_of(MatchRuleMode::SOLO));
    const ServerAnswer seat = room.rooms().answer(Route::MATCHMAKE, "", wish, {"ana", "Ana", "far"}, "1.0");
    EXPECT_EQ(seat.record.text("room_id"), "room_1") << plays;
  }
}

// Where teams gather, whoever isn't ready after a minute loses his seat. In a duel nobody does.
TEST(Rooms, let_nobody_wait_for_ever) {
  // In the first case guest 1 is ready and guests 2 and 3 are not. After 62 s the host and guest 1
  // are in a match, while the others have got MATCH_START_REJECTED and a socket closed with 4404.
  // The fifth case shows that the minute runs only once a guest is ready: after 200 s all four are
  // still there. The numbers in stay follow the order of people(), so 1 is seat 4.
  const struct {
    int team_size, people;
    int ready;  // how many beside the host
    int after;  // seconds
    std::set<int> stay;
  } cases[] = {
      {2, 4, 1, 60, {0, 1}},
      {2, 4, 2, 60, {0, 1, 2}},
      {2, 4, 3, 60, {0, 1, 2, 3}},
      {2, 3, 1, 60, {0, 1}},
      {2, 4, 0, 200, {0, 1, 2, 3}},
      {1, 2, 1, 200, {0, 1}}};
  for (const auto& [team_size, people, ready, after, stay] : cases) {
    FullRoom room(people, team_size);
    const std::vector<Seat> seats = room.people();
    for (int i = 1; i <= ready; ++i)
      room.say(seats[size_t(i)], LOADOUT_UPDATE, Record().set("is_ready", true));
    room.play(after + 2);
    for (int i = 0; i < people; ++i) {
      const std::vector<RoomNews> news = room.heard(seats[size_t(i)]);
      const bool begins = std::ranges::count(news, MATCH_STARTED, &RoomNews::event);
      EXPECT_EQ(begins, team_size > 1 && ready > 0 && stay.contains(i)) << people << ready << i;
      EXPECT_EQ(news.back().event == MATCH_START_REJECTED, !stay.contains(i));  // and why
      EXPECT_EQ(room.lines[seats[size_t(i)]]->closed_with, stay.contains(i) ? 0 : 4404)
          << people << ready << i;
    }
  }
}

// He would sit idle in a match that he doesn't see, and lose by it.
TEST(Rooms, begin_no_match_with_a_host_who_still_looks_at_the_last_one) {
  for (const bool looks : {false, true}) {
    FullRoom room(4, 2);
    room.start_match();
    room.play_round();
    win_match(room);
    const Seat host{0};
    for (const Seat seat : room.people()) {
      room.heard(seat);
      // A host who still looks says nothing at all. One who is back in the lobby isn't ready, and
      // needn't be.
      if (seat == host && looks) continue;
      room.say(seat, RETURN_TO_LOBBY, {});
      room.say(seat, LOADOUT_UPDATE, Record().set("is_ready", seat != host));
    }
    // The minute is over, so the next match begins in both cases, and seat 1 hears of it once. A
    // host who hasn't come back has lost his seat by then.
    room.play(65);
    EXPECT_EQ(room.lines[host]->closed_with, looks ? 4404 : 0);
    EXPECT_EQ(std::ranges::count(room.heard(Seat{1}), MATCH_STARTED, &RoomNews::event), 1);
  }
}

TEST(Rooms, leave_newcomers_time_to_get_ready) {
  for (const Route way : {Route::MATCHMAKE, Route::JOIN_ROOM}) {
    FullRoom room(3, 2);
    room.say(Seat{4}, LOADOUT_UPDATE, Record().set("is_ready", true));
    // Seat 4 has been ready for 58 s when the newcomer takes the fourth seat, so the room's minute
    // ends 2 s later. After 8 s he must still be there, and after 16 s he must be gone: he gets a
    // time of his own.
    room.play(58);
    const auto newcomer = std::make_shared<FullRoom::Line>();
    const Player ana = {"ana", "Ana"};
    // One record serves both ways: matchmaking goes by team_size, joining by room_target.
    room.rooms().answer(way, "", Record().set("team_size", 2).set("room_target", "1"), ana, "1.0");
    room.rooms().came(newcomer, ana, "room_1");
    for (const bool is_late : {false, true}) {
      room.play(8);
      EXPECT_EQ(newcomer->closed_with, is_late ? 4404 : 0);
    }
  }
}

// All are ready, and one is cut off for a moment, just as their match would begin by itself.
TEST(Rooms, wait_a_moment_for_whoever_was_just_cut_off) {
  for (const bool comes_back : {true, false}) {
    FullRoom room(4, 2);
    for (const Seat seat : room.people()) room.say(seat, LOADOUT_UPDATE, Record().set("is_ready", true));
    // The match would begin at 60 s. Seat 1 is cut off at 58.5 s and is back at 60.5 s, or not at
    // all; by 63.5 s the match must have begun once either way, and he must have heard of it only
    // if he is back.
    room.play(58.5);
    room.disconnect(Seat{1});
    room.play(2);
    if (comes_back) room.connect(Seat{1});
    room.play(3);
    EXPECT_EQ(std::ranges::count(room.heard(Seat{0}), MATCH_STARTED, &RoomNews::event), 1);
    EXPECT_EQ(std::ranges::count(room.heard(Seat{1}), MATCH_STARTED, &RoomNews::event), comes_back);
  }
}

// The others hear of a cut only after 3 s. A host who tries to begin before that is told at once.
TEST(Rooms, tell_for_whom_their_host_waits) {
  FullRoom room(2, 1);
  room.say(Seat{4}, LOADOUT_UPDATE, Record().set("is_ready", true));
  room.disconnect(Seat{4});
  // No time passes from the cut to START_MATCH, so the PLAYER_DISCONNECTED below can only come
  // from the host's try.
  room.heard(Seat{0});
  room.say(Seat{0}, START_MATCH, {});
  std::vector<RoomEvent> events;
  for (const RoomNews& news : room.heard(Seat{0})) events.push_back(news.event);
  EXPECT_THAT(events, ElementsAre(PLAYER_DISCONNECTED, MATCH_START_REJECTED));
}

// Otherwise a loser could leave while the last shot flies, and the winner wouldn't be paid for it.
TEST(Rooms, end_no_match_before_its_last_shot) {
  for (const bool has_result : {true, false}) {
    FullRoom room(2, 1);
    room.start_match();
    const Seat winner = room.active(), loser = winner == Seat{0} ? Seat{4} : Seat{0};
    room.say(winner, SHOT_FIRED, state_of(winner));
    room.leave(loser);
    room.play(1);
    // Empties the line, and asks for exactly one MATCH_OVER since the last call.
    const auto is_over = [&] {
      return std::ranges::count(room.heard(winner), MATCH_OVER, &RoomNews::event) == 1;
    };
    // The loser has been gone for a second, but the shot is still in the air. Its result ends the
    // match although it names no winner; if none comes, the match ends once the server has waited
    // long enough for it.
    EXPECT_FALSE(is_over());
    if (has_result)
      room.say(winner, SHOT_RESOLUTION, result_of(winner));
    else
      room.play(36);
    EXPECT_TRUE(is_over());
  }
}

// By his rival's results, he falls at the beginning of each turn. That isn't idleness.
TEST(Rooms, wait_for_whoever_falls_before_he_can_shoot) {
  FullRoom room(2, 1);
  room.start_match();
  for (int turn = 0; turn < 60; ++turn) {
    const Seat seat = room.active();
    // Seat 4 gives 30 turns away without a shot, but each lasts only 4 s. Turns of 25 s would cost
    // him his seat after the third.
    room.play(4);
    if (seat == Seat{0}) room.say(seat, SHOT_FIRED, state_of(seat));
    room.say(seat, SHOT_RESOLUTION, result_of(seat));
    room.play(0.1);
  }
  EXPECT_EQ(room.lines[Seat{4}]->closed_with, 0);
}

TEST_F(Match8, ends_with_the_result_and_leads_back_to_the_lobby_once) {
  room.play_round();
  clear();
  const Seat active = room.active();
  // Neither this false end nor the wish to go back during a match may reach anybody. Seat 3 must
  // hear only the true end, after the shot that brings it.
  room.say(other_than(active), MATCH_OVER, Record().set("winner_team", "Inimigos"));
  room.say(active, RETURN_TO_LOBBY, {});
  room.say(active, SHOT_FIRED, by(active));
  room.say(active, SHOT_RESOLUTION, result(active, 0).set("winner_team", "Aliados"));
  room.play(0.1);
  // Two players go back, and the room tells of its return once.
  room.say(Seat{5}, RETURN_TO_LOBBY, {});
  room.say(Seat{6}, RETURN_TO_LOBBY, {});
  EXPECT_THAT(events(Seat{3}), ElementsAre(SHOT_FIRED, SHOT_RESOLUTION, MATCH_OVER, ROOM_RETURNED_TO_LOBBY));
}

TEST_F(Match8, is_seen_to_its_end_also_by_whoever_is_thrown_out_then) {
  room.play_round();
  clear();
  const Seat active = room.active();
  room.say(active, SHOT_FIRED, by(active));
  room.say(active, SHOT_RESOLUTION, result(active, 0).set("winner_team", "Aliados"));
  room.play(0.1);
  room.say(Seat{0}, RETURN_TO_LOBBY, {});
  // Seat 5 hasn't gone back to the lobby and may still be looking at the end. So the kick is held
  // back: he hasn't heard of it 29.1 s after the result, but has after 30.1 s.
  room.say(Seat{0}, KICK_PLAYER, Record().set("target_player_id", room.player(Seat{5}).id));
  room.play(29);
  EXPECT_THAT(events(Seat{5}), testing::Not(Contains(PLAYER_KICKED)));
  room.play(1);
  EXPECT_THAT(events(Seat{5}), Contains(PLAYER_KICKED));
}

// Otherwise a host could keep the whole server busy, and flood the phones in his room.
TEST(Rooms, hear_of_bots_thrown_out_only_so_often) {
  FullRoom room(SEATS - 1);
  room.start_match();
  room.play_round();
  win_match(room);
  int most_at_once = 0;
  for (int tenth = 0; tenth < 320; ++tenth) {
    // Seven people take all seats but the last, so the only bot sits in seat 7 and has that number
    // as its id.
    const Record bot = Record().set("target_player_id", "7");
    // Twenty tries each tenth of a second, for 32 s. That is long enough to see also what is held
    // back for about 30 s after a match.
    for (int time = 0; time < 20; ++time)
      room.rooms().answer(Route::KICK_PLAYER, "room_1", bot, room.player(Seat{0}), "1.0");
    room.play(0.1);
    const auto news = room.heard(Seat{3});
    most_at_once = std::max(most_at_once, int(std::ranges::count(news, PLAYER_KICKED, &RoomNews::event)));
  }
  // Without this, a server that let no kick through at all would keep the limit below, too.
  EXPECT_GT(most_at_once, 0);
  EXPECT_LE(most_at_once, 10);
}

TEST_F(Match8, is_seen_to_its_end_also_by_whoever_was_cut_off_then) {
  room.play_round();
  clear();
  // Seat 5 or 6, whichever isn't on turn, because the one on turn has to send the last result.
  const Seat active = room.active(), late = active == Seat{5} ? Seat{6} : Seat{5};
  room.disconnect(late);
  room.say(active, SHOT_FIRED, by(active));
  room.say(active, SHOT_RESOLUTION, result(active, 0).set("winner_team", "Aliados"));
  room.play(0.1);
  // Whoever asks this is told what became of his own last room. It mustn't make the server forget
  // the end that it keeps for the one who is still away.
  room.rooms().answer(Route::LAST_ROOM, "", {}, room.player(Seat{3}), "1.0");  // another's game starts again
  room.connect(late);
  EXPECT_THAT(events(late), Contains(MATCH_OVER));
}

TEST(Rooms, let_players_back_whatever_their_neighbours_do) {
  FullRoom room(2);
  // She already has seat 0. A thousand tries to join from her address, each by another player,
  // mustn't be held against her when she comes back by a new socket.
  Player ana = room.player(Seat{0});
  ana.address = "school";
  for (int number = 0; number < 1000; ++number)
    room.rooms().answer(Route::JOIN_ROOM, "", {}, {std::to_string(number), "", ana.address}, "1.0");
  const auto line = std::make_shared<FullRoom::Line>();
  room.rooms().came(line, ana, "room_1");
  EXPECT_EQ(line->closed_with, 0);
}

TEST(Rooms, give_the_bots_to_somebody_else_when_their_host_does_nothing) {
  FullRoom room(2, 2);
  room.start_match();
  const Seat idle{0}, other{4};
  // Lets speaker send a shot and its result for the seat on turn. If the turn goes on to another
  // seat, the server has believed him.
  const auto play_for_whoever_is_next = [&](Seat speaker) {
    const Seat seat = room.active();
    room.say(speaker, SHOT_FIRED, state_of(seat));
    room.say(speaker, SHOT_RESOLUTION, result_of(seat));
    room.play(0.1);
    return room.active() != seat;
  };
  EXPECT_TRUE(play_for_whoever_is_next(idle));
  EXPECT_TRUE(play_for_whoever_is_next(other));
  // The host is still connected, so the guest has no right to speak for a bot yet, however idle
  // the host is.
  EXPECT_FALSE(play_for_whoever_is_next(other));  // a bot
  // Longer than a turn may last without a shot. Now that the host has let a bot's turn run out,
  // the guest may play the bots.
  room.play(66);
  EXPECT_TRUE(play_for_whoever_is_next(other));
}

TEST(Rooms, let_who_plays_alone_go_back_at_any_time) {
  for (const int people : {1, 2}) {
    FullRoom room(people);
    room.start_match();
    room.heard(Seat{0});
    room.say(Seat{0}, RETURN_TO_LOBBY, {});
    // Alone, he gets one event in answer. With a second person in the room the wish is passed over
    // without a word.
    EXPECT_EQ(room.heard(Seat{0}).size(), people == 1 ? 1u : 0u);
  }
}

// A phone takes pay once for each number of a match. A host who could repeat one would take away the others'.
TEST(Rooms, number_their_matches_themselves) {
  FullRoom room(1);
  // start_match sends the same match_seed each time, so three different numbers can't come from
  // the host. They are read as doubles, which hold whole numbers exactly up to 2^53, just above
  // the limit of 9e15.
  std::set<double> numbers;
  for (int match = 0; match < 3; ++match) {
    room.start_match();
    for (const RoomNews& news : room.heard(Seat{0}))
      if (news.event == MATCH_STARTED) numbers.insert(news.record.number("match_seed", 0, 0, 9e15));
    room.say(Seat{0}, RETURN_TO_LOBBY, {});
  }
  EXPECT_EQ(numbers.size(), 3u);
}

TEST(Rooms, whose_match_is_over_take_newcomers_into_the_next) {
  FullRoom room(2);
  const Player caio = {"c", "Caio"};
  const auto join = [&] {
    return room.rooms().answer(Route::JOIN_ROOM, "", Record().set("room_target", "1"), caio, "1.0").status;
  };
  room.start_match();
  EXPECT_EQ(join(), 409);
  room.play_round();
  win_match(room);
  room.play(0.1);
  // Nobody has said RETURN_TO_LOBBY after the match. The line is emptied here, so the room's
  // return to the lobby below is brought about by the join itself.
  room.heard(Seat{0});
  EXPECT_EQ(join(), 200);
  const std::vector<RoomNews> news = room.heard(Seat{0});
  ASSERT_EQ(news.size(), 2u);
  EXPECT_EQ(news[0].event, ROOM_RETURNED_TO_LOBBY);
  EXPECT_EQ(news[1].record.record("room").number("human_count", 0, 0, 8), 3);
}

TEST(Rooms, take_nobody_into_a_match_without_a_place_for_him) {
  FullRoom room(3, 2);
  // The host claims of himself, at two depths, that he was thrown out, and then connects again.
  // The server must still count him as one of three people.
  room.say(
      Seat{0},
      R"({"event": "loadout_update", "kicked_by_host": false, "avatar_loadout": {"kicked_by_host": true}})");
  room.connect(Seat{0});
  // Two teams of one have no place for three people, so the size must stay 2.
  room.say(Seat{0}, LOADOUT_UPDATE, Record().set("team_size", 1));
  room.play(0.2);
  EXPECT_EQ(room.heard(Seat{1}).back().record.record("room").number("team_size", 0, 0, TEAM_SEATS), 2);
}

// Whatever somebody claims, and however often, the others' match goes on as if he had said nothing.
TEST_F(Match8, believes_no_lies) {
  const Seat active = room.active(), liar = other_than(active);
  // The liar is neither on turn nor the host. Many of these name the seat on turn, so the server
  // has to judge by the line that a frame comes from, and not by the slot_idx in it.
  const std::pair<RoomEvent, Record> lies[] = {
      {SHOT_FIRED, by(active)},
      {SHOT_FIRED, by(liar)},
      {SHOT_RESOLUTION, result(active, 0).set("winner_team", "Inimigos")},
      {ITEM_USED, by(liar).set("item_id", "dual").set("force_local", true)},
      {TAG_SWAP, by(active).set("is_emergency", true)},
      {TAG_SWAP, by(liar).set("hp", 5000).set("is_emergency", true)},
      {AIM_UPDATE, by(active).set("angle_deg", 1)},
      {MOVE_UPDATE, by(liar).set("x", 1)},
      {TURN_END, by(active)},
      {TURN_CHANGED, Record().set("next_slot_idx", int(liar))},
      {MATCH_SNAPSHOT, Record().set("players", std::vector<Record>())},
      {MATCH_OVER, Record().set("winner_team_id", 1)},
      {PLAYER_ABANDONED, by(active)},
      {PLAYER_KICKED, Record().set("target_player_id", room.player(active).id)},
      {KICK_PLAYER, Record().set("target_player_id", room.player(active).id)},
      {START_MATCH, Record().set("map_id", "../../etc/passwd")},
      {LOADOUT_UPDATE, by(liar).set("team_size", 1).set("character_id", "energy_monk")},
      {RETURN_TO_LOBBY, {}},
      {ROOM_UPDATED, Record().set("room", Record().set("room_id", "room_1"))},
  };
  for (int time = 0; time < 100; ++time)
    for (const auto& [event, record] : lies) room.say(liar, event, record);
  // Even the host can throw nobody out while the match runs.
  room.say(Seat{0}, KICK_PLAYER, Record().set("target_player_id", room.player(liar).id));  // the host
  for (const char* frame :
       {"",
        "{",
        "[]",
        "7",
        R"({"event": "shot_fired", "payload": 7})",
        R"({"event": "aim_update", "payload": {"angle_deg": 1e999}})"})
    room.say(liar, frame);
  room.play(0.5);
  for (const Seat seat : ALL_SEATS)
    if (seat != liar) EXPECT_THAT(events(seat), IsEmpty()) << number_of(seat);
  // He gets the true state again, as his own phone may have believed what he said. A hundred
  // rounds of lies bring it only once, so he can't make the server talk without end.
  EXPECT_THAT(events(liar), ElementsAre(MATCH_SNAPSHOT, TURN_CHANGED));  // once for all lies

  // The player on turn can't use an item that doesn't exist, nor a stamp after which no other could come.
  room.say(active, ITEM_USED, by(active).set("item_id", "bomb"));
  room.say(active, written(SHOT_FIRED, "room_1", by(active), 9'000'000'000'000'000));
  room.say(active, AIM_UPDATE, by(active).set("it", std::string(1000, 'x')));  // all phones would read it
  std::string numbers = "1e14";  // it's passed on as seventeen letters
  // As sent, 71 numbers with their commas take about 350 letters. Passed on, they take 71 times
  // 17, which is 1207. So a limit on length has to look at what goes out, not at what came in.
  for (int i = 0; i < 70; ++i) numbers += ",1e14";
  const std::string aim = R"({"event": "aim_update", "slot_idx": )" + std::to_string(int(active));
  room.say(active, aim + ", \"it\": [" + numbers + "]}");
  for (const char* key : {"it", "craters"})  // the server would have to keep these
    room.say(active, ITEM_USED, by(active).set(key, std::string(3000, 'x')));
  room.say(active, ITEM_USED, by(active).set("delay", std::string(800, 'x')));  // passed on by two names
  room.say(active, written(ITEM_USED, "room_1", by(active), 1));                // a stamp that has been used
  EXPECT_THAT(events(liar), IsEmpty());
  // All in one moment, without a tick between them. Some may pass, but most of the 200 must be
  // dropped.
  for (int aim = 0; aim < 200; ++aim) room.say(active, AIM_UPDATE, by(active).set("angle_deg", aim));
  EXPECT_LE(events(liar).size(), 60u);
  const std::string deepest = R"({"event": "shot_fired", "timestamp_ms": 7, "slot_idx": )" +
                              std::to_string(int(active)) + ", \"it\": " + std::string(63, '[') +
                              std::string(63, ']') + "}";
  room.say(active, deepest);  // passed on, it would be too deep to read
  // heard passes over news of another room, so the one SHOT_FIRED expected below must carry the
  // true room id.
  room.say(active, SHOT_FIRED, by(active).set("room_id", "another"));  // phones would pass over that
  // All that was refused above must have left the turn as it was, so that an ordinary shot and
  // result still end it.
  room.say(active, SHOT_RESOLUTION, result(active, 900));
  room.play(0.1);
  EXPECT_THAT(events(liar), ElementsAre(SHOT_FIRED, SHOT_RESOLUTION, TURN_CHANGED));
}

// The player on turn tells what his mobile does. What else he claims isn't passed on.
TEST_F(Match8, believes_only_what_his_turn_can_bring) {
  // A result that tells of all eight seats: everybody is well, except that the record of one seat
  // is replaced by the given one.
  const auto everybody = [&](Seat but, const Record& changed) {
    std::vector<Record> players;
    for (const Seat seat : ALL_SEATS)
      players.push_back(seat == but ? changed : by(seat).set("alive", true).set("hp", 900));
    return players;
  };
  const auto shoot = [&](const std::vector<Record>& players, const char* winner) {
    const Seat active = room.active();
    room.say(active, SHOT_FIRED, by(active));
    room.say(active, SHOT_RESOLUTION, by(active).set("players", players).set("winner_team", winner));
    room.play(0.1);
  };
  // The last seat of the other team: for seat 0 that is seat 7, and for seat 5 it is seat 3.
  const auto foe_of = [](Seat seat) { return Seat(int(first_seat(other(team_of(seat)))) + TEAM_SEATS - 1); };
  // Takes the place in the list for the seat number, as the server tells of all players in the
  // order of their seats.
  const auto of = [&](Seat seat, const RoomNews& news) {
    return news.record.list("players").at(size_t(seat));
  };

  // Without a shot, his result can't hurt anybody else.
  const Seat first = room.active(), victim = foe_of(first);
  const Record dead = by(victim).set("hp", 0).set("alive", false).set("delay", 9999);
  room.say(first, SHOT_RESOLUTION, by(first).set("players", everybody(victim, dead)));
  room.play(0.1);
  std::vector<RoomNews> news = room.heard(victim);
  // Two events, since no shot was fired: the result and the next turn.
  ASSERT_EQ(news.size(), 2u);
  // The server has no earlier health to put in the place of the refused one, so both keys must be
  // missing. The delay of 9999 may not reach him either.
  EXPECT_FALSE(of(victim, news[0]).has("alive") || of(victim, news[0]).has("hp"));
  EXPECT_LT(of(victim, news[0]).number("delay", 0, 0, 1e9), 400);
  EXPECT_EQ(news[1].event, TURN_CHANGED);

  // With a shot it can. But it gives others no delay, and names no winner that there can't be.
  shoot(everybody(victim, by(victim).set("alive", true).set("hp", 900).set("delay", 9999)), "X");
  news = room.heard(victim);
  // This time the shot comes first, so the result is the second of three.
  ASSERT_EQ(news.size(), 3u);
  EXPECT_LT(of(victim, news[1]).number("delay", 0, 0, 1e9), 400);
  EXPECT_FALSE(news[1].record.has("winner_team"));
  EXPECT_EQ(news[2].event, TURN_CHANGED);

  const Seat active = room.active(), foe = foe_of(active);
  clear();
  // Three claims with four events each: one tells of another's mobile, one has a key that doesn't
  // belong there, and one tells of the room. The foe must hear none of the twelve.
  for (const Record& claim :
       {by(foe).set("hp", 0).set("shooter_slot", int(active)),
        by(active).set("is_emergency", true),
        by(active).set("room", Record().set("assigned_slot_idx", int(active)))})
    for (const RoomEvent event : {AIM_UPDATE, ITEM_USED, TAG_SWAP, SHOT_FIRED})
      room.say(active, event, claim);
  EXPECT_THAT(events(foe), IsEmpty());

  const Record storm = by(active)
                           .set("turn_number", 99)
                           .set("wind_x", 1e6)
                           .set("wind_y", 0)
                           .set("wind_is_physical", true)
                           .set("lunar_phase", "DOUBLE_DEATH");
  // The same false weather comes with both items. The item is passed on, but with a wind no
  // stronger than that item allows, and without the claimed phase of the moon.
  for (const auto& [item, strongest] : {std::pair("energy_kit", 150), {"wind_change", 26}}) {
    room.say(active, ITEM_USED, Record(storm).set("item_id", item));
    const Record heard = room.heard(foe).back().record;
    EXPECT_LE(std::abs(heard.number("wind_x", 0, -1e9, 1e9)), strongest);
    EXPECT_NE(heard.text("lunar_phase"), "DOUBLE_DEATH") << item;
  }

  const Team team = team_of(active);
  // This turn has had no shot, so the craters, the victory and the foe's death are all refused.
  // His 900 hp are those of the result before, which did follow a shot.
  room.say(
      active,
      SHOT_RESOLUTION,
      by(active)
          .set("players", everybody(foe, by(foe).set("hp", 0).set("alive", false).set("delay", 9999)))
          .set("winner_team", name_of(team))
          .set("winner_team_id", int(team))
          .set("craters", Record::read("[[700,500,90]]")->list()));
  room.play(0.1);
  news = room.heard(foe);
  ASSERT_EQ(news.size(), 2u);
  // The storm has claimed turn 99, but the server counts for itself: one turn without a shot, one
  // with, and now the third.
  EXPECT_EQ(news[0].record.number("turn_number", 0, 0, 99), 3);
  EXPECT_EQ(of(foe, news[0]).number("hp", 0, 0, 1e9), 900);
  EXPECT_LT(of(foe, news[0]).number("delay", 0, 0, 1e9), 400);
  EXPECT_TRUE(news[0].record.list("craters").empty());
  EXPECT_FALSE(news[0].record.has("winner_team") || news[0].record.has("winner_team_id"));
  EXPECT_LE(std::abs(news[1].record.number("wind_x", 0, -1e9, 1e9)), 150);
}

// All phones repeat the heal pots and mobiles in each of their results, and the server tells them to
// everybody who returns. So a cheat could make all of these long.
TEST_F(Match8, keeps_short_what_all_have_to_tell_again) {
  const Seat active = room.active(), other = other_than(active);
  // This x takes 22 letters to write. The 60 pots must be cut to 32, and the whole result must
  // stay below 5000 letters although the other player's x is a list of 200 records.
  const std::vector<Record> pots(60, by(active).set("x", 1.1754943508222875e-38)), junk(200, Record());
  Record told = result(active, 900).set("heal_pots", pots);
  told.set("players", std::vector<Record>{by(other).set("hp", 900).set("x", junk), by(active).set("x", 1)});
  room.say(active, SHOT_FIRED, by(active));
  // Takes SHOT_FIRED out of the line, so that the first news below is the result.
  clear();
  room.say(active, SHOT_RESOLUTION, told);
  const std::vector<RoomNews> news = room.heard(other);
  ASSERT_FALSE(news.empty());
  EXPECT_EQ(news[0].record.list("heal_pots").size(), 32u);
  EXPECT_LT(news[0].record.written().size(), 5000u);
}

// A cheat reports no delay for himself and much for others, and time stamps of the future.
TEST_F(Match8, gives_the_others_their_turns) {
  const Seat liar = room.active();
  // Only one of these two may be passed on, and it mustn't keep the others from being heard in the
  // 200 turns that follow.
  for (const int64_t stamp : {3'900'000'000'000, 7'800'000'000'000})
    room.say(liar, written(ITEM_USED, "", by(liar), stamp));
  EXPECT_THAT(events(other_than(liar)), ElementsAre(ITEM_USED));
  std::map<Seat, int> turns;
  for (int turn = 0; turn < 200; ++turn) {
    const Seat active = room.active();
    ++turns[active];
    std::vector<Record> players;
    // The liar's list names one victim eight times and leaves himself out, so repeated entries
    // mustn't add up against that seat. The others honestly report 400 for everybody.
    for (const Seat seat : active == liar ? std::vector(SEATS, other_than(liar)) : room.people())
      players.push_back(by(seat).set("alive", true).set("delay", active == liar ? 99'999 : 400));
    clear();
    room.say(active, SHOT_FIRED, by(active));
    room.say(active, SHOT_RESOLUTION, by(active).set("players", players));
    room.play(0.1);
  }
  // An even share of 200 turns would be 25 each. The victim may get fewer, but must not be shut
  // out.
  for (const Seat seat : ALL_SEATS) EXPECT_GT(turns[seat], 3) << int(seat);
}

// The cheat also takes as long as he may for each turn, his own and those of the bots that his phone plays.
// Where these are many, short turns add up, too.
TEST(Rooms, give_the_others_their_turns_within_minutes) {
  // In the first two cases a turn takes 58 + 26 = 84 s, so the other player may wait for two of
  // them, 168 s, but not for a third, 252 s. In the last one it takes 24 s, so four turns, 96 s,
  // are allowed and a fifth is not.
  const struct {
    int team_size;
    Seconds aims, flies;  // for each shot
    Seconds most;
  } cases[] = {{1, 58, 26, 210}, {2, 58, 26, 210}, {4, 20, 4, 100}};
  for (const auto& [team_size, aims, flies, most] : cases) {
    FullRoom room(2, team_size);
    room.start_match();
    const Seat liar{0}, other{4};
    // The server sends a shot back to its speaker too, so hearing it once means that it was
    // accepted.
    const auto shoots = [&](Seat speaker) {
      room.heard(speaker);
      room.say(speaker, SHOT_FIRED, Record().set("slot_idx", int(room.active())));
      return std::ranges::count(room.heard(speaker), SHOT_FIRED, &RoomNews::event) == 1;
    };
    // Gives the other player the longest delay that can be claimed and all the rest, bots
    // included, a short one.
    const auto ends_his_turn = [&] {
      std::vector<Record> players;
      for (int seat = 0; seat < SEATS; ++seat)
        players.push_back(Record().set("slot_idx", seat).set("delay", seat == int(other) ? 9999 : 180));
      room.say(liar, SHOT_RESOLUTION, Record().set("slot_idx", int(room.active())).set("players", players));
      room.play(0.1);
    };
    Seconds waited = 0;
    // The other player tries to shoot at the beginning of each turn, and succeeds only when it is
    // his. The limit of 900 s ends the loop if he never gets one, and the check below then fails.
    for (; !shoots(other) && waited < 900; waited += aims + flies) {
      room.play(aims);
      EXPECT_TRUE(shoots(liar));
      room.play(flies);
      ends_his_turn();
    }
    EXPECT_LE(waited, most) << team_size;
  }
}

// Somebody's connection comes and goes, and all wait for him.
TEST(Rooms, give_the_others_more_turns_if_somebody_makes_pauses) {
  for (const bool makes_pauses : {false, true}) {
    FullRoom room(2, 1);
    room.start_match();
    for (int pause = 0; pause < 2 && makes_pauses; ++pause) {
      room.disconnect(Seat{0});
      // Within the 45 s that the others wait, so he isn't given up. He makes two pauses, as many
      // as a team may have.
      room.play(42);
      room.connect(Seat{0});
    }
    int others = 0;
    for (int turn = 0; turn < 3; ++turn) {
      others += room.active() != Seat{0};
      room.play_turn();
    }
    // Of three turns in a duel the second player has one. The time that was lost by the pauses
    // counts against seat 0, which gives seat 4 one more.
    EXPECT_EQ(others, makes_pauses ? 2 : 1);
  }
}

// Two cheats take all the time that they may, and pass the turn to each other.
TEST(Rooms, give_the_others_their_turns_whoever_is_in_league) {
  FullRoom room;
  room.start_match();
  std::map<Seat, int> turns;
  for (Seconds time = 0; time < 900;) {
    const Seat active = room.active();
    // One in each team. If all eight had a turn, a round would take 2 times 58 s and 6 times 12 s,
    // or 188 s, so 900 s have room for more than four rounds, and three turns for everybody is
    // within reach.
    const bool is_liar = active == Seat{0} || active == Seat{4};
    const Seconds takes = is_liar ? 58 : 12;
    ++turns[active];
    std::vector<Record> players;
    // An honest player tells only his own delay of 350. A liar tells of all: 180 for himself and
    // 9999 for each of the others.
    for (const Seat seat : room.people())
      if (is_liar || seat == active)
        players.push_back(Record()
                              .set("slot_idx", int(seat))
                              .set("alive", true)
                              .set(
                                  "delay",
                                  seat != active ? 9999
                                  : is_liar      ? 180
                                                 : 350));
    room.play(takes), time += takes;
    room.say(active, SHOT_FIRED, Record().set("slot_idx", int(active)));
    room.say(active, SHOT_RESOLUTION, Record().set("slot_idx", int(active)).set("players", players));
    room.play(0.1);
  }
  for (const Seat seat : room.people()) EXPECT_GE(turns[seat], 3) << int(seat);
}

// It takes two shots to beat two players, so that's not before the third turn, unless one of them has left.
TEST(Rooms, believe_no_victory_that_comes_too_soon) {
  for (const int soonest : {1, 3}) {
    FullRoom room(4, 2);
    room.start_match();
    // This leaves the second team one player, whom a single shot can beat, so the first turn may
    // already bring the end.
    if (soonest == 1) room.leave(Seat{5});
    for (int turn = 1; turn <= soonest; ++turn) {
      const Seat active = room.active();
      room.say(active, SHOT_FIRED, state_of(active));
      room.heard(active);
      const auto ends = [&](const Record& result) {
        room.say(active, SHOT_RESOLUTION, result);
        room.play(0.1);
        return std::ranges::count(room.heard(active), MATCH_OVER, &RoomNews::event) == 1;
      };
      // Each turn claims the victory for the shooter's team, but only the soonest possible one may
      // end the match: for three turns that means refused, refused, believed.
      EXPECT_EQ(ends(state_of(active).set("winner_team", name_of(team_of(active)))), turn == soonest);
      if (turn < soonest) EXPECT_FALSE(ends(result_of(active)));
    }
  }
}

// Otherwise one room could keep all others waiting.
TEST_F(Match8, takes_turns_as_quickly_on_an_island_full_of_craters) {
  const auto cost_of_turns = [&] {
    // By the standard this counts the processor time of the process and not the time on the wall,
    // so other work on the machine disturbs it less.
    const std::clock_t begin = std::clock();
    play_turns(50, {});
    return std::clock() - begin;
  };
  const std::clock_t before = cost_of_turns();
  play_turns(10, std::vector<Record>(1000, *Record::read("[700, 500, 90]")));
  // The same 50 turns again, with the craters in the ground. The factor leaves room for noise, but
  // not for a cost that grows with all the craters.
  EXPECT_LT(cost_of_turns(), 3 * before);
}

// Otherwise players who come and go in one room could keep all others waiting.
TEST_F(Match8, takes_back_whoever_returns_as_quickly_to_an_island_full_of_craters) {
  const auto cost_of_returning = [&] {
    room.play(20);  // or he would have come too often
    // Chosen anew each time, because the turn has moved on, and whoever is on turn shouldn't be
    // the one who returns.
    const Seat gone = other_than(room.active());
    double least = 1e9;  // a busy machine may need longer
    for (int count = 0; count < 5; ++count) {
      const std::clock_t begin = std::clock();
      for (int time = 0; time < 4; ++time) room.connect(gone);
      least = std::min(least, double(std::clock() - begin));
    }
    EXPECT_THAT(events(gone), Contains(MATCH_SNAPSHOT));
    return least;
  };
  const double before = cost_of_returning();
  // Each result brings 40 craters, the most that one may, so up to 1600 are in the ground when the
  // second measurement begins.
  play_turns(40, std::vector<Record>(40, *Record::read("[700, 500, 90]")));
  EXPECT_LT(cost_of_returning(), 3 * before);
}

// Otherwise the others' phones would stand still for seconds. Those that bots dig count for the host.
TEST(Rooms, bring_no_more_craters_than_phones_can_cut) {
  std::vector<Record> craters(1000, *Record::read("[700, 500, 0.05]"));  // which no shot could dig
  // Adds a thousand craters of full size behind the thousand tiny ones. The tiny ones may neither
  // be passed on nor use up what a result may bring.
  craters.resize(2000, *Record::read("[700, 500, 90]"));
  for (const int people : {2, SEATS}) {
    FullRoom room(people);
    room.start_match();
    size_t heard = 0;
    for (int turn = 0; turn < 80; ++turn) {
      // A bot's craters are said by the host, and so count for him. With two people he speaks for
      // six more seats, which must not give him six more shares.
      const Seat active = room.active(), by = std::ranges::count(room.people(), active) ? active : Seat{0};
      room.say(by, SHOT_FIRED, state_of(active));
      room.say(by, SHOT_RESOLUTION, result_of(active).set("craters", craters));
      room.play(0.1);
      for (const RoomNews& news : room.heard(Seat{0})) {
        const size_t at_once = news.record.list("craters").size();
        EXPECT_LE(at_once, 40u);
        heard += at_once;
      }
    }
    // Each person may bring 250. As one result brings at most 40, that takes seven of them, and 80
    // turns are enough for all eight people to use up their share.
    EXPECT_EQ(heard, 250u * size_t(people));
  }
}

// Lines break, games are killed and start again; and all hear the same events, in the same order, each once.
TEST(WholeMatches, are_led_by_the_server_as_the_rules_would) {
  constexpr int MATCHES = 10;
  int cuts = 0;
  for (int number = 0; number < MATCHES; ++number) {
    SCOPED_TRACE(number);
    const int size = 1 + number % TEAM_SEATS;
    const auto mode = MatchRuleMode(number % 3);
    const PaperMatch paper = play_on_paper(mode, size, 100 + number);
    // The number of people varies from match to match, and bots have the other seats: number 7
    // gives teams of four, and 1 + 3 % 8 = 4 people.
    FullRoom room(1 + number / 2 % (2 * size), size, mode);
    std::list<PaperPhone> phones;
    for (const Seat seat : room.people()) phones.emplace_back(room, paper, seat);
    room.start_match();
    Random random{uint64_t(number)};
    std::map<const PaperPhone*, Seconds> away;
    for (Seconds time = 0; time < 3600 && !std::ranges::all_of(phones, &PaperPhone::is_over); time += 0.1) {
      for (PaperPhone& phone : phones) {
        phone.step();
        // Checked for each phone in each tenth of a second, so a line that is open breaks after
        // less than two seconds on average.
        if (phone.is_open && random.chance(0.06)) {
          phone.disconnect();
          // Cuts of up to 3 s may pass unnoticed by the others. The longer ones stay below the 45
          // s after which a missing player would be given up, so nobody loses his seat.
          away[&phone] = time + (random.chance(0.7) ? random.between(0, 3) : random.between(3, 40));
          ++cuts;
        } else if (!phone.is_open && time > away[&phone]) {
          phone.reconnect(random.chance(0.4));
        }
      }
      room.play(0.1);
    }
    std::map<int, std::vector<std::string>> told;
    for (const PaperPhone& phone : phones) {
      EXPECT_EQ(phone.winner, paper.winner);
      // The first phone that has seen a turn whole puts its notes into told; try_emplace leaves
      // them as they are for later phones, which are compared with them.
      for (const auto& [turn, notes] : phone.whole)
        EXPECT_EQ(told.try_emplace(turn, notes).first->second, notes) << turn;
    }
    // If hardly any phone had seen a turn whole, the comparisons would prove little. So more than
    // half of the turns must be there.
    EXPECT_GT(told.size(), paper.turns.size() / 2);
    for (const auto& [turn, notes] : told) {
      std::vector<std::string> expected = {"turn_changed"};
      // Turns count from 1, so the first one is at index 0 on paper. Any event that was lost,
      // doubled or out of order makes the lists differ.
      for (const auto& [event, record] : paper.turns[size_t(turn - 1)].said)
        expected.push_back(row_of(event).name);
      EXPECT_EQ(notes, expected) << turn;
    }
  }
  // Shows that the matches were disturbed often enough to mean anything: more than ten cuts in
  // each on average.
  EXPECT_GT(cuts, 100);
}

}  // namespace
