#pragma once

#include "ai/shot_simulator.h"
#include "ai/thought.h"

// Where the cannon points; the angle is its own, as if the bot stood level and faced right.
struct AimedShot {
  double local_angle = -50, force = 400;
  Vec target;
  bool faces_right = true;
};

// A bot looks further than to its main projectile: at the outermost ones of the spread, at where they bounce
// if nobody stands in their way, and at the same shot with the cannon a little lower.
namespace BotAI {

std::vector<int> get_extreme_dispersion_indices(const FirePattern&);

SimulatedShot simulated(const ShotSimulator&, const AimedShot&);  // with all bounces, tick by tick

// The result is the main shot's, with the verdict on all.
Thought<ShotSimResult> verify_dispersion_tail(Breath&, const ShotSimulator&, AimedShot, ShotSimResult main);
Thought<ShotSimResult> verify_post_dispersion_safety(Breath&, const ShotSimulator&, AimedShot);

}  // namespace BotAI
