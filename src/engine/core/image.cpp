/*
 * Stores pixels as four bytes each, and crops, copies, blends and measures them. _bytes may hold
 * just the box _kept of the picture, and what lies around it counts as clear. Writers go through
 * bytes(), which first brings back the full size; copying, blending and cropping share each_row(),
 * which does the clipping.
 */
#include "engine/core/image.h"

namespace engine {

// A negative side counts as 0. _width and _height must be set first, as _kept and _bytes are
// computed from them.
Image::Image(int width, int height)
    : _width(std::max(width, 0)),
      _height(std::max(height, 0)),
      _kept{0, 0, _width, _height},
      _bytes(size_t(_width) * _height * 4) {}

std::span<uint8_t> Image::bytes() {
  // The caller may write through the span, so the mark can't stay. Filling out a trimmed image
  // replaces _bytes: spans taken before are then invalid.
  _is_solid = false;
  if (is_trimmed()) *this = part({0, 0, _width, _height});
  return _bytes;
}

std::shared_ptr<const Image> Image::trimmed(std::shared_ptr<const Image> image) {
  if (!image) return image;
  const Rect seen = image->visible();
  if (seen.w == image->_kept.width && seen.h == image->_kept.height) return image;
  const auto smaller = std::make_shared<Image>(image->part(seen));
  // part() gave it the box's size; the picture's own size must be told again.
  smaller->_width = image->_width, smaller->_height = image->_height;
  smaller->_kept = {int(seen.x), int(seen.y), int(seen.w), int(seen.h)};
  return smaller;
}

Colour Image::pixel(int x, int y) const {
  x -= _kept.x, y -= _kept.y;
  if (x < 0 || y < 0 || x >= _kept.width || y >= _kept.height) return CLEAR;
  const uint8_t* const it = &_bytes[(size_t(y) * _kept.width + x) * 4];
  Colour colour;
  colour.r = it[0] / 255.f, colour.g = it[1] / 255.f, colour.b = it[2] / 255.f, colour.a = it[3] / 255.f;
  return colour;
}

static uint8_t to_byte(float part) {
  return part > 0 ? uint8_t(std::min(part, 1.f) * 255 + 0.5f) : 0;
}
void Image::set(int x, int y, Colour colour) {
  if (x < 0 || y < 0 || x >= _width || y >= _height) return;
  uint8_t* const it = &bytes()[(size_t(y) * _width + x) * 4];
  it[0] = to_byte(colour.r), it[1] = to_byte(colour.g), it[2] = to_byte(colour.b), it[3] = to_byte(colour.a);
}

// Calls for each row of the other's pixels that lies in this image, too: where it begins in each, and how
// many pixels it has.
void Image::each_row(const Image& other, int64_t x, int64_t y, auto do_row) {
  const auto& kept = other._kept;
  x += kept.x, y += kept.y;
  const int64_t left = std::max<int64_t>(x, 0), right = std::min(x + kept.width, int64_t(_width));
  const int64_t top = std::max<int64_t>(y, 0), bottom = std::min(y + kept.height, int64_t(_height));
  // Leaves before bytes() drops the solid mark or fills out a trimmed image. With x = -3 and a
  // width of 10, left is 0, right at most 7, and source rows start at pixel 3.
  if (left >= right) return;
  const std::span<uint8_t> all = bytes();
  for (int64_t row = top; row < bottom; ++row)
    do_row(
        &all[size_t(row * _width + left) * 4],
        &other._bytes[size_t((row - y) * kept.width + left - x) * 4],
        size_t(right - left));
}

static void copy_row(uint8_t* to, const uint8_t* from, size_t count) {
  std::copy_n(from, count * 4, to);
}
void Image::copy(const Image& other, int x, int y) {
  // Clear pixels replace too, so a trimmed image needs its margins back. From itself, rows could
  // be overwritten before they're read.
  if (&other == this || other.is_trimmed())
    return copy(other.part({0, 0, other._width, other._height}), x, y);
  each_row(other, x, y, copy_row);
}

static void lay_over(uint8_t* below, const uint8_t* above) {
  if (above[3] == 0) return;
  if (above[3] == 255 || below[3] == 0) {
    std::copy_n(above, 4, below);
    return;
  }
  // All in 255ths of 255ths. What is clear below counts for less in the mixture.
  const unsigned of_above = above[3] * 255, of_below = below[3] * (255 - above[3]), all = of_above + of_below;
  // 200 with alpha 128 over an opaque 100: the weights are 32640 and 32385, all is 65025, and the
  // result is 150. Adding all / 2 rounds to the nearest.
  for (int i = 0; i < 3; ++i) below[i] = uint8_t((above[i] * of_above + below[i] * of_below + all / 2) / all);
  below[3] = uint8_t((all + 127) / 255);
}
void Image::blend(const Image& other, int x, int y) {
  if (&other == this) return blend(Image(other), x, y);
  each_row(other, x, y, [](uint8_t* to, const uint8_t* from, size_t count) {
    for (size_t i = 0; i < count; ++i) lay_over(to + i * 4, from + i * 4);
  });
}

Image Image::part(Rect box) const {
  const int x = int(std::lround(box.x)), y = int(std::lround(box.y));
  Image part(int(std::lround(box.w)), int(std::lround(box.h)));
  part.each_row(*this, -x, -y, copy_row);
  return part;
}

Rect Image::visible() const {
  if (is_trimmed()) return {_kept.x, _kept.y, _kept.width, _kept.height};
  int left = _kept.width, top = _kept.height, right = 0, bottom = 0;
  for (int y = 0; y < _kept.height; ++y) {
    const uint8_t* const alphas = &_bytes[size_t(y) * _kept.width * 4 + 3];
    int first = 0, last = _kept.width;
    while (first < _kept.width && !alphas[first * 4]) ++first;
    // Without this, the search from the right would run past the start of a clear row.
    if (first == _kept.width) continue;
    while (!alphas[(last - 1) * 4]) --last;
    left = std::min(left, first), right = std::max(right, last);
    top = std::min(top, y), bottom = y + 1;
  }
  return right ? Rect(_kept.x + left, _kept.y + top, right - left, bottom - top) : Rect();
}

}  // namespace engine
