/*
 * Checks the questions that physics asks of the rock: whether a point is solid, where the floor
 * is, and whether a mobile is carried. Small tables are built from blocks given as left, top,
 * right and bottom, with y growing downwards. The last test covers the uncarved shape that answers
 * where no rock is left.
 */
#include <gtest/gtest.h>

#include "rock.h"

namespace {

TEST(ColumnTable, finds_the_floor_that_belongs_to_a_body) {
  // A ledge above a deeper block. Without a height the topmost floor is found. From 560 it is the
  // lower one, but from 420, inside the ledge, it is still the ledge's top. The column's bottom is
  // that of the lowest rock, 900 and not 450.
  const ColumnTable ledge = table({block(100, 400, 300, 450), block(100, 600, 300, 900)});
  EXPECT_FALSE(ledge.is_point_solid({200, 500}));
  EXPECT_TRUE(ledge.is_point_solid({200, 610}));
  EXPECT_EQ(ledge.get_surface_y_at(200), 400);
  EXPECT_EQ(ledge.get_surface_y_at(200, 560), 600);
  EXPECT_EQ(ledge.get_surface_y_at(200, 420), 400);
  EXPECT_EQ(ledge.get_column_bottom_y_near(200), 900);
  EXPECT_EQ(ledge.find_safe_respawn_ground_y(200), 400);

  const ColumnTable dust = table({block(100, 400, 300, 401), block(100, 600, 300, 900)});
  EXPECT_EQ(dust.get_surface_y_at(200), 600);  // nobody stands on what is so thin
}

// A step of 28 between neighbouring columns is a slope, one of 29 a cliff. At 201 the slope has
// come down by a quarter of its step, 500 + 28 / 4 = 507, and solidity follows the same line.
TEST(ColumnTable, slopes_but_does_not_slope_over_a_cliff) {
  const ColumnTable slope = table({block(100, 500, 201, 900), block(201, 528, 300, 900)});
  EXPECT_EQ(slope.get_surface_y_at(201), 507);
  EXPECT_FALSE(slope.is_point_solid({201, 505}));
  const ColumnTable cliff = table({block(100, 500, 201, 900), block(201, 529, 300, 900)});
  EXPECT_EQ(cliff.get_surface_y_at(201), 500);
  EXPECT_TRUE(cliff.is_point_solid({201, 505}));
}

// The rock reaches past both ends, so it is the world's limits, -260 and 3100 inclusive, that
// decide. A respawn answers -1 there, while a surface answers NO_GROUND_Y.
TEST(ColumnTable, has_no_ground_beyond_the_world) {
  const ColumnTable wide = table({block(-400, 500, 3300, 900)});
  for (const double x : {-260.0, 3100.0}) {
    EXPECT_TRUE(wide.is_point_solid({x, 700})) << x;
    EXPECT_EQ(wide.get_surface_y_at(x), 500) << x;
  }
  for (const double x : {-260.1, 3100.1, -99999.0, double(NAN)}) {
    EXPECT_FALSE(wide.is_point_solid({x, 700})) << x;
    EXPECT_EQ(wide.get_surface_y_at(x), NO_GROUND_Y) << x;
    EXPECT_FALSE(wide.has_solid_ground_below(x)) << x;
    EXPECT_EQ(wide.find_safe_respawn_ground_y(x), -1) << x;
  }
}

TEST(ColumnTable, answers_from_the_uncarved_island_where_all_rock_is_gone) {
  const ColumnTable gone = table({});
  const IslandShape shape;
  EXPECT_EQ(gone.get_surface_y_at(700), NO_GROUND_Y);
  EXPECT_EQ(
      gone.get_column_bottom_y_near(700),
      shape.compute_sculpted_bottom_y(shape.compute_sculpted_surface_y(700), 700));
  // An x beyond the island is answered as if it were at its first column.
  EXPECT_EQ(gone.get_column_bottom_y_near(-900), gone.get_column_bottom_y_near(20));
}

// At 207 the centre is past the edge at 200, but a side still has rock below. With a half width of
// 5 that side is at 202, and nothing carries it.
TEST(ColumnTable, carries_a_mobile_by_either_of_its_sides) {
  const ColumnTable edge = table({block(100, 500, 200, 900)});
  EXPECT_TRUE(edge.has_true_support_below_tank(207, 500));
  EXPECT_FALSE(edge.has_true_support_below_tank(214, 500));
  EXPECT_FALSE(edge.has_true_support_below_tank(207, 500, 5));
  EXPECT_TRUE(edge.has_true_support_below_tank(150, 100));   // high above it
  EXPECT_FALSE(edge.has_true_support_below_tank(150, 537));  // sunk in: this rock isn't its floor
  // 20 px of rock carry a mobile that stands over it, but not one that hangs on by a side.
  const ColumnTable thin = table({block(100, 500, 200, 520)});
  EXPECT_TRUE(thin.has_true_support_below_tank(150, 500));
  EXPECT_FALSE(thin.has_true_support_below_tank(207, 500));
}

TEST(IslandShape, is_clamped_tapered_and_closed) {
  const IslandShape shape = {.surface = {{20, 500}, {1000, 100}, {2820, 900}}};
  EXPECT_EQ(shape.compute_sculpted_surface_y(19.99), NO_GROUND_Y);
  // The 100 that was asked for is too high and is held at 320.
  EXPECT_EQ(shape.compute_sculpted_surface_y(1000), 320);
  EXPECT_EQ(shape.compute_sculpted_surface_y(2800), 562);
  const Outline outline = shape.build_sculpted_island_polygon();
  ASSERT_EQ(outline.size(), 284u);
  EXPECT_EQ(around(outline).x, 12);
  EXPECT_EQ(around(outline).x + around(outline).w, 2828);
  EXPECT_LE(around(outline).y + around(outline).h, 1038);
  EXPECT_GT(area(outline), 0);
}

}  // namespace
