#pragma once

#include "catalogue/cosmetics.h"
#include "kit/buttons.h"

// What is laid on surfaces to say how much, how good, or whose.

struct Gauge {  // a thin bar that fills up
  double part = 0;
  Colour colour = 0x4ade80;
  int parts = 1;    // lines divide it into so many
  double more = 0;  // a second share, on top of the first
  Colour more_colour = 0xfde047;
  void paint(Painter p) const;
};

struct Stars {  // as many as it has, some of them lit
  int lit = 1, all = 4;
  Colour colour = 0xfacc15;
  double size = 18;
  void paint(Painter p) const;
  Vec least(Painter) const { return {size * all, size}; }
};
Stars stars_of(Rarity);
Colour colour_of(Rarity);
Surface surface_of(Rarity);

struct Medallion {  // round metal below a crest or a number
  Surface surface = GOLD;
  void paint(Painter p) const;
};

struct Banner {  // a ribbon with its ends folded back
  Surface surface = RED;
  void paint(Painter p) const;
};
// With words, across the upper edge of what it lies in:
//   part(Card{}, {.least = {228, 404}}, banner(RED, "MAIS POPULAR"), …)
Part banner(Surface, const Words&, double size = 15);

// A number or a word, on a corner of something or in a row.
Part badge(Surface, const Words&);
