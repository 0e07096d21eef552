#pragma once

#include <vector>

// The triangles of a band between two lines with as many points: their corners, or whatever else each point
// has.
template <class T>
std::vector<T> band(const std::vector<T>& one, const std::vector<T>& other, bool closed) {
  std::vector<T> corners;
  corners.reserve(6 * one.size());
  for (size_t i = 0; i + !closed < one.size(); ++i) {
    const size_t next = i + 1 == one.size() ? 0 : i + 1;
    corners.insert(corners.end(), {one[i], one[next], other[next], one[i], other[next], other[i]});
  }
  return corners;
}
