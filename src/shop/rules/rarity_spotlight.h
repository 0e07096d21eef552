#pragma once

#include "catalogue/cosmetics.h"

// How an item is offered and unwrapped: the rarer it is, the more there is to see.
struct RaritySpotlight {
  Colour light, second_light, body;
  const char *rarity, *header, *banner;
  int rays, rings, sparks;
  bool has_pillar, counter_rotates;
  double shake;     // of the card, in units
  double darkness;  // behind it
};
const RaritySpotlight& spotlight_of(Rarity);
