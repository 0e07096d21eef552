/*
 * Turns what a look paints into commands that carry their own place, and measures texts. A painter
 * is a value: in, at, scaled, faded and glowing return a changed copy and leave the original
 * alone, so frames and alphas add up from part to part. The drawing methods copy points and
 * colours into a command for the recorder that the copies share, so the caller's spans needn't
 * last.
 */
#include "engine/canvas/painting.h"

namespace engine {

using inside::Affine, inside::Recorder;

bool Painter::held() const {
  return _recorder->touched.held;
}
bool Painter::pointed_at() const {
  return _recorder->touched.pointed_at;
}
bool Painter::focused() const {
  return _recorder->touched.focused;
}
bool Painter::enabled() const {
  return _recorder->touched.enabled;
}

Painter Painter::in(Rect box) const {
  Painter inner = at({box.x, box.y});
  inner._size = {box.w, box.h};
  return inner;
}

// The origin is in this painter's units, so it goes through the outer frame. The size stays the
// outer one until in() sets another.
Painter Painter::at(Vec origin, double turned) const {
  const Affine outer = {_right, _down, _origin};
  const Affine frame = outer({at_angle(turned, 1), at_angle(turned + PI / 2, 1), origin});
  Painter inner = *this;
  inner._origin = frame.origin;
  // Without a turn the axes stay as they are, for rounding in PI / 2 could tilt them a little.
  if (turned != 0) inner._right = frame.right, inner._down = frame.down;
  return inner;
}

Painter Painter::scaled(Vec by) const {
  Painter inner = *this;
  inner._right = _right * by.x;
  inner._down = _down * by.y;
  return inner;
}

Painter Painter::faded(double alpha) const {
  Painter faded = *this;
  // Fading multiplies: 0.5 within 0.5 leaves 0.25.
  faded._alpha *= float(alpha);
  return faded;
}

Painter Painter::glowing() const {
  Painter glowing = *this;
  glowing._glows = true;
  return glowing;
}

Vec Painter::measure(const Text& text) const {
  return _recorder->palette.type.set(text, 0)->size;
}

void Painter::write(const Text& text, Vec baseline) const {
  const auto paragraph = _recorder->palette.type.set(text, 0);
  if (paragraph->glyphs.empty()) return;
  // A centred paragraph 200 wide, written at x 500, starts at 400; with END it starts at 300. It
  // moves up by its first baseline, since the command holds its upper left corner.
  const double part = text.across == END ? 1 : text.across == CENTRE ? 0.5 : 0;
  const Vec at = baseline - Vec{paragraph->size.x * part, paragraph->baselines.front()};
  Recorder::note(*this, inside::Written{paragraph, at, text, {}});
}

void Painter::say(std::string_view text) const {
  if (_recorder->painting) _recorder->painting->said += text;
}

void Painter::fill(Points outline, Fill fill) const {
  Recorder::note(*this, inside::Filled{{Outline(outline.begin(), outline.end())}, fill});
}

void Painter::fill(Points outline, std::span<const Colour> corners) const {
  Recorder::note(*this, inside::Cornered{{outline.begin(), outline.end()}, {corners.begin(), corners.end()}});
}

void Painter::fill(std::span<const Outline> outlines_and_holes, Fill fill) const {
  Recorder::note(*this, inside::Filled{{outlines_and_holes.begin(), outlines_and_holes.end()}, fill});
}

void Painter::mesh(
    Points corners, std::span<const Colour> colours, Points on_picture, const Picture& picture) const {
  Recorder::note(
      *this,
      inside::Meshed{
          {corners.begin(), corners.end()},
          {on_picture.begin(), on_picture.end()},
          {colours.begin(), colours.end()},
          picture});
}

void Painter::line(Points points, const Stroke& stroke) const {
  Recorder::note(*this, inside::Lined{{points.begin(), points.end()}, stroke});
}

void Painter::disc(Vec centre, Vec radius, Fill fill) const {
  Recorder::note(*this, inside::Disc{centre, radius, fill});
}

void Painter::ring(Vec centre, Vec radius, const Stroke& stroke) const {
  inside::Arced ring = {centre, radius, 0, 2 * PI, stroke};
  // Closed, so that the ends at 0 and 2 * PI count as joined. Only the copy of the stroke changes.
  ring.stroke.closed = true;
  Recorder::note(*this, std::move(ring));
}

void Painter::arc(Vec centre, Vec radius, double from, double to, const Stroke& stroke) const {
  Recorder::note(*this, inside::Arced{centre, radius, from, to, stroke});
}

}  // namespace engine
