#pragma once

#include "catalogue/cosmetics.h"
#include "engine/widget.h"

enum class MotionMode : uint8_t { NONE, WING_FLAP, CLOTH_WAVE, HOVER_PULSE, PLUME_WAVE };

struct ItemMotionSpec {  // how a worn item moves
  MotionMode motion_mode = MotionMode::NONE;
  double speed = 2.2;
  double flap_angle_rad = 0;  // the largest swing
  double wave_amplitude = 0;  // in parts of the picture
  Vec pivot_uv = 0.5;         // about which it moves, likewise

  bool has_motion() const { return motion_mode != MotionMode::NONE; }
};

// Moves one picture: part(picture, material.on({.at = …})). It's a value, so nobody else's picture changes.
struct ItemMaterial {
  ItemMotionSpec motion;
  double sheen_intensity = 0;  // of legendary things
  bool whole_pilot = false;    // the picture shows the pilot too, whose face stays still

  Place on(Place) const;
};

namespace ItemMotion {

ItemMotionSpec get_item_motion_spec(AvatarItemId);

// For a worn item. Nothing when it neither moves nor shines.
std::optional<ItemMaterial> create_item_physics_material(AvatarItemId, bool is_legendary = false);

// For an item on its own, in a shop's card: it hovers.
ItemMaterial create_standalone_showcase_material(AvatarItemId, bool is_legendary = false);

}  // namespace ItemMotion
