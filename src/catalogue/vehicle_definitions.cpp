/*
 * Finds mobiles by the texts they are stored under, and works out numbers that hang on armour,
 * weapon or the force gauge. The tables are constant and the functions keep no state, so calls can
 * come in whatever order. find_vehicle() and resolve_vehicle_id() take the same way through the
 * aliases and differ in what an unknown text gives: nothing, or the caller's choice.
 */
#include "catalogue/vehicle_definitions.h"

namespace VehicleDefinitions {

constexpr OldName<MobileId> ALIAS_MAP[] = {
    // clang-format off
    {"battle_chef", "toy_soldier"}, {"sound_dj", "toy_soldier"}, {"ember_beetle", "toy_soldier"},
    {"knight", "toy_soldier"},
    {"steam_alchemist", "toy_engineer"}, {"scrap_engineer", "toy_engineer"}, {"oil_baron", "toy_engineer"},
    {"magma_crag", "toy_engineer"},
    {"solar_sphinx", "time_traveler"},
    {"iron_boar", "noir_detective"},
    {"zodiac_mystic", "cosmic_goalie"}, {"gravity_master", "cosmic_goalie"}, {"void_dragon", "cosmic_goalie"},
    {"weather_shaman", "energy_monk"}, {"frost_mammoth", "energy_monk"},
    {"internet_pirate", "light_dancer"}, {"music_alchemist", "light_dancer"},
    {"cyber_pirate", "light_dancer"}, {"net_pirate", "light_dancer"}, {"opera_diva", "light_dancer"},
    {"prism_seraph", "light_dancer"}, {"whale_galleon", "light_dancer"},
    {"paper_hero", "sky_diver"}, {"origami_hero", "sky_diver"}, {"circus_artist", "sky_diver"},
    {"quantum_core", "sky_diver"}, {"thunder_raptor", "sky_diver"},
    {"battle_painter", "plant_biologist"}, {"nautilus_prime", "plant_biologist"},
    {"thorn_druid", "plant_biologist"},
    {"dinosaur_collector", "shadow_hunter"}, {"dino_collector", "shadow_hunter"},
    // clang-format on
};

// Rows follow ArmorCategory and columns DamageType, since the enums' values serve as indices:
// reorder them together. A laser on a shield reads [1][1], so 1.25.
constexpr double ARMOR_MULTIPLIERS[3][4] = {
    // explosion, laser, electric, impact
    {1.15, 0.85, 1.00, 1.00},  // mechanical
    {0.90, 1.25, 1.10, 0.95},  // shield
    {1.00, 1.15, 1.25, 1.00},  // bionic
};

constexpr AngleLimits SUBTERRANEAN_ANGLES = {-30, 45};

std::optional<MobileId> find_vehicle(const std::string& text) {
  return find_row<MobileId>(trimmed(text), ALIAS_MAP);
}

MobileId resolve_vehicle_id(const std::string& text, MobileId otherwise) {
  return find_vehicle(text).value_or(otherwise);
}

AngleLimits get_weapon_angle_limits(MobileId mobile, WeaponType weapon, bool force_aerial) {
  // The flag is the weapon's and not the mobile's, because a hybrid has weapons of both kinds.
  if (mobile->weapon(weapon).is_subterranean && !force_aerial) return SUBTERRANEAN_ANGLES;
  return mobile->aerial_angles;
}

double get_armor_multiplier(ArmorCategory category, DamageType type) {
  return ARMOR_MULTIPLIERS[int(category)][int(type)];
}

double get_subterranean_lift_factor(TrajStyle style) {
  switch (style) {
    case TrajStyle::SUB_SHALLOW:
      return 1.18;
    case TrajStyle::SUB_DEEP:
      return 0.95;
    case TrajStyle::SUB_ERUPTION:
      return 0.92;
    default:
      return 1.02;
  }
}

double bars_to_force(double bars, double max_force) {
  // With a maximum of 1060, 2 bars give 530, and 5 bars count as 4 and give 1060.
  return std::clamp(bars, 0.0, 4.0) * max_force / 4;
}

double force_to_bars(double force, double max_force) {
  // Dividing by a maximum of 0 would give no usable number, so the gauge is empty then.
  return max_force > 0 ? std::clamp(force / max_force * 4, 0.0, 4.0) : 0;
}

}  // namespace VehicleDefinitions
