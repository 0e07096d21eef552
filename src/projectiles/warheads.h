#pragma once

#include "engine/widget.h"
#include "projectiles/shot_looks.h"

// What flies, around its middle: the warhead's picture in its light. Size and ornaments tell which of a
// mobile's weapons fired it; a special one has a crown and two moons.
struct Warhead {
  const ShotLook* look;
  Colour colour;
  int tier;
  double grown = 0;        // 0 to 1: a special shot grows on its way
  bool is_golden = false;  // it crossed the force beam
  bool is_mirrored = false;
};
Part warhead(const Warhead&, Vec velocity, Seconds now);

// Light that it loses on its way. Nothing new comes when it isn't `lit`.
Part embers(const Warhead&, Vec velocity, bool lit);

// Two ribbons along the way that it has come, the oldest point first. `newest` counts them: so each keeps its
// place in the pattern.
Part ribbons(const Warhead&, std::vector<Vec> way, int newest, double larger, Seconds now);
