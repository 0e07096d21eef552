#pragma once

#include "catalogue/cosmetics.h"
#include "engine/paint.h"

// The light around an item that is unwrapped. All of it follows from the rarity and the time alone, so it
// looks the same at any frame rate. After two seconds it repeats without an end.
struct RevealArena {
  Rarity rarity = {};
  Seconds time = 0;
  void paint(Painter p) const;

  static Vec middle(Vec size) { return size * Vec(0.5, 0.45); }  // where the item floats
};
