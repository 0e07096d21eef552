#pragma once

#include <optional>

#include "catalogue/seats.h"
#include "vehicles/rules/pilot_stats.h"

// What one hit did.
struct Hit {
  std::optional<Seat> by;  // whose shot did it
  DamageType type = DamageType::EXPLOSION;
  double shield_lost = 0, health_lost = 0;  // what was really there to lose
  double shown = 0;                         // all of it, also what went beyond the last health
  bool met_shield = false;                  // even if it cost nothing
  bool is_strong = false;                   // against this armour

  bool is_shield_only() const { return shield_lost > 0 && shown <= shield_lost; }
};

// What keeps a mobile alive. Health and shield keep fractions; only what is shown is rounded.
class Hull {
 public:
  explicit Hull(MobileId, const PilotStats& = {});  // full, and then the pilot's bonus on top

  double health() const { return _health; }
  double max_health() const { return _max_health; }
  double shield_hp() const { return _shield_hp; }
  double max_shield() const { return _mobile->max_shield; }
  bool is_alive() const { return _health > 0; }
  bool is_wounded_critical_state() const { return is_alive() && _health / _max_health <= 0.3; }
  bool is_bungee_guarded() const { return _is_bungee_guarded; }
  double damage_reduction_factor() const { return _is_bungee_guarded ? 0.5 : 1; }

  Hit take_damage(double amount, DamageType);
  void heal(double amount);
  void set_bungee_guard(bool on) { _is_bungee_guarded = on; }

  struct Regained {
    double shield = 0, health = 0;  // one of them at most, in full even if less was missing
  };
  Regained regenerate();  // at its turn's start

  // What another player's phone says. NaN changes nothing, and neither does a maximum or a shield below 0.
  void set_authoritative(double health, double max_health = -1, double shield_hp = -1);

  void refill();
  void drain();                                   // a wreck's
  void change_to(MobileId, double health_ratio);  // another mobile of the same pilot

 private:
  MobileId _mobile;
  PilotStats _pilot;
  double _health, _max_health, _shield_hp;
  bool _is_bungee_guarded = false;
};
