/*
 * Checks that the phones of an online match agree on its state, whatever happens to the messages
 * between them. Whole matches are played in a flaky room first. Then a single phone hears events
 * one by one, and the tests look at what it says in return and how its match stands after some
 * ticks. The last tests take the results themselves: carried over to a match that was never
 * played, read from damaged text, and asked for a winner.
 */
#include <gmock/gmock.h>

#include "ai/bot_tactical_brain.h"
#include "battle/online/battle_records.h"
#include "battle/setup/rules/battle_map.h"
#include "online/flaky_room.h"

namespace {

// The number settles everything, so a failing match can be found again by it. Number 0 is a duel
// of seats 0 and 4, and several tests below count on that.
MatchSetup setup_of(int number) {
  return draw_match_setup("", MatchRuleMode(number % 3), 1 + number % TEAM_SEATS, 500 + number);
}

TEST(OnlineMatches, stay_alike_whatever_happens_on_the_way) {
  const Habits odd = {.sleeps = 0.05, .falls = 0.02};
  const Trouble troubles[] = {
      {.habits = {.fires_driving = 0.3}},
      {.is_foreign_server = true},
      {.altered_replays = 0.4},
      {.cuts = 0.02, .kills = 0.4, .leaves = 0.0005, .habits = odd},
      {.cuts = 0.05, .kills = 0.4, .altered_replays = 0.4, .slow_pace = 0.5}};
  for (int number = 0; number < 50; ++number) {
    // The five troubles take turns, so each is met in ten of the fifty matches.
    const Trouble& trouble = troubles[size_t(number) % std::size(troubles)];
    const MatchSetup setup = setup_of(number);
    // Division and remainder go from left to right: number 15 gives 1 + 2 % team_size, which is
    // never more than the team has seats.
    FlakyRoom room(setup, create_fallback_map(), 1 + number / 7 % setup.team_size, trouble);
    room.play();
    EXPECT_EQ(room.fault(), std::nullopt) << number;
    // If no connection is cut and no replay altered, every phone has already reached the same
    // state by itself, so a result has nothing left to correct. With such troubles it may well
    // bring news.
    if (trouble.cuts == 0 && trouble.altered_replays == 0)
      EXPECT_EQ(room.figures()["results that changed something"], 0) << number;
  }
}

// Ana's phone in a duel with Bia. The tests say what the server sends.
struct Phone {
  std::vector<MatchEvent> said;
  // What the phone wants to send ends up in said, in order, and goes nowhere else.
  MatchRow row{"ana", [this](const MatchEvent& it) { said.push_back(it); }};
  const Own<Match> match;
  const Own<OnlineMatch> online{*match, row, Seat{0}};

