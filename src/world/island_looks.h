#pragma once

#include "engine/paint.h"
#include "world/island_edges.h"

// What an island is painted with: its rock, and looks for the strips of its edge.

using SharedStrip = std::shared_ptr<const EdgeStrip>;
inline constexpr const char* CHUNK = "src/assets/terrain/chunk.png";  // flies out of craters

struct Stone {  // its picture is fixed to the world, so that two pieces meet without a seam
  std::string texture;
  Colour colour;  // without a texture
  void fill(Painter p, const std::vector<Vec>& triangles) const;
};

// Nothing is seen of the triangles' own edges: lines lie over them all.
struct Rock {
  std::shared_ptr<const std::vector<Vec>> triangles;
  Stone stone;
  void paint(Painter p) const { stone.fill(p, *triangles); }
};

struct Crumb {  // of rock, on its way down
  std::shared_ptr<const Outline> outline;
  Stone stone;
  void paint(Painter p) const;
};

struct Rim {  // what grows on the ground
  SharedStrip strip;
  std::string texture;
  Colour colour;  // without a texture
  void paint(Painter p) const;
};
struct Underside {
  SharedStrip strip;
  Stone stone;
  Colour rim;
  void paint(Painter p) const;
};
struct Burnt {
  SharedStrip strip;
  Stone stone;
  void paint(Painter p) const;
};
struct Embers {  // white: they take their colour from the part, which cools
  SharedStrip strip;
  void paint(Painter p) const;
};

// Lies behind the rock: the air darkens a little along it.
struct Gloom {
  SharedStrip strip;
  Colour colour;
  double reach;  // downwards
  void paint(Painter p) const;
};
