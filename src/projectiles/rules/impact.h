#pragma once

#include "projectiles/rules/projectiles.h"

// All that a shot does where it hits, in one fixed order: the report of its flight, the crater, damage, and
// what the weapon does besides. `blasted` and `ended` come last. Only here do shots cost anybody health.
class Impact {
 public:
  Impact(Projectiles& shots, const Battlefield& field, ProjectileBase& shot)
      : _shots(shots),
        _field(field),
        _shot(shot),
        _setup(shot._setup),
        _shooter(field.mobiles[_setup.shooter]) {}

  void explode(VehicleBase* direct);  // on a mobile, or on the ground
  void offer_heal_pot();              // one that rests, to whoever is near

 private:
  void bounce();
  void land_heal_pot(VehicleBase* patient);
  void teleport_shooter();
  void explode_weapon(VehicleBase* direct);

  void apply_last_modifiers();
  void dig(double radius);
  void hit_directly(VehicleBase&);
  void hurt(VehicleBase&, double amount);
  void apply_splash_damage(double damage, const VehicleBase* direct);
  void apply_special_weapon_impact_mechanics(const VehicleBase* direct);
  void steal_life();
  void trigger_thor_strike();
  void trigger_heal_pot_on_vehicle(VehicleBase&);

  void report_flight();
  void tell(ShotBonus::Kind, Vec place, double amount = 0);

  Projectiles& _shots;
  const Battlefield& _field;
  ProjectileBase& _shot;
  ShotSetup& _setup;
  VehicleBase* const _shooter;  // null when he has left
  std::optional<Vec> _hurt_at;  // the last one, if any
};
