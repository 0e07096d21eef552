#include "engine/canvas/pixels.h"

#include "engine/core/image.h"
#include "engine/text/typesetter.h"

namespace engine::inside {

namespace {

uint32_t multiplied(uint32_t pixel) {  // red and blue at once
  const uint32_t alpha = pixel >> 24;
  uint32_t red_blue = (pixel & 0xff00ff) * alpha + 0x800080, green = (pixel >> 8 & 255) * alpha + 128;
  red_blue = (red_blue + (red_blue >> 8 & 0xff00ff)) >> 8 & 0xff00ff;
  green = (green + (green >> 8)) & 0xff00;
  return red_blue | green | alpha << 24;
}

}  // namespace

Pixels cut_out(const Image& image, Rect region) {
  Image all = image.part(region);
  Pixels part = {all.width(), all.height()};
  part.bytes.resize(all.bytes().size());
  const auto* const from = reinterpret_cast<const uint32_t*>(all.bytes().data());
  auto* const to = reinterpret_cast<uint32_t*>(part.bytes.data());
  for (size_t i = 0; i < part.bytes.size() / 4; ++i) to[i] = multiplied(from[i]);
  return part;
}

Pixels halved(const Pixels& whole) {
  Pixels half = {(whole.width + 1) / 2, (whole.height + 1) / 2};
  half.bytes.resize(size_t(half.width) * size_t(half.height) * 4);
  const auto* from = reinterpret_cast<const uint32_t*>(whole.bytes.data());
  auto* to = reinterpret_cast<uint32_t*>(half.bytes.data());
  for (int y = 0; y < half.height; ++y) {
    const uint32_t* upper = from + size_t(2 * y) * size_t(whole.width);
    const uint32_t* lower = 2 * y + 1 < whole.height ? upper + whole.width : upper;
    for (int x = 0; x < half.width; ++x) {
      const int left = 2 * x, right = std::min(left + 1, whole.width - 1);
      uint32_t even = 0x20002, odd = 0x20002;  // two of the colours each, and a half to round
      for (const uint32_t it : {upper[left], upper[right], lower[left], lower[right]})
        even += it & 0xff00ff, odd += it >> 8 & 0xff00ff;
      *to++ = (even >> 2 & 0xff00ff) | (odd >> 2 & 0xff00ff) << 8;
    }
  }
  return half;
}

// Three passes are close to a bell curve.
void blur(GlyphPicture& glyph, float radius) {
  const int reach = std::clamp(int(std::min(radius, 80.f) / 2 + 0.5f), 1, 40), margin = 3 * reach;
  const int width = glyph.width + 2 * margin, height = glyph.height + 2 * margin;
  std::vector<uint8_t> from(size_t(width) * size_t(height)), to(from.size());
  for (int y = 0; y < glyph.height; ++y)
    std::copy_n(
        &glyph.pixels[size_t(y) * size_t(glyph.width)],
        glyph.width,
        &from[size_t((y + margin) * width + margin)]);
  const auto smooth = [&](int lines, int length, int line_step, int step) {
    for (int line = 0; line < lines; ++line) {
      int sum = 0;
      for (int i = -reach; i < length; ++i) {
        if (i + reach < length) sum += from[size_t(line * line_step + (i + reach) * step)];
        if (i - reach - 1 >= 0) sum -= from[size_t(line * line_step + (i - reach - 1) * step)];
        if (i >= 0) to[size_t(line * line_step + i * step)] = uint8_t(sum / (2 * reach + 1));
      }
    }
    std::swap(from, to);
  };
  for (int pass = 0; pass < 3; ++pass) smooth(height, width, width, 1), smooth(width, height, 1, width);
  glyph.width = width, glyph.height = height;
  glyph.offset = glyph.offset - Vec(margin);
  glyph.pixels = std::move(from);
}

}  // namespace engine::inside
