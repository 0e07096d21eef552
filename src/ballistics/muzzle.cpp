/*
 * Finds where shots start: a point above the mobile that turns with its tilt, then a little
 * further along the aim. A rising shot that would begin in rock is drawn back to the first free
 * place.
 */
#include "ballistics/muzzle.h"

#include "ballistics/flight.h"

namespace {

constexpr Vec SHOOT_POS_OFFSET = {0, -44};
constexpr double MUZZLE_BARREL_OFFSET = 18;
constexpr double LEAST_RISE = 0.15;  // sine of the angle from which walls matter

}  // namespace

Vec muzzle(Vec mobile, double tilt) {
  return mobile + SHOOT_POS_OFFSET.turned(tilt);
}

Vec start_of_shot(const ColumnTable& columns, Vec muzzle, Vec mobile, double angle, bool is_subterranean) {
  const Vec way = at_degrees(angle, 1), start = muzzle + way * MUZZLE_BARREL_OFFSET;
  // Level and falling shots, up to about 8.6 degrees above level, stay where they are, as do
  // burrowing ones.
  if (is_subterranean || way.y >= -LEAST_RISE) return start;

  const Vec side = {way.x >= 0 ? 1 : -1, 1};  // mirrors what is meant for the right
  const auto solid = [&](Vec from, Vec offset) { return columns.is_point_solid(from + offset * side); };
  const bool near_wall = solid(mobile, {38, -22}) || solid(mobile, {32, -34});
  const auto blocked = [&](Vec place) {
    return solid(place, 0) || (near_wall && (solid(place, {8.5, 0}) || solid(place, {6, -5})));
  };
  if (!blocked(start)) return start;
  const Vec anchor = mobile + Vec(0, -34);
  // Goes from the muzzle to the body in eighths, so the free place tried first is the nearest to
  // the muzzle.
  for (int part = 1; part <= 8; ++part)
    if (const Vec place = start + (anchor - start) * (part / 8.0); !blocked(place)) return place;
  for (const Vec offset : {Vec(-6, -38), Vec(-10, -44), Vec(0, -48), Vec(-12, -54)})
    if (const Vec place = mobile + offset * side; !blocked(place)) return place;
  // Used even if it is blocked, so there is always a start.
  return anchor;
}
