/*
 * Carries the weather settings out of a record and back into one; in reading, the settings given
 * stand in for what the record lacks.
 */
#include "catalogue/weather_config.h"

WeatherConfig read_weather_config(const Record& record, const WeatherConfig& before) {
  // The newer key counts only when it holds a number, otherwise the older one is read. written()
  // puts out just the newer.
  const char* cycle = record.kind("solar_wind_cycle_mult") == Record::NUMBER
                          ? "solar_wind_cycle_mult"
                          : "solar_wind_activation_cycle_mult";  // as older servers call it
  // The cycle ends as an int, so a fraction is cut off: 2.9 gives 2.
  return {
      .mirror_enabled = record.flag("mirror_enabled", before.mirror_enabled),
      .solar_wind_enabled = record.flag("solar_wind_enabled", before.solar_wind_enabled),
      .double_death_enabled = record.flag("double_death_enabled", before.double_death_enabled),
      .solar_wind_cycle_mult = int(record.number(cycle, before.solar_wind_cycle_mult, 1, 6)),
      .double_death_crater_mult =
          record.number("double_death_crater_mult", before.double_death_crater_mult, 0.5, 3),
  };
}

Record written(const WeatherConfig& config) {
  return Record()
      .set("mirror_enabled", config.mirror_enabled)
      .set("solar_wind_enabled", config.solar_wind_enabled)
      .set("solar_wind_cycle_mult", config.solar_wind_cycle_mult)
      .set("double_death_enabled", config.double_death_enabled)
      .set("double_death_crater_mult", config.double_death_crater_mult);
}
