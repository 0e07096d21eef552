#include "avatar/item_motion.h"

#include "avatar/outfits.h"

Place ItemMaterial::on(Place place) const {
  place.shader = "avatar_item_physics";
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

constexpr AvatarItemId WINGS[] = {
    "back_cape",
    "back_angel_wings",
    "back_demon_wings",
    "back_seraph_wings",
    "back_archangel_bronze",
    "back_bat_abyss",
    "back_phoenix_fire",
    "back_dragon_wyvern",
    "back_emerald_fairy",
    "back_plasma_wings",
    "back_clockwork_wings",
    "back_crystal_wings",
    "back_bone_wings",
    "back_prism_wings",
    "back_nebula_wings"};
constexpr AvatarItemId CLOTHS[] = {
    "back_emperor_mantle",
    "back_samurai_banner",
    "back_jolly_roger",
    "body_shadow_cloak",
    "body_admiral_coat",
    "body_noir_coat",
    "body_archmage_robe",
    "body_celestial_tunic"};
constexpr AvatarItemId PLUMES[] = {
    "head_silver_knight",
    "head_tribal_feathers",
    "head_shinobi_band",
    "head_spartan_crest",
    "head_super_golden",
    "head_phoenix_crest",
    "head_seraph_halo",
    "head_valkyrie_gold",
    "head_pirate_hat",
    "head_corsair_tricorne",
    "head_lunar_ears",
    "head_frost_tiara",
    "head_cosmic_crown"};

}  // namespace

ItemMotionSpec get_item_motion_spec(AvatarItemId item) {
  if (is_among(WINGS, item)) return {MotionMode::WING_FLAP, 3.6, 0.17, 0.022, {0.38, 0.5}};
  if (is_among(CLOTHS, item)) return {MotionMode::CLOTH_WAVE, 3.2, 0.07, 0.026, {0.4, 0.48}};
  if (item->slot == AvatarSlot::BACK && item != "back_none")
    return {MotionMode::HOVER_PULSE, 3.4, 0.05, 0.018, {0.38, 0.5}};
  if (is_among(PLUMES, item)) return {MotionMode::PLUME_WAVE, 3.2, 0, 0.015, {0.44, 0.36}};
  return {};
}

std::optional<ItemMaterial> create_item_physics_material(AvatarItemId item, bool is_legendary) {
  const ItemMotionSpec motion = get_item_motion_spec(item);
  if (!motion.has_motion() && !is_legendary) return std::nullopt;
  return ItemMaterial{motion, is_legendary ? LEGENDARY_SHEEN : 0, item->slot != AvatarSlot::BACK};
}

ItemMaterial create_standalone_showcase_material(AvatarItemId item, bool is_legendary) {
  constexpr double SPEED = 2.6;
  if (item == "face_none" || item == "back_none") return {{MotionMode::NONE, SPEED}};
  return {{MotionMode::HOVER_PULSE, SPEED, 0, 0.013}, is_legendary ? LEGENDARY_SHEEN : 0};
}

}  // namespace ItemMotion
