/*
 * Checks whose turn comes next, what a turn costs and when it ends. Delay decides the order: a
 * test adds some to the mobile on turn, ends the turn, and after a pause of 0.8 s the mobile with
 * the least delay begins. Time is counted in ticks, 60 to the second, so the expected waits are
 * exact numbers of steps.
 */
#include "rule_table.h"

namespace {

using testing::ElementsAre;

TEST(Turns, begin_with_the_teams_taking_turns) {
  struct Case {
    std::vector<Seat> seats, order;
    std::vector<int> delays;
  };
  for (const Case& it : {
           Case{{Seat{0}, Seat{4}}, {Seat{0}, Seat{4}}, {0, 0}},
           Case{{Seat{0}, Seat{1}, Seat{4}, Seat{5}}, {Seat{0}, Seat{4}, Seat{1}, Seat{5}}, {0, 10, 20, 30}},
           Case{{Seat{0}, Seat{1}, Seat{4}}, {Seat{0}, Seat{4}, Seat{1}}, {0, 10, 20}},
       }) {
    // Starts with an empty table and fills it by hand, so setup_match() has to be called again
    // once the seats are known.
    RuleTable match({});
    for (const Seat seat : it.seats) {
      match.combatants[seat].plays = true;
      match.mobiles.add({.seat = seat});
    }
    // The teams alternate, and each place in the order is 10 behind the one before. With seats 0,
    // 1 and 4, seat 1 comes last at 20, as team B has nobody left to go between.
    match.rules.setup_match();
    std::vector<Seat> order;
    std::vector<int> delays;
    for (const DelayRankingEntry& entry : match.rules.get_delay_ranking()) {
      order.push_back(entry.seat);
      delays.push_back(entry.delay);
    }
    EXPECT_EQ(order, it.order);
    EXPECT_EQ(delays, it.delays);
  }
}

TEST(Turns, go_to_the_least_delay_and_keep_all_distances) {
  RuleTable match({Seat{0}, Seat{4}, Seat{5}});
  match.rules.start_match();
  match.mobile(Seat{0}).add_delay(300);
  match.mobile(Seat{4}).add_delay(150);  // 160 in all
  // The delays are now 300, 160 and 20 for seats 0, 4 and 5. Seat 5 begins, and its 20 is taken
  // from all, which leaves 280, 140 and 0.
  match.end_turn();
  EXPECT_EQ(match.rules.current_player(), Seat{5});
  match.mobile(Seat{5}).add_delay(500);
  // Seat 5 is at 500 now, so seat 4 begins with 140. Taking that from everybody leaves 140, 0 and
  // 360.
  match.end_turn();
  EXPECT_EQ(match.rules.current_player(), Seat{4});
  EXPECT_EQ(match.mobile(Seat{0}).delay(), 140);
  EXPECT_EQ(match.mobile(Seat{4}).delay(), 0);
  EXPECT_EQ(match.mobile(Seat{5}).delay(), 360);
}

TEST(Turns, of_equal_delay_keep_the_order_of_the_first_round) {
  RuleTable match({Seat{0}, Seat{1}, Seat{4}, Seat{5}});
  match.rules.start_match();
  for (const Seat seat : {Seat{0}, Seat{1}, Seat{4}, Seat{5}})
    match.mobile(seat).set_delay_authoritative(seat == Seat{0} ? 200 : 100);
  // Three seats are equal at 100, and the first round went 0, 4, 1, 5. Each one that has played
  // gets 300 more, which puts it behind those still waiting.
  for (const Seat seat : {Seat{4}, Seat{1}, Seat{5}}) {
    match.end_turn();
    EXPECT_EQ(match.rules.current_player(), seat);
    match.mobile(seat).add_delay(300);
  }
}

TEST(Turns, begin_with_a_full_tank_a_mended_shield_and_no_guard) {
  RuleTable match({Seat{0}, Seat{4}});
  match.mobiles.add({.seat = Seat{4}, .team = Team::B, .mobile = "cosmic_goalie"});
  VehicleBase& goalie = match.mobile(Seat{4});
  goalie.set_down(match.mobile(Seat{0}).place() + Vec(300, 0), match.terrain.island());
  match.rules.start_match();
  // Fuel and guard are spoilt before the turn, so that only its beginning can put them right.
  goalie.set_fuel_authoritative(0);
  goalie.set_health_authoritative(500, -1, 100);
  goalie.activate_bungee_guard();
  // Puts seat 0 behind the 10 of seat 4, which therefore plays next.
  match.mobile(Seat{0}).add_delay(200);
  match.end_turn();
  ASSERT_TRUE(match.rules.is_turn_of(Seat{4}));
  EXPECT_EQ(goalie.fuel(), goalie.mobile()->fuel);
  EXPECT_EQ(goalie.hull().shield_hp(), 150);
  EXPECT_FALSE(goalie.is_bungee_guarded());
}

TEST(Turns, cost_the_shot_and_the_time) {
  struct Case {
    int seconds, delay_bonus;
    WeaponType weapon;
  };
  for (const Case& it :
       {Case{0, 0, WeaponType::SHOT1}, Case{10, 0, WeaponType::SS}, Case{10, 20, WeaponType::SS}}) {
    RuleTable match({Seat{0}, Seat{4}});
    const Vec place = match.mobile(Seat{0}).place();
    match.mobiles.add({.pilot = {.delay_bonus = it.delay_bonus}, .place = place});
    match.rules.start_match();
    match.step(it.seconds * 60);
    const int cost =
        match.rules.get_shot_delay(Seat{0}, it.weapon) + match.rules.get_turn_thinking_delay(Seat{0});
    // Each point of bonus takes 1.5 % off. With 20 the factor is 0.7, so ten seconds cost 56
    // instead of 80. The minimum of 180 is applied after the reduction and isn't reduced itself.
    const double part = 1 - 0.015 * it.delay_bonus;
    const int weapon = int(std::round(match.mobile(Seat{0}).mobile()->weapon(it.weapon).delay * part));
    EXPECT_EQ(cost, std::max(180, weapon) + int(std::round(it.seconds * 8 * part)));
  }
}

// Peers compare both numbers, so every device has to count alike.
TEST(Turns, are_counted_for_peers) {
  RuleTable match({Seat{0}, Seat{4}});
  const auto counted = [&] {
    return std::pair(match.rules.turn_transition_seq(), match.rules.wind().wind_turn_counter());
  };
  // The first number rises when a turn begins and again when it ends, the second only when one
  // begins. Setting the wind's counter to 40 leaves the first alone, so the last end_turn() gives
  // 5 + 2 and 40 + 1.
  EXPECT_EQ(counted(), std::pair(1, 0));
  match.rules.start_match();
  EXPECT_EQ(counted(), std::pair(2, 1));
  match.rules.end_current_turn();
  EXPECT_EQ(counted(), std::pair(3, 1));
  match.step(ticks(0.8));
  EXPECT_EQ(counted(), std::pair(4, 2));
  match.rules.apply_authoritative_remote_turn(Seat{4});
  EXPECT_EQ(counted(), std::pair(5, 3));
  match.rules.wind().set_turn_counter(40);
  match.end_turn();
  EXPECT_EQ(counted(), std::pair(7, 41));
}

// Writes down what the rules announce, in order. It has to exist before start_match(), or it would
// miss the first tick of the countdown.
struct Timer : Living {
  std::vector<int> ticks;
  std::vector<Seat> timed_out;
  Timer(Schedule& schedule, GameManager& rules) : Living(schedule) {
    listen(rules.turn_timer_tick, [this](int left) { ticks.push_back(left); });
    listen(rules.turn_timed_out, [this](Seat seat) { timed_out.push_back(seat); });
  }
};

TEST(Turns, time_out_after_25_seconds_at_a_price) {
  RuleTable match({Seat{0}, Seat{4}});
  const Own<Timer> timer{match.schedule, match.rules};
  match.rules.start_match();
  match.moving = true;  // the player drives all the time
  // 1499 ticks, one short of 25 seconds. The next step has to be the one that times out.
  match.step(25 * 60 - 1);
  EXPECT_TRUE(timer->timed_out.empty());
  match.step();
  // Without this the next turn would wait for the movement, and the 48 ticks checked below would
  // be too few.
  match.moving = false;
  EXPECT_THAT(timer->timed_out, ElementsAre(Seat{0}));
  // One for each second from 25 down to 0, both included.
  EXPECT_EQ(timer->ticks.size(), 26u);
  EXPECT_EQ(timer->ticks.back(), 0);
  EXPECT_EQ(match.mobile(Seat{0}).delay(), 400);
  match.step(ticks(0.8) - 1);
  EXPECT_FALSE(match.rules.is_turn_active());
  match.step();
  EXPECT_TRUE(match.rules.is_turn_of(Seat{4}));
}

TEST(Turns, arent_prolonged_by_charging_again_and_again) {
  RuleTable match({Seat{0}, Seat{4}});
  match.rules.start_match();
  int ticks = 0;
  // Charging is on for one tick in 60 and off for the rest. The limit of 6000 ticks, or 100 s,
  // ends the loop should the turn never do so.
  for (; match.rules.is_turn_active() && ticks < 6000; ++ticks) {
    match.rules.set_charging(ticks % 60 == 0);
    match.step();
  }
  EXPECT_NEAR(ticks / 60.0, 25, 1.05);
}

TEST(Turns, wait_at_their_end_for_a_shot_that_is_being_charged) {
  RuleTable match({Seat{0}, Seat{4}});
  match.rules.start_match();
  match.rules.set_charging(true);
  // A charge held down carries the turn past its 25 seconds, by more than 7 s and at most 8.
  match.step(ticks(32));
  EXPECT_TRUE(match.rules.is_turn_active());
  match.step(ticks(1));
  EXPECT_FALSE(match.rules.is_turn_active());
}

TEST(Turns, wait_for_what_moves_but_not_forever) {
  for (const int moves_for : {60, 1000}) {
    RuleTable match({Seat{0}, Seat{4}});
    match.rules.start_match();
    match.mobile(Seat{0}).add_delay(200);
    match.moving = true;
    match.rules.end_current_turn();
    int waited = 0;
    while (!match.rules.is_turn_active()) {
      match.step();
      if (++waited == moves_for) match.moving = false;
    }
    // The first look comes after the pause, at tick 48, and the next at 60. The flag is cleared
    // only after that step, so it takes the look at 72 to find all at rest. Movement that lasts
    // longer is cut off after 240 ticks, or 4 s, by clear_orphan_shots().
    EXPECT_EQ(waited, moves_for == 60 ? 72 : 240);  // it looks every 0.2 s
    EXPECT_EQ(match.rules.safety_nets(), moves_for == 60 ? 0 : 1);
    EXPECT_EQ(match.cleared, match.rules.safety_nets());
  }
}

}  // namespace
