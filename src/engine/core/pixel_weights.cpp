/*
 * Works out for each new pixel of a line which old pixels it's mixed from, and with what weights.
 */
#include "engine/core/pixel_weights.h"

#include "engine/core/values.h"

namespace engine::inside {

template <int LOBES>
static double lanczos(double x) {
  // The formula below would give 0 / 0 here.
  if (x == 0) return 1;
  if (std::abs(x) >= LOBES) return 0;
  return LOBES * exact::sin(PI * x) * exact::sin(PI * x / LOBES) / (PI * PI * x * x);
}
const Curve LANCZOS_2 = {lanczos<2>, 2}, LANCZOS_3 = {lanczos<3>, 3};

std::vector<Weights> weigh(const Stretch& line, const Curve& curve) {
  std::vector<Weights> all(size_t(line.after));
  const double wide = curve.spreads ? std::max(1 / line.scale, 1.0) : 1.0;
  for (int i = 0; i < line.after; ++i) {
    // With origin 0 and scale 0.5, new pixel 0 gives 0.5 / 0.5 - 0.5 = 0.5, halfway between old 0
    // and 1.
    const double middle = (i + 0.5 - line.origin) / line.scale - 0.5;
    const int last = int(std::floor(middle + curve.reach * wide));
    Weights& weights = all[size_t(i)];
    double sum = 0;
    for (int old = int(std::ceil(middle - curve.reach * wide)); old <= last; ++old) {
      const double weight = curve.at((old - middle) / wide);
      // Counts what lies beyond the edges, too, so the weights kept near them needn't add up to 1.
      sum += weight;
      if (old < 0 || old >= line.before) continue;
      if (weights.of.empty()) weights.first = old;
      weights.of.push_back(float(weight));
    }
    for (float& weight : weights.of) weight = float(weight / sum);
  }
  return all;
}

}  // namespace engine::inside
