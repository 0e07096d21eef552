/*
 * Checks on a Stage that a Toast goes after its time, that a second message takes the place of the
 * first, and that a finger reaches what lies below it.
 */
#include "kit/notices.h"

#include <gtest/gtest.h>

#include "engine/stage.h"

TEST(Toast, goes_by_itself_and_gives_way_to_the_next) {
  Stage stage;
  Own<Toast> toast;
  int below = 0;
  stage.shows([&] { return part({}, part({}, on_tap([&] { ++below; })), toast); });
  toast->say(Tone::DONE, "Comprado!");
  stage.advance(2.5);
  toast->say(Tone::FAILED, "Saldo insuficiente");
  stage.advance(1);
  EXPECT_FALSE(stage.sees("Comprado!"));
  EXPECT_TRUE(stage.sees("Saldo insuficiente"));  // not gone with the time of the first
  stage.press("Saldo insuficiente");
  stage.release();
  EXPECT_EQ(below, 1);
  // 4 s in all since the second message.
  stage.advance(3);
  EXPECT_FALSE(stage.sees("Saldo insuficiente"));
}
