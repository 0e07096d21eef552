#include "battle/effects/kill_banner.h"

#include <gtest/gtest.h>

#include "engine/stage.h"

TEST(KillBanners, adds_up_the_kills_of_one_shot) {
  Stage stage;
  Own<KillBanners> banners;
  std::vector<int> shouts;
  stage.shows([&] { return Part(banners); });
  stage.listen(banners->announced, [&](int tier) { shouts.push_back(tier); });
  banners->tell({.killer = "Ana", .victim = "Rui", .in_shot = 1, .shot = 7}, 640);
  stage.advance(1);
  EXPECT_TRUE(stage.sees("Rui Eliminado!"));
  banners->tell({.killer = "Ana", .victim = "Eva", .in_shot = 2, .shot = 7}, 640);
  stage.advance(3.7);
  EXPECT_TRUE(stage.sees("DOUBLE KILL!"));
  stage.advance(2.3);
  EXPECT_FALSE(stage.sees("DOUBLE KILL!"));
  EXPECT_EQ(shouts, (std::vector{1, 2}));
}
