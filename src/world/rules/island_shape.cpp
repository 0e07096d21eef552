/*
 * Builds the outline of the uncarved island from a few surface points, a seed and two thicknesses.
 * Each sample across gets a surface height, and the underside is then hung below it. Sines and
 * bells give both their shape, and limits keep them in range. As y grows downwards, a larger value
 * is lower.
 */
#include "world/rules/island_shape.h"

namespace {

constexpr double HIGHEST_Y = 320, LOWEST_Y = 562;  // of the ground
constexpr double DEEPEST_Y = MAP_ISLAND_BOTTOM_Y - 42;
constexpr double SAMPLE_STEP = 20;

double to_end(double x) {
  return std::min(x - ISLAND_SOLID_LEFT_X, ISLAND_SOLID_RIGHT_X - x);
}
double bell(double distance, double width) {
  return exact::exp(-(distance / width) * (distance / width));
}

}  // namespace

// Beyond the ends the height of the end point holds. Of two points at almost the same x, the first
// one's height counts.
double IslandShape::sample_points_y_linear(double x) const {
  if (surface.empty()) return 500;
  if (x <= surface.front().x) return surface.front().y;
  if (x >= surface.back().x) return surface.back().y;
  for (size_t i = 1; i < surface.size(); ++i) {
    const Vec from = surface[i - 1], to = surface[i];
    if (x < std::min(from.x, to.x) || x > std::max(from.x, to.x)) continue;
    const double width = double(to.x) - from.x;
    if (std::abs(width) < 0.0001) return from.y;
    return from.y + (double(to.y) - from.y) * std::clamp((x - from.x) / width, 0.0, 1.0);
  }
  return surface.front().y;
}

double IslandShape::compute_sculpted_surface_y(double x) const {
  if (x < ISLAND_SOLID_LEFT_X || x > ISLAND_SOLID_RIGHT_X) return NO_GROUND_Y;
  const double wave =
      20 * exact::sin(0.0048 * x + sculpt_seed) + 11 * exact::cos(0.0112 * x - 0.6 * sculpt_seed);
  // The last 65 px droop towards the end: by 6.5 px halfway and 26 px at the very end.
  const double near_tip = std::max(0.0, 1 - to_end(x) / 65);
  return std::clamp(sample_points_y_linear(x) + wave + 26 * near_tip * near_tip, HIGHEST_Y, LOWEST_Y);
}

double IslandShape::compute_sculpted_bottom_y(double top_y, double x) const {
  const double across = std::clamp((x - 140) / 2560, 0.0, 1.0);
  const double arch = bell(across - 0.5, 0.115);
  const double steps = -16 * (bell(across - 0.33, 0.09) + bell(across - 0.67, 0.09));
  const double crags = 13 * exact::sin(8.5 * PI * across + 1.3 * sculpt_seed) +
                       7.5 * exact::cos(15 * PI * across - sculpt_seed);
  // In the middle `arch` is 1, so the arch's thickness replaces the bastion's and 12% of the crags
  // remain.
  const double thickness = std::clamp(
      bastion_thickness_px * (1 - arch) + arch_thickness_px * arch + steps + crags * (1 - 0.88 * arch),
      205.0,
      400.0);
  // Full thickness is reached 95 px from an end. At the end itself about 38% is left, as 0.08 to
  // the power of 0.38 is 0.383.
  const double taper = exact::pow(std::clamp(to_end(x) / 95, 0.08, 1.0), 0.38);
  return std::min(DEEPEST_Y, top_y + std::max(30.0, thickness * taper));
}

Outline IslandShape::build_sculpted_island_polygon() const {
  Outline top, bottom;
  for (double x = ISLAND_SOLID_LEFT_X; x <= ISLAND_SOLID_RIGHT_X; x += SAMPLE_STEP) {
    const double y = compute_sculpted_surface_y(x);
    top.emplace_back(x, y);
    // Where DEEPEST_Y cuts the underside short, 24 px of rock remain.
    bottom.emplace_back(x, std::max(y + 24, compute_sculpted_bottom_y(y, x)));
  }
  const auto tip = [&](double x, Vec upper, Vec lower, double part) {
    return Vec(x, upper.y + part * (double(lower.y) - upper.y));
  };
  const Vec left = tip(ISLAND_SOLID_LEFT_X - 8, top.front(), bottom.front(), 0.48);
  top.push_back(tip(ISLAND_SOLID_RIGHT_X + 8, top.back(), bottom.back(), 0.48));
  // Along the top to the right, then back below: this order keeps the rock to the right of every
  // edge, as crater smoothing expects.
  top.insert(top.end(), bottom.rbegin(), bottom.rend());
  top.push_back(left);
  return on_grid(top);
}
