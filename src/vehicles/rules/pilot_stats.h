#pragma once

#include "catalogue/cosmetics.h"

// What a pilot's outfit changes in a match.
struct PilotStats {
  double attack_multiplier = 1;   // of his shots' damage
  double defense_multiplier = 1;  // of what hits him
  double dig_multiplier = 1;      // of his craters' radius
  double item_delay_multiplier = 1, popularity_multiplier = 1;
  int delay_bonus = 0, popularity_pct = 0;
  double bonus_hp = 0;

  PilotStats() = default;
  explicit PilotStats(const LoadoutStats&);
};
