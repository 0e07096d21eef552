#pragma once

#include "ai/shot_search.h"

// Shots that hurt nobody: a heal pot for a wounded ally, and a capsule that takes the bot out of a bad spot.
struct BotItemShot {
  std::optional<Seat> target;  // the ally
  double real_angle = -45, force = 420;
  bool faces_right = true;
};

namespace BotAI {

// For the most wounded ally below half of his health that can be hit before anybody else is.
Thought<std::optional<BotItemShot>> find_ally_heal_pot_shot(Breath&, const BotSimEnvironment&);

// First a steep throw out of a pit, to wherever it leads; then to the best place of the island.
Thought<std::optional<BotItemShot>> find_safe_teleport_shot(Breath&, const BotSimEnvironment&);

std::optional<Vec> find_teleport_destination(const BotView&);

}  // namespace BotAI
