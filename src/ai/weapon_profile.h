#pragma once

#include "ai/bot_mind.h"
#include "ballistics/fire_pattern.h"

// What a bot knows of a weapon in its hands, with the item that it has armed.
struct WeaponBallisticProfile {
  ShotKind kind = ShotKind::WEAPON;
  FirePattern pattern;
  TrajStyle traj_style = TrajStyle::ARC_CLEAN;
  DamageType damage_type = DamageType::EXPLOSION;
  bool is_subterranean = false;
  double wind_factor = 1, gravity_factor = 1;
  double explosion_radius = 0, splash_radius = 0;
  double total_base_damage = 0;  // of all projectiles
  AngleLimits angles = {-85, -5};

  bool is_benign() const { return kind != ShotKind::WEAPON; }  // hurts nobody
};

// The least distances from an impact to the bot and to each of its allies at which it counts as safe.
struct SafeRadii {
  double self = 0, allies = 0;
};

namespace BotAI {

WeaponBallisticProfile get_weapon_ballistic_profile(
    MobileId, WeaponType, std::optional<BattleItemId> armed = {});
SafeRadii compute_safe_radii(const WeaponBallisticProfile&, WeatherPhase, int thor_level);

// Of an angle of the cannon, in degrees, for a chassis that is tilted by radians.
inline constexpr auto local_to_real_shoot_angle = Aim::to_world, local_to_true_elevation_deg = Aim::elevation;

}  // namespace BotAI
