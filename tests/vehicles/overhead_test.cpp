#include <gtest/gtest.h>

#include "engine/stage.h"
#include "vehicles/combat_text.h"
#include "vehicles/overhead_display.h"

TEST(CombatText, hits_of_a_salvo_add_up_and_finish_without_their_mobile) {
  Stage stage;
  Own<CombatText> texts;
  Maybe<OverheadDisplay> mobile;
  stage.shows([&] { return part({}, mobile, texts); });
  MobileStatus status = {.name = "Ana", .delay = 12, .has_turn = true};
  mobile.make([&] { return status; });
  stage.advance(0.1);
  EXPECT_TRUE(stage.sees("Ana [+12]"));
  status.delay = -3;
  stage.advance(0.1);
  EXPECT_TRUE(stage.sees("Ana [-3]"));

  texts->add_hit(Seat{1}, {300, 400}, {.health_lost = 100, .shown = 100}, false);
  stage.advance(1);
  texts->add_hit(Seat{1}, {300, 400}, {.shield_lost = 20, .health_lost = 50, .shown = 70}, false);
  mobile.drop();
  stage.advance(1);
  EXPECT_TRUE(stage.sees("-170"));
  EXPECT_TRUE(stage.sees("2 HITS!"));
  EXPECT_FALSE(stage.sees("Ana"));
  stage.advance(0.7);
  EXPECT_FALSE(stage.sees("-170"));
}

TEST(CombatText, announces_nothing_below_a_board_on_the_glass) {
  Stage stage;
  Own<CombatText> texts;
  Vec pressed;
  stage.shows([&] { return part({}, part({}, on_press([&](Hold hold) { pressed = hold.at(); })), texts); });
  texts->keep_out_of([] { return Rect(20, 60, 220, 250); });
  for (const auto& [text, at, x] :
       {std::tuple("under it", Vec(100, 200), 330), {"far below", {100, 500}, 100}}) {
    texts->announce(text, at, WHITE);
    stage.advance(0.1);
    stage.press(text), stage.release();
    EXPECT_NEAR(pressed.x, x, 2) << text;
  }
}
