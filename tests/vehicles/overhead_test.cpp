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
