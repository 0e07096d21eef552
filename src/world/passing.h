#pragma once

#include <algorithm>
#include <vector>

#include "engine/core/values.h"

// Adds something that is seen for a while, `since` a moment. Until it's over it keeps its place in the list,
// and so in the picture, with the particles that fly there.
template <class T>
void pass_by(std::vector<T>& passing, T fresh, Seconds life) {
  const auto over = std::ranges::find_if(passing, [&](const T& it) { return fresh.since - it.since > life; });
  if (over == passing.end())
    passing.push_back(std::move(fresh));
  else
    *over = std::move(fresh);
}
