#pragma once

#include "ballistics/fire_pattern.h"
#include "ballistics/flight.h"

// One shot, when all is settled: item, cooldown, wind and seed. It's the same for players, bots and peers.
struct Volley {
  Seat shooter{0};  // his seat
  MobileId mobile = "toy_soldier";
  WeaponType weapon = WeaponType::SHOT1;
  std::optional<BattleItemId> item;  // that was armed
  Vec muzzle;
  double angle = 0, force = 0;  // in the world
  double cannon = 0;            // `Aim`'s angle when it was fired: by the impact that may have changed
  Vec wind;
  double gravity = 400;  // both with the weather, and without the mobile's own factors
  int seed = 1;

  bool is_ss_special() const { return weapon == WeaponType::SS && shot_kind(item) == ShotKind::WEAPON; }
};
