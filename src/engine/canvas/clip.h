#pragma once

#include <array>

#include "engine/canvas/affine.h"

namespace engine::inside {

// What the parts that cut their content leave of the glass. Upright ones leave a box. Turned ones also cut
// along their four sides, but only for two different angles; what is turned by a third one cuts by its box.
class Clip {
 public:
  struct Side {
    Vec inwards;  // one unit long
    float from = 0;
    float depth(Vec at) const { return inwards.x * at.x + inwards.y * at.y - from; }
  };

  explicit Clip(Rect box) : _box(box) {}
  Clip(const Affine& place, Vec size, const Clip* around);  // null: all of the glass
  Clip scaled(Vec by) const;

  const Rect& box() const { return _box; }  // nothing beyond it is seen
  std::span<const Side> sides() const { return {_sides.data(), _count}; }
  bool holds(Vec at) const;
  Rect seen_of(const Affine& place, Vec size) const;  // a box around what is left of a part

  static constexpr size_t MOST_SIDES = 8;  // as in the shaders of programs.cpp

 private:
  void cut(Side side);

  Rect _box;
  std::array<Side, MOST_SIDES> _sides = {};
  size_t _count = 0;
};

Rect box_of(const Affine&, Vec size);

}  // namespace engine::inside
