#pragma once

#include "ballistics/hit_circles.h"
#include "projectiles/rules/battlefield.h"
#include "projectiles/rules/volley.h"

// What a shot is made of. Its shooter may die, change his mobile or leave while it flies, so it keeps what it
// needs of him. All bonuses are in its damage already.
struct ShotSetup {
  Seat shooter{0};       // his seat
  int shooter_life = 0;  // in which he fired
  Team team = Team::A;
  double dig_multiplier = 1;
  double true_elevation = 0;

  ShotKind kind = ShotKind::WEAPON;
  WeaponType weapon = WeaponType::SHOT1;
  ShotEffect effect = ShotEffect::SPRING_BULLET;  // these three count for weapons only
  TrajStyle traj_style = TrajStyle::ARC_CLEAN;
  bool is_subterranean = false;
  DamageType damage_type = DamageType::EXPLOSION;
  double damage = 0, explosion_radius = 0;
  int bounces_left = 0;
  bool is_double_death = false;     // it was doubled
  bool is_force_empowered = false;  // it crossed the force beam
  bool is_split_child = false;

  Launch launch;  // with wind and gravity as this shot feels them
  int64_t seed = 1;

  bool is_weapon() const { return kind == ShotKind::WEAPON; }
  bool is_ss_special() const { return is_weapon() && weapon == WeaponType::SS; }
  double body_radius() const {
    return kind == ShotKind::HEAL_POT ? HEAL_POT_RADIUS : is_ss_special() ? 9 : 7;
  }
  bool is_shooter(const VehicleBase& mobile) const { return mobile.seat() == shooter; }
  bool is_ally(const VehicleBase& mobile) const { return mobile.team() == team && !is_shooter(mobile); }
};

// One projectile of the volley's pattern.
ShotSetup make_shot(const Volley&, const FirePattern&, int projectile, const Battlefield&);
