#pragma once

#include <algorithm>
#include <cstdint>

// By what the season's ranking goes. Phones and the server reckon alike, or its last would have more than
// those above him.
struct RankingPoints {
  static constexpr int AT_FIRST = 1000, A_LEVEL = 350, A_TROPHY = 15;  // the better of both counts
};
constexpr int64_t ranking_points(int64_t level, int64_t trophies) {
  using Its = RankingPoints;
  return Its::AT_FIRST + std::max(level * Its::A_LEVEL, trophies * Its::A_TROPHY);
}
