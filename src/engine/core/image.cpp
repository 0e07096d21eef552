#include "engine/core/image.h"

namespace engine {

Image::Image(int width, int height)
    : _width(std::max(width, 0)), _height(std::max(height, 0)), _bytes(size_t(_width) * _height * 4) {}

Colour Image::pixel(int x, int y) const {
  if (x < 0 || y < 0 || x >= _width || y >= _height) return CLEAR;
  const uint8_t* const it = &_bytes[(size_t(y) * _width + x) * 4];
  Colour colour;
  colour.r = it[0] / 255.f, colour.g = it[1] / 255.f, colour.b = it[2] / 255.f, colour.a = it[3] / 255.f;
  return colour;
}

static uint8_t to_byte(float part) {
  return part > 0 ? uint8_t(std::min(part, 1.f) * 255 + 0.5f) : 0;
}
void Image::set(int x, int y, Colour colour) {
  if (x < 0 || y < 0 || x >= _width || y >= _height) return;
  uint8_t* const it = &_bytes[(size_t(y) * _width + x) * 4];
  it[0] = to_byte(colour.r), it[1] = to_byte(colour.g), it[2] = to_byte(colour.b), it[3] = to_byte(colour.a);
}

// Calls for each row that both have: where it begins in each, and how many pixels it has.
static void each_row(Image& image, const Image& other, int64_t x, int64_t y, auto do_row) {
  const int64_t left = std::max<int64_t>(x, 0), right = std::min(x + other.width(), int64_t(image.width()));
  const int64_t top = std::max<int64_t>(y, 0), bottom = std::min(y + other.height(), int64_t(image.height()));
  if (left >= right) return;
  for (int64_t row = top; row < bottom; ++row)
    do_row(
        &image.bytes()[size_t(row * image.width() + left) * 4],
        &other.bytes()[size_t((row - y) * other.width() + left - x) * 4],
        size_t(right - left));
}

void Image::copy(const Image& other, int x, int y) {
  if (&other == this) return copy(Image(other), x, y);
  each_row(*this, other, x, y, [](uint8_t* to, const uint8_t* from, size_t count) {
    std::copy_n(from, count * 4, to);
  });
}

static void lay_over(uint8_t* below, const uint8_t* above) {
  if (above[3] == 0) return;
  if (above[3] == 255 || below[3] == 0) {
    std::copy_n(above, 4, below);
    return;
  }
  // All in 255ths of 255ths. What is clear below counts for less in the mixture.
  const unsigned of_above = above[3] * 255, of_below = below[3] * (255 - above[3]), all = of_above + of_below;
  for (int i = 0; i < 3; ++i) below[i] = uint8_t((above[i] * of_above + below[i] * of_below + all / 2) / all);
  below[3] = uint8_t((all + 127) / 255);
}
void Image::blend(const Image& other, int x, int y) {
  if (&other == this) return blend(Image(other), x, y);
  each_row(*this, other, x, y, [](uint8_t* to, const uint8_t* from, size_t count) {
    for (size_t i = 0; i < count; ++i) lay_over(to + i * 4, from + i * 4);
  });
}

Image Image::part(Rect box) const {
  const int x = int(std::lround(box.x)), y = int(std::lround(box.y));
  Image part(int(std::lround(box.w)), int(std::lround(box.h)));
  part.copy(*this, -x, -y);
  return part;
}

Rect Image::visible() const {
  int left = _width, top = _height, right = 0, bottom = 0;
  for (int y = 0; y < _height; ++y) {
    const uint8_t* const alphas = &_bytes[size_t(y) * _width * 4 + 3];
    int first = 0, last = _width;
    while (first < _width && !alphas[first * 4]) ++first;
    if (first == _width) continue;
    while (!alphas[(last - 1) * 4]) --last;
    left = std::min(left, first), right = std::max(right, last);
    top = std::min(top, y), bottom = y + 1;
  }
  return right ? Rect(left, top, right - left, bottom - top) : Rect();
}

}  // namespace engine
