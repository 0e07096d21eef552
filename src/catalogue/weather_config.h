#pragma once

#include "engine/core/record.h"

// What the server lets the weather of battles do. It may change while one is fought.
struct WeatherConfig {
  bool mirror_enabled = false, solar_wind_enabled = true, double_death_enabled = true;
  int solar_wind_cycle_mult = 2;  // the solar wind blows once in so many times that it's due
  double double_death_crater_mult = 1;
  bool operator==(const WeatherConfig&) const = default;
};

// Keys that are missing leave what was there before.
WeatherConfig read_weather_config(const Record&, const WeatherConfig& before = {});
Record written(const WeatherConfig&);
