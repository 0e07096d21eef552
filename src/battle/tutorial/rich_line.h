#pragma once

#include "engine/measure.h"
#include "kit/captions.h"

// A line in which words stand out, and keys look like those on the glass. It's written with signs around
// them:
//
//   "Segure [DISPARAR] até a *Zona Ouro*"   a golden key and a golden word; _cyan_ and ~green~ words,
//                                           <cyan> and {green} keys
//
// ◀ ▶ ▲ ▼ and ⚡ are drawn. It becomes smaller where it has less room than it needs, and is never broken.
struct RichLine {
  std::string text;
  double size = 18, smallest = 13;

  void paint(Painter p) const;
  Vec least(Painter) const { return {0, size * 1.45}; }
  double width(Stage&) const;  // that it needs
};
