#pragma once

#include <algorithm>
#include <cstdint>

// By what the season's ranking goes. Phones and the server reckon alike, or its last would have more than
// those above him.
constexpr int64_t ranking_points(int64_t level, int64_t trophies) {
  return 1000 + std::max(level * 350, trophies * 15);
}
