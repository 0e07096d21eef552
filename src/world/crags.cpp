/*
 * Roughens an edge strip: extra points are set along it, and a height function pushes their tips
 * out of the rock. Heights come from hashes of the place, so they need no stored state.
 */
#include "world/crags.h"

Crags::Crags(const EdgeStrip& strip, double apart, Height height) : closed(strip.closed) {
  const auto& points = strip.points;
  const std::vector<Vec> inward = inwards(strip);
  for (size_t i = 0; i < points.size(); ++i) {
    const size_t next = (i + 1) % points.size();
    const bool last = !closed && i + 1 == points.size();
    const Vec way = last ? Vec() : points[next] - points[i];
    // Rounded down: with 13 apart, an edge of 30 gets two parts of 15, and one of 25 stays whole.
    const int parts = std::max(1, int(way.length() / apart));
    for (int k = 0; k < parts; ++k) {
      const float part = float(k) / float(parts);
      const Vec foot = points[i] + way * part, in = inward[i] + (inward[next] - inward[i]) * part;
      // Open ends stay on the edge, so that the next strip meets them without a gap.
      const bool meets_another = !closed && k == 0 && (i == 0 || last);
      feet.push_back(foot);
      ways.push_back(in);
      tips.push_back(meets_another ? foot : foot - in * height(foot, in));
    }
  }
}

std::vector<Vec> Crags::within(double depth) const {
  std::vector<Vec> moved = tips;
  for (size_t i = 0; i < moved.size(); ++i) moved[i] += ways[i] * depth;
  return moved;
}

double chance_at(Vec place) {
  // Places within the same quarter of a pixel share a value.
  uint32_t mixed = uint32_t(int(place.x * 4)) * 73856093u ^ uint32_t(int(place.y * 4)) * 19349663u;
  mixed = (mixed ^ mixed >> 15) * 2246822519u;
  return (mixed >> 12 & 4095) / 4095.0;
}

double lump_at(Vec place) {
  constexpr double WIDTH = 44;
  const double at = place.x / WIDTH, before = std::floor(at);
  const double lump = mix(chance_at({before * WIDTH, 0}), chance_at({(before + 1) * WIDTH, 0}), at - before);
  return 0.7 * lump * lump + 0.3 * chance_at(place);
}
