/*
 * Rounds and measures outlines, and picks those that count. The sign of area tells which way an
 * outline runs, and inside::valid turns all of them by the sign of the largest.
 */
#include "engine/core/geometry.h"

namespace engine {

Outline on_grid(Outline outline) {
  // Halves go up, below 0 too: 1.5 steps become 2, and -1.5 become -1.
  for (Vec& point : outline)
    point = {
        std::floor(point.x / GRID_STEP + 0.5) * GRID_STEP, std::floor(point.y / GRID_STEP + 0.5) * GRID_STEP};
  return outline;
}

// Adds up triangles that fan out from the first point; fewer than three points give 0.
double area(const Outline& outline) {
  double twice = 0;
  for (size_t i = 2; i < outline.size(); ++i) {
    const Vec a = outline[0], b = outline[i - 1], c = outline[i];
    twice += (double(b.x) - a.x) * (double(c.y) - a.y) - (double(c.x) - a.x) * (double(b.y) - a.y);
  }
  return twice / 2;
}

Rect around(const Outline& outline) {
  if (outline.empty()) return {};
  Vec least = outline[0], most = outline[0];
  for (const Vec point : outline) {
    least = {std::min(least.x, point.x), std::min(least.y, point.y)};
    most = {std::max(most.x, point.x), std::max(most.y, point.y)};
  }
  return {least.x, least.y, most.x - least.x, most.y - least.y};
}

std::vector<Outline> inside::valid(std::vector<Outline> outlines) {
  std::erase_if(outlines, [](const Outline& outline) {
    // NaN fails every <=, so the test asks what is within REACH, not what is beyond.
    return outline.size() < 3 ||
           !std::ranges::all_of(
               outline, [](Vec point) { return std::abs(point.x) <= REACH && std::abs(point.y) <= REACH; });
  });
  double largest = 0;
  for (const Outline& outline : outlines)
    if (const double size = area(outline); std::abs(size) > std::abs(largest)) largest = size;
  if (largest < 0)
    for (Outline& outline : outlines) std::ranges::reverse(outline);
  return outlines;
}

}  // namespace engine
