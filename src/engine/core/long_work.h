#pragma once

#include "engine/core/life.h"

namespace engine {

namespace inside {
void work_long(Job);  // as work() does, on threads of its own
}

// As aside() does, for what keeps a core busy for longer than others like to wait behind it.
template <class Result>
inside::Later<Result> aside_for_long(std::function<Result()> work) {
  return inside::later(std::move(work), inside::work_long);
}

}  // namespace engine
