// Mobiles that die, come back or leave while shots fly.
#include <gmock/gmock.h>

#include "shooting_range.h"

namespace {

// y grows downwards, so this is high above the island.
constexpr Vec TARGET = {1000, -100};

// Three projectiles, a tick or two apart.
TEST(Deaths, let_the_rest_of_a_salvo_pass_until_the_match_acts) {
  ShootingRange range;
  VehicleBase& target = range.put(Seat{1}, Team::B, TARGET);
  // Less than one projectile of the salvo takes (570 * 0.35, about 200), so the first one kills
  // and two are left.
  target.set_health_authoritative(100);
  target.set_tag_partner(TagPartner{"cosmic_goalie"});
  int deaths = 0;
  struct DeathCount : Living {
    DeathCount(Schedule& schedule, const VehicleBase& mobile, int& deaths) : Living(schedule) {
      listen(mobile.died, [&deaths](VehicleBase&) { ++deaths; });
    }
  };
  // Declared last and so destroyed first: it stops listening before the range and the counter go.
  const Own<DeathCount> count{range.schedule, target, deaths};

  range.shots.spawn_single_projectile(range.above({1000, -400}, WeaponType::SS));
  while (target.is_alive()) range.step(1);
  EXPECT_EQ(deaths, 1);
  EXPECT_EQ(range.told->ends.size(), 1u);
  EXPECT_EQ(range.shots.in_flight(), 2);

  // The partner comes in alive at the same place, so the two projectiles that were passing the
  // dead mobile now hit him.
  target.perform_tag_swap(false);  // the tick is over
  ASSERT_TRUE(target.is_alive());
  // The shield counts too, since the partner may lose that before his health.
  const double full = target.hull().health() + target.hull().shield_hp();
  while (range.shots.in_flight()) range.step(1);
  EXPECT_LT(target.hull().health() + target.hull().shield_hp(), full);
  EXPECT_EQ(deaths, 1);

  ShootingRange other;
  VehicleBase& dead = other.put(Seat{1}, Team::B, TARGET);
  dead.set_health_authoritative(100);
  other.fire(other.above({1000, -400}, WeaponType::SS));
  EXPECT_EQ(other.terrain.export_craters_snapshot().size(), 2u);  // of the two that passed the dead mobile
}

TEST(Deaths, by_ones_own_shot_come_late_enough) {
  ShootingRange range;
  // Takes over seat 0, because above() fires from there.
  VehicleBase& shooter = range.put(Seat{0}, Team::A, TARGET);
  shooter.set_health_authoritative(10);
  Volley up = range.above(TARGET + Vec(0, -44));
  up.angle = -90;
  range.shots.spawn_single_projectile(up);
  range.step(60);
  // A shot that starts right over its shooter mustn't hit him on its way up, only when it falls
  // back.
  EXPECT_TRUE(shooter.is_alive());
  while (range.shots.in_flight()) range.step(1);
  EXPECT_FALSE(shooter.is_alive());
  EXPECT_TRUE(range.told->blasts[0].is_direct);
  EXPECT_GT(shooter.last_shot.peak_drop, 100);
}

// They still spare the shooter's side, and do nothing for a mobile that has come back in the same seat.
TEST(Deaths, of_the_shooter_change_nothing_for_his_shots) {
  enum Fate { DIES, COMES_BACK, LEAVES };
  for (const Fate fate : {DIES, COMES_BACK, LEAVES})
    for (const bool teleports : {false, true}) {
      // This mobile's second shot gives life back to its shooter, which the last check below
      // needs.
      ShootingRange range("energy_monk");
      const VehicleBase& ally = range.put(Seat{1}, Team::A, TARGET);
      const VehicleBase& enemy = range.put(Seat{2}, Team::B, {1000, range.floor(1000)});
      Volley volley = range.above({1000, -400}, WeaponType::SHOT2);
      if (teleports) volley.item = BattleItemId("teleport");
      range.shots.spawn_single_projectile(volley);
      range.step(3);
      VehicleBase& shooter = *range.mobiles[Seat{0}];
      shooter.take_damage(1e6);
      if (fate == COMES_BACK) shooter.revive_for_score_respawn();
      if (fate == LEAVES) range.mobiles.remove(Seat{0});
      // Read before the shots land, and not at all if he left: remove() has then taken the mobile
      // that the reference names.
      const Vec place = fate == LEAVES ? Vec() : shooter.place();
      while (range.shots.in_flight()) range.step(1);

      EXPECT_EQ(ally.hull().health(), 1200);
      EXPECT_EQ(enemy.hull().health() < 1200, !teleports);
      for (const Witness::End& end : range.told->ends)
        EXPECT_EQ(end.how, teleports ? ShotEnd::TELEPORTED : ShotEnd::EXPLODED);
      // A teleport shot of a dead shooter ends as usual but moves nobody, not even the mobile that
      // has come back in his seat.
      if (fate != LEAVES) EXPECT_EQ(range.mobiles[Seat{0}]->place(), place);
      // The hits on the enemy must not bring a dead shooter back to life by the drain.
      if (fate == DIES) EXPECT_EQ(range.mobiles[Seat{0}]->hull().health(), 0);
    }
}

TEST(Deaths, in_the_air_leave_a_wreck_that_falls_on_and_is_in_nobodys_way) {
  ShootingRange range;
  VehicleBase& target = range.put(Seat{1}, Team::B, {1000, 100});
  const Island& island = range.terrain.island();
  // Five ticks of falling give it some speed, so it dies in mid-air and not at rest.
  for (int tick = 0; tick < 5; ++tick) target.step(island, 400);
  const float height = target.place().y;
  EXPECT_GT(height, 100);
  target.set_health_authoritative(10);
  range.fire(range.above({1000, -100}));
  ASSERT_FALSE(target.is_alive());
  target.enter_defeated_wreck_state();  // the tick is over

  range.fire(range.above({1000, -100}));
  EXPECT_FALSE(range.told->blasts.back().is_direct);  // it flew through the wreck, and dug a hole beneath it
  for (int tick = 0; tick < ticks(5) && !target.at_rest(island); ++tick) target.step(island, 400);
  EXPECT_TRUE(target.at_rest(island));
  // It fell at least 200 px farther as a wreck.
  EXPECT_GT(target.place().y, height + 200);
  EXPECT_LT(target.place().y, 700);
}

}  // namespace
