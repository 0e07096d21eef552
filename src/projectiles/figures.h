#pragma once

#include "engine/paint.h"

// A drawing that is seen for a moment, as a table: polygons and lines around its middle, the later ones over
// the earlier. What is alike in it is one row with several copies.
struct Shape {
  std::vector<Vec> points = {};
  double width = 0;             // of a line; 0: the points are an outline, and filled
  std::vector<Colour> colours;  // the copies take turns
  bool glows = false, outlined = true;
  int copies = 1;
  double first = 0, step = 0;  // how far they're turned. A step of 0: evenly all around
  Vec on = {};                 // instead they stand upright on an ellipse of this size,
  Vec beside = {};             // or in a row, each so far beside the one before
  unsigned only = ~0u;         // bits of a mobile's weapons that have it: 1, 2 and 4
};
using Shapes = std::vector<Shape>;

void draw(Painter p, const Shapes&, int weapon);  // 0 to 2

std::vector<Vec> oval(Vec reach, int corners = 24);
std::vector<Vec> star(double reach, double inner, int rays);
std::vector<Vec> kite(double from, double to, double half);  // to the right
std::vector<Vec> spiral(double turns, double from, double to, double flat = 1);
