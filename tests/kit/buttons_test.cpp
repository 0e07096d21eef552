/*
 * Presses the kit's buttons on a Stage and checks what they do, whether stage.tapped reports the
 * tap, and what reaches the parts below them. The fixture counts the reports in clicks.
 */
#include "kit/buttons.h"

#include <gtest/gtest.h>

#include "engine/stage.h"

struct Buttons : testing::Test {
  Stage stage;
  int clicks = 0;
  Buttons() {
    stage.listen(stage.tapped, [this] { ++clicks; });
  }
  void tap(const char* text) { stage.press(text), stage.release(); }
};

TEST_F(Buttons, lead_back_by_a_tap_and_by_the_phones_key) {
  int left = 0;
  stage.shows([&] { return part({}, back_button("VOLTAR", [&] { ++left; })); });
  tap("VOLTAR");
  EXPECT_EQ(left, 1);
  // The key does what a tap on the button does, and is reported as a tap too.
  stage.press(KEY_BACK);
  stage.release(KEY_BACK);
  EXPECT_EQ(left, 2);
  EXPECT_EQ(clicks, 2);
}

TEST_F(Buttons, are_silent_when_off_and_let_no_finger_through) {
  bool may = false;
  int bought = 0, below = 0;
  const auto buy = [&] { ++bought; };
  stage.shows([&] {
    // The part that counts in below fills the glass under the column, so a finger that a button
    // let through would show there.
    return part(
        {},
        part({}, on_tap([&] { ++below; })),
        part(
            {.lay = COLUMN},
            button(GREEN, "COMPRAR", when(may, buy)),
            icon_button(GREEN, Icon::PLUS, when(may, buy)),
            choice(GREEN, "SOM", true, when(may, buy)),
            action(GREEN, "JOGAR", when(may, buy))));
  });
  const auto tap_all = [&] {
    for (const char* text : {"COMPRAR", "+", "SOM", "JOGAR"}) tap(text);
  };
  tap_all();
  // None of the three can be negative, so a sum of 0 means that all are 0.
  EXPECT_EQ(bought + below + clicks, 0);
  may = true;
  tap_all();
  EXPECT_EQ(bought, 4);
  EXPECT_EQ(clicks, 4);
  EXPECT_EQ(below, 0);
}

TEST_F(Buttons, tick_a_box_by_its_text_too) {
  bool agrees = false;
  stage.shows([&] { return part({}, check_box(&agrees, "Li e aceito os termos")); });
  // A piece of the text is enough to find it.
  tap("Li e aceito");
  EXPECT_TRUE(agrees);
  EXPECT_TRUE(stage.sees("✓"));
  agrees = false;
  EXPECT_FALSE(stage.sees("✓"));
}
