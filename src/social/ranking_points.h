#pragma once

#include <algorithm>
#include <cstdint>

// By what the season's ranking is sorted. The server takes the same numbers: otherwise the player, whose own
// points the phone adds below the list, could have more than those above him.
inline constexpr int FIRST_POINTS = 1000, POINTS_A_LEVEL = 350, POINTS_A_TROPHY = 15;
constexpr int64_t ranking_points(int64_t level, int64_t trophies) {
  return FIRST_POINTS + std::max(level * POINTS_A_LEVEL, trophies * POINTS_A_TROPHY);
}
