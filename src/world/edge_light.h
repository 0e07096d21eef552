#pragma once

#include "engine/paint.h"

// Light from the four edges of the glass, which fades inwards. Only where it's seen does it cost anything.
struct EdgeLight {
  Colour colour;
  Vec reach;
  void paint(Painter p) const;
};
