/*
 * Fills both lists of a RankingOverlay and checks that a press on the punishments tab swaps the
 * rows on the glass.
 */
#include "examples/ranking_overlay.h"

#include <gtest/gtest.h>

#include "engine/stage.h"

TEST(RankingOverlay, shows_the_tab_that_was_pressed) {
  Stage stage;
  Own<RankingOverlay> ranking;
  stage.shows([&] { return part({}, ranking); });
  int chosen = 0;
  stage.listen(ranking->chosen, [&](auto) { ++chosen; });
  ranking->fill({{.position = "#1", .nick = "Ana"}, {.position = "#2", .nick = "Rui"}});
  ranking->fill({{.nick = "Zoe", .reason = "Spam"}});
  stage.advance(0.1);
  EXPECT_TRUE(stage.sees("Rui"));
  stage.press("LISTA DE PUNIÇÕES");
  stage.release();
  EXPECT_TRUE(stage.sees("Motivo: Spam"));
  EXPECT_FALSE(stage.sees("Rui"));
  // The press alone is counted; filling the lists announces nothing.
  EXPECT_EQ(chosen, 1);
}
