#pragma once

#include <algorithm>
#include <vector>

#include "engine/core/values.h"

// Moves a rectangle down as little as needed, until it covers none of the others.
inline Rect free_place(Rect moved, const std::vector<Rect>& others) {
  const auto covers = [&moved](const Rect& other) {
    return moved.x < other.x + other.w && other.x < moved.x + moved.w && moved.y < other.y + other.h &&
           other.y < moved.y + moved.h;
  };
  for (auto other = others.begin(); (other = std::ranges::find_if(others, covers)) != others.end();)
    moved.y = other->y + other->h;
  return moved;
}
