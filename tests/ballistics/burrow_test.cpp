/*
 * Sends shots through the ground and checks where and how they come out. Some tests step a Burrow
 * themselves until look() reports something other than GOES_ON; the others ask PhysicsCalculator
 * for the preview of such a shot and examine its points. The ground is built from outlines by
 * table(), and y grows downwards, so a deeper point has a larger y.
 */
#include <gtest/gtest.h>

#include "../golden.h"
#include "../world/rules/rock.h"
#include "ballistics/physics_calculator.h"

namespace {

// The calculator fills the 240 points in place and returns the part it used. The vector is then
// cut to that length, so end() is the last point of the preview and not an unused one.
struct Preview {
  std::vector<Vec> points = std::vector<Vec>(240);
  Preview(const ColumnTable& columns, const Launch& launch, TrajStyle style = TrajStyle::SUB_DEEP) {
    points.resize(
        PhysicsCalculator::get_subterranean_trajectory_points(launch, style, columns, points, 1).size());
  }
  Vec end() const { return points.back(); }
  double deepest() const { return std::ranges::max(points, {}, &Vec::y).y; }
};

// Steps first and looks afterwards, once a tick, until the burrow's stage changes. The burrow is
// taken by reference and left where it ended, so a test can go on to read its position and
// velocity.
struct Dive {
  Burrow::Stage stage = Burrow::GOES_ON;
  int ticks = 0;
  float deepest = 0;
  Dive(const ColumnTable& columns, Burrow& burrow) {
    for (; stage == Burrow::GOES_ON; ++ticks) {
      burrow.step(columns);
      deepest = std::max(deepest, burrow.position().y);
      stage = burrow.look(columns);
    }
  }
};

TEST(Burrow, goes_down_in_a_U_and_erupts_on_its_far_side) {
  const ColumnTable plain = table({block(0, 500, 2800, 1000)});
  Burrow burrow(plain, {1000, 501}, at_degrees(20, 500), TrajStyle::SUB_DEEP);
  const Dive dive(plain, burrow);
  EXPECT_EQ(dive.stage, Burrow::ERUPTS);
  EXPECT_NEAR(burrow.position().x, 1724, 8);
  EXPECT_NEAR(burrow.position().y, 500, 2);
  EXPECT_NEAR(dive.deepest, 650, 2);
  EXPECT_NEAR(dive.ticks * Flight::STEP, 2.7, 0.1);
  EXPECT_FALSE(plain.is_point_solid(burrow.position()));
}

TEST(Burrow, ends_as_the_rock_around_it_does) {
  struct Case {
    const char* where;
    std::vector<Outline> rock;
    Burrow::Stage stage;
  };
  // This rock ends at x = 1100, 100 pixels from the start, so the stage depends on what lies
  // beyond: lower ground, nothing, or a gap from 520 down to 950.
  const Outline west = block(0, 500, 1100, 1000);
  for (const auto& [where, rock, stage] : {
           Case{"a cliff", {west, block(1100, 700, 2800, 1000)}, Burrow::LEAVES_CLIFF},
           Case{"the island's edge", {west}, Burrow::LEAKS},
           Case{
               "a wide cave",
               {west, block(1100, 500, 2800, 520), block(1100, 950, 2800, 1000)},
               Burrow::LOST_IN_CAVE},
       }) {
    const ColumnTable columns = table(rock);
    Burrow burrow(columns, {1000, 501}, {500, 100}, TrajStyle::SUB_DEEP);
    EXPECT_EQ(int(Dive(columns, burrow).stage), int(stage)) << where;
    if (stage == Burrow::LEAKS) {
      // Positive y is downwards: it leaves falling faster than the 100 it started with.
      EXPECT_GE(burrow.velocity().y, 195) << where;
    }
  }
}

TEST(BurrowPreview, goes_on_through_the_air_out_of_a_cliff_until_it_meets_rock_again) {
  const ColumnTable stairs = table({block(0, 500, 1100, 1000), block(1100, 800, 2800, 1000)});
  const Preview preview(stairs, {{950, 480}, 30, 500});
  EXPECT_GT(preview.end().x, 1200);
  EXPECT_NEAR(preview.end().y, 800, 1);
  EXPECT_FALSE(stairs.is_point_solid(preview.end()));
}

TEST(BurrowPreview, warns_in_a_zig_zag_of_a_shot_that_stays_in_the_air) {
  const ColumnTable low = table({block(0, 900, 2800, 1000)});
  const Launch launch = {{1000, 500}, 0, 500, 0};
  EXPECT_FALSE(PhysicsCalculator::will_subterranean_shot_enter_ground_cleanly(launch, low));
  const Preview preview(low, launch);
  ASSERT_EQ(preview.points.size(), 8u);
  // From the fifth point on the line swings by 4.5 pixels times the steps since then, changing
  // sides: 4.5 up, 9 down, 13.5 up. A shot to the left swings the same way up first.
  for (const auto& [i, up] : {std::pair(4, 0.0), {5, 4.5}, {6, -9}, {7, 13.5}})
    EXPECT_NEAR(500 - preview.points[size_t(i)].y, up, 0.001) << i;
  const Preview left(low, {{1000, 500}, 180, 500, 0});
  EXPECT_NEAR(500 - left.points[7].y, 13.5, 0.001);
}

TEST(BurrowPreview, reaches_rock_within_12_ticks_or_not_at_all) {
  const auto reaches = [](double ticks) {  // a shot straight down, without gravity
    // Puts the surface just as far below the start as the shot gets in that many ticks at its
    // constant speed of 500.
    const double top = 500 + 500 * Flight::STEP * ticks;
    return PhysicsCalculator::will_subterranean_shot_enter_ground_cleanly(
        {{1000, 500}, 90, 500, 0}, table({block(0, top, 2800, 1000)}));
  };
  EXPECT_TRUE(reaches(11.9));
  EXPECT_FALSE(reaches(12.1));
}

TEST(BurrowPreview, begins_under_ground_when_it_starts_there_and_ends_where_no_rock_is_left) {
  const Preview inside(table({block(0, 500, 2800, 1000)}), {{1000, 600}, 10, 400});
  EXPECT_GT(inside.deepest(), 700);
  EXPECT_EQ(Preview(table({}), {{1000, 600}, 10, 400}).points.size(), 8u);
}

// Players and their bots must find the same way, to the last bit, on every machine.
TEST(BurrowPreview, is_the_same_everywhere) {
  uint64_t hash = 0;
  const IslandShape shape;
  const ColumnTable columns = table({shape.build_sculpted_island_polygon()});
  Random random(3);
  for (int i = 0; i < 300; ++i) {
    // The three values are drawn in the order they are written, and the wind after them. One more
    // draw, or another order, would change the launches that follow and with them the hash.
    const double x = random.between(100, 2700), angle = random.between(-30, 45),
                 force = random.between(70, 1060);
    const Vec start = {x, shape.compute_sculpted_surface_y(x) - 12};
    const Preview preview(
        columns,
        {start, angle, force, 400, {random.between(-90, 90), 0}},
        TrajStyle(int(TrajStyle::SUB_SHALLOW) + i % 3));
    // The raw bits of the floats are mixed in one after the other, so a difference in the last bit
    // or a swapped pair of points changes the result.
    for (const Vec point : preview.points)
      for (const float part : {point.x, point.y})
        hash = (hash ^ std::bit_cast<uint32_t>(part)) * 0x100000001b3;
  }
  EXPECT_EQ(hash, 16390897391660022810u) << IF_IT_WAS_MEANT;
}

}  // namespace
