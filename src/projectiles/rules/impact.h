#pragma once

#include "projectiles/rules/projectiles.h"

// All that a shot does where it hits, in one fixed order: who listens early sees how the shot was, but not
// yet what it did. Only here do shots cost anybody health.
class Impact {
 public:
  Impact(Projectiles& shots, const Battlefield& field, ProjectileBase& shot)
      : _shots(shots), _field(field), _shot(shot), _it(shot._it) {}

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

  VehicleBase* shooter() const { return _field.mobiles[_it.shooter]; }
  void report();
  void tell(ShotBonus::Kind, Vec place, double amount = 0);

  Projectiles& _shots;
  const Battlefield& _field;
  ProjectileBase& _shot;
  ShotSetup& _it;
  std::optional<Vec> _hurt_at;  // the last one, if any
};
