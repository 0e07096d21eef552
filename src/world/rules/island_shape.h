#pragma once

#include "engine/core/geometry.h"

// The world in pixels, y downwards. There's no ground beyond the first two.
inline constexpr double MAP_ISLAND_MIN_X = -260, MAP_ISLAND_MAX_X = 3100;
inline constexpr double MAP_ISLAND_BOTTOM_Y = 1080;  // nothing solid reaches it
inline constexpr double ABYSS_Y = 1140;              // a mobile that has fallen so far is lost
inline constexpr double ISLAND_SOLID_LEFT_X = 20, ISLAND_SOLID_RIGHT_X = 2820;
inline constexpr double PLAYABLE_ARENA_MIN_X = 50, PLAYABLE_ARENA_MAX_X = 2790;  // for mobiles
inline constexpr double ARENA_CENTER_X = 1420;
inline constexpr double NO_GROUND_Y = 2000;  // the answer where there's no ground
constexpr bool is_ground(double y) {
  return y < NO_GROUND_Y;
}

// The form of an island that nobody has hit yet: a map's points, with waves on top, and below them rock that
// is thin under the middle and tapers towards both ends.
struct IslandShape {
  std::vector<Vec> surface = {{20, 500}, {1420, 480}, {2820, 500}};
  double arch_thickness_px = 210, bastion_thickness_px = 386;  // under the middle, and beside it
  double sculpt_seed = 1.1;

  double sample_points_y_linear(double x) const;
  double compute_sculpted_surface_y(double x) const;  // NO_GROUND_Y beyond both ends
  double compute_sculpted_bottom_y(double top_y, double x) const;
  Outline build_sculpted_island_polygon() const;
};
