/*
 * Checks the order of the weather phases, how settings change it, where the satellite goes and
 * what a phase does to a shot. The phases() helper writes a run of turns as letters, so a row of
 * the table shows whole cycles.
 */
#include "world/rules/satellite_system.h"

#include <gtest/gtest.h>

namespace {

using enum WeatherPhase;

std::string phases(SatelliteSystem& weather, int turns) {  // each phase's first letter, turn by turn
  std::string all;
  for (int i = 0; i < turns; ++i) {
    weather.advance_turn();
    // The digit keeps DOUBLE_DEATH apart from the other phase that is written as D.
    all += weather.get_current_phase() == DOUBLE_DEATH ? '2' : weather.get_phase_id()[0];
  }
  return all;
}

TEST(SatelliteSystem, turns_through_its_phases) {
  struct Row {
    const char* what;
    WeatherConfig config;
    std::string phases;
  };
  // A phase lasts three turns, but the first row of Ts has two, as one turn of THOR has passed
  // before the first advance. M is MOON after F and MIRROR after D.
  const Row ROWS[] = {
      {"as delivered", {}, "TTFFFMMMLLLDDD222TTTFFFMMMSSSLLLDDD222TTTFFFMMMLLL"},
      {"solar wind at once", {.solar_wind_cycle_mult = 1}, "TTFFFMMMSSSLLLDDD222"},
      {"with mirror", {.mirror_enabled = true}, "TTFFFMMMLLLDDDMMM222TTT"},
      {"calm", {.solar_wind_enabled = false, .double_death_enabled = false}, "TTFFFMMMLLLDDDTTT"},
  };
  for (const Row& row : ROWS) {
    SatelliteSystem weather;
    weather.apply_live_weather_config(row.config);
    EXPECT_EQ(phases(weather, int(row.phases.size())), row.phases) << row.what;
  }
}

TEST(SatelliteSystem, leaves_a_phase_that_is_switched_off) {
  SatelliteSystem weather;
  weather.set_phase(int(SOLAR_WIND));
  weather.apply_live_weather_config({.solar_wind_enabled = false});
  EXPECT_EQ(weather.get_current_phase(), LIGHTNING);
  weather.allow_mirror();
  weather.set_phase(-2);
  EXPECT_EQ(weather.get_current_phase(), MIRROR);
  // This config leaves mirror_enabled at its default, so MIRROR ends; DOUBLE_DEATH would follow
  // but is off, which leads on to THOR.
  weather.apply_live_weather_config({.double_death_enabled = false});
  EXPECT_EQ(weather.get_current_phase(), THOR);
}

TEST(SatelliteSystem, moves_the_satellite_every_turn) {
  SatelliteSystem weather;
  for (const int x : {540, 860, 1570}) {
    weather.advance_turn();
    EXPECT_EQ(weather.thor_sky_position(), Vec(x, 115));
  }
}

TEST(SatelliteSystem, bends_shots) {
  SatelliteSystem weather;
  const auto in = [&](WeatherPhase phase) {
    weather.set_phase(int(phase));
    return weather.apply_environment_effects(400, {10, -4});
  };
  // MOON takes gravity times 0.6, SOLAR_WIND takes both parts of the wind times 1.8, and MIRROR
  // turns just the sideways part round.
  EXPECT_EQ(in(MOON).gravity, 240);
  EXPECT_EQ(in(SOLAR_WIND).wind, Vec(18, -7.2));
  EXPECT_EQ(in(MIRROR).wind, Vec(-10, -4));
  EXPECT_EQ(in(DOUBLE_DEATH).damage_multiplier, 2);
  EXPECT_TRUE(in(DARK_FOG).hide_aim_line);
  EXPECT_EQ(in(THOR).wind, Vec(10, -4));
  EXPECT_FALSE(weather.is_in_force_beam(1300));
  in(FORCE);
  for (const double x : {1239.9, 1240.0, 1600.0, 1600.1})
    EXPECT_EQ(weather.is_in_force_beam(x), x >= 1240 && x <= 1600) << x;
}

}  // namespace
