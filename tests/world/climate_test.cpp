/*
 * Checks that a weather phase draws something soon after it begins, lingers for a moment once the
 * phase has changed, and is gone a second later. Pieces of sky, air and aura are counted together.
 */
#include "world/climate.h"

#include <gtest/gtest.h>

#include "engine/stage.h"
#include "engine/tree/show.h"

TEST(Climate, fades_away_with_its_phase) {
  Stage stage;
  SatelliteSystem weather;
  const Own<Climate> climate(stage, weather);
  const Vec wind = {30, 0};
  stage.shows(
      [&] { return part({}, climate->sky({1280, 720}), climate->air({1280, 720}, wind), climate->aura()); });
  const auto seen = [&](Seconds after) {
    stage.advance(after);
    return inside::show_now(stage).pieces.size();
  };
  const size_t nothing = seen(0.1);
  for (const WeatherPhase phase :
       {WeatherPhase::SOLAR_WIND, WeatherPhase::MIRROR, WeatherPhase::DOUBLE_DEATH, WeatherPhase::MOON}) {
    weather.set_phase(int(phase));
    EXPECT_GT(seen(0.3), nothing) << int(phase);
    // This phase adds no pieces here, so what is still drawn belongs to the phase before.
    weather.set_phase(int(WeatherPhase::THOR));
    EXPECT_GT(seen(0.3), nothing) << int(phase);
    EXPECT_EQ(seen(1), nothing) << int(phase);
  }
}
