#pragma once

#include <cstdint>
#include <vector>

namespace engine::inside {

struct Pixels {  // multiplied by their alpha, so that clear ones don't count when several become one
  int width = 0, height = 0;
  std::vector<uint8_t> bytes = {};
};

}  // namespace engine::inside
