#pragma once

#include "catalogue/battle_items.h"

// A weapon's own, or one that an item makes of it.
enum class ShotKind : uint8_t { WEAPON, TELEPORT, HEAL_POT };
ShotKind shot_kind(std::optional<BattleItemId> armed);

// The projectiles of one shot: how each differs from what was aimed.
struct FirePattern {
  struct Projectile {
    double angle_offset, force;  // the latter as a part of the shot's
  };
  std::span<const Projectile> projectiles;
  double damage = 1, radius = 1;                      // parts of the weapon's, for each
  double estimated_damage = 1, estimated_radius = 1;  // as bots see them; their strength rests on it
  int bounces = 0;

  // In degrees. To the left the offsets are mirrored.
  double angle(int projectile, double aimed) const;
};

FirePattern get_fire_pattern(MobileId, WeaponType, ShotKind = ShotKind::WEAPON);
