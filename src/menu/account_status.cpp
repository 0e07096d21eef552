/*
 * Turns a tone and a text into a plate whose rim, body and letters are mixed from the tone's
 * colour, or into an empty part of equal height.
 */
#include "menu/account_status.h"

#include "kit/captions.h"
#include "social/word_filter.h"

Part account_status(Tone tone, const std::string& text) {
  constexpr double HEIGHT = 50;
  if (text.empty()) return part({.least = {0, HEIGHT}});
  const Colour colour = colour_of(tone);
  Text line = yielding(caption(in_one_line(text), 15, colour.mixed(WHITE, 0.55)));
  line.lines = 2;
  return part(
      Plate{.rim = colour, .body = colour.mixed(INK, 0.86), .border = colour.mixed(INK, 0.55)},
      {.least = {0, HEIGHT}, .down = CENTRE, .inside = {16, 4, 16, 6}},
      std::move(line));
}
