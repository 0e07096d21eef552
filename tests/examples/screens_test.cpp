/*
 * Checks that TutorialSpotlight's hint is there while its control is, and that a Spot follows the
 * control it was given.
 */
#include <gtest/gtest.h>

#include "engine/stage.h"
#include "examples/tutorial_spotlight.h"

struct Screens : testing::Test {
  Stage stage;
  void tap(const char* text) {
    stage.press(text);
    stage.release();
  }
};

TEST_F(Screens, the_spotlight_follows_controls_that_move_and_hide) {
  Spot fire;
  bool hidden = false;
  Lesson lesson = {.step = 3};
  Own<TutorialSpotlight> light([&] { return HudPlaces{.fire = fire.on_glass()}; }, [&] { return lesson; });
  stage.shows([&] {
    // Assigning the part to fire lets the spot know where it lies: 1280 - 100 = 1180 and 720 - 100
    // = 620.
    return part({}, hidden ? Part() : fire = part(Slab{}, {.least = 100, .across = END, .down = END}), light);
  });
  EXPECT_TRUE(stage.sees("SEGURE AQUI!"));
  EXPECT_EQ(fire.on_glass(), (Rect{1180, 620, 100, 100}));
  stage.resize({1600, 720});
  EXPECT_EQ(fire.on_glass(), (Rect{1500, 620, 100, 100}));
  hidden = true;
  EXPECT_FALSE(stage.sees("SEGURE AQUI!"));
  EXPECT_TRUE(fire.on_glass().empty());
}
