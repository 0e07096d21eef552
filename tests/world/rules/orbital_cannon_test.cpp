/*
 * Checks how the cannon charges, whom a strike hurts and where its beam begins. A Dummy notes the
 * damage and shock it gets, and its hurt callback can change the cannon or another victim while a
 * strike is still going through its targets.
 */
#include "world/rules/orbital_cannon.h"

#include <gtest/gtest.h>

namespace {

struct Dummy : StrikeTarget {
  Vec at;
  int lives = 1;
  double health = 1000, shocked = 0;
  std::function<void(double)> hurt = [](double) {};

  explicit Dummy(Vec at) : at(at) {}
  Vec place() const override { return at; }
  int life() const override { return lives; }
  bool can_be_struck() const override { return health > 0; }
  void take_damage(double amount, DamageType type, std::optional<Seat> by) override {
    EXPECT_EQ(by, Seat{5});
    EXPECT_EQ(type, DamageType::ELECTRIC);
    health -= amount;
    hurt(amount);
  }
  void trigger_electric_shock(Seconds duration) override { shocked = duration; }
};

TEST(OrbitalCannon, grows_with_the_damage_of_the_match) {
  OrbitalCannon cannon;
  EXPECT_FALSE(cannon.add_thor_energy(0));
  // Energy adds up: 347.4 isn't enough, and another 0.1 reaches level 2, which the return value
  // tells.
  EXPECT_FALSE(cannon.add_thor_energy(347.4));
  EXPECT_TRUE(cannon.add_thor_energy(0.1));
  EXPECT_EQ(cannon.thor_level(), 2);
  EXPECT_TRUE(cannon.add_thor_energy(1e9));
  EXPECT_EQ(cannon.thor_level(), 6);

  OrbitalCannon told;
  told.set_authoritative(0, 5);
  // By itself 400 is enough for level 2, but it must not lower the level that was told.
  EXPECT_FALSE(told.add_thor_energy(400));
  EXPECT_EQ(told.thor_level(), 5);
  for (const double energy : {double(NAN), double(INFINITY), -1.0}) told.set_authoritative(energy, 1);
  EXPECT_EQ(told.thor_level(), 5);
  told.set_authoritative(7, 99);
  EXPECT_EQ(told.thor_level(), 6);
  EXPECT_EQ(told.thor_accumulated_energy(), 7);
}

TEST(OrbitalCannon, strikes_all_around_by_distance) {
  DestructibleTerrain terrain{MapData()};
  OrbitalCannon cannon;
  struct Row {
    double distance, damage;
  };
  // Half the way out gives half the damage; at 79 there are still 20, where an even fall to 0
  // would leave less than 2.
  for (const Row row : {Row{0, 150}, {40, 75}, {79, 20}, {80, 0}}) {
    Dummy dummy(Vec(1000 + row.distance, 500));
    cannon.trigger_thor_strike({1000, 500}, terrain, {&dummy}, Seat{5});
    EXPECT_EQ(1000 - dummy.health, row.damage) << row.distance;
    EXPECT_EQ(dummy.shocked, row.damage > 0 ? 0.55 : 0);
  }
  EXPECT_FALSE(terrain.ground().solid({1000, 550}));
}

TEST(OrbitalCannon, strikes_evenly_while_its_victims_charge_it) {
  DestructibleTerrain terrain{MapData()};
  OrbitalCannon cannon;
  Dummy first({1000, 500}), dying({1000, 500}), last({1000, 500});
  first.hurt = [&](double amount) {
    // The first hit of 150 adds 15000 energy and raises the level during the strike, yet the last
    // victim must still take 150.
    cannon.add_thor_energy(100 * amount);
    ++dying.lives;  // revived before the strike reaches it
  };
  cannon.trigger_thor_strike({1000, 500}, terrain, {&first, &dying, &last}, Seat{5});
  EXPECT_GT(cannon.thor_level(), 1);
  // Its life() differs from the one at the strike's start, so it is spared.
  EXPECT_EQ(dying.health, 1000);
  EXPECT_EQ(last.health, 850);
}

TEST(OrbitalCannon, fires_from_the_lens) {
  const SatelliteSight sight = OrbitalCannon().sight(SatelliteSystem());
  EXPECT_EQ(compute_thor_beam_muzzle_origin({1420, 600}, sight), Vec(1420, 171));
  EXPECT_EQ(compute_thor_beam_muzzle_origin({1420, 115}, sight), Vec(1420, 171));
}

}  // namespace
