#pragma once

#include "engine/paint.h"

// Light from the four edges of the glass, which fades inwards. Only where it's seen does it cost anything.
struct EdgeLight {
  Colour colour;
  Vec reach;
  float rim = 2.5;  // its bright line along the very edge
  void paint(Painter p) const;
};
