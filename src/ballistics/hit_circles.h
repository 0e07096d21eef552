#pragma once

#include "ballistics/flight.h"

// Mobiles as shots meet them. The shots measure by these, and so do the bots, who foresee the shots.

inline constexpr Vec DIRECT_HIT_OFFSET = {0, -26};  // from where a mobile stands to its middle
inline constexpr double DIRECT_HIT_RADIUS = 46, UNDERGROUND_DIRECT_HIT_RADIUS = 58;

// A shot that leaves the muzzle spares its shooter. Until it's further away, it meets only his body, and not
// yet the wide circle around it.
inline constexpr int MUZZLE_TICKS = ticks(0.12), OWN_TICKS = ticks(0.45);
inline constexpr double MUZZLE_REACH = 42, OWN_REACH = 82;

inline constexpr double HEAL_POT_RADIUS = 11;  // its own: it doesn't squeeze past a rim

inline constexpr Vec SPLASH_CENTRE = {0, -35};      // from which an explosion's distance counts
inline constexpr double SPLASH_BEYOND_RADIUS = 45;  // so much further than it digs an explosion hurts
