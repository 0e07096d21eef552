#include "engine/canvas/lettering.h"

namespace engine::inside {

namespace {

constexpr double MOST_PIXELS = 1'500'000;

// Parts are counted from 0 to 255 in what is handed in, and from 0 to 256 in what multiplies.
uint32_t of_256(uint32_t part) {
  return part + (part >> 7);
}
uint32_t faded(uint32_t colour, uint32_t part) {
  const uint32_t by = of_256(part);
  return ((colour & 0xff00ff) * by >> 8 & 0xff00ff) | ((colour >> 8 & 0xff00ff) * by & 0xff00ff00);
}
void cover(uint32_t& below, uint32_t colour) {
  below = colour + faded(below, 255 - (colour >> 24));
}

}  // namespace

void Lettering::Area::add(const Area& other) {
  left = std::min(left, other.left), top = std::min(top, other.top);
  right = std::max(right, other.right), bottom = std::max(bottom, other.bottom);
}

bool Lettering::begin(Rect room) {
  const Rect its = room.grown(2);
  if (!(its.w > 0 && its.h > 0 && double(its.w) * its.h < MOST_PIXELS)) return false;
  _left = int(std::floor(its.x)), _top = int(std::floor(its.y));
  _width = int(std::ceil(its.w)), _height = int(std::ceil(its.h));
  _shape.assign(size_t(_width) * size_t(_height), 0);
  _colours.assign(_shape.size(), 0);
  _fresh = _covered = {};
  return true;
}

void Lettering::lay(const GlyphPicture& letter, Vec at, uint32_t colour) {
  if (letter.pixels.empty()) return;
  if (letter.coloured || colour != _colour) ink();
  _colour = colour;
  const int left = int(at.x + letter.offset.x) - _left, top = int(at.y + letter.offset.y) - _top;
  const Area area = {
      std::max(1, left),
      std::max(1, top),
      std::min(_width - 1, left + letter.width),
      std::min(_height - 1, top + letter.height)};
  if (area.left >= area.right || area.top >= area.bottom) return;
  (letter.coloured ? _covered : _fresh).add(area);
  for (int y = area.top; y < area.bottom; ++y)
    for (int x = area.left; x < area.right; ++x) {
      const size_t to = size_t(y) * size_t(_width) + size_t(x);
      const uint8_t* from =
          &letter.pixels[size_t((y - top) * letter.width + x - left) * (letter.coloured ? 4 : 1)];
      if (letter.coloured) {
        const uint32_t its = uint32_t(from[0] | from[1] << 8 | from[2] << 16) | uint32_t(from[3]) << 24;
        cover(_colours[to], faded(its, colour >> 24));
      } else {
        _shape[to] = uint8_t(_shape[to] + *from - (_shape[to] * *from + 127) / 255);
      }
    }
}

void Lettering::ink() {
  for (int y = _fresh.top; y < _fresh.bottom; ++y)
    for (int x = _fresh.left; x < _fresh.right; ++x) {
      const size_t at = size_t(y) * size_t(_width) + size_t(x);
      if (_shape[at]) cover(_colours[at], faded(_colour, std::exchange(_shape[at], 0)));
    }
  _covered.add(std::exchange(_fresh, {}));
}

Rect Lettering::finish() {
  ink();
  if (_covered.left >= _covered.right) return {};
  return Rect(
             _left + _covered.left,
             _top + _covered.top,
             _covered.right - _covered.left,
             _covered.bottom - _covered.top)
      .grown(1);
}

Pixels Lettering::cut_out(Rect part) const {
  Pixels pixels = {int(part.w), int(part.h)};
  const auto* from = reinterpret_cast<const uint8_t*>(_colours.data());
  for (int y = 0; y < pixels.height; ++y) {
    const size_t row = size_t(int(part.y) - _top + y) * size_t(_width) + size_t(int(part.x) - _left);
    pixels.bytes.insert(pixels.bytes.end(), from + row * 4, from + (row + size_t(pixels.width)) * 4);
  }
  return pixels;
}

}  // namespace engine::inside
