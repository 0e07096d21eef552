/*
 * Makes the outlined texts that other widgets write with, and fits them to their room: yielding()
 * cuts, Shrinking makes the letters smaller, Wrapped breaks lines. titled() puts such a caption on
 * a panel, and with_dots() groups the digits of a number.
 */
#include "kit/captions.h"

// The outline grows with the letters but never gets thinner than 1.4: size 20 has 2, size 12 has
// 1.4.
Text caption(std::string text, double size, Colour colour, Colour ink) {
  return {
      .text = std::move(text),
      .size = size,
      .colour = colour,
      .outline_colour = ink,
      .outline = std::max(1.4, size * 0.1),
      .bold = 0.25,
      .shadow = {.colour = ink, .offset = {0, size * 0.07}}};
}

Text caption_from_left(std::string text, double size, Colour colour) {
  // The variable hides the function of the same name, hence the ::.
  Text caption = ::caption(std::move(text), size, colour);
  caption.across = BEGIN;
  return caption;
}

Text yielding(Text text) {
  text.yields = true;
  return text;
}

void Shrinking::paint(Painter p) const {
  Text shrunk = yielding(text);
  // A text of size 20 that needs 200 but has 150 is drawn at 15. The inner max keeps an empty text
  // from dividing by zero.
  const double needed = p.measure(text).x, fits = std::min(1.0, p.size().x / std::max(1.0, needed));
  shrunk.size = std::max(std::min(smallest, text.size), std::floor(text.size * fits));
  p.draw(shrunk);
}

static Text with_lines(Text text, int lines) {
  text.lines = lines;
  return yielding(std::move(text));
}

void Wrapped::paint(Painter p) const {
  p.draw(with_lines(text, lines));
}

Vec Wrapped::least(Painter p) const {
  const Text wrapped = with_lines(text, lines);
  const Vec natural = p.measure(wrapped);  // broken only where the text says so
  // Too long a text takes the full width, and its height is then measured with the lines broken at
  // that width.
  return natural.x <= widest ? natural : Vec(widest, wrapped.least(p.in({0, 0, widest, 0})).y);
}

Part titled(std::string title, Part content, Place place, const Panel& panel) {
  // Overwrites lay and inside, so a caller's own values for these two are lost.
  place.lay = COLUMN;
  place.inside = {7, 7, 7, 12};
  return part(
      panel,
      place,
      part(
          caption(std::move(title), 23, WHITE, panel.surface.ink),
          {.least = {0, panel.head}, .visible = panel.head > 0}),
      part({.share = 1, .inside = {13, 16, 13, 6}}, std::move(content)));
}

std::string with_dots(int64_t number) {
  std::string digits = std::to_string(number);
  // Goes from right to left, so a new dot doesn't shift the places still to come. The bound keeps
  // a dot from following the minus: -123456 becomes -123.456, not -.123.456.
  for (int i = int(digits.size()) - 3; i > int(number < 0); i -= 3) digits.insert(size_t(i), ".");
  return digits;
}
