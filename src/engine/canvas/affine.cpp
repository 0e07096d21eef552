/*
 * Undoes a frame: it inverts the two steps by their determinant, then finds the origin that leads
 * back.
 */
#include "engine/canvas/affine.h"

namespace engine::inside {

Affine Affine::inverse() const {
  const double area = double(right.x) * down.y - double(right.y) * down.x;
  if (area == 0) return {{0, 0}, {0, 0}, {0, 0}};
  const Affine linear = {{down.y / area, -right.y / area}, {-down.x / area, right.x / area}, {0, 0}};
  // With steps of 2 and origin (10, 0), this is (5, 0), so the inverse starts at (-5, 0).
  const Vec at = linear(origin);
  return {linear.right, linear.down, {-at.x, -at.y}};
}

}  // namespace engine::inside
