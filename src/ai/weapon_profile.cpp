/*
 * Gathers a weapon's definition, its fire pattern and the armed item into one profile of plain
 * numbers, then derives from it how far an impact must be from the bot and its allies. A shot that
 * isn't the weapon itself has no splash and needs no distance.
 */
#include "ai/weapon_profile.h"

#include "ballistics/hit_circles.h"

namespace {

constexpr double LEAST_SAFE_RADIUS = 152, SAFE_BEYOND_SPLASH = 38, SPREAD_PAD = 14;
constexpr double SAFE_BEYOND_THOR = 34;

}  // namespace

namespace BotAI {

WeaponBallisticProfile get_weapon_ballistic_profile(
    MobileId mobile, WeaponType type, std::optional<BattleItemId> armed) {
  const WeaponDefinition& weapon = mobile->weapon(type);
  const ShotKind kind = shot_kind(armed);
  const bool is_benign = kind != ShotKind::WEAPON;
  const FirePattern pattern = get_fire_pattern(mobile, type, kind);
  const double explosion = weapon.radius * pattern.estimated_radius;
  // An armed item that still fires the weapon multiplies its damage by shots_count; without an
  // item it counts once.
  const int shots = armed && !is_benign ? (*armed)->shots_count : 1;
  return {
      .kind = kind,
      .pattern = pattern,
      .traj_style = weapon.traj_style,
      .damage_type = weapon.damage_type,
      .is_subterranean = weapon.is_subterranean && !is_benign,
      .wind_factor = is_benign ? 1 : weapon.wind,
      .gravity_factor = is_benign ? 1 : mobile->gravity_factor,
      .explosion_radius = explosion,
      .splash_radius = is_benign ? 0 : explosion + SPLASH_BEYOND_RADIUS,
      .total_base_damage =
          weapon.damage * pattern.estimated_damage * double(pattern.projectiles.size()) * shots,
      .angles = VehicleDefinitions::get_weapon_angle_limits(mobile, type, is_benign)};
}

SafeRadii compute_safe_radii(const WeaponBallisticProfile& profile, WeatherPhase phase, int thor_level) {
  if (profile.is_benign()) return {};
  double splash = profile.splash_radius;
  if (phase == WeatherPhase::DOUBLE_DEATH)
    splash = std::max(splash, 2 * profile.explosion_radius + SPLASH_BEYOND_RADIUS);
  if (phase == WeatherPhase::THOR)
    splash = std::max(splash, OrbitalCannon::crater_radius(thor_level) + SAFE_BEYOND_THOR);
  const bool spreads = profile.pattern.bounces > 0 || profile.pattern.projectiles.size() > 1;
  // At splash 140 a spreading weapon needs 185 for the bot and 192 for allies: 178 and half or all
  // of the pad. At splash 100 both come to 152.
  const double safe = splash + SAFE_BEYOND_SPLASH, pad = spreads ? SPREAD_PAD : 0;
  return {std::max(LEAST_SAFE_RADIUS, safe + pad / 2), std::max(LEAST_SAFE_RADIUS, safe + pad)};
}

}  // namespace BotAI
