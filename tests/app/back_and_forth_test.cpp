/*
 * Sends one game back and forth between battle and menu, and expects each scene to draw as many
 * pieces as on its first visit. A listener counts scene changes, and the loop plays on until that
 * count moves, then a little more for the curtain. Memory is compared only when ROUNDS exceeds
 * WARM.
 */
#include <gtest/gtest.h>

#include "app/memory.h"
#include "app/orvalis.h"
#include "engine/rehearsal.h"
#include "engine/tree/show.h"

namespace {

// ROUNDS=200 takes a minute, and tells whether memory stays level over a long evening.
TEST(BackAndForth, between_menu_and_battle_each_screen_is_as_whole_as_the_first) {
  constexpr Seconds CURTAIN_LIFTS = 0.1;
  constexpr int WARM = 5;  // rounds, until each cache is full
  const char* const wanted = std::getenv("ROUNDS");
  const int rounds = wanted ? std::atoi(wanted) : 3;
  Rehearsal phone;
  const App app = phone.app();
  const auto game = std::make_shared<Own<Orvalis>>(app);
  app.stage.shows([game] { return Part(*game); });
  phone.play(1);
  Screens& screens = (*game)->services().screens;
  int changes = 0;
  app.stage.listen(screens.changed, [&](Scene) { ++changes; });

  std::map<Scene, size_t> pieces;  // that are drawn
  size_t level = 0;
  for (int round = 0; round < rounds; ++round) {
    for (const Scene next : {Scene::BATTLE_ARENA, Scene::MAIN_MENU}) {
      const int before = changes;
      screens.change_scene_smooth(next);
      while (changes == before) phone.play(TICK);
      phone.play(CURTAIN_LIFTS);
      const size_t now = inside::show_now(app.stage).pieces.size();
      // try_emplace() keeps the count of a scene's first visit and returns it on later ones, so
      // round 0 compares each scene with itself.
      EXPECT_EQ(now, pieces.try_emplace(next, now).first->second) << round;
      phone.play(1);
    }
    if (round == WARM) level = memory();
  }
  if (rounds > WARM) EXPECT_LT(memory(), level + 1'000'000);
}

}  // namespace
