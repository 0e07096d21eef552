#pragma once

#include "world/island_edges.h"

// Rock doesn't end in a curve, as the rules have it: small crags stand out of its edge. They are only drawn,
// and always the same at the same place, whatever the shots leave around them.
struct Crags {
  std::vector<Vec> feet, tips;  // the first on the edge
  std::vector<Vec> ways;        // into the rock
  bool closed;

  using Height = double (*)(Vec foot, Vec inwards);
  Crags(const EdgeStrip& strip, double apart, Height height);

  EdgeStrip edge() const { return {tips, closed}; }
  std::vector<Vec> within(double depth) const;  // behind the tips
};

// Both from 0 to 1.
double chance_at(Vec place);
double lump_at(Vec place);  // a large one, with small corners
