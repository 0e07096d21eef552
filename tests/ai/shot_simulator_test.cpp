/*
 * Compares the bot's simulated flights with two other accounts of the same shot: a plain walk tick
 * by tick and the projectiles of a real match. The rest pins down how a flight's end is reported,
 * which shots count as lost, and what a weapon's profile and safe radii come to. A simulator is
 * tied to an environment made from one view, so a test that changes wind, gravity or mobiles
 * builds both anew.
 */
#include "ai/shot_simulator.h"

#include "ai/shot_search.h"
#include "ballistics/muzzle.h"
#include "ballistics/shot_limits.h"
#include "projectiles/rules/projectiles.h"
#include "views.h"

namespace {

// Four weapons whose flights differ: a plain shot, one that can bounce, one that goes through the
// ground and the teleport, which is lost after a shorter time.
const WeaponBallisticProfile SHELL = BotAI::get_weapon_ballistic_profile("toy_soldier", WeaponType::SHOT1);
const WeaponBallisticProfile METEOR = BotAI::get_weapon_ballistic_profile("cosmic_goalie", WeaponType::SHOT1);
const WeaponBallisticProfile DRILL = BotAI::get_weapon_ballistic_profile("toy_engineer", WeaponType::SHOT2);
const WeaponBallisticProfile CAPSULE =
    BotAI::get_weapon_ballistic_profile("toy_soldier", WeaponType::SHOT1, "teleport");

// Tick by tick, with the ground asked each time.
std::optional<Vec> plain_impact(const ShotSimulator& simulator, double angle, double force) {
  // Knows nothing of mobiles, so it flies on where the simulator would stop at one. The caller has
  // to sort such flights out.
  const ColumnTable& columns = simulator.environment().view.columns;
  Flight flight(simulator.launch(angle, force));
  // The first tick is flown without a look at the ground.
  flight.step();
  for (int tick = 2; tick < ticks(13); ++tick) {
    flight.step();
    // Asked before the ground is, so a shot lost on this tick gives no impact even if it's in
    // rock.
    if (ShotLimits::is_lost(flight.position, flight.velocity, tick)) return {};
    if (columns.is_point_solid(flight.position)) return flight.position;
  }
  return {};
}

TEST(ShotSimulator, leaps_through_the_air_without_missing_any_ground) {
  std::vector<Outline> hills = {
      block(0, 800, 2840, 1000), block(900, 300, 980, 330), block(1800, 200, 1820, 800)};
  // A row of peaks on top of the floor at 800. At x = 100, 700 % 400 = 300 puts the top at 550; a
  // height below 50 would stay hidden under the floor.
  for (double x = 100; x < 2700; x += 170)
    hills.push_back({{x, 850}, {x + 60, 850 - int(x * 7) % 400}, {x + 120, 850}});
  BotView view = view_of(hills, {{0, {700, 600}}, {4, {2500, 380}}});
  Random random(5);
  int impacts = 0, elsewhere = 0;
  // Wind, angle and force are drawn anew for each flight. Strides of 7 and 1 take turns, and both
  // have to agree with the plain walk.
  for (int i = 0; i < 3000; ++i) {
    view.wind = {random.between(-80, 80), random.between(-40, 40)};
    const BotSimEnvironment environment(view);
    const ShotSimulator simulator(environment, SHELL);
    const double angle = random.between(-170, -10), force = random.between(100, 1060);
    const auto plain = plain_impact(simulator, angle, force);
    const ShotSimResult shot =
        simulator.fly({.real_angle = angle, .force = force, .target = {2500, 380}, .stride = i % 2 ? 1 : 7});
    if (!plain || !shot.hit_terrain) continue;  // it has hit a mobile, or left the world
    ++impacts;
    elsewhere += (shot.hit_pos - *plain).length() > 20;  // it grazed a wall, perhaps
  }
  // A few disagreements are allowed, for a tiny difference decides whether a shot grazes an edge.
  // The lower limit on impacts keeps the test from passing on flights that were mostly skipped.
  EXPECT_LT(elsewhere, 10);
  EXPECT_GT(impacts, 1500);
}

// Or every bot would miss, and learn the wrong lesson from it.
TEST(ShotSimulator, lands_where_the_matchs_own_shots_do) {
  for (const MobileId mobile : MobileId::all())
    for (const WeaponType weapon : {WeaponType::SHOT1, WeaponType::SHOT2, WeaponType::SS}) {
      DestructibleTerrain terrain{MapData()};
      SatelliteSystem weather;
      weather.set_phase(int(WeatherPhase::DARK_FOG));
      OrbitalCannon cannon;
      Mobiles mobiles;
      const auto on_ground = [&](double x) { return Vec(x, terrain.columns().get_surface_y_at(x)); };
      const VehicleBase& shooter = mobiles.add({.mobile = mobile, .place = on_ground(700)});
      const WeaponBallisticProfile profile = BotAI::get_weapon_ballistic_profile(mobile, weapon);
      // Positive angles point downwards: a weapon that travels through the ground has to be fired
      // into it, the others up into the air.
      const SimulatedShot aimed = {
          .real_angle = profile.is_subterranean ? 30.0 : -55.0,
          .force = profile.is_subterranean ? 500.0 : 700.0,
          .target = {2600, 600}};

      // Wind, gravity and ground must be the same here as in the match below, or the two flights
      // could not be compared.
      BotView view = {.seat = Seat{0}, .wind = {30, -10}, .gravity = 400, .columns = terrain.columns()};
      // The shooter is alone, so no other mobile can end the flight early.
      view.mobiles.push_back({.seat = Seat{0}, .mobile = mobile, .place = shooter.place()});
      const BotSimEnvironment environment(view);
      const ShotSimResult thought = ShotSimulator(environment, profile).fly(aimed);

      Projectiles shots{Battlefield{terrain, weather, cannon, mobiles}};
      // Starts from the muzzle of the same place with a tilt of 0, as the view above gives none.
      shots.spawn_single_projectile(
          {.shooter = Seat{0},
           .mobile = mobile,
           .weapon = weapon,
           .muzzle = muzzle(shooter.place(), 0),
           .angle = aimed.real_angle,
           .force = aimed.force,
           .wind = view.wind,
           .gravity = view.gravity});
      // A weapon that pauses on its way arrives later by these ticks, though at the same place.
      const int pauses = profile.traj_style == TrajStyle::CHRONO_PAUSE ? 9 : 0;  // ticks, on the same way
      // Counts from 1 and stops short of the sum, so a thought of 100 ticks gives 99 steps, or 108
      // with the pauses. A projectile that ends sooner stays where it ended.
      for (int tick = 1; tick < thought.ticks + pauses && !shots.all()[0]->has_ended(); ++tick) shots.step();
      EXPECT_LT((thought.hit_pos - shots.all()[0]->position()).length(), 20) << mobile->id << int(weapon);
    }
}

TEST(ShotSimulator, tells_how_a_shot_ends) {
  const SafeRadii safe = {152, 152};
  const auto fly = [&](const WeaponBallisticProfile& weapon, const BotView& view, SimulatedShot shot) {
    const BotSimEnvironment environment(view);
    shot.safe = safe;
    return ShotSimulator(environment, weapon).fly(shot);
  };
  const BotView duel = view_of({PLAIN}, {{0, {400, 600}}, {4, {1400, 600}}});
  // Fired straight up, the shot is reported as lost and also as a danger to the bot, at distance
  // 0. Neither flag replaces the other. In a duel there's no ally, so safe_allies stays true.
  const ShotSimResult straight_up =
      fly(SHELL, duel, {.real_angle = -90, .force = 400, .target = {1400, 600}});
  EXPECT_TRUE(straight_up.out_of_bounds);
  EXPECT_EQ(straight_up.min_self_dist, 0);
  EXPECT_FALSE(straight_up.safe_self);
  EXPECT_TRUE(straight_up.safe_allies);

  // Down onto a place where an ally is near, with a bounce left.
  const SimulatedShot flat = {.real_angle = -45, .force = 600, .target = {2600, 600}, .bounces = 1};
  // The same shot without a bounce shows where it first comes down; the cases below place their
  // mobiles around this point.
  const Vec first = fly(METEOR, duel, {.real_angle = -45, .force = 600, .target = {2600, 600}}).hit_pos;
  // The ally stands 40 past that point, well within the 152. The flight must be judged there
  // instead of going on with its bounce.
  const ShotSimResult near_ally =
      fly(METEOR, view_of({PLAIN}, {{0, {400, 600}}, {1, {first.x + 40, 600}}, {4, {2600, 600}}}), flat);
  EXPECT_TRUE(near_ally.hit_terrain && near_ally.safe_self && !near_ally.safe_allies);
  EXPECT_NEAR(near_ally.min_ally_dist, 40, 8);
  const BotView far_duel = view_of({PLAIN}, {{0, {400, 600}}, {4, {2600, 600}}});
  EXPECT_GT(fly(METEOR, far_duel, flat).hit_pos.x, first.x + 100);  // it bounces

  // An enemy stands on the bot.
  const BotView crowded = view_of({PLAIN}, {{0, {400, 600}}, {4, {2600, 600}}, {5, {410, 600}}});
  // The enemy is 10 from the bot, so the shell meets it right after leaving.
  EXPECT_FALSE(fly(SHELL, crowded, flat).safe_self);

  // Another enemy stands in its way.
  const ShotSimResult stopped =
      fly(SHELL, view_of({PLAIN}, {{0, {400, 600}}, {4, {2600, 600}}, {5, {first.x - 15, 600}}}), flat);
  // A mobile that isn't the target is reported as terrain, and the distance is still measured to
  // the target, not to whoever was hit.
  EXPECT_TRUE(stopped.hit_terrain && !stopped.hit_target_direct);
  EXPECT_NEAR(stopped.dist_to_target, 2600 - first.x, 60);

  // Fired upwards, the weapon for the ground gets nowhere. Infinity makes it compare as worse than
  // any real miss.
  EXPECT_EQ(
      fly(DRILL, duel, {.real_angle = -80, .force = 600, .target = {1400, 600}}).dist_to_target, INFINITY);
}

TEST(ShotSimulator, loses_every_shot_where_the_match_does) {
  BotView view = view_of({PLAIN}, {{0, {1400, 600}}, {4, {2200, 600}}});
  // Reads the view by reference, so each change below stays in force for the flights after it.
  const auto fly = [&](const WeaponBallisticProfile& weapon, double angle, double force) {
    const BotSimEnvironment environment(view);
    return ShotSimulator(environment, weapon)
        .fly({.real_angle = angle, .force = force, .target = {2200, 600}});
  };
  EXPECT_TRUE(fly(CAPSULE, -80, 700).hit_terrain);
  EXPECT_TRUE(fly(CAPSULE, -80, 1060).out_of_bounds);  // more than 4 s
  view.gravity = 200;
  EXPECT_TRUE(fly(SHELL, -85, 900).hit_terrain || fly(SHELL, -85, 900).hit_target_direct);
  EXPECT_TRUE(fly(SHELL, -85, 1060).out_of_bounds);  // it still rises above the highest place
  // Without gravity and with the wind blowing upwards, nothing brings the shell down again.
  view.gravity = 0, view.wind = {0, -100};
  EXPECT_TRUE(fly(SHELL, -85, 300).out_of_bounds);
}

TEST(WeaponProfile, knows_spread_item_and_weather) {
  // A function pointer doesn't carry default arguments, hence the explicit {} for no item.
  const auto profile = BotAI::get_weapon_ballistic_profile;
  EXPECT_EQ(profile("toy_soldier", WeaponType::SHOT2, {}).total_base_damage, 335);
  // Two shots, twice the damage: 2 * 335 = 670.
  EXPECT_EQ(profile("toy_soldier", WeaponType::SHOT2, "dual").total_base_damage, 670);
  const WeaponBallisticProfile pot = profile("toy_engineer", WeaponType::SHOT2, "dual_plus");
  // With this item the weapon's own way through the ground must no longer count: the pot flies,
  // harms nobody and may be thrown steeply.
  EXPECT_TRUE(pot.is_benign() && !pot.is_subterranean);
  EXPECT_LT(pot.angles.min, -80);

  // Made by hand, so that the radii asked for below rest on these numbers and on the number of
  // projectiles borrowed from the SS.
  WeaponBallisticProfile salvo = {.pattern = SHELL.pattern, .explosion_radius = 80, .splash_radius = 125};
  salvo.pattern.projectiles = profile("toy_soldier", WeaponType::SS, {}).pattern.projectiles;
  struct Case {
    WeatherPhase phase;
    int thor_level;
    double self, allies;
  };
  for (const auto& [phase, level, self, allies] :
       {Case{WeatherPhase::MOON, 9, 170, 177}, {WeatherPhase::DOUBLE_DEATH, 1, 250, 257}}) {
    // Allies are given 7 more than the bot itself in both weathers.
    EXPECT_EQ(BotAI::compute_safe_radii(salvo, phase, level).self, self);
    EXPECT_EQ(BotAI::compute_safe_radii(salvo, phase, level).allies, allies);
  }
  EXPECT_EQ(BotAI::compute_safe_radii(SHELL, WeatherPhase::THOR, 6).self, 162);
  // Facing left mirrors the angle: -180 + 45 = -135.
  EXPECT_EQ(BotAI::local_to_real_shoot_angle(-45, false, 0), -135);
  // Facing right, a tilt of 10 degrees takes away from the elevation: 45 - 10 = 35. The tilt is
  // given in radians, the angles in degrees.
  EXPECT_NEAR(BotAI::local_to_true_elevation_deg(-45, true, 10 * PI / 180), 35, 1e-9);
}

}  // namespace
