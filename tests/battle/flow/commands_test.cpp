/*
 * Gives commands to a match and checks their price and their limits: the delay that a shot adds,
 * the time that a charge takes, and the seats that may act. State is read before a command and
 * compared afterwards, so a refused command must leave no trace.
 */
#include "arena.h"

namespace {

constexpr Seat OWN{0};

// For every weapon and item, with and without an outfit that lowers delays.
TEST(Commands, foretell_what_a_shot_costs) {
  for (const MobileId mobile : MobileId::all())
    for (const bool is_dressed : {false, true}) {
      MatchSetup setup = Arena::setup(MatchRuleMode::SCORE, 1);
      setup.seats[OWN].character_id = mobile;
      if (is_dressed) setup.seats[OWN].avatar_loadout = Cosmetics::get_bot_loadout_for_slot(1, 24);
      for (const WeaponType weapon : {WeaponType::SHOT1, WeaponType::SHOT2, WeaponType::SS})
        for (const std::optional<BattleItemId> item :
             std::initializer_list<std::optional<BattleItemId>>{{}, "dual", "dual_plus", "teleport"}) {
          const Own<Match> match(setup, Arena::map(), initialize_all_match_bots);
          match->start();
          // Lets part of the turn go by first, so that the delay for thinking has time to count.
          for (int tick = 0; tick < 200; ++tick) match->step();
          match->overrule().combatant(OWN).ss_cooldown = 0;
          match->choose_weapon(OWN, weapon);
          // Armed directly, so that pairs which use_item() refuses, such as dual with SS, are
          // foretold too.
          match->overrule().combatant(OWN).armed_item = item;
          const VehicleBase& own = *match->mobiles[OWN];
          // Must be read before the shot, which adds its cost to the delay.
          const int foretold =
              own.delay() + match->rules.get_turn_thinking_delay(OWN) + match->shot_cost(OWN);
          ASSERT_TRUE(match->fire({.seat = OWN, .angle = -80, .force = 500}));
          EXPECT_EQ(own.delay(), foretold) << mobile->id << int(weapon) << (item ? (*item)->id : "");
        }
    }
}

TEST(Commands, a_charge_that_is_given_up_buys_no_time) {
  Arena arena(MatchRuleMode::SCORE);
  arena.step(ticks(20));
  arena.match->charge(OWN, 500);
  EXPECT_EQ(arena.match->rules.turn_state(), TurnState::CHARGING);
  arena.step(60);
  arena.match->end_charge(OWN);
  EXPECT_EQ(arena.match->rules.turn_state(), TurnState::ACTIVE);
  // The 20 seconds, the second of charging and these ticks end one tick after 25 seconds. The turn
  // is over by then, so the charge didn't stop its clock.
  arena.step(ticks(25) - ticks(21) + 1);
  EXPECT_FALSE(arena.match->rules.is_turn_of(OWN));
}

TEST(Commands, change_nothing_for_whoever_may_not_act) {
  Arena arena(MatchRuleMode::TAG);
  const Seat other{4};
  const VehicleBase& mobile = *arena.match->mobiles[other];
  const double angle = mobile.aim().current_angle(), fuel = mobile.fuel();
  arena.match->turn_cannon(other, 5);
  arena.match->drive(other, 1);
  arena.match->charge(other, 500);
  // The empty text is a refusal without a reason, unlike the one for a second swap below.
  EXPECT_EQ(arena.match->swap_tag(other), "");
  arena.step(30);
  EXPECT_EQ(mobile.aim().current_angle(), angle);
  EXPECT_EQ(mobile.fuel(), fuel);
  EXPECT_EQ(arena.match->rules.turn_state(), TurnState::ACTIVE);

  EXPECT_EQ(arena.match->swap_tag(OWN), ACCEPTED);
  EXPECT_EQ(arena.match->swap_tag(OWN), "TAG já usado neste turno!");
  arena.match->drive(OWN, 1);
  arena.step(30);
  // The drive command is still in force here, so it takes the shot to keep the fuel at this level.
  const double driven = arena.mobile(OWN).fuel();
  arena.match->fire({.seat = OWN, .angle = -90, .force = 900});
  arena.step(30);
  EXPECT_EQ(arena.mobile(OWN).fuel(), driven);  // a shot ends the driving
}

}  // namespace
