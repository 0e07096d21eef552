#pragma once

#include <vector>

#include "engine/core/values.h"

// Adds something that is seen for `life` from `since` on, and forgets what is over. A part of it in which
// particles fly needs a who(it.since), or they would go over to the next one in the list.
template <class T>
void pass_by(std::vector<T>& passing, T fresh, Seconds life) {
  std::erase_if(passing, [&](const T& it) { return fresh.since - it.since > life; });
  passing.push_back(std::move(fresh));
}
