#pragma once

#include "engine/paint.h"

// What lies behind all else on a screen, and below what it shows.

struct Sky {
  static constexpr const char* CLOUD = "src/assets/backgrounds/cloud.png";
  void paint(Painter p) const;
};

// Light from above, and a disc at the foot, on which a mobile or an outfit stands.
struct Podium {
  Colour light = 0x38bdf8;
  void paint(Painter p) const;
};

struct Wall {  // behind podiums
  void paint(Painter p) const;
};
