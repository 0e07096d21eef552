/*
 * Draws a shield dome that, once it no longer holds, swells to 1.45 times its size and fades
 * within 0.45 s, while shards fly for up to 0.8 s.
 */
#include "vehicles/shield_dome.h"

#include "engine/controls.h"

constexpr Seconds BURSTS = 0.45, SHARDS = 0.8;

static Part shards() {
  return part(
      Particles{
          .amount = 26,
          .life = SHARDS,
          .burst = 1,
          .again = false,
          .area = {110, 90},
          .pull = {0, 420},
          .spread = PI,
          .spin = 9,
          .speed = {60, 260},
          .size = {5, 11},
          .colours = {WHITE, 0x5fe6ff, {0x22b8ff, 0.0}}},
      {.at = {0, -58}, .order = 46});
}

Part shield_dome(bool holds, double lit, Seconds since_burst) {
  if (!holds && since_burst > SHARDS) return {};
  const double burst = since_burst / BURSTS;
  Place dome = exactly({-78, -134, 156, 150});
  dome.visible = holds || burst < 1;
  dome.order = 25;
  dome.shader = "hex_shield";
  dome.values = {float(lit)};
  if (!holds) dome.scale = mix(1, 1.45, quad_out(burst)), dome.alpha = 1 - straight(burst);
  // The shards follow since_burst alone, so a dome that holds shows them too unless the caller
  // passes 0.8 or more.
  return part({.lay = POINT}, part(Box{}, dome), since_burst < SHARDS ? shards() : Part());
}
