/*
 * Checks the flight of shots tick by tick, the aim lines made from the same steps, and the limits
 * beyond which a shot counts as lost. There are 60 ticks in a second, and y grows downwards, so a
 * negative angle points up.
 */
#include <gtest/gtest.h>

#include "ballistics/physics_calculator.h"
#include "ballistics/shot_limits.h"

namespace {

const Launch UP_WIND = {{400, 500}, -62, 730, 410, {-55, 12}};

TEST(Ticks, count_until_a_time_has_passed) {
  // Parts of a tick are rounded up: 0.12 s is 7.2 ticks and counts as 8. Whole numbers must stay,
  // so 0.2 s is 12 and not 13.
  for (const auto& [time, count] :
       {std::pair(0.45, 27), {0.12, 8}, {0.16, 10}, {0.18, 11}, {13.5, 810}, {0.2, 12}})
    EXPECT_EQ(ticks(time), count) << time;
}

TEST(Flight, goes_as_far_in_one_leap_as_in_many_ticks) {
  Flight one(UP_WIND), many(UP_WIND);
  one.steps(200);
  for (int i = 0; i < 200; ++i) many.step();
  EXPECT_LT((one.position - many.position).length(), 0.02);
  EXPECT_LT((one.velocity - many.velocity).length(), 0.02);
}

TEST(AimLine, lies_exactly_on_the_flight) {
  // By default three ticks lie between two points. They are compared for equality, since the line
  // has to come from the very steps the shot will take.
  Vec buffer[35];
  const std::span points = PhysicsCalculator::get_trajectory_points(UP_WIND, TrajStyle::ARC_CLEAN, buffer);
  ASSERT_EQ(points.size(), 35u);
  Flight flight(UP_WIND);
  for (const Vec point : points) {
    EXPECT_EQ(point, flight.position);
    for (int tick = 0; tick < 3; ++tick) flight.step();
  }
}

TEST(AimLine, is_a_little_below_the_smooth_curve) {
  Vec buffer[61];
  const Launch launch = {{0, 0}, -45, 500};
  // One point for each tick, the start included, so the last of 61 is reached after 60 ticks,
  // which is one second.
  const Vec stepped =
      PhysicsCalculator::get_trajectory_points(launch, TrajStyle::ARC_CLEAN, buffer, 1).back();
  const Vec smooth = PhysicsCalculator::calculate_point_at_time(launch, 1);
  EXPECT_NEAR(stepped.x, smooth.x, 0.01);
  EXPECT_NEAR(stepped.y - smooth.y, 3.2, 0.1);
}

TEST(AimLine, of_a_chrono_shot_pauses_once_for_11_ticks) {
  for (const auto& [angle, first_slow] :
       {std::pair(20.0, 10), {-30.0, 37}}) {  // falling, and rising at first
    Vec buffer[120];
    const std::span points =
        PhysicsCalculator::get_trajectory_points({{0, 0}, angle, 500}, TrajStyle::CHRONO_PAUSE, buffer, 1);
    std::vector<int> slow;
    // At this force a shot covers about 8 pixels in a tick, and still about 7 at the top of the
    // rising one, so less than 4 marks the pause. Eleven slow ticks with the last 10 after the
    // first make one unbroken run.
    for (int tick = 1; tick < 120; ++tick)
      if ((points[size_t(tick)] - points[size_t(tick) - 1]).length() < 4) slow.push_back(tick);
    ASSERT_EQ(slow.size(), 11u) << angle;
    EXPECT_EQ(slow.front(), first_slow) << angle;
    EXPECT_EQ(slow.back(), first_slow + 10) << angle;
  }
}

TEST(ShotLimits, lose_each_kind_of_shot_in_its_place) {
  using namespace ShotLimits;
  const Vec rising = {0, -1}, falling = {0, 1}, still;
  EXPECT_TRUE(is_lost({0, -1801}, rising, 1));
  EXPECT_FALSE(is_lost({0, -1801}, falling, 1));
  EXPECT_TRUE(is_lost({0, 1421}, falling, 1));
  EXPECT_TRUE(is_lost({0, 0}, still, 810));
  EXPECT_FALSE(is_lost({0, 0}, still, 809));
  EXPECT_TRUE(is_teleport_lost({-221, 0}, still, still, 1));
  // Outside on the left, the third vector of 26 pushes it back in; on the right, 25 pushes it
  // further away.
  EXPECT_FALSE(is_teleport_lost({-221, 0}, still, {26, 0}, 1));  // it comes back
  EXPECT_TRUE(is_teleport_lost({3061, 0}, still, {25, 0}, 1));
  EXPECT_FALSE(is_teleport_lost({0, 0}, still, still, 240));
  EXPECT_TRUE(is_teleport_lost({0, 0}, still, still, 241));
  EXPECT_TRUE(is_lost_underground({0, -951}));
}

}  // namespace
