#include "engine/canvas/maker.h"

// A box is painted by a shader that knows its shape, on one quad. But surfaces are stacks of boxes, and
// screens stacks of surfaces: each pixel would be painted ten times. So the inside of a box through which
// nothing shines is painted before all else, and hides what lies below it. And a mere border is painted only
// where it is.
namespace engine::inside {

namespace {

constexpr float WORTH_IT = 16;  // device pixels; below it the corners cost more than the pixels
constexpr uint32_t BENDS = 3;   // with which a corner of the inside follows the round one

bool is_mere_border(const Box& it) {
  return it.fill.top.a <= 0 && it.fill.bottom.a <= 0 && it.shadow.colour.a <= 0;
}

std::array<Vec, 4> corners_of(const Rect& it) {  // clockwise from the upper left, here and below
  const float right = it.x + it.w, below = it.y + it.h;
  return {Vec{it.x, it.y}, {right, it.y}, {right, below}, {it.x, below}};
}

}  // namespace

struct Maker::BoxShape {
  Rect room;                                  // with its shadow and its soft edge
  uint32_t number;                            // of its record
  bool has_inside;                            // one that's large enough
  std::array<Vec, size_t(4 * BENDS)> inside;  // all but the border and the soft edge
};

void Maker::make(const Boxed& it) {
  if (_made->shaded) return shaded(white_alone(), {0, 0, it.size.x, it.size.y}, ALL, it.box.fill);
  const Shadow& shadow = it.box.shadow;
  const float reach = shadow.colour.a > 0 ? float(shadow.blur) +
                                                std::max(std::abs(shadow.offset.x), std::abs(shadow.offset.y))
                                          : 0;
  // The same margin for many scales, so that they share a record.
  const float edge = std::exp2(std::ceil(std::log2(1.5f / _scale)));
  good_between(1.5f / edge / _scale, 16);
  const float margin = reach + edge;
  const BoxShape shape = shape_of(it, margin, edge / 3);

  if (is_mere_border(it.box) && shape.has_inside) return border_alone(shape);
  stretch(Stretch::BOXED, nullptr);
  box_corners(shape, corners_of(shape.room));
  const auto& [top, bottom] = it.box.fill;
  const bool hides = top.a >= 1 && bottom.a >= 1 && _command->alpha >= 1 && !_command->glows;
  if (hides && shape.has_inside) inside_alone(it, shape);
}

Maker::BoxShape Maker::shape_of(const Boxed& it, float margin, float soft_edge) {
  constexpr Vec ALONG[] = {{1, 0}, {0, 1}, {-1, 0}, {0, -1}};
  constexpr float MIDDLE = 0.293f;  // of the radius: so far a quarter of a circle keeps from the sides
  const Edges& border = it.box.border;
  const Vec from = Vec{border.left, border.top} + Vec(soft_edge);
  const Vec size = it.size - from - Vec{border.right, border.bottom} - Vec(soft_edge);
  const float shorter = std::min(size.x, size.y);
  BoxShape shape = {
      .room = Rect(0, 0, it.size.x, it.size.y).grown(margin),
      .number = _boxes.number(it.box, it.size, margin),
      .has_inside = shorter * _scale >= WORTH_IT};
  const std::array<Vec, 4> corners = corners_of({from.x, from.y, size.x, size.y});
  const auto& [left, top, right, bottom] = it.box.corners;
  const float radii[] = {left, top, right, bottom};
  Vec* to = shape.inside.data();
  for (size_t i = 0; i < 4; ++i) {
    const float radius = std::min(radii[i], shorter / 2);
    const Vec before = ALONG[(i + 3) % 4] * radius, after = ALONG[i] * radius;
    *to++ = corners[i] - before;
    *to++ = corners[i] + (after - before) * MIDDLE;
    *to++ = corners[i] + after;
  }
  return shape;
}

void Maker::border_alone(const BoxShape& shape) {
  const uint32_t outer = stretch(Stretch::BOXED, nullptr, false).corners, inner = outer + 4;
  box_corners(shape, corners_of(shape.room));
  box_corners(shape, shape.inside);
  for (uint32_t i = 0; i < 4; ++i) {
    const uint32_t next = (i + 1) % 4;
    for (uint32_t bend = BENDS * i; bend < BENDS * (i + 1); ++bend)
      add_triangle(outer + i, inner + bend, inner + (bend + 1) % (4 * BENDS));
    add_triangle(outer + i, inner + BENDS * next, outer + next);
  }
}

void Maker::inside_alone(const Boxed& it, const BoxShape& shape) {
  const uint32_t first = stretch(Stretch::INSIDE, nullptr, false).corners;
  box_corners(shape, shape.inside);
  for (uint32_t i = 2; i < shape.inside.size(); ++i) add_triangle(first, first + i - 1, first + i);

  const Affine& frame = _command->frame;
  const Vec size = frame.right * it.size.x + frame.down * it.size.y;
  const bool is_rectangle = it.box.border == Edges() && it.box.corners == Corners() && frame.upright();
  if (is_rectangle && size.x * size.y > _made->solid.w * _made->solid.h)
    _made->solid = {frame.origin.x, frame.origin.y, size.x, size.y};
}

// They lie where the shader will find them: it gets their places rounded.
void Maker::box_corners(const BoxShape& shape, std::span<const Vec> all) {
  const Rect& room = shape.room;
  for (const Vec at : all) {
    const uint16_t u = on_sheet((at.x - room.x) / room.w), v = on_sheet((at.y - room.y) / room.h);
    const Vec rounded = {room.x + u / ON_SHEET * room.w, room.y + v / ON_SHEET * room.h};
    _made->corners.push_back({_command->frame(rounded), u, v, inked(0xffffffff), shape.number});
  }
  _made->stretches.back().corners += uint32_t(all.size());
}

void Maker::add_triangle(uint32_t a, uint32_t b, uint32_t c) {
  _made->triangles.insert(_made->triangles.end(), {a, b, c});
  _made->stretches.back().triangles += 3;
}

}  // namespace engine::inside
