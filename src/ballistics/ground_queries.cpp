/*
 * Measures the slope of the ground from two heights beside a point, and judges from it whether a
 * mobile can stand there. Every tilt ends within the chassis' limit, in both directions.
 */
#include "ballistics/ground_queries.h"

namespace GroundQueries {

namespace {

constexpr double WIDEST_STEP = 34, NO_TILT_FROM = 60, PART_OVER_A_LEDGE = 0.3;

double clamped(double tilt) {
  constexpr double MOST = MAX_CHASSIS_SLOPE_DEG * PI / 180;
  return std::clamp(tilt, -MOST, MOST);
}

// The slope before any digging, or 0 where that shape has no ground either.
double uncarved_angle_at(const IslandShape& shape, double x) {
  const double left = shape.compute_sculpted_surface_y(x - 10),
               right = shape.compute_sculpted_surface_y(x + 10);
  return is_ground(std::max(left, right)) ? clamped(exact::atan2(right - left, 20)) : 0;
}

}  // namespace

double get_actual_terrain_height_at(const ColumnTable& columns, double x, double reference_y) {
  return columns.get_surface_y_at(x, reference_y);
}

double get_actual_terrain_angle_at(const ColumnTable& columns, double x) {
  const double left = get_actual_terrain_height_at(columns, x - 12);
  const double right = get_actual_terrain_height_at(columns, x + 12);
  // The lower side must be ground. At the rim of a hole the angle therefore comes from the
  // uncarved shape.
  if (!is_ground(std::max(left, right))) return uncarved_angle_at(columns.uncarved(), x);
  return tilt_between({x - 12, left}, {x + 12, right});
}

bool is_level(const ColumnTable& columns, double x) {
  constexpr double STEEPEST = 22 * PI / 180;
  return std::abs(get_actual_terrain_angle_at(columns, x)) <= STEEPEST;
}

bool is_even(const ColumnTable& columns, double x) {
  constexpr double BESIDE[] = {-64, -32, 32, 64}, MOST_STEP = 40;
  const double here = columns.get_surface_y_at(x);
  // Each side is compared with the middle, not with its neighbour.
  return is_level(columns, x) && std::ranges::all_of(BESIDE, [&](double aside) {
           return std::abs(columns.get_surface_y_at(x + aside) - here) <= MOST_STEP;
         });
}

double tilt_between(Vec left, Vec right, double part) {
  const double step = std::abs(double(right.y) - left.y);
  // A step up to 34 pixels counts in full. Above that at most 0.3 of the slope remains, which
  // fades from about 52 pixels to nothing at 60: a step of 55 leaves 0.19.
  if (step > WIDEST_STEP)
    part *= std::clamp((NO_TILT_FROM - step) / (NO_TILT_FROM - WIDEST_STEP), 0.0, PART_OVER_A_LEDGE);
  return clamped(exact::atan2(double(right.y) - left.y, double(right.x) - left.x) * part);
}

}  // namespace GroundQueries
