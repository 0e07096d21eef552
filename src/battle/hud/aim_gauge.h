#pragma once

#include "engine/widget.h"

// Where a cannon can point, where it does, and where it did at the last shot. Angles are the world's, in
// radians; players read how far above the horizon that is.
struct AimGauge {
  enum Kind : uint8_t { PLAIN, ABOVE_GROUND, BELOW_GROUND };  // the last two: of a mobile that can do both
  Kind kind = PLAIN;
  double from = 0, to = 0, now = 0;
  std::optional<double> last = {};
  int elevation = 45;
  bool faces_right = true;
  double writing = 1;  // how much larger than usual

  static double reach(Kind);  // of its needle, with the ring about the tip
};
// Around the muzzle. A pulse, 0 to 1, swells the ring about the needle's tip.
Part aim_gauge(Vec muzzle, const AimGauge&, double pulse);
// They fill the gauge of a mobile that can do both, and belong behind it, or they'd cover the pilot's head.
Part aim_bands(Vec muzzle, const AimGauge&);

struct AimLine {
  std::vector<Vec> points = {};
  Colour colour = WHITE;
  double width = 4;
  double end = 0.25;  // how much is seen there
  void paint(Painter p) const;
};
