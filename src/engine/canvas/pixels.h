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

// `first` is the alpha of its first pixel, `row` how many bytes a row takes.
bool reaches_its_edge(const uint8_t* first, size_t row, int width, int height);

void blur(GlyphPicture&, float radius);  // makes it larger by what spreads

}  // namespace engine::inside
