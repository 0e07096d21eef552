#pragma once

#include "battle/hud/wind_dial.h"

// What stands along the top of a battle's glass, beside the dial and the order.

struct TurnSign {  // whose turn it is
  std::string text = {};
  bool is_own = false;
  float beside = 0;  // kept free at its end for the weather
  void paint(Painter p) const;
};

struct WeatherSign {
  std::string satellite = {};  // its picture
  std::string name = {};
  Colour colour = WHITE;
  void paint(Painter p) const;
};

struct Wing {  // the lives of a team, or how many of it still live
  int count = 0;
  Colour team = WHITE;
  bool is_own = true;
  void paint(Painter p) const;
};

struct WindAndTime {  // on both sides of the dial
  int wind = 0;
  WindClimate climate = WindClimate::CALM;
  int seconds = 0;
  float plaque = 96;  // how wide each is
  void paint(Painter p) const;
};

struct ClimateTag {  // below the wind, while the weather changes it
  WindClimate climate = WindClimate::SOLAR;
  void paint(Painter p) const;
};

struct Gains {  // of this match
  int gold = 0, gp = 0;
  void paint(Painter p) const;
};
