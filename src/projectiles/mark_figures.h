#pragma once

#include "catalogue/vehicle_definitions.h"
#include "engine/paint.h"

struct Figure {
  uint8_t number, weapon = 0;  // in the table of all, and 0 to 2
  void paint(Painter p) const;
};

// What a shot draws where it explodes: a mobile's three weapons have a figure in common, and the special one
// adds to it.
Figure mark_of(ShotEffect);

// What a burrowing shot leaves in the rock, and what bursts out of the ground with it.
struct Digging {
  Figure mote, geyser;
  Colour sparks;
};
Digging digging_of(ShotEffect);

// White: they take the colour of their place.
inline constexpr Figure WHITE_RING = {16}, WIDE_WHITE_RING = {17};
