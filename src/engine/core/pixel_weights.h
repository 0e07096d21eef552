#pragma once

#include <vector>

// Making a line of pixels longer or shorter: how much each of them counts for a new one.
namespace engine::inside {

struct Weights {
  int first = 0;          // old pixel
  std::vector<float> of;  // it, and those after it
};

struct Stretch {
  int before, after;  // pixels
  double scale;       // how long each becomes
  double origin = 0;  // where the first one begins
};

struct Curve {
  double (*at)(double);
  int reach;  // to either side
  bool spreads =
      true;  // over all pixels that become one; otherwise only the next ones count, which is quicker
};
extern const Curve LANCZOS_2, LANCZOS_3;  // the second is a little sharper, and swings further

// What lies beyond the line counts as clear pixels, so where it ends the weights don't add up to 1.
std::vector<Weights> weigh(const Stretch&, const Curve&);

}  // namespace engine::inside
