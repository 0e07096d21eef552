#pragma once

#include "engine/paint.h"

// Where a cannon can point, where it does, and where it did at the last shot. It lies around the muzzle, and
// its angles are the world's, in radians; players read how far above the horizon that is.
struct AimGauge {
  enum Kind : uint8_t { PLAIN, ABOVE_GROUND, BELOW_GROUND };  // the last two of who can do both
  Kind kind = PLAIN;
  double from = 0, to = 0, now = 0;
  std::optional<double> last = {};
  int elevation = 45;
  bool faces_right = true;
  double pulse = 0;    // 0 to 1
  double writing = 1;  // how much larger than usual
  void paint(Painter p) const;

 private:
  void bands(Painter) const, limits(Painter) const, needle(Painter) const, number(Painter, Vec tip) const;
  void hand(Painter, double angle, double reach, Colour, double width) const;
};

struct AimLine {
  std::vector<Vec> points = {};
  Colour colour = WHITE;
  double width = 4;
  void paint(Painter p) const;
};
