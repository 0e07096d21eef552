#pragma once

#include "kit/surfaces.h"

// The game's way to write on surfaces: heavy letters with a dark outline, and once more a little lower as a
// shadow.
Text caption(std::string text, double size, Colour colour = WHITE, Colour ink = INK);
Text caption_from_left(std::string text, double size, Colour colour = WHITE);

Text yielding(Text text);  // is cut where it has less room than it needs

struct Shrinking {  // in one line, smaller where it has less room than it needs, and cut at last
  Text text = {};
  double smallest = 13;
  void paint(Painter p) const;
  Vec least(Painter p) const { return {0, p.measure(text).y}; }
};

struct Wrapped {  // as wide as its text needs, but no wider than this: then it takes more lines, or is cut
  Text text = {};
  double widest = 0;
  int lines = 9;  // at most
  void paint(Painter p) const;
  Vec least(Painter p) const;
};

// A panel with its title in the head, and what it's about below.
Part titled(std::string title, Part content, Place = {}, const Panel& = {});

std::string with_dots(int64_t number);  // 1.234.567
