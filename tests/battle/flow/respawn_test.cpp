/*
 * Checks the search for a respawn place on a map with holes, on one with a single pillar left, and
 * on one without ground.
 */
#include "battle/flow/respawn.h"

#include <gtest/gtest.h>

#include "battle/setup/rules/battle_map.h"
#include "world/rules/destructible_terrain.h"

// Also where hardly any ground is left, and where none is.
TEST(Respawn, finds_level_ground_beside_the_others_for_each_life_anew) {
  DestructibleTerrain terrain(create_fallback_map());
  for (const double hole : {500, 900, 1700, 2500}) terrain.destroy_area({hole, 500}, 90);
  const std::vector<double> others = {300, 700, 1100, 1500, 1900, 2300};
  std::vector<double> places;
  for (int64_t room = 1; room <= 200; ++room)
    for (const int lives : {1, 2}) {
      const auto find = [&] { return find_respawn_place(terrain.columns(), others, room, Seat{3}, lives); };
      const Vec place = find();
      // The place must follow from the arguments alone, so asking twice gives the same one.
      EXPECT_EQ(place, find());
      for (const double other : others) EXPECT_GE(std::abs(other - place.x), 150);
      for (const double beside : {place.x - 60, place.x + 60})
        EXPECT_NEAR(terrain.columns().get_surface_y_at(beside), place.y, 45);
      // The place for one life was pushed just before, so lives has to run from 1 to 2 within each
      // room.
      if (lives == 2) EXPECT_NE(place.x, places.back());
      places.push_back(place.x);
    }

  for (double x = 0; x < 2850; x += 60)
    if (std::abs(x - 600) > 100)
      for (double y = 300; y < 1200; y += 60) terrain.destroy_area({x, y}, 70);
  terrain.end_step();
  // The last pillar stands around 600, where the other one is, too. Having ground matters more
  // here than keeping 150 away.
  const Vec last = find_respawn_place(terrain.columns(), {600}, 5, Seat{0}, 1);
  EXPECT_NEAR(last.x, 600, 100);
  terrain.destroy_area({600, 700}, 2000);
  EXPECT_TRUE(std::isfinite(find_respawn_place(terrain.columns(), {}, 5, Seat{0}, 1).y));
}
