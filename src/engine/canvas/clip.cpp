/*
 * Narrows the visible part of the glass as cutting parts nest, and tells how much of a part
 * remains. The constructor takes over what the surrounding clip left, intersects the boxes, and
 * adds four half-planes if the part is turned. holds() tests a point against the box and the
 * sides; seen_of() slices a part's four corners by one side after another.
 */
#include "engine/canvas/clip.h"

#include "engine/core/geometry.h"

namespace engine::inside {

namespace {

constexpr float STRAIGHT = 0.1f;  // less than so much askew isn't seen
constexpr double LEAST_AREA = 1;  // square units; less of a part isn't seen
constexpr float SOFT = 1;         // a turned edge fades over a device pixel

// Boxes that don't meet give a width or height of 0, not a negative one: 0 to 10 against 20 to 30
// gives x 20 and w 0.
Rect common(const Rect& a, const Rect& b) {
  const float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
  const float w = std::min(a.x + a.w, b.x + b.w) - x, h = std::min(a.y + a.h, b.y + b.h) - y;
  return {x, y, std::max(0.f, w), std::max(0.f, h)};
}

Rect box_of(std::span<const Vec> points) {
  if (points.empty()) return {};
  Vec from = points[0], to = points[0];
  for (const Vec& point : points) {
    from = {std::min(from.x, point.x), std::min(from.y, point.y)};
    to = {std::max(to.x, point.x), std::max(to.y, point.y)};
  }
  return {from.x, from.y, to.x - from.x, to.y - from.y};
}

std::array<Vec, 4> corners_of(const Affine& place, Vec size) {
  return {place.origin, place(Vec{size.x, 0}), place(size), place(Vec{0, size.y})};
}

bool stands_straight(const Affine& place, Vec size) {  // also on its side, or upside down
  // Measured over the whole size, since the same slant shows more on a larger part: a slope of
  // 0.001 strays 0.05 over 50 units, but 0.2 over 200.
  const Vec right = place.right * size.x, down = place.down * size.y;
  return std::abs(right.y) + std::abs(down.x) < STRAIGHT || std::abs(right.x) + std::abs(down.y) < STRAIGHT;
}

Outline cut_along(const Clip::Side& side, const Outline& outline) {
  Outline left;
  for (size_t i = 0; i < outline.size(); ++i) {
    const Vec from = outline[i], to = outline[(i + 1) % outline.size()];
    const float begin = side.depth(from), end = side.depth(to);
    if (begin >= 0) left.push_back(from);
    // The signs differ, so the divisor can't be 0. Depths 3 and -1 put the crossing at 3/4 of the
    // way.
    if ((begin < 0) != (end < 0)) left.push_back(from + (to - from) * (begin / (begin - end)));
  }
  return left;
}

}  // namespace

Clip::Clip(const Affine& place, Vec size, const Clip* around) {
  const bool turned = !stands_straight(place, size) && place.scale() > 0;
  const Rect box = inside::box_of(place, size).grown(turned ? SOFT : 0);
  // Comes before _box is set, which it would overwrite, and before cut(), which compares new sides
  // with the inherited ones.
  if (around) *this = *around;
  _box = around ? common(box, around->_box) : box;
  if (!turned) return;
  const Affine inverse = place.inverse();  // gives how far to the right and down a point lies
  const auto cut_between = [this](Vec along, float origin, float length) {
    const float unit = along.length();
    cut({along * (1 / unit), -origin / unit});
    cut({along * (-1 / unit), (origin - length) / unit});
  };
  cut_between({inverse.right.x, inverse.down.x}, inverse.origin.x, size.x);
  cut_between({inverse.right.y, inverse.down.y}, inverse.origin.y, size.y);
}

// Of two sides that face the same way the one further in wins, so nested parts turned alike share
// four sides.
void Clip::cut(Side side) {
  for (Side& it : std::span(_sides).first(_count))
    if ((it.inwards - side.inwards).length() < 1e-4f) return void(it.from = std::max(it.from, side.from));
  if (_count < MOST_SIDES) _sides[_count++] = side;
}

Clip Clip::scaled(Vec by) const {
  Clip scaled = *this;
  scaled._box = {_box.x * by.x, _box.y * by.y, _box.w * by.x, _box.h * by.y};
  // Directions divide by the scale where points multiply, and are then made one unit long again:
  // inwards (1, 0) from 10, scaled by 2, becomes (0.5, 0) and then (1, 0) from 20.
  for (Side& it : scaled._sides) {
    const Vec inwards = {it.inwards.x / by.x, it.inwards.y / by.y};
    const float unit = std::max(1e-6f, inwards.length());
    it = {inwards * (1 / unit), it.from / unit};
  }
  return scaled;
}

bool Clip::holds(Vec at) const {
  return _box.holds(at) && std::ranges::all_of(sides(), [&](const Side& it) { return it.depth(at) >= 0; });
}

Rect Clip::seen_of(const Affine& place, Vec size) const {
  if (!_count) return common(inside::box_of(place, size), _box);
  const std::array<Vec, 4> corners = corners_of(place, size);
  Outline outline(corners.begin(), corners.end());
  for (const Side& it : sides()) outline = cut_along(it, outline);
  return std::abs(area(outline)) < LEAST_AREA ? Rect() : common(box_of(outline), _box);
}

Rect box_of(const Affine& place, Vec size) {
  return box_of(corners_of(place, size));
}

}  // namespace engine::inside
