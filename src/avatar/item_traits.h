#pragma once

#include "catalogue/cosmetics.h"

// What an item hides, and how it moves. Whoever adds one gives it a row in item_traits.cpp; without a row it
// hides nothing and rests, unless it's worn on the back, where everything hovers.
enum ItemTrait : uint16_t {
  // heads
  CLOSED_HELMET = 1 << 0,  // over the whole face
  EYE_SLIT = 1 << 1,       // shows the eyes only
  GLASS_DOME = 1 << 2,     // the face lies under glass
  CHEEK_GUARDS = 1 << 3,
  HIDES_HAIR = 1 << 4,  // only ItemWearInfo tells it: the item's picture has its own hair, or none
  PLUME = 1 << 5,       // waves

  // faces
  HIDES_EYES = 1 << 6,  // so the pilot's own face doesn't change
  COVERS_JAW = 1 << 7,
  BEARD = 1 << 8,
  HIDES_BRIM = 1 << 9,  // doesn't fit under the brim of the cadet's cap

  // bodies
  STIFF_COLLAR = 1 << 10,

  // of any slot
  BACK_LAYER = 1 << 11,  // a part lies behind the pilot, as on every back; only ItemWearInfo tells it
  CLOTH = 1 << 12,       // waves
  WINGS = 1 << 13,       // flap
};

bool has(AvatarItemId, ItemTrait);
