// What shots do where they hit.
#include <gmock/gmock.h>

#include "shooting_range.h"

namespace {

using testing::ElementsAre;
using testing::SizeIs;

// In the sky no crater moves the target. A shot from above meets it 72 px above its place.
constexpr Vec TARGET = {1000, -100};
// The 72 px are the 46 + 26 of the test with two depths below.
constexpr Vec IMPACT = {1000, -172};

double lost(const VehicleBase& mobile) {
  return mobile.hull().max_health() - mobile.hull().health();
}

TEST(Impact, hits_one_fully_and_those_around_by_distance) {
  ShootingRange range;
  const VehicleBase& target = range.put(Seat{1}, Team::B, TARGET);
  struct Row {
    Seat seat;
    Team team;
    double distance, share;
  };
  // The blast's radius of 52 plus 45 for the mobile. Of 230 damage an enemy half as far away takes
  // 115, one just within reach 57.5, and one just beyond it nothing. An ally at a quarter of the
  // reach takes 86.25.
  constexpr double REACH = 52 + 45;
  const Row rows[] = {
      {Seat{2}, Team::B, REACH / 2, 0.5},
      {Seat{3}, Team::B, REACH - 0.1, 0.25},
      {Seat{4}, Team::B, REACH + 0.1, 0},
      {Seat{5}, Team::A, REACH / 4, 0.375},
      {Seat{6}, Team::A, REACH + 0.1, 0}};
  // Distance is measured from a point 35 px above a mobile's place, so this offset makes it purely
  // horizontal.
  for (const Row& row : rows) range.put(row.seat, row.team, IMPACT + Vec(-row.distance, 35));
  Volley volley = range.above({1000, -500});
  range.fire(volley);
  EXPECT_NEAR(lost(target), 230, 0.01);
  for (const Row& row : rows)
    EXPECT_NEAR(lost(*range.mobiles[row.seat]), 230 * row.share, 0.05) << number_of(row.seat);
  // Seat 6 is an ally too, but out of reach, so no attack on him is told.
  EXPECT_THAT(range.told->attacked_allies, ElementsAre(Seat{5}));
  ASSERT_THAT(range.told->blasts, SizeIs(1));
  EXPECT_EQ(range.told->blasts[0].crater_radius, 0);
  EXPECT_TRUE(range.terrain.export_craters_snapshot().empty());
}

TEST(Impact, spares_allies_where_the_shot_began_but_not_its_shooter) {
  ShootingRange range;
  range.put(Seat{1}, Team::B, TARGET);
  const VehicleBase& ally = range.put(Seat{2}, Team::A, IMPACT + Vec(40, 35));
  // At 48.5 px, half the reach of 97, the shooter takes half of 230 like an enemy would.
  const VehicleBase& shooter = range.put(Seat{0}, Team::A, IMPACT + Vec(-48.5, 35));
  // Fired 80 px above the impact, so the blast is still close to where the shot began, and the
  // ally is spared.
  range.fire(range.above(IMPACT - Vec(0, 80)));
  EXPECT_EQ(lost(ally), 0);
  EXPECT_NEAR(lost(shooter), 115, 0.05);
}

TEST(Impact, passes_allies_and_wrecks_and_leaves_a_crater) {
  for (const int dig_pct : {0, 40}) {
    ShootingRange range("toy_soldier", {.dig_pct = dig_pct});
    const VehicleBase& ally = range.put(Seat{1}, Team::A, TARGET);
    // Killed at once: a wreck of the other side lies in the way below the ally.
    range.put(Seat{2}, Team::B, TARGET + Vec(0, 100)).take_damage(1e6);
    range.fire(range.above({1000, -400}));
    EXPECT_EQ(lost(ally), 0);
    ASSERT_THAT(range.terrain.export_craters_snapshot(), SizeIs(1));
    const CraterEntry crater = range.terrain.export_craters_snapshot()[0];
    // A dig_pct of 40 widens the crater by a fifth: 52 * 1.2 = 62.4.
    EXPECT_EQ(crater.radius, dig_pct ? 62.4 : 52);
    // The floor comes from a fresh range, since in this one the crater has already lowered it.
    EXPECT_NEAR(crater.y, ShootingRange().floor(1000), 1);
  }
}

TEST(Impact, hits_what_comes_first_in_a_tick) {
  for (const double depth : {-6, 6}) {
    ShootingRange range;
    const double floor = range.floor(1000);
    // A shot from above meets a mobile 72 px above its place, so at depth -6 that point is 6 px
    // over the floor and the mobile is hit first. At 6 it is under the floor, and the ground comes
    // first.
    range.put(Seat{1}, Team::B, {1000, floor + depth + 46 + 26});
    Volley volley = range.above({1000, floor - 10 - 18});
    volley.force = 1060;  // 17 px a tick
    range.shots.spawn_single_projectile(volley);
    // One step reaches both the floor and the mobile, so their order within the tick decides, not
    // the order in which they are checked.
    range.step(1);
    ASSERT_THAT(range.told->blasts, SizeIs(1));
    EXPECT_EQ(range.told->blasts[0].is_direct, depth < 0);
  }
}

TEST(Impact, bounces_and_weakens) {
  ShootingRange range("cosmic_goalie");
  Volley volley = range.above({1000, 200}, WeaponType::SHOT2);  // a pair
  volley.angle = 60;
  range.fire(volley);
  ASSERT_THAT(range.told->ends, SizeIs(2));
  int bounces = 0;
  for (const Blast& blast : range.told->blasts) {
    bounces += blast.is_bounce;
    // A bounce leaves 55% of the full crater: about 23.5 instead of 42.6.
    EXPECT_NEAR(blast.crater_radius, 52 * 0.82 * (blast.is_bounce ? 0.55 : 1), 1e-9);
  }
  // Two bounces for each of the pair.
  EXPECT_EQ(bounces, 4);
  for (const Witness::End& end : range.told->ends) {
    // Each projectile has half of 370, and each of its two bounces leaves 80%: 185 * 0.64 = 118.4.
    EXPECT_NEAR(end.setup.damage, 370 * 0.5 * 0.64, 1e-9);
    EXPECT_GT(end.place.x, 1450);
  }
}

TEST(Impact, rewards_the_wind_that_turned_a_wind_weapon_back) {
  struct Row {
    MobileId mobile;
    double wind;
    bool turns_back;
    double damage;
  };
  for (const Row& row :
       {Row{"sky_diver", -110, true, 286},  // 112% of 255
        {"sky_diver", 0, false, 255},
        {"toy_soldier", -110, true, 230}}) {
    ShootingRange range(row.mobile);
    Volley volley = range.above({1400, 0});
    volley.angle = -70;
    volley.wind = {row.wind, 0};
    range.fire(volley);
    // The flight is reported as a backshot for either mobile, but only the wind weapon gains
    // damage and a bonus from it.
    EXPECT_EQ(range.mobiles[Seat{0}]->last_shot.backshot, row.turns_back);
    ASSERT_THAT(range.told->ends, SizeIs(1));
    EXPECT_EQ(range.told->ends[0].setup.damage, row.damage);
    // The comparison counts as 1 or 0: one bonus with the raised damage, otherwise none.
    EXPECT_EQ(range.told->bonuses.size(), row.damage == 286);
  }
}

TEST(Impact, moves_and_delays_by_the_weapon) {
  struct Row {
    MobileId mobile;
    WeaponType weapon;
    int delay, allys_delay;  // of all its projectiles
    double moves;            // a mobile 60 px to the right of the impact by so much
  };
  for (const Row row :
       {Row{"time_traveler", WeaponType::SHOT1, 40, 0, 0},
        {"time_traveler", WeaponType::SHOT2, 160, 0, 0},
        {"time_traveler", WeaponType::SS, 130, 0, -27},
        {"cosmic_goalie", WeaponType::SS, 0, 0, -27},
        {"sky_diver", WeaponType::SS, 0, 0, 38},
        {"toy_soldier", WeaponType::SS, 0, 0, 0}}) {
    ShootingRange range(row.mobile);
    // With so much health it outlives the whole salvo, so each projectile ends here and none flies
    // on to the ground.
    range.put(Seat{1}, Team::B, TARGET).set_health_authoritative(9000, 9000);
    // Enemy and ally stand in the same spot, so they differ by team alone: both are moved, but
    // only the enemy is delayed.
    VehicleBase& enemy = range.put(Seat{2}, Team::B, TARGET + Vec(60, -20));
    VehicleBase& ally = range.put(Seat{3}, Team::A, TARGET + Vec(60, -20));
    enemy.set_health_authoritative(9000, 9000);
    range.fire(range.above({1000, -260}, row.weapon));
    EXPECT_EQ(enemy.delay(), row.delay) << row.mobile->id;
    EXPECT_EQ(ally.delay(), row.allys_delay) << row.mobile->id;
    // Negative values pull towards the impact at x = 1000, positive ones push away from it.
    EXPECT_NEAR(enemy.place().x, 1060 + row.moves, 0.01) << row.mobile->id;
    EXPECT_NEAR(ally.place().x, 1060 + row.moves, 0.01) << row.mobile->id;
  }
}

TEST(Impact, drains_life_only_when_it_hurt) {
  for (const bool hurts : {false, true}) {
    ShootingRange range("energy_monk");
    // Well under his full health, so that there is room for the drain to show.
    range.mobiles[Seat{0}]->set_health_authoritative(500);
    if (hurts) range.put(Seat{1}, Team::B, TARGET);
    range.fire(range.above({1000, -400}, WeaponType::SHOT2));
    // Each of the two hits gives back 70: 500 + 140 = 640.
    EXPECT_EQ(range.mobiles[Seat{0}]->hull().health(), hurts ? 640 : 500);  // two projectiles
  }
}

TEST(Impact, calls_the_satellite_in_its_phase) {
  ShootingRange range;
  range.weather.set_phase(int(WeatherPhase::THOR));
  const VehicleBase& target = range.put(Seat{1}, Team::B, TARGET);
  range.fire(range.above({1000, -400}));
  // The shot alone takes 230, so anything above that came from the satellite.
  EXPECT_GT(lost(target), 231);
  EXPECT_THAT(range.terrain.export_craters_snapshot(), SizeIs(1));
}

TEST(HealPot, heals_whom_it_reaches_and_waits_for_others) {
  ShootingRange range;
  const auto throw_pot = [&](double x) {
    Volley pot = range.above({x, range.floor(x) - 150});
    pot.item = BattleItemId("dual_plus");
    range.fire(pot);
  };
  VehicleBase& enemy = range.put(Seat{1}, Team::B, {1000, range.floor(1000)});
  enemy.set_health_authoritative(100);
  // The pot lands 40 px away and heals an enemy as well: it doesn't ask for the team.
  throw_pot(1040);
  EXPECT_EQ(enemy.hull().health(), 100 + 420);  // 35% of 1200

  // The thrower gets a new mobile right where his next pot lands. It must not heal him, so it
  // comes to rest.
  range.put(Seat{0}, Team::A, {1400, range.floor(1400)}).set_health_authoritative(100);
  throw_pot(1400);
  range.step(10);
  EXPECT_EQ(range.mobiles[Seat{0}]->hull().health(), 100);
  ASSERT_THAT(range.shots.all(), SizeIs(1));
  const Vec place = range.shots.all()[0]->position();
  EXPECT_NEAR(place.y, range.floor(1400) - 8, 2);

  // Digs away the ground under the resting pot.
  range.terrain.destroy_area(place, 50);
  range.step(10);
  EXPECT_EQ(range.shots.all()[0]->position(), place);  // it doesn't fall
  VehicleBase& ally = range.put(Seat{2}, Team::A, {1430, place.y});
  // At 30 px the ally is reached, and at 35 px this one isn't.
  VehicleBase& farther = range.put(Seat{3}, Team::A, {1435, place.y});
  for (VehicleBase* it : {&ally, &farther}) it->set_health_authoritative(1000);
  range.step(2);
  // Health stops at the maximum of 1200, though the bonus below reports the full 420.
  EXPECT_EQ(ally.hull().health(), 1200);
  EXPECT_EQ(farther.hull().health(), 1000);
  EXPECT_EQ(range.told->bonuses.back().amount, 420);
  EXPECT_TRUE(range.shots.all().empty());

  ASSERT_THAT(range.told->ends, SizeIs(2));
  EXPECT_EQ(range.told->ends[0].how, ShotEnd::HEALED);
  // Healing from rest tells no further end, so RESTS stays the pot's last.
  EXPECT_EQ(range.told->ends[1].how, ShotEnd::RESTS);
  // This is the hole that the test dug itself; the pots left none.
  EXPECT_TRUE(range.terrain.export_craters_snapshot().size() == 1);
}

}  // namespace
