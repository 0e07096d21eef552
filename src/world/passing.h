#pragma once

#include <vector>

#include "engine/core/values.h"

// Adds something that is seen for a while, `since` a moment, and forgets what is over. Where particles fly in
// its part, that says who(it.since), or they'd go to another one's.
template <class T>
void pass_by(std::vector<T>& passing, T fresh, Seconds life) {
  std::erase_if(passing, [&](const T& it) { return fresh.since - it.since > life; });
  passing.push_back(std::move(fresh));
}
