#pragma once

#include "battle/rules/game_manager.h"
#include "projectiles/rules/projectiles.h"

// What the parts of a match's flow share. `Match` owns it.
struct MatchField : Battlefield {
  Projectiles& shots;
  GameManager& rules;
  Combatants& combatants;
  double base_gravity;

  VehicleBase* mobile(int seat) const { return mobiles[size_t(seat)].get(); }
  CombatantState& its(int seat) const { return combatants[size_t(seat)]; }
  bool lives(int seat) const { return its(seat).is_in_play() && mobile(seat)->is_alive(); }
  bool are_opponents(int one, int other) const { return mobile(one)->team() != mobile(other)->team(); }

  // As shots feel them now.
  Vec effective_wind() const { return weather.get_effective_wind(rules.wind().current_wind()); }
  double effective_gravity() const { return weather.apply_environment_effects(base_gravity, {}).gravity; }

  bool is_anything_moving() const;
};
