#pragma once

#include "engine/core/life.h"

namespace engine {

namespace inside {
void work_long(std::function<std::function<void()>()> job);  // as work() does, on threads of its own
}

// As aside() does, for what keeps a core busy for longer than others like to wait behind it.
template <class Result>
inside::Later<Result> aside_for_long(std::function<Result()> work) {
  return inside::Later<Result>([work](std::function<void(Result)> bring) {
    inside::work_long([work, bring] {
      return [result = std::make_shared<Result>(work()), bring] { bring(std::move(*result)); };
    });
  });
}

}  // namespace engine
