#pragma once

#include "engine/paint.h"
#include "world/rules/satellite_system.h"

enum class WindClimate : uint8_t { CALM, SOLAR, MIRROR };
WindClimate wind_climate(WeatherPhase);

// The number that players read: 26 is the map's strongest, and only the weather brings more.
int compute_display_wind_value(Vec effective_wind, double max_wind);
Colour colour_of_wind(int value, WindClimate);

// A compass whose arrow points where the wind blows. West is O, east is L.
struct WindDial {
  double angle = 0;
  bool blows = true;
  WindClimate climate = WindClimate::CALM;
  double calm_angle = 0;  // before the mirror turned it round
  Seconds age = 0;        // moves the climate's light
  double pulse = 0;       // 0 to 1: how far the one that announces a new wind has come; 0: none
  void paint(Painter p) const;

 private:
  void waves(Painter) const, glow(Painter) const, body(Painter) const, mirrored(Painter) const;
  void needle(Painter) const, speaker(Painter) const;
  double swell() const;
};
