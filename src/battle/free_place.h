#pragma once

#include <algorithm>
#include <vector>

#include "engine/core/values.h"

// Moves a rectangle down as little as needed, until it covers none of the others.
inline Rect free_place(Rect its, const std::vector<Rect>& others) {
  const auto covers = [&its](const Rect& it) {
    return its.x < it.x + it.w && it.x < its.x + its.w && its.y < it.y + it.h && it.y < its.y + its.h;
  };
  for (auto it = others.begin(); (it = std::ranges::find_if(others, covers)) != others.end();)
    its.y = it->y + it->h;
  return its;
}
