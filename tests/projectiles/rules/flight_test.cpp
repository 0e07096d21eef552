// How shots fly, burrow and end.
#include <gmock/gmock.h>
#if __has_feature(address_sanitizer)
#include <sanitizer/allocator_interface.h>
#endif

#include "ballistics/physics_calculator.h"
#include "shooting_range.h"

namespace {

using testing::DoubleNear;
using testing::ElementsAre;

// Each mobile and weapon scales gravity and wind in its own way: the side wind of 40 becomes 34
// (85%), 64 (160%) or stays 40. The flight must then match the drawn aim line exactly, not just
// nearly.
TEST(Flight, goes_where_the_aim_line_went) {
  struct Row {
    MobileId mobile;
    WeaponType weapon;
    double angle, gravity, wind;
  };
  for (const Row row :
       {Row{"toy_soldier", WeaponType::SHOT1, -60, 432, 34},
        {"sky_diver", WeaponType::SHOT1, -120, 372, 64},
        {"time_traveler", WeaponType::SHOT2, -45, 400, 40}}) {
    ShootingRange range(row.mobile);
    Volley volley = range.above({1400, 100}, row.weapon);
    volley.angle = row.angle;
    volley.wind = {40, -10};
    range.shots.spawn_single_projectile(volley);
    const ProjectileBase& shot = *range.shots.all()[0];
    EXPECT_NEAR(shot.setup().launch.gravity, row.gravity, 0.01);
    EXPECT_NEAR(shot.setup().launch.wind.x, row.wind, 0.01);
    std::array<Vec, 20> buffer;
    const TrajStyle style = shot.setup().traj_style;
    // The line has a point for every third tick and begins at the muzzle, so the first is compared
    // before any step.
    for (const Vec point : PhysicsCalculator::get_trajectory_points(shot.setup().launch, style, buffer)) {
      EXPECT_EQ(shot.position(), point) << row.mobile->id << shot.ticks_flown();
      range.step(3);
    }
    EXPECT_EQ(range.told->chrono_pauses, style == TrajStyle::CHRONO_PAUSE ? 2 : 0);  // one for each of two
  }
}

// The damage here is for each projectile: the second row's 167.5 comes from each of two, and the
// double phase makes the third row's 2 * 570 * 0.35 = 399.
TEST(Flight, begins_with_all_bonuses_and_takes_each_once) {
  struct Row {
    MobileId mobile;
    WeaponType weapon;
    WeatherPhase phase;
    size_t projectiles;
    double damage, radius;
  };
  for (const Row row :
       {Row{"toy_soldier", WeaponType::SHOT1, WeatherPhase::DARK_FOG, 1, 230, 52},
        {"toy_soldier", WeaponType::SHOT2, WeatherPhase::DARK_FOG, 2, 167.5, 56 * 0.82},
        {"toy_soldier", WeaponType::SS, WeatherPhase::DOUBLE_DEATH, 3, 2 * 570 * 0.35, 78 * 0.9},
        {"energy_monk", WeaponType::SS, WeatherPhase::DARK_FOG, 5, 625 * 0.21, 68 * 0.85}})
    for (const int attack_pct : {0, 20}) {
      ShootingRange range(row.mobile, {.attack_pct = attack_pct});
      // Must come before the spawn, since the weather's bonus is in the setup from the start.
      range.weather.set_phase(int(row.phase));
      range.shots.spawn_single_projectile(range.above({1400, 100}, row.weapon));
      // The whole salvo is in the list at once, even projectiles that are launched some ticks
      // later.
      ASSERT_EQ(range.shots.all().size(), row.projectiles);
      const double attack = range.mobiles[Seat{0}]->pilot().attack_multiplier;
      for (const auto& shot : range.shots.all()) {
        // Damage is rounded only when there is an attack bonus. Without one 167.5 stays as it is;
        // with a multiplier of 1.1 it would be 184.25 and so 184.
        EXPECT_DOUBLE_EQ(shot->setup().damage, attack_pct ? std::round(row.damage * attack) : row.damage);
        EXPECT_DOUBLE_EQ(shot->setup().explosion_radius, row.radius);
      }
      // With a multiplier of 1 the rows with a bonus would prove nothing.
      if (attack_pct) EXPECT_GT(attack, 1);
    }
}

TEST(Flight, grows_in_the_force_beam_once_and_as_a_special_shot_in_time) {
  ShootingRange range("time_traveler");
  range.weather.set_phase(int(WeatherPhase::FORCE));
  // Starts to the left of the beam and falls straight down, while the wind carries it to the right
  // and into the beam.
  Volley volley = range.above({1220, -300}, WeaponType::SS);
  volley.angle = -90;
  volley.wind = {20, 0};
  range.shots.spawn_single_projectile(volley);
  const ProjectileBase& shot = *range.shots.all()[0];
  // A copy, because the setup of the shot itself changes in flight.
  const ShotSetup before = shot.setup();
  // The bonus for time in the air comes with tick 45: none after 44 ticks, 12% after one more.
  range.step(44);
  EXPECT_EQ(shot.setup().damage, before.damage);
  range.step(1);
  EXPECT_DOUBLE_EQ(shot.setup().damage, before.damage * 1.12);
  EXPECT_DOUBLE_EQ(shot.setup().explosion_radius, before.explosion_radius * 1.12);
  while (shot.position().x < 1245) range.step(1);
  // The beam's 30% comes on top of the 12%, which makes 1.456 times the damage at launch.
  EXPECT_DOUBLE_EQ(shot.setup().damage, before.damage * 1.12 * 1.3);
  // Staying on for 20 more ticks must not add either bonus again.
  range.step(20);
  EXPECT_DOUBLE_EQ(shot.setup().damage, before.damage * 1.12 * 1.3);
}

TEST(Flight, splits_a_prism_shot_at_its_highest_point) {
  // Once to the right and once to the left, so that upper and lower don't get swapped with the
  // direction.
  for (const double angle : {-60, -120}) {
    ShootingRange range("light_dancer");
    Volley volley = range.above({1400, 0}, WeaponType::SHOT2);
    volley.angle = angle;
    range.shots.spawn_single_projectile(volley);
    // The list holds pointers, so this reference stays good when the split makes the list grow.
    const ProjectileBase& middle = *range.shots.all()[0];
    while (range.shots.all().size() == 1) {
      // The shot must split in the first tick in which it falls; a later split would find it
      // faster than this.
      EXPECT_LT(middle.velocity().y, 7);  // which it gains in a tick
      range.step(1);
    }
    ASSERT_EQ(range.shots.all().size(), 3u);
    for (const auto& shot : range.shots.all()) {
      EXPECT_EQ(shot->setup().damage, 131);  // 35% of 375
      EXPECT_DOUBLE_EQ(shot->setup().explosion_radius, 44 * 0.95 * 0.86);
    }
    // The split shot keeps its place in the list, and the new ones follow, the upper before the
    // lower. Upper means the smaller y velocity.
    const ProjectileBase &upper = *range.shots.all()[1], &lower = *range.shots.all()[2];
    EXPECT_LT(upper.velocity().y, middle.velocity().y);
    EXPECT_GT(lower.velocity().y, middle.velocity().y);
    // The upper one is slower than the lower one by this ratio. The tolerance allows for vectors
    // of floats.
    EXPECT_NEAR(lower.velocity().length() / upper.velocity().length(), 1.04 / 0.94, 1e-4);
    range.step(200);
    // The three parts must not split again, which would launch more.
    EXPECT_EQ(range.told->launched.size(), 3u);
  }
}

TEST(Flight, burrows_as_the_aim_line_showed_and_hits_from_below) {
  ShootingRange range("toy_engineer");
  // Starts 40 px above the ground and points down into it, so it enters the rock soon.
  Volley volley = range.above({900, range.floor(900) - 40}, WeaponType::SHOT2);
  volley.angle = 30;
  volley.force = 500;
  range.shots.spawn_single_projectile(volley);
  const ProjectileBase& shot = *range.shots.all()[0];
  std::array<Vec, 240> buffer;
  // The last argument asks for a point for each tick, so that line[i] is where the shot should be
  // after i steps.
  const std::span<Vec> line = PhysicsCalculator::get_subterranean_trajectory_points(
      shot.setup().launch, shot.setup().traj_style, range.terrain.columns(), buffer, 1);
  const Vec end = line.back();
  // The line has to pass x = 1200, where the ally will stand, or sparing him would prove nothing.
  EXPECT_GT(end.x, 1200);

  // Stands 40 px before the end of the line, so the shot comes up into him from the rock.
  VehicleBase& victim = range.put(Seat{1}, Team::B, {end.x - 40, range.floor(end.x - 40)});
  VehicleBase& ally = range.put(Seat{2}, Team::A, {1200, range.floor(1200)});
  // The loop ends when the shot does. It relies on an ended shot staying in the list until a later
  // step, as the reference is asked once more.
  for (size_t i = 0; i < line.size() && !shot.has_ended(); ++i, range.step(1))
    EXPECT_LT((shot.position() - line[i]).length(), 6) << i;
  ASSERT_THAT(range.told->blasts, testing::SizeIs(1));
  EXPECT_TRUE(range.told->blasts[0].is_direct);
  EXPECT_GT(range.told->blasts[0].crater_radius, 0);
  // More than 400 lost of 1200.
  EXPECT_LT(victim.hull().health(), 1200 - 400);
  EXPECT_EQ(ally.hull().health(), 1200);
  EXPECT_EQ(range.told->unstable, 0);
  EXPECT_TRUE(range.told->bonuses.empty());
}

TEST(Flight, tumbles_when_a_burrowing_shot_finds_no_rock) {
  ShootingRange range("toy_engineer");
  // High enough, and aimed upwards, so that the shot is still in the air when its time to find
  // rock runs out.
  Volley volley = range.above({1400, range.floor(1400) - 160}, WeaponType::SHOT2);
  volley.angle = -30;
  range.shots.spawn_single_projectile(volley);
  const ProjectileBase& shot = *range.shots.all()[0];
  // Twelve ticks are still steady, and the thirteenth makes it tumble.
  range.step(12);
  EXPECT_FALSE(shot.is_aerial_unstable());
  const double straight = shot.velocity().angle();
  range.step(1);
  EXPECT_TRUE(shot.is_aerial_unstable());
  // Gravity alone turns a shot of this speed by about one degree in a tick, so 8 must come from
  // the tumbling.
  EXPECT_GT(std::abs(shot.velocity().angle() - straight) * 180 / PI, 8);
  while (range.shots.in_flight()) range.step(1);
  EXPECT_EQ(range.told->entered_rock, 0);
  ASSERT_THAT(range.told->bonuses, testing::SizeIs(1));
  EXPECT_EQ(range.told->bonuses[0].kind, ShotBonus::UNSTABLE_PENALTY);
  // Having missed the rock leaves 55% of the damage: 231 of 420.
  EXPECT_DOUBLE_EQ(range.told->ends[0].setup.damage, 420 * 0.55);
}

TEST(Flight, flies_on_out_of_a_cliff_and_leaves_the_wall_alone) {
  // Ten starting points, since where and how steeply the shot leaves the cliff depends on where it
  // went in.
  for (int from = 380; from < 480; from += 10) {
    ShootingRange range("toy_engineer");
    // Overlapping holes make a shaft from x = 670 to 930 at its widest. Its left wall is the cliff
    // that the shot comes out of.
    for (int y = 400; y <= 600; y += 40) range.terrain.destroy_area({800, y}, 130);
    Volley volley = range.above({from, range.floor(from) - 30}, WeaponType::SHOT2);
    volley.angle = 30;
    volley.force = 900;
    range.shots.spawn_single_projectile(volley);
    const ProjectileBase& shot = *range.shots.all()[0];
    while (shot.is_burrowing() || range.told->entered_rock == 0) range.step(1);
    ASSERT_EQ(range.told->through_cliffs, 1);
    const double exit = shot.position().x;
    while (range.shots.in_flight()) range.step(1);
    // A shot that took the wall it had just left for a hit would end at about the exit.
    EXPECT_GT(range.told->ends[0].place.x, exit + 40) << from;
    EXPECT_TRUE(range.told->bonuses.empty());
  }
}

TEST(Flight, begins_beside_rock) {
  ShootingRange range;
  // side points downhill: if the floor lies lower, with a greater y, 20 px to the right, it is 1.
  // The muzzle then sits 17 px uphill at the height of the floor at x, close against the slope,
  // and the shot leaves downhill.
  const double x = 700, side = range.floor(x + 20) > range.floor(x) ? 1 : -1;
  Volley volley = range.above({x - 17 * side, range.floor(x) + 1});
  volley.angle = side > 0 ? -20 : -160;
  volley.force = 200;
  range.shots.spawn_single_projectile(volley);
  const ProjectileBase& shot = *range.shots.all()[0];
  range.step(1);
  // After a tick it still touches rock, and yet it goes on, because it is moving away.
  EXPECT_FALSE(range.terrain.ground().fits(shot.position(), 7));
  EXPECT_FALSE(shot.has_ended());
}

TEST(Flight, ends_once_whatever_gravity_and_wind_do) {
  const BattleItemId teleport = "teleport", heal_pot = "dual_plus";
  struct Case {
    std::optional<BattleItemId> item;
    double angle, gravity;
    Vec wind;
    ShotEnd end;
    bool has_report;
  };
  // No gravity, gravity upwards, or wind that outweighs the rest: such shots never come down on
  // the island. A lost teleport has an end of its own and still reports its flight to the shooter.
  for (const Case& it :
       {Case{{}, -90, 0, {}, ShotEnd::LOST, false},
        {{}, -90, -400, {}, ShotEnd::LOST, false},
        {{}, -45, 0, {-500, 0}, ShotEnd::LOST, false},
        {{}, 0, 40, {0, -27.6}, ShotEnd::LOST, false},  // it all but hovers
        {heal_pot, 180, 0, {}, ShotEnd::LOST, false},
        {teleport, -90, 0, {}, ShotEnd::MISSED_TELEPORT, true},
        {teleport, 180, 400, {-100, 0}, ShotEnd::MISSED_TELEPORT, true}}) {
    ShootingRange range;
    Volley volley = range.above({100, 0});
    volley.item = it.item;
    volley.angle = it.angle;
    volley.gravity = it.gravity;
    volley.wind = it.wind;
    range.fire(volley);
    ASSERT_THAT(range.told->ends, testing::SizeIs(1)) << it.angle;
    EXPECT_EQ(range.told->ends[0].how, it.end) << it.angle;
    EXPECT_TRUE(range.told->blasts.empty());
    EXPECT_EQ(range.mobiles[Seat{0}]->last_shot.flight_time > 0, it.has_report);
    // More steps must remove the shot without telling its end a second time.
    range.step(3);
    EXPECT_TRUE(range.shots.all().empty());
    EXPECT_EQ(range.told->ends.size(), 1u);
  }
}

TEST(Flight, explodes_inside_a_wall_and_under_a_ceiling) {
  ShootingRange range("cosmic_goalie");
  const double floor = range.floor(1400);
  // The muzzle is 60 px deep in rock, so the shot has to end within 30 px of where it began.
  Volley inside = range.above({1400, floor + 60});
  inside.item = BattleItemId("teleport");  // a bouncing shot wouldn't end here
  inside.angle = 0;
  range.fire(inside);
  ASSERT_THAT(range.told->ends, testing::SizeIs(1));
  EXPECT_EQ(range.told->ends[0].how, ShotEnd::TELEPORTED);
  EXPECT_LT(range.told->ends[0].place.x, 1430);

  // A low cave, in which a bouncing shot hits its floor and then what is above it.
  for (int x = 900; x <= 1100; x += 20) range.terrain.destroy_area({x, range.floor(700) + 90}, 26);
  Volley bouncing = range.above({920, range.floor(700) + 85});
  bouncing.angle = 35;
  range.fire(bouncing);
  // The teleport's end is the first of the two. It made no blast, so both blasts below are of the
  // bouncing shot: one at the cave's floor, one at its ceiling.
  ASSERT_THAT(range.told->ends, testing::SizeIs(2));
  EXPECT_EQ(range.told->ends[1].how, ShotEnd::EXPLODED);
  EXPECT_EQ(range.told->blasts.size(), 2u);
  EXPECT_GT(range.told->ends[1].place.y, range.floor(700));
}

TEST(Flight, clears_what_flies_and_leaves_what_lies) {
  ShootingRange range;
  Volley pot = range.above({1000, range.floor(1000) - 60});
  pot.item = BattleItemId("dual_plus");
  range.fire(pot);
  range.shots.spawn_single_projectile(range.above({1400, 0}, WeaponType::SHOT2));
  // The pot lies on the ground and no longer counts as in flight; these are the pair of the second
  // shot.
  EXPECT_EQ(range.shots.in_flight(), 2);
  range.shots.clear_flying();
  // The second call finds nothing that flies and must not tell any end again.
  range.shots.clear_flying();
  EXPECT_EQ(range.shots.in_flight(), 0);
  std::vector<ShotEnd> ends;
  for (const Witness::End& end : range.told->ends) ends.push_back(end.how);
  EXPECT_THAT(ends, ElementsAre(ShotEnd::RESTS, ShotEnd::CLEARED, ShotEnd::CLEARED));
  // Cleared shots leave the list with the next step; the pot stays.
  range.step(1);
  ASSERT_EQ(range.shots.all().size(), 1u);
  EXPECT_TRUE(range.shots.all()[0]->is_resting_heal_pot());
}

#if __has_feature(address_sanitizer)
TEST(Flight, takes_no_memory_while_nothing_happens) {
  // Static, because the hooks are plain function pointers and their lambdas can't capture
  // anything.
  static int taken = 0;
  ShootingRange range("energy_monk");
  // Fills the other seats, so that each step has mobiles to look at while the shots pass.
  for (int seat = 1; seat < SEATS; ++seat)
    range.put(Seat(seat), Team::B, {300 * seat, range.floor(300 * seat)});
  Volley volley = range.above({1400, 300}, WeaponType::SS);
  // Almost straight up, so that nothing is hit within the 60 ticks; a blast may well take memory.
  volley.angle = -80;
  range.shots.spawn_single_projectile(volley);
  __sanitizer_install_malloc_and_free_hooks(
      [](const volatile void*, size_t) { ++taken; }, [](const volatile void*) {});
  const int before = taken;
  range.step(60);
  EXPECT_EQ(taken, before);
  // All five are still flying, so the count covers undisturbed flight only.
  EXPECT_EQ(range.shots.in_flight(), 5);
}
#endif

}  // namespace
