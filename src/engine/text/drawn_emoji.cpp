#include <ft2build.h>

#include "engine/text/drawn_letters.h"
#include FT_FREETYPE_H

namespace engine::inside {

namespace {

constexpr int MOST_PIXELS = 1024;
constexpr float UNSEEN = 0.1f;  // pixels

// How much each pixel of a line counts for one of a shorter line. A Lanczos curve keeps small eyes and mouths
// sharper than an average does.
struct Share {
  int from = 0;
  std::vector<float> weights;
};

float lanczos(float x) {
  constexpr float LOBES = 2;
  x = std::abs(x);
  if (x < 1e-4f) return 1;
  if (x >= LOBES) return 0;
  const float turn = float(PI) * x;
  return LOBES * std::sin(turn) * std::sin(turn / LOBES) / (turn * turn);
}

// A line of `before` pixels that begins at `origin` and is drawn `scale` times as long, for `after` pixels.
std::vector<Share> shares(int before, int after, float origin, float scale) {
  std::vector<Share> all(static_cast<size_t>(after));
  const float reach = 2 * std::max(1.f, 1 / scale);
  for (int i = 0; i < after; ++i) {
    const float centre = (float(i) + 0.5f - origin) / scale - 0.5f;
    Share& it = all[size_t(i)];
    it.from = std::clamp(int(std::ceil(centre - reach)), 0, before);
    const int to = std::clamp(int(std::floor(centre + reach)) + 1, it.from, before);
    for (int j = it.from; j < to; ++j) it.weights.push_back(lanczos((float(j) - centre) * 2 / reach));
    float sum = 0;  // of all, also of those beyond the picture, which are clear
    for (int j = int(std::ceil(centre - reach)); j <= int(centre + reach); ++j)
      sum += lanczos((float(j) - centre) * 2 / reach);
    for (float& weight : it.weights) weight /= sum;
  }
  return all;
}

}  // namespace

GlyphPicture drawn_emoji(FT_Face face, uint32_t number, float pixels, float shift) {
  const GlyphPicture nothing{.coloured = true};
  if (face->num_fixed_sizes < 1 || FT_Select_Size(face, 0)) return nothing;
  if (FT_Load_Glyph(face, number, FT_LOAD_COLOR)) return nothing;
  const FT_Bitmap& bitmap = face->glyph->bitmap;
  if (bitmap.pixel_mode != FT_PIXEL_MODE_BGRA || bitmap.width > MOST_PIXELS || bitmap.rows > MOST_PIXELS)
    return nothing;

  GlyphPicture whole{.width = int(bitmap.width), .height = int(bitmap.rows), .coloured = true};
  whole.offset = Vec(face->glyph->bitmap_left, -face->glyph->bitmap_top);
  whole.pixels.resize(size_t(whole.width) * size_t(whole.height) * 4);
  uint8_t* to = whole.pixels.data();
  for (int y = 0; y < whole.height; ++y) {
    const uint8_t* from = bitmap.buffer + y * bitmap.pitch;
    for (int x = 0; x < whole.width; ++x, from += 4, to += 4)
      to[0] = from[2], to[1] = from[1], to[2] = from[0], to[3] = from[3];
  }
  return reduced(whole, pixels / float(std::max<int>(1, face->size->metrics.y_ppem)), shift);
}

GlyphPicture reduced(const GlyphPicture& whole, float scale, float shift) {
  const float left = whole.offset.x * scale + shift, top = whole.offset.y * scale;
  GlyphPicture picture{.offset = Vec(std::floor(left), std::floor(top)), .coloured = true};
  const float right = left + float(whole.width) * scale, bottom = top + float(whole.height) * scale;
  const auto fits = [](float length) { return length > UNSEEN && length < MOST_PIXELS; };
  if (!fits(right - left) || !fits(bottom - top)) return {.coloured = true};
  picture.width = int(std::ceil(right) - picture.offset.x);
  picture.height = int(std::ceil(bottom) - picture.offset.y);

  const auto across = shares(whole.width, picture.width, left - picture.offset.x, scale);
  const auto down = shares(whole.height, picture.height, top - picture.offset.y, scale);
  std::vector<std::array<float, 4>> narrow;
  narrow.reserve(size_t(picture.width) * size_t(whole.height));
  for (int y = 0; y < whole.height; ++y)
    for (const Share& share : across) {
      std::array<float, 4> sum = {};
      const uint8_t* from = whole.pixels.data() + (y * whole.width + share.from) * 4;
      for (const float weight : share.weights)
        for (float& colour : sum) colour += weight * float(*from++);
      narrow.push_back(sum);
    }
  picture.pixels.reserve(size_t(picture.width) * size_t(picture.height) * 4);
  for (const Share& share : down)
    for (int x = 0; x < picture.width; ++x) {
      std::array<float, 4> sum = {};
      size_t at = size_t(share.from) * size_t(picture.width) + size_t(x);
      for (const float weight : share.weights) {
        for (size_t i = 0; i < 4; ++i) sum[i] += weight * narrow[at][i];
        at += size_t(picture.width);
      }
      const float alpha = std::clamp(sum[3], 0.f, 255.f);  // the curve swings beyond both ends
      for (const float colour : sum) picture.pixels.push_back(uint8_t(std::clamp(colour, 0.f, alpha) + 0.5f));
    }
  return picture;
}

}  // namespace engine::inside
