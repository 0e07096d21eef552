/*
 * Lays the letters of a text together into one picture: begin() sets up the buffers, lay() adds a
 * glyph, finish() gives the box that was touched, and cut_out() copies pixels. Plain glyphs gather
 * in _shape while their colour stays the same, and ink() then paints them into _colours at once,
 * so that a translucent colour isn't laid on twice where letters overlap.
 */
#include "engine/canvas/lettering.h"

#include "engine/canvas/shapes_inside.h"

namespace engine::inside {

namespace {

constexpr double MOST_PIXELS = 1'500'000;

// Parts are counted from 0 to 255 in what is handed in, and from 0 to 256 in what multiplies.
uint32_t faded(uint32_t colour, uint32_t part) {
  // Turns 255 into 256, so that full strength changes nothing. Below, two channels are multiplied
  // at once, each with a free byte above it for the product.
  const uint32_t by = part + (part >> 7);
  return ((colour & 0xff00ff) * by >> 8 & 0xff00ff) | ((colour >> 8 & 0xff00ff) * by & 0xff00ff00);
}
uint32_t covered(uint32_t below, uint32_t colour) {
  // Colours must already be multiplied by their alpha, or a channel could pass 255 and spill into
  // the next.
  return colour + faded(below, 255 - (colour >> 24));
}

// Rows without a branch, so that many pixels go at once.
void add_shape(uint8_t* to, const uint8_t* from, int count) {
  for (int i = 0; i < count; ++i) {
    // The sum less the product stays within 255: 128 and 128 give 192.
    const uint32_t both = uint32_t(to[i]) * from[i] + 128;
    to[i] = uint8_t(to[i] + from[i] - ((both + (both >> 8)) >> 8));
  }
}
void add_ink(uint32_t* to, const uint8_t* shape, uint32_t colour, int count) {
  for (int i = 0; i < count; ++i) to[i] = covered(to[i], faded(colour, shape[i]));
}
void add_picture(uint32_t* to, const uint32_t* from, uint32_t alpha, int count) {
  for (int i = 0; i < count; ++i) to[i] = covered(to[i], faded(from[i], alpha));
}

}  // namespace

void Lettering::Area::add(const Area& other) {
  left = std::min(left, other.left), top = std::min(top, other.top);
  right = std::max(right, other.right), bottom = std::max(bottom, other.bottom);
}

bool Lettering::begin(Rect room) {
  const Rect padded = room.grown(2);
  // Put as a negation, so that NaN is refused too.
  if (!(padded.w > 0 && padded.h > 0 && double(padded.w) * padded.h < MOST_PIXELS)) return false;
  _left = int(std::floor(padded.x)), _top = int(std::floor(padded.y));
  _width = int(std::ceil(padded.w)), _height = int(std::ceil(padded.h));
  _shape.assign(size_t(_width) * size_t(_height), 0);
  _colours.assign(_shape.size(), 0);
  _fresh = _covered = {};
  return true;
}

void Lettering::lay(const GlyphPicture& letter, Vec at, uint32_t colour) {
  if (letter.pixels.empty() || !usable(at)) return;
  // Must come before _colour changes, as ink() paints with the old one. A coloured glyph goes
  // straight into _colours, so what is pending has to be there first to lie below it.
  if (letter.coloured || colour != _colour) ink();
  _colour = colour;
  const int left = int(at.x + letter.offset.x) - _left, top = int(at.y + letter.offset.y) - _top;
  // The outermost pixels stay empty, so the box that finish() grows by 1 still fits the buffer.
  const Area area = {
      std::max(1, left),
      std::max(1, top),
      std::min(_width - 1, left + letter.width),
      std::min(_height - 1, top + letter.height)};
  if (area.left >= area.right || area.top >= area.bottom) return;
  (letter.coloured ? _covered : _fresh).add(area);
  for (int y = area.top; y < area.bottom; ++y) {
    const size_t to = size_t(y) * size_t(_width) + size_t(area.left);
    // Skips what is cut off: with left at -3 and area.left at 1, rows start at the glyph's column
    // 4.
    const size_t from = size_t((y - top) * letter.width + area.left - left);
    const int count = area.right - area.left;
    if (letter.coloured)
      add_picture(
          &_colours[to], reinterpret_cast<const uint32_t*>(letter.pixels.data()) + from, colour >> 24, count);
    else
      add_shape(&_shape[to], &letter.pixels[from], count);
  }
}

void Lettering::ink() {
  const int count = _fresh.right - _fresh.left;
  for (int y = _fresh.top; y < _fresh.bottom; ++y) {
    const size_t row = size_t(y) * size_t(_width) + size_t(_fresh.left);
    add_ink(&_colours[row], &_shape[row], _colour, count);
    // Otherwise the next colour would paint these letters again.
    std::fill_n(&_shape[row], count, uint8_t(0));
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

// Takes a part in the coordinates of finish(), within the buffer. Before finish() the last colour
// may still be missing.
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