  explicit Phone(bool has_bots = true)
      : match{setup(has_bots), create_fallback_map(), initialize_all_match_bots} {
    match->start();
  }
  static MatchSetup setup(bool has_bots) {
    MatchSetup setup = setup_of(0);
    setup.is_online = true;
    setup.local_seat = Seat{0};
    // Without bots, each seat counts as a person's, so nobody plays for a rival who is missing.
    for (const Seat seat : ALL_SEATS) setup.seats[seat].is_bot &= has_bots;
    return setup;
  }
  void hear(int turn, RoomEvent event, const char* payload) {
    // The payload has to be readable, as the result of read() is used unchecked. The last number
    // differs between the turns and between the events of one turn.
    row.hear({event, *Record::read(payload), turn, "bia", 100 * turn + int(event)});
  }
  void play(Seconds time) {
    for (int tick = 0; tick < ticks(time); ++tick) online->step(), match->step();
  }
};

// If the room ignores the first message as too early, the host repeats it.
TEST(Hosts, end_the_turn_of_a_missing_player_until_the_room_takes_notice) {
  Phone phone(false);
  phone.hear(1, RoomEvent::TURN_CHANGED, R"({"next_slot_idx": 4})");
  Attendance now;
  now.missing.add(Seat{4});
  const auto play = [&](Seconds time) {
    phone.online->hear(now);
    phone.play(time);
    return phone.said.size();
  };
  // The first message falls within 28 seconds, and the repetition within the five after them.
  EXPECT_EQ(play(28), 1u);
  EXPECT_EQ(play(5), 2u);
  MatchEvent result = phone.said.back();
  result.force_local = true;
  // The room's notice is the host's own message coming back. From then on nothing more is said.
  phone.row.hear(result);
  EXPECT_EQ(play(5), 2u);
  EXPECT_EQ(phone.said.back().event, RoomEvent::SHOT_RESOLUTION);
}

// The host plays for the bots, and may do so faster than anybody can watch.
TEST(Phones, come_to_their_own_turn_however_many_shots_they_have_missed) {
  Phone phone;
  constexpr int TURNS = 20;
  for (int turn = 1; turn < TURNS; ++turn) {
    phone.hear(turn, RoomEvent::TURN_CHANGED, R"({"next_slot_idx": 4})");
    phone.hear(turn, RoomEvent::SHOT_FIRED, R"({"slot_idx": 4, "angle_deg": -80, "force": 600})");
    phone.hear(turn, RoomEvent::SHOT_RESOLUTION, R"({"shooter_slot": 4})");
  }
  phone.hear(TURNS, RoomEvent::TURN_CHANGED, R"({"next_slot_idx": 0})");
  // Nineteen turns, each with its shot and result, are heard before the first step, and these 20
  // seconds must be enough to get past them all.
  phone.play(20);
  EXPECT_TRUE(phone.match->rules.is_turn_of(Seat{0}));
}

// By Bia's result Ana is dead, and yet the room gives her the next turn.
TEST(Phones, tell_a_room_that_waits_for_the_dead_how_they_stand) {
  Phone phone;
  phone.hear(1, RoomEvent::TURN_CHANGED, R"({"next_slot_idx": 4})");
  // The two values contradict each other, and the health of 0 decides: Ana counts as dead although
  // she is called alive.
  phone.hear(1, RoomEvent::SHOT_RESOLUTION, R"({"players": [{"slot_idx": 0, "hp": 0, "alive": true}]})");
  phone.hear(2, RoomEvent::TURN_CHANGED, R"({"next_slot_idx": 0})");
  phone.play(5);
  EXPECT_FALSE(phone.match->rules.is_game_over());  // else the room's match would go on without Ana
  ASSERT_EQ(phone.said.size(), 1u);
  EXPECT_EQ(phone.said[0].event, RoomEvent::SHOT_RESOLUTION);
  // The default is true, so an answer that leaves the flag out fails as well.
  EXPECT_FALSE(phone.said[0].payload.list("players").at(0).flag("alive", true));
}

// Else a manipulated game could play dead, and nobody would shoot at its wreck.
TEST(Phones, show_a_rival_alive_again_when_the_result_says_so) {
  Phone phone;
  const auto lives = [&] { return phone.match->field.lives(Seat{4}); };
  phone.hear(1, RoomEvent::TURN_CHANGED, R"({"next_slot_idx": 4})");
  // The message about the item brings a health of 0 along, which is enough to make the rival look
  // dead until the result.
  phone.hear(1, RoomEvent::ITEM_USED, R"({"slot_idx": 4, "item_id": "dual", "hp": 0})");
  phone.play(1);
  EXPECT_FALSE(lives());
  phone.hear(1, RoomEvent::SHOT_RESOLUTION, R"({"players": [{"slot_idx": 4, "hp": 700, "alive": true}]})");
  phone.play(1);
  EXPECT_TRUE(lives());
}

// A phone that has seen nothing of a match takes over its whole state from a result.
TEST(Results, bring_a_whole_match_to_another_device) {
  for (int number = 0; number < 12; ++number) {
    const MatchSetup setup = setup_of(number);
    const Own<Match> played{setup, create_fallback_map(), initialize_all_match_bots};
    const Own<Match> fresh{setup, create_fallback_map(), initialize_all_match_bots};
    // Only this match is played, for up to twelve turns, and then until no shot is open and
    // nothing moves, since its state is compared at rest.
    played->start();
    while (!played->is_over() && played->rules.turns_started() < 12) played->step();
    while (played->flow.is_shot_open() || played->field.is_anything_moving()) played->step();

    // The result goes through its written form and back, so anything lost in writing shows up in
    // the comparison below.
    const Record sent = *Record::read(written(played->flow.resolution(Seat{0})).written());
    const ShotResolution result = read_result(sent, fresh->flow.resolution(Seat{0}));
    const std::vector<CraterEntry> craters = played->terrain.export_craters_snapshot();
    EXPECT_TRUE(apply_resolution(fresh->overrule(), result, craters));
    // The same result applied again finds nothing to change, and says so.
    EXPECT_FALSE(apply_resolution(fresh->overrule(), result, craters));
    for (const ResolvedTankState& here : resolved_states(played->field)) {
      const ResolvedTankState there = resolved_state(fresh->field, here.slot_idx);
      // Of the dead only their death has to agree, as the rest of their state no longer matters.
      EXPECT_TRUE(here.alive ? here == there : !there.alive) << number << " " << number_of(here.slot_idx);
    }
    EXPECT_EQ(fresh->shots.heal_pots(), played->shots.heal_pots());
  }
}

TEST(Results, lose_only_what_is_wrong_in_them) {
  const Own<Match> match{setup_of(0), create_fallback_map(), initialize_all_match_bots};
  const ShotResolution here = match->flow.resolution(Seat{0});
  const auto read = [&](const char* json) { return read_result(*Record::read(json), here); };
  const ResolvedTankState &first = here.players[0], &second = here.players[1];

  // Seat 3 isn't in the duel, 99 is no seat at all, and 7 and null are no players. All four are
  // skipped, and the known states stay.
  EXPECT_EQ(
      read(R"({"players": [{"slot_idx": 3, "hp": 5}, {"slot_idx": 99}, 7, null]})").players, here.players);
  const ShotResolution odd = read(
      R"({"players": [{"slot_idx": 0, "x": "left", "hp": 5, "vehicle_id": "tank", "battle_items": ["?", "dual"]},
                      {"slot_idx": 4, "x": 1e300, "delay": -7, "ss_cooldown": 1e9, "tag_secondary_vehicle_id": 5}],
          "team_a_score_lives": 1e9, "thor_level": [], "winner_team": "Todos",
          "heal_pots": [{"x": 5}, {"x": 5, "shooter_slot": 2}]})");
  EXPECT_EQ(odd.players[0].x, first.x);
  // The wrong x beside it falls back to the known value, but doesn't spoil the health in the same
  // entry.
  EXPECT_EQ(odd.players[0].hp, 5);
  EXPECT_EQ(odd.players[0].vehicle_id, first.vehicle_id);
  // An unknown item leaves its place empty, so the one after it keeps its own.
  EXPECT_EQ(odd.players[0].deck, (BattleDeck{std::nullopt, "dual"}));
  // 1e300 is beyond the range of a float and would become infinite if it were simply converted.
  EXPECT_TRUE(std::isfinite(odd.players[1].x));
  EXPECT_EQ(odd.players[1].delay, 0);
  EXPECT_LT(odd.players[1].ss_cooldown, 10);  // its button has room for one digit
  EXPECT_EQ(odd.players[1].partner, second.partner);
  EXPECT_EQ(odd.thor_level, here.thor_level);
  EXPECT_LE(odd.team_a_score_lives, 5);  // without an island, each of them falls before anybody plays on
  EXPECT_FALSE(odd.verdict);
  // The first pot doesn't tell whose it is, and the second names a seat that isn't playing.
  EXPECT_TRUE(odd.heal_pots.empty());
}

TEST(Winners, are_named_in_many_ways) {
  const std::optional<GameManager::Verdict> a{{Team::A}}, b{{Team::B}}, draw{{}}, nobody;
  // In both fields 0 is team A and 1 is team B. winner_team_id goes first, and where it names no
  // team, like 2 or null, winner_team is read instead, without regard to case or spaces around it.
  const std::pair<const char*, std::optional<GameManager::Verdict>> CASES[] = {
      {R"({"winner_team_id": 1.0})", b},
      {R"({"winner_team_id": "team_a"})", a},
      {R"({"winner_team_id": 2, "winner_team": " b "})", b},
      {R"({"winner_team_id": null, "winner_team": 0})", a},
      {R"({"winner_team": "Aliados"})", a},
      {R"({"winner_team": "Nenhum"})", draw},
      {R"({"winner_team": "draw"})", nobody},
      {"{}", nobody}};
  for (const auto& [json, winner] : CASES) EXPECT_EQ(read_winner(*Record::read(json)), winner) << json;
}

}  // namespace
