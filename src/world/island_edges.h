#pragma once

#include "world/rules/island.h"

// How far into the rock undersides and burnt edges are darkened, in pixels.
inline constexpr double SHADED = 44, BURNT = 26;

// A stretch of the island's edge that looks the same all along. Rock lies to the right of its way.
struct EdgeStrip {
  std::vector<Vec> points;
  bool closed = false;
  std::vector<float> rock = {};  // how far it goes on behind each point, as far as it's darkened there
  bool operator==(const EdgeStrip&) const = default;
};
std::vector<Vec> inwards(const EdgeStrip&);  // the way into the rock from each point, one unit long

// A strip ends only where the edge changes, so a crater leaves those far from it as they are.
struct IslandEdges {
  std::vector<EdgeStrip> rims, undersides, scorched;
};
IslandEdges edges_of(const Island&);

// Where a crater has left its mark on an edge.
std::vector<EdgeStrip> part_within(const std::vector<EdgeStrip>& scorched, const CraterEntry& crater);
