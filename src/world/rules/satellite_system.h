#pragma once

#include "catalogue/weather_config.h"
#include "engine/core/life.h"

enum class WeatherPhase : uint8_t {
  THOR,
  FORCE,
  MOON,
  SOLAR_WIND,
  LIGHTNING,
  DARK_FOG,
  MIRROR,
  DOUBLE_DEATH
};
inline constexpr int WEATHER_PHASES = 8;

struct WeatherPhaseInfo {
  const char *id, *name, *short_name, *icon;
  Colour color;
  const char* desc;
};
const WeatherPhaseInfo& info(WeatherPhase);

struct EnvironmentEffects {  // of a phase on a shot
  double gravity;
  Vec wind;
  double damage_multiplier = 1;  // to be shown: shots double themselves
  bool hide_aim_line = false;
};

// The weather of one match: eight phases in a fixed order, three turns each, some of them switched off. It
// also moves the satellite across the sky, whose cannon fires in THOR.
class SatelliteSystem {
 public:
  static constexpr double FORCE_X_MIN = 1240, FORCE_X_MAX = 1600;

  Signal<WeatherPhase> phase_changed;  // every turn, also when it stayed the same

  void advance_turn();                                   // at every turn's start, the first one too
  void set_phase(int phase);                             // wrapped into the eight
  void apply_live_weather_config(const WeatherConfig&);  // leaves a phase that is switched off now
  void allow_mirror() { _config.mirror_enabled = true; }
  void place_satellite(Vec place) { _thor_sky_position = place; }

  WeatherPhase get_current_phase() const { return _phase; }
  const char* get_phase_id() const { return info(_phase).id; }
  const char* get_phase_name() const { return info(_phase).name; }
  const char* get_phase_description() const { return info(_phase).desc; }
  Colour get_phase_color() const { return info(_phase).color; }
  bool did_weather_slot_rotate() const { return _rotated; }  // with the last turn
  const WeatherConfig& config() const { return _config; }
  Vec thor_sky_position() const { return _thor_sky_position; }

  EnvironmentEffects apply_environment_effects(double base_gravity, Vec base_wind) const;
  Vec get_effective_wind(Vec base_wind) const;
  bool is_double_death_active() const { return _phase == WeatherPhase::DOUBLE_DEATH; }
  bool is_in_force_beam(double x) const { return _phase == WeatherPhase::FORCE && is_in_force_column(x); }
  static bool is_in_force_column(double x) { return x >= FORCE_X_MIN && x <= FORCE_X_MAX; }

 private:
  bool switched_off(WeatherPhase) const;
  bool solar_wind_is_due();
  void enter_next_phase(bool with_solar_wind_cycle);

  WeatherConfig _config;
  WeatherPhase _phase = WeatherPhase::THOR;
  int _turns = 0, _turns_in_phase = 0;
  int _solar_wind_encounters = 0;
  int _orbit_slot = 0;  // 0 to 11
  Vec _thor_sky_position = {1420, 115};
  bool _rotated = false;
};
