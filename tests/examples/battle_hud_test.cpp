/*
 * Plays the fire button, the kill banners and the ranking overlay on a Stage, which presses by the
 * text on the glass and moves time on by hand. BattleHud shows the first two and collects the
 * signals they send in shots and shouts. The overlay's test has a stage of its own.
 */
#include <gtest/gtest.h>

#include "battle/effects/kill_banner.h"
#include "engine/stage.h"
#include "examples/fire_button.h"
#include "examples/ranking_overlay.h"

// The battle's glass without a display.
struct BattleHud : testing::Test {
  Stage stage;
  bool my_turn = true;
  // The button asks through this function, so a test ends the turn by changing my_turn.
  Own<FireButton> fire{[this] { return my_turn; }};
  Own<KillBanners> banners;
  std::vector<float> shots;
  std::vector<int> shouts;

  BattleHud() {
    stage.shows([this] { return part({}, fire, banners); });
    stage.listen(fire->fired, [this](float force) { shots.push_back(force); });
    stage.listen(banners->announced, [this](int tier) { shouts.push_back(tier); });
  }
  void hold_fire(Seconds time) {
    stage.press("FOGO");
    stage.advance(time);
    stage.release();
    stage.advance(0.1);
  }
};

TEST_F(BattleHud, ten_seconds_of_a_shot_and_two_kills) {
  stage.press("FOGO");
  stage.advance(0.8);
  EXPECT_NEAR(fire->force(), FULL_CHARGE / 2, 20);
  // Half the charge took 0.8 s, so 2 s are more than the whole takes; the force stops at
  // FULL_CHARGE.
  stage.advance(1.2);
  stage.release();
  stage.advance(1);
  EXPECT_EQ(shots, std::vector{FULL_CHARGE});
  EXPECT_EQ(fire->force(), 0);

  banners->tell({.killer = "Ana", .victim = "Rui", .in_shot = 1, .shot = 7}, 640);
  stage.advance(1);
  EXPECT_TRUE(stage.sees("Rui Eliminado!"));
  // The same shot, and in_shot = 2: that makes it a double kill and announces tier 2.
  banners->tell({.killer = "Ana", .victim = "Eva", .in_shot = 2, .shot = 7}, 640);
  stage.advance(3.7);
  EXPECT_TRUE(stage.sees("DOUBLE KILL!"));
  stage.advance(2.3);
  EXPECT_FALSE(stage.sees("DOUBLE KILL!"));
  EXPECT_EQ(shouts, (std::vector{1, 2}));
}

TEST_F(BattleHud, a_charge_fires_only_when_the_player_lets_go_in_time) {
  const struct {
    const char* what;
    std::function<void()> happens;
  } CASES[] = {
      {"the turn ends", [&] { my_turn = false; }},
      {"the mode changes", [&] { fire->toggle_mode(); }},
      {"the game goes to the background", [&] { stage.cancel_all(); }},
  };
  for (const auto& [what, happens] : CASES) {
    SCOPED_TRACE(what);
    // The first case leaves it false.
    my_turn = true;
    stage.press("FOGO");
    stage.advance(1);
    happens();
    // The finger lifts after the charge was broken off, and this must not fire.
    stage.release();
    stage.advance(1);
    EXPECT_TRUE(shots.empty());
    EXPECT_EQ(fire->force(), 0);
  }
}

TEST_F(BattleHud, a_drag_charges_by_its_length_either_way) {
  fire->toggle_mode();
  // 18 is too short for a shot, 140 to the left gives half and 400 is held at full: two shots from
  // three drags.
  for (float distance : {18, -140, 400}) {
    stage.press("FOGO");
    stage.drag({distance, 0});
    stage.advance(0.1);
    stage.release();
    stage.advance(0.1);
  }
  EXPECT_EQ(shots, (std::vector{FULL_CHARGE / 2, FULL_CHARGE}));
}

TEST(RankingOverlay, shows_the_tab_that_was_pressed) {
  Stage stage;
  Own<RankingOverlay> ranking;
  stage.shows([&] { return part({}, ranking); });
  int chosen = 0;
  stage.listen(ranking->chosen, [&](auto) { ++chosen; });
  ranking->fill({{.position = "#1", .nick = "Ana"}, {.position = "#2", .nick = "Rui"}});
  // The punishments don't replace the ranking: Rui is still seen after this.
  ranking->fill({{.nick = "Zoe", .reason = "Spam"}});
  stage.advance(0.1);
  EXPECT_TRUE(stage.sees("Rui"));
  stage.press("LISTA DE PUNIÇÕES");
  stage.release();
  EXPECT_TRUE(stage.sees("Motivo: Spam"));
  EXPECT_FALSE(stage.sees("Rui"));
  EXPECT_EQ(chosen, 1);
}
