/*
 * Notes texts, pictures and boxes with the painter's Recorder as commands, and tells how much room
 * they need at least. Painting and measuring set a text for the same width, that of the painter,
 * so its lines break alike in both.
 */
#include "engine/canvas/painting.h"

namespace engine {

using inside::Recorder;

namespace {

double part_before(Side side) {
  return side == BEGIN ? 0 : side == END ? 1 : 0.5;
}

void write(
    Painter p, std::shared_ptr<const inside::Paragraph> set, Text style, std::vector<RichText::Run> runs) {
  if (set->glyphs.empty()) return;
  // In a room of 100, a text 60 wide begins at 0, 20 or 40. One larger than its room gets a
  // negative place and sticks out. This must come before the set is moved away.
  const Vec at = (p.size() - set->size) * Vec{part_before(style.across), part_before(style.down)};
  Recorder::note(p, inside::Written{std::move(set), at, std::move(style), std::move(runs)});
}

// A text that can be wrapped or cut makes do with any width.
Vec needed(Vec size, const Text& style, float width) {
  return {width <= 0 && (style.lines > 1 || style.yields) ? 0 : size.x, size.y};
}

}  // namespace

void Text::paint(Painter p) const {
  if (!text.empty()) write(p, Recorder::of(p).palette.type.set(*this, p.size().x), *this, {});
}

Vec Text::least(Painter p) const {
  if (text.empty()) return {};
  return needed(Recorder::of(p).palette.type.set(*this, p.size().x)->size, *this, p.size().x);
}

void RichText::paint(Painter p) const {
  // The runs decide how the text is set; the command also carries their joined text in the common
  // style.
  Text all = style;
  all.text.clear();
  for (const Run& run : runs) all.text += run.text;
  if (!all.text.empty())
    write(p, Recorder::of(p).palette.type.set(runs, style, p.size().x), std::move(all), runs);
}

Vec RichText::least(Painter p) const {
  return needed(Recorder::of(p).palette.type.set(runs, style, p.size().x)->size, style, p.size().x);
}

void Picture::paint(Painter p) const {
  Recorder::note(p, inside::Pictured{*this, p.size()});
}

Vec Picture::least(Painter p) const {
  if (!region.empty()) return {region.w, region.h};
  if (image) return {image->width(), image->height()};
  return path.empty() ? Vec{} : Recorder::of(p).palette.pictures.size(path);
}

void Box::paint(Painter p) const {
  Recorder::note(p, inside::Boxed{*this, p.size()});
}

void Bar::paint(Painter p) const {
  const Vec size = p.size();
  p.draw(Box{.fill = track, .corners = corner});
  const double filled = size.x * std::clamp(part, 0.0, 1.0);
  // Corners are at most half as wide as the filled part: if that is 6 wide, they get 3 at most.
  if (filled > 0) p.draw(Box{.fill = fill, .corners = std::min(corner, filled / 2)}, {0, 0, filled, size.y});
}

}  // namespace engine
