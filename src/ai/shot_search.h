#pragma once

#include "ai/shot_safety.h"

struct BallisticSolveParams {
  Vec target_pos;
  bool faces_right = true;
  double preferred_min_elev = 32, preferred_max_elev = 68;  // degrees over the horizon
  bool seek_force_beam = false, force_high_angle = false;
};

struct BallisticSolution {
  bool found = false;
  double local_angle = -55, force = 420;
  ShotSimResult sim = {};  // of the shot, with the verdict on all that belongs to it
};

namespace BotAI {

// How to hit a place without hurting the bot's own side: a coarse scan of the cannon's whole range, a closer
// look around the best, and then tick by tick until one is proven safe. Without chance and without error.
Thought<BallisticSolution> find_optimal_ballistic_solution(
    Breath&, const ShotSimulator&, BallisticSolveParams);

}  // namespace BotAI
