/*
 * Chooses how an item moves from its traits and slot, and packs that with the sheen into the
 * values of one shader. The result is a plain value that on() attaches to a Place.
 */
#include "avatar/item_motion.h"

#include "avatar/item_traits.h"

Place ItemMaterial::on(Place place) const {
  place.shader = "avatar_item_physics";
  // The shader gets these by position, so their order must match what it reads.
  place.values = {
      float(motion.motion_mode),
      float(motion.speed),
      float(motion.flap_angle_rad),
      float(motion.wave_amplitude),
      motion.pivot_uv.x,
      motion.pivot_uv.y,
      float(sheen_intensity),
      float(whole_pilot)};
  return place;
}

namespace ItemMotion {

namespace {

constexpr double LEGENDARY_SHEEN = 0.85;

}  // namespace

ItemMotionSpec get_item_motion_spec(AvatarItemId item) {
  // The first match wins, so the traits come before the general case for back items: a mantle with
  // CLOTH waves instead of hovering.
  if (has(item, WINGS)) return {MotionMode::WING_FLAP, 3.6, 0.17, 0.022, {0.38, 0.5}};
  if (has(item, CLOTH)) return {MotionMode::CLOTH_WAVE, 3.2, 0.07, 0.026, {0.4, 0.48}};
  if (item->slot == AvatarSlot::BACK && item != "back_none")
    return {MotionMode::HOVER_PULSE, 3.4, 0.05, 0.018, {0.38, 0.5}};
  if (has(item, PLUME)) return {MotionMode::PLUME_WAVE, 3.2, 0, 0.015, {0.44, 0.36}};
  return {};
}

std::optional<ItemMaterial> create_item_physics_material(AvatarItemId item, bool is_legendary) {
  const ItemMotionSpec motion = get_item_motion_spec(item);
  // A legendary item without motion still needs a material for its sheen.
  if (!motion.has_motion() && !is_legendary) return std::nullopt;
  return ItemMaterial{motion, is_legendary ? LEGENDARY_SHEEN : 0, item->slot != AvatarSlot::BACK};
}

ItemMaterial create_standalone_showcase_material(AvatarItemId item, bool is_legendary) {
  constexpr double SPEED = 2.6;
  if (item == "face_none" || item == "back_none") return {{MotionMode::NONE, SPEED}};
  return {{MotionMode::HOVER_PULSE, SPEED, 0, 0.013}, is_legendary ? LEGENDARY_SHEEN : 0};
}

}  // namespace ItemMotion
