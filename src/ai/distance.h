#pragma once

#include "engine/core/values.h"

// Distances in doubles, since Vec's own length() is rounded to a float.

inline double square(double x) {
  return x * x;
}
inline double square_distance(Vec a, Vec b) {
  return square(double(a.x) - b.x) + square(double(a.y) - b.y);
}
inline double distance(Vec a, Vec b) {
  return std::sqrt(square_distance(a, b));
}

// Where the straight way between two points comes nearest to a place.
inline Vec nearest_on_way(Vec from, Vec to, Vec place) {
  const double x = double(to.x) - from.x, y = double(to.y) - from.y;
  const double along = (double(place.x) - from.x) * x + (double(place.y) - from.y) * y;
  if (along <= 0) return from;
  const double whole = x * x + y * y;
  return along >= whole ? to : Vec(from.x + x * along / whole, from.y + y * along / whole);
}
