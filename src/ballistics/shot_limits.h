#pragma once

#include "ballistics/flight.h"

// Where and when shots are lost. With these, every one ends, whatever gravity and wind do.
namespace ShotLimits {

inline constexpr int MAX_FLIGHT_TICKS = ticks(13.5);
inline constexpr double MIN_X = -2300, MAX_X = 4600, MAX_Y = 1420;
inline constexpr int CLEAN_AIR_TICKS = ticks(0.2);  // a burrowing shot without rock then begins to tumble

bool is_lost(Vec position, Vec velocity, int ticks_flown);  // in the air, whatever it is
// A capsule is lost much earlier. The wind may still bring it back, so it's asked too.
bool is_teleport_lost(Vec position, Vec velocity, Vec wind, int ticks_flown);
bool is_lost_underground(Vec position);

}  // namespace ShotLimits
