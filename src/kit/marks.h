#pragma once

#include "kit/surfaces.h"

// Small drawings from tables: a few shapes and strokes with ink around them, as if the captions' pen had
// drawn them. They stay sharp at any size.

// One shape or stroke, in a square from -100 to 100. A path is written as in SVG, in whole numbers, with the
// letters M, L, Q and C and two of its own:
//   O x y radius from to      an arc around a point, in degrees clockwise from the right
//   S x y radius rays inner   a star that points upwards; between its rays it's only `inner` away
struct Mark {
  enum Ink : uint8_t {
    AROUND_ALL,  // one line around these together
    AROUND_IT,   // parts it from what it lies on
    NONE,        // a detail
  };
  const char* path;
  float width = 0;        // of a stroke; 0: the path is filled
  Colour colour = CLEAR;  // over the drawing's own, which shows where this is clear
  Ink ink = AROUND_ALL;
};
using Marks = std::initializer_list<Mark>;

void draw(Painter, const Marks&, Colour own = WHITE);

// A table of drawings has one for each value of an enum, in its order.
template <class Drawing, size_t COUNT>
constexpr bool has_all(const Drawing (&drawings)[COUNT], int count) {
  int number = 0;
  return COUNT == count && std::ranges::all_of(drawings, [&](auto& it) { return int(it.of) == number++; });
}
