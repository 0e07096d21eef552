#pragma once

#include <cmath>

#include "engine/core/values.h"

namespace engine::inside {

// From an inner frame to an outer one: there its (0, 0) lies at `origin`, and a step of one unit to the right
// or down leads by `right` or `down`. Called with a point or a frame in the inner one, it gives them in the
// outer.
struct Affine {
  Vec right = {1, 0}, down = {0, 1}, origin = {};
  bool operator==(const Affine&) const = default;

  Vec operator()(Vec point) const {
    return {right.x * point.x + down.x * point.y + origin.x, right.y * point.x + down.y * point.y + origin.y};
  }
  Affine operator()(const Affine& inner) const {
    const Vec at = (*this)(inner.origin);
    return {(*this)(inner.right) - origin, (*this)(inner.down) - origin, at};
  }
  Affine inverse() const;  // from the outer frame into this one; when it's flat, everything lies at (0, 0)
  // How much longer things get, on the whole.
  float scale() const { return std::sqrt(std::abs(right.x * down.y - right.y * down.x)); }
  bool upright() const { return right.y == 0 && down.x == 0 && right.x > 0 && down.y > 0; }
};

}  // namespace engine::inside
