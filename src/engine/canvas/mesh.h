#pragma once

#include "engine/core/values.h"

namespace engine::inside {

// Triangles in the units of whoever paints, made for one scale. A soft edge is a strip one device pixel wide
// whose outer corners are clear.
struct Mesh {
  struct Corner {
    Vec at;
    Vec on_picture;       // in parts of its size; (0, 0) where there is none
    uint32_t colour = 0;  // red in the lowest byte; the colours already multiplied by alpha
  };
  std::vector<Corner> corners;
  std::vector<uint32_t> triangles;  // three corners each

  void clear() { corners.clear(), triangles.clear(); }
};

uint32_t packed(Colour);  // for a corner

}  // namespace engine::inside
