/*
 * Checks how a hull turns raw damage into lost shield and health, how it regains them, and how
 * pilot stats are held to limits. Every row of the damage table gives a fresh hull one blow, then
 * compares the returned hit with what the hull has left. Damage is scaled by the mobile's answer
 * to its type, by guard and by defence, and the shield pays before the health does.
 */
#include "vehicles/rules/hull.h"

#include <gtest/gtest.h>

namespace {

using enum DamageType;

// The goalie takes a laser at 1.25, so 200 becomes 250; its shield of 300 stops 240 of that, as it
// pays a quarter more, and 10 reach the health. The guarded toy soldier takes 300 * 1.15 = 345,
// halved to 172.5. The sky diver's 125 falls to 75 with 40 % defence. A factor of 1.25 counts as
// strong, 1.15 does not.
TEST(Hull, loses_shield_first_and_then_health) {
  const struct {
    MobileId mobile;
    double damage;
    DamageType type;
    bool is_guarded;
    double shield_lost, health_lost;
    bool is_strong;
    LoadoutStats pilot = {};
  } CASES[] = {
      {"cosmic_goalie", 200, LASER, false, 300, 10, true},       // a laser costs the shield a quarter more
      {"cosmic_goalie", 100, ELECTRIC, false, 137.5, 0, false},  // as does electricity
      {"cosmic_goalie", 100, IMPACT, false, 95, 0, false},
      {"cosmic_goalie", 0, IMPACT, false, 0, 0, false},
      {"toy_soldier", 300, EXPLOSION, true, 0, 172.5, false},
      {"sky_diver", 100, ELECTRIC, false, 0, 125, true},
      {"sky_diver", 100, ELECTRIC, false, 0, 75, true, {.defense_pct = 40}},
  };
  for (const auto& it : CASES) {
    SCOPED_TRACE(it.mobile->id);
    Hull hull(it.mobile, PilotStats(it.pilot));
    hull.set_bungee_guard(it.is_guarded);
    const Hit hit = hull.take_damage(it.damage, it.type);
    EXPECT_NEAR(hit.shield_lost, it.shield_lost, 1e-9);
    EXPECT_NEAR(hit.health_lost, it.health_lost, 1e-9);
    EXPECT_NEAR(hit.shown, it.shield_lost + it.health_lost, 1e-9);
    EXPECT_EQ(hit.is_strong, it.is_strong);
    // Tells whether the mobile has a shield at all, so it holds for a blow of 0 too.
    EXPECT_EQ(hit.met_shield, it.mobile->max_shield > 0);
    EXPECT_EQ(hit.is_shield_only(), it.shield_lost > 0 && it.health_lost == 0);
    EXPECT_NEAR(hull.health(), it.mobile->health - it.health_lost, 1e-9);
    EXPECT_NEAR(hull.shield_hp(), it.mobile->max_shield - it.shield_lost, 1e-9);
  }
}

TEST(Hull, shows_overkill_but_loses_only_what_is_there) {
  Hull hull("toy_soldier");
  const Hit hit = hull.take_damage(2000, EXPLOSION);
  // 2000 * 1.15, not cut down to the 1200 health that were there.
  EXPECT_NEAR(hit.shown, 2300, 1e-9);
  EXPECT_EQ(hit.health_lost, 1200);
  EXPECT_FALSE(hull.is_alive());
}

TEST(Hull, regains_shield_or_health_and_tells_the_whole_amount) {
  Hull shielded("cosmic_goalie");
  EXPECT_EQ(shielded.regenerate().shield, 0);
  // 280 + 50 would pass the limit of 300: 20 are gained, yet 50 are told.
  shielded.set_authoritative(500, -1, 280);
  EXPECT_EQ(shielded.regenerate().shield, 50);
  EXPECT_EQ(shielded.shield_hp(), 300);
  EXPECT_EQ(shielded.health(), 500);

  Hull bionic("sky_diver");
  bionic.set_authoritative(930);
  EXPECT_EQ(bionic.regenerate().health, 35);
  EXPECT_EQ(bionic.health(), 940);
}

TEST(Hull, keeps_what_it_had_when_told_no_number) {
  for (const double none : {double(NAN), double(INFINITY), -double(INFINITY)}) {
    Hull hull("cosmic_goalie");
    hull.set_authoritative(600, 1200, 100);
    hull.set_authoritative(none, none, none);
    EXPECT_EQ(hull.health(), 600);
    EXPECT_EQ(hull.max_health(), 1200);
    EXPECT_EQ(hull.shield_hp(), 100);
  }
}

TEST(PilotStats, are_held_within_their_limits) {
  const PilotStats most(
      {.attack_pct = 30,
       .defense_pct = 80,
       .hp_bonus = 45,
       .dig_pct = 100,
       .popularity_pct = 100,
       .item_delay_pct = 60});
  EXPECT_DOUBLE_EQ(most.attack_multiplier, 1.3);
  // 80 % defence would leave 0.2 of a blow; the limit keeps it at 0.35.
  EXPECT_EQ(most.defense_multiplier, 0.35);
  EXPECT_EQ(most.dig_multiplier, 1.35);
  EXPECT_EQ(most.popularity_multiplier, 1.75);
  EXPECT_EQ(most.item_delay_multiplier, 0.5);
  const Hull hull("time_traveler", most);
  EXPECT_EQ(hull.health(), 1045);
  EXPECT_EQ(hull.max_health(), 1045);
}

}  // namespace
