/*
 * Checks how time given to a stage becomes steps, frames and a widget's own clock. The fixture
 * shows one widget whose coroutine counts frames, and listens to the stage to count steps. Tests
 * then move time on with advance or show and compare the counts: at speed 1, a second makes 60
 * steps.
 */
#include <gtest/gtest.h>

#include "engine/tree/show.h"

namespace {

struct Walker : Widget {
  int frames = 0;
  Walker() { walk(); }
  Task walk() {
    for (;;) co_await next_frame(), ++frames;
  }
  Part picture() override { return Text{"walker"}; }
};

struct Time : testing::Test {
  Stage stage;
  Own<Walker> walker;
  int steps = 0;
  Time() {
    stage.shows([this] { return part({}, walker); });
    stage.listen(stage.step, [this] { ++steps; });
    stage.advance(0.001);
  }
};

TEST_F(Time, makes_steps_rarer_in_slow_motion_and_never_shorter) {
  const struct {
    double speed;
    int steps;
  } CASES[] = {{1, 60}, {0.5, 30}, {0.25, 15}, {0.3, 18}};
  for (const auto& it : CASES) {
    stage.speed = it.speed;
    steps = 0;
    const Seconds game = walker->now(), real = walker->now(REAL);
    stage.advance(1);
    EXPECT_NEAR(steps, it.steps, 1) << it.speed;
    EXPECT_NEAR(walker->now() - game, it.speed, 1e-6);
    EXPECT_NEAR(walker->now(REAL) - real, 1, 1e-6);
  }
  // The speed is still 0.3 from the last case. Frames of 7 ms end between two steps, and the share
  // of a step left over has to stay below 1.
  for (int frame = 0; frame < 100; ++frame) {
    inside::show(stage, 0.007);
    EXPECT_GE(stage.between_steps(), -1e-6);
    EXPECT_LT(stage.between_steps(), 1);
  }
}

TEST_F(Time, catches_up_after_a_long_frame_but_no_more_than_a_second) {
  const int frames = walker->frames;
  inside::show(stage, 0.25);
  EXPECT_EQ(steps, 15);
  // An hour counts as one second: 60 steps on top of 15 make 75, yet it is a single frame for the
  // walker.
  inside::show(stage, 3600);
  EXPECT_EQ(steps, 75);
  EXPECT_EQ(walker->frames, frames + 2);
}

TEST_F(Time, stands_still_for_widgets_off_the_stage_but_not_for_hidden_ones) {
  enum { SEEN, HIDDEN, GONE } walker_is = SEEN;
  stage.shows(
      [&] { return part({}, walker_is == GONE ? Part() : part({.visible = walker_is == SEEN}, walker)); });
  stage.advance(0.1);
  const Seconds before = walker->now();
  walker_is = GONE;
  stage.advance(5);
  EXPECT_NEAR(walker->now(), before, 0.02);
  walker_is = HIDDEN;
  stage.advance(1);
  EXPECT_NEAR(walker->now(), before + 1, 0.04);
  EXPECT_FALSE(walker->seen());
}

}  // namespace
