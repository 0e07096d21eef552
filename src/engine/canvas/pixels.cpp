/*
 * Prepares pixels for the sheets. cut_out copies a region and multiplies its colours by their
 * alpha, which halved relies on when it averages four pixels into one; blur works on a letter's
 * single bytes instead and enlarges its picture.
 */
#include "engine/canvas/pixels.h"

#include "engine/core/image.h"
#include "engine/text/typesetter.h"

namespace engine::inside {

namespace {

// Divides by 255 with rounding, without a division: 200 at alpha 128 gives 25600 + 128 = 25728,
// plus its upper byte 100 is 25828, and shifted by 8 that's 100. Each product stays below 65536,
// so blue never carries into red.
uint32_t multiplied(uint32_t pixel) {  // red and blue at once
  const uint32_t alpha = pixel >> 24;
  uint32_t red_blue = (pixel & 0xff00ff) * alpha + 0x800080, green = (pixel >> 8 & 255) * alpha + 128;
  red_blue = (red_blue + (red_blue >> 8 & 0xff00ff)) >> 8 & 0xff00ff;
  green = (green + (green >> 8)) & 0xff00;
  return red_blue | green | alpha << 24;
}

// Four bytes and the half make at most 1022, so neighbours don't run into each other. 10, 11, 11
// and 11 give 45 >> 2 = 11.
uint32_t mean(uint32_t a, uint32_t b, uint32_t c, uint32_t d) {
  constexpr uint32_t TWO = 0xff00ff, HALF = 0x20002;  // two of the colours at once, and a half to round
  const uint32_t even = (a & TWO) + (b & TWO) + (c & TWO) + (d & TWO) + HALF;
  const uint32_t odd = (a >> 8 & TWO) + (b >> 8 & TWO) + (c >> 8 & TWO) + (d >> 8 & TWO) + HALF;
  return (even >> 2 & TWO) | (odd >> 2 & TWO) << 8;
}

}  // namespace

Pixels cut_out(const Image& image, Rect region) {
  Image all = image.part(region);
  Pixels part = {all.width(), all.height()};
  // With full alpha, multiplying would change nothing.
  if (image.is_solid()) {  // as backdrops are
    part.bytes.assign(all.bytes().begin(), all.bytes().end());
    return part;
  }
  part.bytes.resize(all.bytes().size());
  const auto* const from = reinterpret_cast<const uint32_t*>(all.bytes().data());
  auto* const to = reinterpret_cast<uint32_t*>(part.bytes.data());
  for (size_t i = 0; i < part.bytes.size() / 4; ++i) to[i] = multiplied(from[i]);
  return part;
}

Pixels halved(const Pixels& whole) {
  // Odd sides round up, and the last column or row is averaged with itself: of 5 columns the third
  // new one comes from column 4 alone. A side of 1 stays 1.
  Pixels half = {(whole.width + 1) / 2, (whole.height + 1) / 2};
  half.bytes.resize(size_t(half.width) * size_t(half.height) * 4);
  const auto* from = reinterpret_cast<const uint32_t*>(whole.bytes.data());
  auto* to = reinterpret_cast<uint32_t*>(half.bytes.data());
  for (int y = 0; y < half.height; ++y) {
    const uint32_t* upper = from + size_t(2 * y) * size_t(whole.width);
    const uint32_t* lower = 2 * y + 1 < whole.height ? upper + whole.width : upper;
    const int pairs = whole.width / 2, last = whole.width - 1;
    for (int x = 0; x < pairs; ++x)
      to[x] = mean(upper[2 * x], upper[2 * x + 1], lower[2 * x], lower[2 * x + 1]);
    if (pairs < half.width) to[pairs] = mean(upper[last], upper[last], lower[last], lower[last]);
    to += half.width;
  }
  return half;
}

// Three passes are close to a bell curve.
void blur(GlyphPicture& glyph, float radius) {
  // Each pass spreads by `reach`, so three need a margin of three times that. A radius of 10 gives
  // a reach of 5 and a margin of 15; even a radius of 0 gives a reach of 1.
  const int reach = std::clamp(int(std::min(radius, 80.f) / 2 + 0.5f), 1, 40), margin = 3 * reach;
  const int width = glyph.width + 2 * margin, height = glyph.height + 2 * margin;
  std::vector<uint8_t> from(size_t(width) * size_t(height)), to(from.size());
  for (int y = 0; y < glyph.height; ++y)
    std::copy_n(
        &glyph.pixels[size_t(y) * size_t(glyph.width)],
        glyph.width,
        &from[size_t((y + margin) * width + margin)]);
  // A running sum over 2 * reach + 1 pixels, so the cost doesn't grow with the radius. It starts
  // at -reach to fill up before the first pixel is written; what lies outside counts as clear.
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
  // Moved back by the margin, so the letter itself stays where it was.
  glyph.offset = glyph.offset - Vec(margin);
  glyph.pixels = std::move(from);
}

}  // namespace engine::inside
