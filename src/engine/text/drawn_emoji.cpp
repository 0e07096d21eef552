/*
 * Draws an emoji from the colour bitmaps within a typeface, in the size asked for. It loads the
 * glyph in the face's first fixed size, reorders its bytes from BGRA to RGBA and scales it in two
 * passes, across and then down. Where there is no such bitmap, or a size is out of range, the
 * result is an empty picture that is still marked as coloured.
 */
#include <ft2build.h>

#include "engine/core/pixel_weights.h"
#include "engine/text/drawn_letters.h"
#include FT_FREETYPE_H

namespace engine::inside {

namespace {

constexpr int MOST_PIXELS = 1024;
constexpr float UNSEEN = 0.1f;  // pixels

// The picture begins at a whole pixel, and the fraction goes into the weights. With a width of
// 100, a scale of 0.25 and a left edge at 2.5, the right one is at 27.5: the offset is 2 and the
// width 26.
GlyphPicture reduced(const GlyphPicture& whole, float scale, float shift) {
  const float left = whole.offset.x * scale + shift, top = whole.offset.y * scale;
  GlyphPicture picture{.offset = Vec(std::floor(left), std::floor(top)), .coloured = true};
  const float right = left + float(whole.width) * scale, bottom = top + float(whole.height) * scale;
  const auto fits = [](float length) { return length > UNSEEN && length < MOST_PIXELS; };
  // Tested before the sizes become whole numbers. NaN fails the test as well.
  if (!fits(right - left) || !fits(bottom - top)) return {.coloured = true};
  picture.width = int(std::ceil(right) - picture.offset.x);
  picture.height = int(std::ceil(bottom) - picture.offset.y);

  // Sharper than an average, which would blur small eyes and mouths.
  const auto across = weigh({whole.width, picture.width, scale, left - picture.offset.x}, LANCZOS_2);
  const auto down = weigh({whole.height, picture.height, scale, top - picture.offset.y}, LANCZOS_2);
  // As wide as the new picture but as high as the old one. It holds floats, since rounding or
  // clamping between the passes would lose what lies below 0 or above 255.
  std::vector<std::array<float, 4>> narrow;
  narrow.reserve(size_t(picture.width) * size_t(whole.height));
  for (int y = 0; y < whole.height; ++y)
    for (const Weights& weights : across) {
      std::array<float, 4> sum = {};
      const uint8_t* from = whole.pixels.data() + (y * whole.width + weights.first) * 4;
      for (const float weight : weights.of)
        for (float& colour : sum) colour += weight * float(*from++);
      narrow.push_back(sum);
    }
  picture.pixels.reserve(size_t(picture.width) * size_t(picture.height) * 4);
  for (const Weights& weights : down)
    for (int x = 0; x < picture.width; ++x) {
      std::array<float, 4> sum = {};
      // Starts at the first row that has a weight and goes down the column, one row of `narrow` at
      // a time.
      size_t at = size_t(weights.first) * size_t(picture.width) + size_t(x);
      for (const float weight : weights.of) {
        for (size_t i = 0; i < 4; ++i) sum[i] += weight * narrow[at][i];
        at += size_t(picture.width);
      }
      // The colours are already multiplied by alpha, so none may exceed it. Sums of 260, 90, -4
      // and 200 become 200, 90, 0 and 200.
      const float alpha = std::clamp(sum[3], 0.f, 255.f);  // the curve swings beyond both ends
      for (const float colour : sum) picture.pixels.push_back(uint8_t(std::clamp(colour, 0.f, alpha) + 0.5f));
    }
  return picture;
}

}  // namespace

GlyphPicture drawn_emoji(FT_Face face, uint32_t number, float pixels, float shift) {
  const GlyphPicture nothing{.coloured = true};
  // FreeType's calls return 0 when they succeed.
  if (face->num_fixed_sizes < 1 || FT_Select_Size(face, 0)) return nothing;
  if (FT_Load_Glyph(face, number, FT_LOAD_COLOR)) return nothing;
  const FT_Bitmap& bitmap = face->glyph->bitmap;
  if (bitmap.pixel_mode != FT_PIXEL_MODE_BGRA || bitmap.width > MOST_PIXELS || bitmap.rows > MOST_PIXELS)
    return nothing;

  GlyphPicture whole{.width = int(bitmap.width), .height = int(bitmap.rows), .coloured = true};
  // FreeType counts the top upwards from the baseline, the picture's offset downwards.
  whole.offset = Vec(face->glyph->bitmap_left, -face->glyph->bitmap_top);
  whole.pixels.resize(size_t(whole.width) * size_t(whole.height) * 4);
  uint8_t* to = whole.pixels.data();
  for (int y = 0; y < whole.height; ++y) {
    // Rows are `pitch` bytes apart, which needn't be four times the width.
    const uint8_t* from = bitmap.buffer + y * bitmap.pitch;
    for (int x = 0; x < whole.width; ++x, from += 4, to += 4)
      to[0] = from[2], to[1] = from[1], to[2] = from[0], to[3] = from[3];
  }
  // The scale is the size asked for over that of the bitmaps: 32 pixels from bitmaps made for 128
  // give 0.25. The lower bound avoids a division by 0.
  return reduced(whole, pixels / float(std::max<int>(1, face->size->metrics.y_ppem)), shift);
}

}  // namespace engine::inside
