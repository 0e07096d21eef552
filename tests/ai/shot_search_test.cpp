/*
 * Searches for an angle and force that hit a target, then checks whether such a shot endangers its
 * own side. Both run as a Thought that result_of carries through without a break, on a simulator
 * built from a view and a weapon's profile. The search tests look at the solution's simulated
 * flight. The safety tests start from a fixed shot and move an ally about until the verdict should
 * change.
 */
#include "ai/shot_search.h"

#include "views.h"

namespace {

struct Weapon {
  MobileId mobile;
  WeaponType type;
  std::optional<BattleItemId> item = {};
};
// Takes the view by value because it puts the weapon's mobile into seat 0; the profile and the
// shooter must belong together.
BallisticSolution solve(BotView view, Weapon weapon, Vec target) {
  view.mobiles[0].mobile = weapon.mobile;
  const BotSimEnvironment environment(view);
  const ShotSimulator simulator(
      environment, BotAI::get_weapon_ballistic_profile(weapon.mobile, weapon.type, weapon.item));
  Breath breath;
  // The bot faces its target, and a target straight above or below counts as right.
  const bool right = target.x >= view.own().place.x;
  return result_of(breath, BotAI::find_optimal_ballistic_solution(breath, simulator, {target, right}));
}

TEST(ShotSearch, hits_over_hills_through_the_ground_and_in_the_wind) {
  const Outline hill = {{900, 600}, {1000, 250}, {1100, 600}};
  for (const Weapon weapon :
       {Weapon{"toy_soldier", WeaponType::SHOT1},
        {"toy_soldier", WeaponType::SS},
        {"cosmic_goalie", WeaponType::SHOT2},
        {"sky_diver", WeaponType::SHOT1},
        {"toy_engineer", WeaponType::SHOT2},
        {"toy_soldier", WeaponType::SHOT1, "teleport"}})
    for (const double to : {700.0, 1700.0})
      for (const double wind : {-50.0, 0.0, 50.0}) {
        // From 1300 the target at 700 lies behind the hill, whose top is at 250, while the one at
        // 1700 lies in the open.
        BotView view = view_of({PLAIN, hill}, {{0, {1300, 600}}, {4, {to, 600}}});
        view.wind = {wind, 10};
        const BallisticSolution solution = solve(view, weapon, {to, 600});
        // The one weapon here that travels through the ground is allowed a miss of up to 60
        // instead of 26.
        const bool is_below = weapon.mobile == "toy_engineer";
        ASSERT_TRUE(solution.found) << weapon.mobile->id << ' ' << to << ' ' << wind;
        EXPECT_LT(solution.sim.dist_to_target, is_below ? 60 : 26)
            << weapon.mobile->id << ' ' << to << ' ' << wind;
      }
}

TEST(ShotSearch, finds_nothing_where_every_hit_would_hurt_its_own_side) {
  const Weapon shell = {"toy_soldier", WeaponType::SHOT1};
  for (const double ally : {1450.0, 1600.0}) {
    const BotView view = view_of({PLAIN}, {{0, {600, 600}}, {1, {ally, 600}}, {4, {1400, 600}}});
    const BallisticSolution solution = solve(view, shell, {1400, 600});
    // Finding nothing passes too. With the ally at 1450, a hit 145 away from it would be at 1305
    // or before, or at 1595 or beyond: at least 95 off the enemy. With the ally at 1600, a hit on
    // 1400 itself would do.
    if (solution.found) EXPECT_GE(std::abs(solution.sim.hit_pos.x - ally), 145);
  }
}

TEST(ShotSafety, looks_at_the_outermost_projectiles) {
  // Index 0 is in none of the expected lists. A single projectile has no outer ones, so its list
  // is empty.
  const auto extremes = [](MobileId mobile, WeaponType type) {
    return BotAI::get_extreme_dispersion_indices(get_fire_pattern(mobile, type));
  };
  using testing::ElementsAre, testing::IsEmpty;
  EXPECT_THAT(extremes("toy_soldier", WeaponType::SHOT1), IsEmpty());
  EXPECT_THAT(extremes("toy_soldier", WeaponType::SHOT2), ElementsAre(1));
  EXPECT_THAT(extremes("noir_detective", WeaponType::SHOT2), ElementsAre(1, 2));
  EXPECT_THAT(extremes("energy_monk", WeaponType::SS), ElementsAre(3, 4));
}

TEST(ShotSafety, follows_a_hit_past_its_target) {
  // The meteor hits the enemy. If that one has gone by then, it bounces towards the ally.
  const auto verdict = [](double ally) {
    BotView view = view_of({PLAIN}, {{0, {400, 600}}, {1, {ally, 600}}, {4, {1300, 600}}});
    view.mobiles[0].mobile = "cosmic_goalie";
    const BotSimEnvironment environment(view);
    const ShotSimulator simulator(
        environment, BotAI::get_weapon_ballistic_profile("cosmic_goalie", WeaponType::SHOT1));
    AimedShot shot = {-45, 0, {1300, 600}, true};
    // Raises the force by 1 from 540 until the shot hits the enemy directly. There's no upper
    // limit, so the distance must stay within reach of this angle.
    for (shot.force = 540; !simulator.fly(BotAI::simulated(simulator, shot)).hit_target_direct;
         ++shot.force) {
    }
    Breath breath;
    return result_of(breath, BotAI::verify_post_dispersion_safety(breath, simulator, shot));
  };
  EXPECT_TRUE(verdict(2700).is_safe());
  EXPECT_TRUE(verdict(2700).hit_target_direct);
  // The ally at 1700 stands 400 beyond the enemy, too far for the hit itself to matter; it's the
  // flight after it that comes near. The one at 2700 is out of its way.
  const ShotSimResult endangered = verdict(1700);
  EXPECT_TRUE(endangered.safe_self && !endangered.safe_allies);
  EXPECT_LT(endangered.min_ally_dist, 159);
}

// Of five projectiles, the outermost may reach an ally whom the middle one spares.
TEST(ShotSafety, keeps_a_whole_salvo_away_from_allies) {
  // With whole unset, a single flight is simulated; otherwise the verdict covers the outer
  // projectiles as well.
  const auto land = [](double ally, bool whole) {
    BotView view = view_of({PLAIN}, {{0, {400, 600}}, {1, {ally, 600}}, {4, {1500, 600}}});
    view.mobiles[0].mobile = "energy_monk";
    const BotSimEnvironment environment(view);
    const ShotSimulator simulator(
        environment, BotAI::get_weapon_ballistic_profile("energy_monk", WeaponType::SS));
    const AimedShot shot = {-35, 640, {1500, 600}, true};
    if (!whole) return simulator.fly(BotAI::simulated(simulator, shot));
    Breath breath;
    return result_of(breath, BotAI::verify_post_dispersion_safety(breath, simulator, shot));
  };
  // The ally waits at 2800, out of the way, while the middle projectile's landing place is
  // measured.
  const double middle = land(2800, false).hit_pos.x;
  double nearest = middle;  // place of an ally who is safe from the middle one
  while (!land(nearest, false).safe_allies) ++nearest;
  // Just past the point where the middle projectile spares the ally, an outer one must still be
  // found to reach it. Another 200 on, none does.
  EXPECT_FALSE(land(nearest + 2, true).safe_allies);
  EXPECT_TRUE(land(nearest + 200, true).safe_allies);
}

}  // namespace
