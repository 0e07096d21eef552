/*
 * Checks the angle and height of the ground under a mobile and the point where its shots begin.
 * Ground angles are in radians and turned into degrees here for comparison, while shots are aimed
 * in degrees.
 */
#include "ballistics/ground_queries.h"

#include <gtest/gtest.h>

#include "../world/rules/rock.h"
#include "ballistics/muzzle.h"

namespace {

double in_degrees(double angle) {
  return angle * 180 / PI;
}

TEST(GroundQueries, tilt_less_over_a_ledge_and_not_at_all_over_a_cliff) {
  EXPECT_NEAR(in_degrees(GroundQueries::tilt_between({0, 500}, {24, 510})), 22.6, 0.1);
  EXPECT_NEAR(in_degrees(GroundQueries::tilt_between({0, 500}, {24, 534})), 32, 0.1);  // at most
  // Up to some steepness the tilt is capped, so 54.8 degrees give 32. Steeper ground counts with
  // 0.3 of its angle, 59.04 giving 17.7, and the 68.2 degrees of the last case with nothing.
  EXPECT_NEAR(in_degrees(GroundQueries::tilt_between({0, 500}, {24, 540})), 59.04 * 0.3, 0.1);
  EXPECT_EQ(GroundQueries::tilt_between({0, 500}, {24, 560}), 0);
}

TEST(GroundQueries, take_the_slope_beside_a_hole_from_the_uncarved_island) {
  const IslandShape shape = {.surface = {{20, 420}, {2820, 560}}};
  const double x = 1000, left = shape.compute_sculpted_surface_y(x - 10),
               right = shape.compute_sculpted_surface_y(x + 10);
  // The rock ends at x = 1000, so there is no ground 10 pixels to the right to measure a slope
  // with. The shape's own surface is used for both sides instead.
  const ColumnTable holed(std::make_shared<IslandShape>(shape), {block(20, 500, x, 900)});
  EXPECT_EQ(GroundQueries::get_actual_terrain_angle_at(holed, x), exact::atan2(right - left, 20));
  EXPECT_EQ(GroundQueries::get_actual_terrain_height_at(holed, x + 20), NO_GROUND_Y);
  EXPECT_EQ(GroundQueries::get_actual_terrain_angle_at(holed, 5), 0);
}

TEST(GroundQueries, find_the_slope_of_the_topmost_ground) {
  const Outline slope = {{100, 600}, {300, 640}, {300, 900}, {100, 900}}, ledge = block(100, 400, 300, 420);
  EXPECT_NEAR(in_degrees(GroundQueries::get_actual_terrain_angle_at(table({slope}), 200)), 11.3, 0.1);
  EXPECT_EQ(GroundQueries::get_actual_terrain_angle_at(table({slope, ledge}), 200), 0);
}

TEST(StartOfShot, turns_with_the_mobile) {
  const Vec level = muzzle({1000, 500}, 0), on_its_side = muzzle({1000, 500}, PI / 2);
  EXPECT_EQ(level, Vec(1000, 456));
  EXPECT_NEAR(on_its_side.x, 1044, 0.001);
  EXPECT_NEAR(on_its_side.y, 500, 0.001);
}

TEST(StartOfShot, of_an_upward_shot_is_moved_out_of_a_wall) {
  const Vec mobile = {1000, 500};
  for (const int side : {1, -1}) {
    const double wall = side > 0 ? 1012 : 792, angle = side > 0 ? -40 : -140;
    const ColumnTable walled = table({block(100, 500, 1900, 900), block(wall, 300, wall + 200, 900)});
    // A shot begins 18 pixels ahead of the muzzle, as 456 becomes 438 for one straight up. At 40
    // degrees that is 13.8 to the side and inside a wall 12 or 8 away, so it is moved back.
    // Burrowing and nearly level shots stay in the rock.
    const auto start = [&](double angle, bool burrows) {
      return start_of_shot(walled, muzzle(mobile, 0), mobile, angle, burrows);
    };
    EXPECT_FALSE(walled.is_point_solid(start(angle, false))) << side;
    EXPECT_LE(std::abs(start(angle, false).x - 1000), 8) << side;
    EXPECT_TRUE(walled.is_point_solid(start(angle, true))) << side;
    EXPECT_TRUE(walled.is_point_solid(start(side > 0 ? -5 : -175, false))) << side;
  }
  const ColumnTable open = table({block(100, 500, 1900, 900)});
  EXPECT_EQ(start_of_shot(open, muzzle(mobile, 0), mobile, -90, false).y, 438);
}

}  // namespace
