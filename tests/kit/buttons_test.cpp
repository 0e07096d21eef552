#include "kit/buttons.h"

#include <gtest/gtest.h>

#include "engine/stage.h"

TEST(Buttons, lead_back_by_a_tap_and_by_the_phones_key) {
  Stage stage;
  int left = 0;
  stage.shows([&] { return part({}, back_button("VOLTAR", [&] { ++left; })); });
  stage.press("VOLTAR");
  stage.release();
  EXPECT_EQ(left, 1);
  stage.press(KEY_BACK);
  stage.release(KEY_BACK);
  EXPECT_EQ(left, 2);
}
