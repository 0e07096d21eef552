#include "kit/captions.h"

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
  Text caption = ::caption(std::move(text), size, colour);
  caption.across = BEGIN;
  return caption;
}

Text yielding(Text text) {
  text.yields = true;
  return text;
}

std::string with_dots(int64_t number) {
  std::string digits = std::to_string(number);
  for (int i = int(digits.size()) - 3; i > int(number < 0); i -= 3) digits.insert(size_t(i), ".");
  return digits;
}
