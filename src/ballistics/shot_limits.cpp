/*
 * Checks a shot's place, speed and age against fixed bounds, with y growing downwards; a shot
 * above the top bound in the air is spared while it's already coming down.
 */
#include "ballistics/shot_limits.h"

namespace ShotLimits {

namespace {
constexpr double HIGHEST_RISING = -1800, HIGHEST = -950;
constexpr double CAPSULE_MIN_X = -220, CAPSULE_MAX_X = 3060, CAPSULE_MAX_Y = 1120;
constexpr int CAPSULE_TICKS = ticks(4);
}  // namespace

bool is_lost(Vec position, Vec velocity, int ticks_flown) {
  return ticks_flown >= MAX_FLIGHT_TICKS || (position.y < HIGHEST_RISING && velocity.y <= 0) ||
         position.y > MAX_Y || position.x < MIN_X || position.x > MAX_X;
}

bool is_teleport_lost(Vec position, Vec velocity, Vec wind, int ticks_flown) {
  // Beyond a side, the capsule is kept only if this brings it back faster than 15: at x = -230, a
  // speed of 4 and a wind of 20 give 16, so it flies on.
  const double drift = velocity.x + 0.6 * wind.x;
  return position.y > CAPSULE_MAX_Y || position.y < HIGHEST || ticks_flown > CAPSULE_TICKS ||
         (position.x < CAPSULE_MIN_X && drift <= 15) || (position.x > CAPSULE_MAX_X && drift >= -15);
}

bool is_lost_underground(Vec position) {
  return position.y < HIGHEST || position.y > MAX_Y || position.x < MIN_X || position.x > MAX_X;
}

}  // namespace ShotLimits
