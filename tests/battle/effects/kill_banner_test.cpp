/*
 * Tells the banners of kills and lets stage time pass, to see which text is shown and which tiers
 * are shouted.
 */
#include "battle/effects/kill_banner.h"

#include <gtest/gtest.h>

#include "engine/stage.h"

TEST(KillBanners, rise_with_the_kills_of_one_shot) {
  Stage stage;
  Own<KillBanners> banners([] { return Vec(640, 104); });
  std::vector<int> shouts;
  stage.shows([&] { return Part(banners); });
  stage.listen(banners->announced, [&](int tier) { shouts.push_back(tier); });
  banners->tell({.killer = "Ana", .victim = "Rui"});
  stage.advance(1);
  EXPECT_TRUE(stage.sees("Rui Eliminado!"));
  banners->tell({.killer = "Ana", .victim = "Eva", .in_shot = 2});
  stage.advance(3.7);
  EXPECT_TRUE(stage.sees("DOUBLE KILL!"));
  // With the 3.7 seconds above, 6 seconds have passed since the double kill was told.
  stage.advance(2.3);
  EXPECT_FALSE(stage.sees("DOUBLE KILL!"));
  EXPECT_EQ(shouts, (std::vector{1, 2}));

  // No time passes between these two, so the first gives the only shout, 4, while the text goes on
  // to 5.
  for (const int kills : {4, 5}) banners->tell({.killer = "Ana", .victim = "Bia", .in_shot = kills});
  EXPECT_EQ(shouts, (std::vector{1, 2, 4})) << "one shout for what falls together";
  stage.advance(0.1);
  EXPECT_TRUE(stage.sees("5 ELIMINADOS NO MESMO TIRO!"));
}
