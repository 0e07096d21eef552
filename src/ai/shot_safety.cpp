/*
 * Judges whether a shot that looks good still spares the bot's side once its spread, its bounces
 * and a slightly lower, weaker cannon are counted. verify_post_dispersion_safety flies the main
 * projectile and hands the result to verify_dispersion_tail, which can also be called directly
 * with a result at hand. From then on flights can only turn the safety flags from true to false,
 * and the first false one ends the work. A co_await on the breath comes before each flight, so the
 * coroutine can pause there; breath and simulator are references and must outlive it.
 */
#include "ai/shot_safety.h"

namespace {

// The margin shot.
constexpr double DIP = 1.4, WEAKER = 0.985, SELF_PART = 0.92, ALLIES_PART = 0.96;
// A hit so near counts as a worse one, if the margin shot lands so much farther off.
constexpr double NEAR_HIT = 75, FAR_OFF = 220, FRAGILE = 95;

void take_verdict(ShotSimResult& main, const ShotSimResult& other) {
  main.safe_self &= other.safe_self;
  main.safe_allies &= other.safe_allies;
}
void take_distances(ShotSimResult& main, const ShotSimResult& other) {
  main.min_self_dist = std::min(main.min_self_dist, other.min_self_dist);
  main.min_ally_dist = std::min(main.min_ally_dist, other.min_ally_dist);
}

}  // namespace

namespace BotAI {

// Up to three projectiles, all but the main one are returned. Beyond that only the two ends count:
// offsets 0, -4, -2, 2, 4 give the indices 1 and 4.
std::vector<int> get_extreme_dispersion_indices(const FirePattern& pattern) {
  const int count = int(pattern.projectiles.size());
  if (count <= 3) return count < 2 ? std::vector<int>{} : count == 2 ? std::vector{1} : std::vector{1, 2};
  const auto [least, most] =
      std::ranges::minmax(pattern.projectiles.subspan(1), {}, &FirePattern::Projectile::angle_offset);
  std::vector<int> extremes;
  for (const double offset : {least.angle_offset, most.angle_offset}) {
    const auto it = std::ranges::find(pattern.projectiles, offset, &FirePattern::Projectile::angle_offset);
    extremes.push_back(int(it - pattern.projectiles.begin()));
  }
  return extremes;
}

SimulatedShot simulated(const ShotSimulator& simulator, const AimedShot& shot) {
  return {
      .real_angle = local_to_real_shoot_angle(shot.local_angle, shot.faces_right, simulator.bot().tilt),
      .force = shot.force,
      .target = shot.target,
      .safe = simulator.safe_radii(),
      .bounces = simulator.profile().pattern.bounces};
}

Thought<ShotSimResult> verify_dispersion_tail(
    Breath& breath, const ShotSimulator& simulator, AimedShot shot, ShotSimResult main) {
  const WeaponBallisticProfile& profile = simulator.profile();
  if (profile.is_benign() || !main.is_safe()) co_return main;
  const SimulatedShot main_shot = simulated(simulator, shot);

  std::vector<int> direct_hits;
  if (main.hit_target_direct) direct_hits.push_back(0);
  const auto fly = [&](int projectile, bool past_target) {
    SimulatedShot variant = main_shot;
    variant.real_angle = profile.pattern.angle(projectile, variant.real_angle);
    variant.force *= profile.pattern.projectiles[size_t(projectile)].force;
    variant.flies_past_target = past_target;
    const ShotSimResult result = simulator.fly(variant);
    take_verdict(main, result);
    // A safe result keeps the main shot's own distances; a refused one also tells how near the
    // offending flight came.
    if (!main.is_safe()) take_distances(main, result);
    return result;
  };
  for (const int projectile : get_extreme_dispersion_indices(profile.pattern)) {
    co_await breath;
    if (fly(projectile, false).hit_target_direct) direct_hits.push_back(projectile);
    if (!main.is_safe()) co_return main;
  }
  if (profile.pattern.bounces > 0)
    for (const int projectile : direct_hits) {
      co_await breath;
      fly(projectile, true);
      if (!main.is_safe()) co_return main;
    }

  // The dip is added to the local angle, so it lowers the cannon whichever way the bot faces: -50
  // at force 400 becomes -48.6 at 394. The radii shrink too, 100 pixels around the bot to 92, so
  // this rougher shot is judged less strictly.
  shot.local_angle = std::min(shot.local_angle + DIP, profile.angles.max);
  shot.force *= WEAKER;
  SimulatedShot margin_shot = simulated(simulator, shot);
  margin_shot.safe.self *= SELF_PART, margin_shot.safe.allies *= ALLIES_PART;
  co_await breath;
  const ShotSimResult margin = simulator.fly(margin_shot);
  take_verdict(main, margin);
  // A hit 40 pixels off whose margin shot lands 270 off is beyond 40 + 220, so it counts as 135.
  // It stays allowed but loses to steadier shots.
  if (main.is_safe() && main.dist_to_target <= NEAR_HIT &&
      margin.dist_to_target > main.dist_to_target + FAR_OFF)
    main.dist_to_target += FRAGILE;
  co_return main;
}

Thought<ShotSimResult> verify_post_dispersion_safety(
    Breath& breath, const ShotSimulator& simulator, AimedShot shot) {
  co_await breath;
  const ShotSimResult main = simulator.fly(simulated(simulator, shot));
  co_return co_await verify_dispersion_tail(breath, simulator, shot, main);
}

}  // namespace BotAI
