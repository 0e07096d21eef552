/*
 * Runs the weather through 30 turns under a banner, and compares what the banner announces and
 * shows with the turns on which the weather blows.
 */
#include "battle/effects/climate_banner.h"

#include <gmock/gmock.h>

#include "engine/stage.h"

namespace {

TEST(ClimateBanner, announces_weather_that_changes_shots_once_each_time_it_comes) {
  Stage stage;
  SatelliteSystem weather;
  weather.apply_live_weather_config({.solar_wind_cycle_mult = 1});
  Own<ClimateBanner> banner{weather};
  std::vector<std::string> told;
  stage.listen(banner->announced, [&](const char* key) { told.push_back(key); });
  stage.shows([&] { return part({}, banner); });
  for (int turn = 1; turn <= 30; ++turn) {
    weather.advance_turn();
    stage.advance(0.5);
    if (turn < 18)  // the solar wind blows from turn 9 to 11
      EXPECT_EQ(stage.sees("TEMPESTADE SOLAR  •  VENTO 1.8X!"), turn >= 9 && turn < 12) << turn;
  }
  // The solar wind lasts three turns but is told once for each visit, so its key comes twice in 30
  // turns.
  EXPECT_THAT(told, testing::ElementsAre("solar_wind", "double_death", "solar_wind"));

  // The phase is set before this banner exists, so it must show weather that it never saw arrive.
  weather.set_phase(int(WeatherPhase::MIRROR));
  Own<ClimateBanner> latecomers{weather};
  stage.shows([&] { return part({}, latecomers); });
  stage.advance(0.1);
  EXPECT_TRUE(stage.sees("ESPELHO DE VENTO  •  DIREÇÃO INVERTIDA (L ↔ O)!"));
}

}  // namespace
