/*
 * Checks that a weather configuration read from a record keeps the previous value of whatever is
 * absent and holds numbers within their limits.
 */
#include "catalogue/weather_config.h"

#include <gtest/gtest.h>

TEST(WeatherConfig, keeps_to_its_limits_and_what_was_there) {
  const WeatherConfig before = {.mirror_enabled = true, .solar_wind_cycle_mult = 3};
  const auto read = [&](const char* json) { return read_weather_config(*Record::read(json), before); };
  EXPECT_EQ(read("{}"), before);
  EXPECT_EQ(read(R"({"solar_wind_cycle_mult": 9})").solar_wind_cycle_mult, 6);
  // The longer key sets the same field, and 0 is raised to the least value, 1.
  EXPECT_EQ(read(R"({"solar_wind_activation_cycle_mult": 0})").solar_wind_cycle_mult, 1);
  EXPECT_EQ(read(R"({"double_death_crater_mult": 7, "mirror_enabled": "no"})").double_death_crater_mult, 3);
  // Writing and reading must cover the same fields, or a setting would be lost on the way.
  EXPECT_EQ(read_weather_config(written(before)), before);
}
