/*
 * Flies simulated shots at a fixed angle, first over the whole range of forces and then closely
 * round the best, and returns the winner as a part of MAX_SHOOT_FORCE.
 */
#include "battle/tutorial/ideal_force.h"

#include "ai/shot_simulator.h"

namespace {

constexpr int COARSE = 30, FINE = 15;  // forces that are tried
constexpr double AROUND_BEST = 28;
constexpr int STRIDE = 3;
constexpr double LEAST = 0.12, MOST = 0.95;  // its mark has to lie on the ruler

}  // namespace

double find_ideal_force(const BotView& view, WeaponType weapon, double angle, Vec target) {
  const BotSimEnvironment environment(view);
  const ShotSimulator simulator(environment, BotAI::get_weapon_ballistic_profile(view.own().mobile, weapon));
  double best = MIN_SHOOT_FORCE, closest = std::numeric_limits<double>::infinity();
  const auto search = [&](double from, double to, int tries) {
    for (int i = 0; i < tries; ++i) {
      // Both ends are tried, so tries has to be at least 2.
      const double force = from + (to - from) * i / (tries - 1);
      const double missed =
          simulator.fly({.real_angle = angle, .force = force, .target = target, .stride = STRIDE})
              .dist_to_target;
      if (missed < closest) closest = missed, best = force;
    }
  };
  search(MIN_SHOOT_FORCE, MAX_SHOOT_FORCE, COARSE);
  // best and closest carry over, so this search can only improve the result. Round a best of 100
  // it tries 72 to 128 in steps of 4, if the limits allow.
  search(std::max(MIN_SHOOT_FORCE, best - AROUND_BEST), std::min(MAX_SHOOT_FORCE, best + AROUND_BEST), FINE);
  return std::clamp(best / MAX_SHOOT_FORCE, LEAST, MOST);
}
