#pragma once

#include "engine/core/values.h"

namespace engine {
class Image;
}

namespace engine::inside {

struct GlyphPicture;

struct Pixels {  // multiplied by their alpha, so that clear ones don't count when several become one
  int width = 0, height = 0;
  std::vector<uint8_t> bytes = {};
};

Pixels cut_out(const Image&, Rect region);  // which lies within it
Pixels halved(const Pixels&);

// `seen` tells of a pixel whether it isn't clear.
bool reaches_its_edge(int width, int height, auto seen) {
  for (int x = 0; x < width; ++x)
    if (seen(x, 0) || seen(x, height - 1)) return true;
  for (int y = 0; y < height; ++y)
    if (seen(0, y) || seen(width - 1, y)) return true;
  return false;
}

void blur(GlyphPicture&, float radius);  // makes it larger by what spreads

}  // namespace engine::inside
