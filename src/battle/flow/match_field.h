#pragma once

#include "battle/rules/game_manager.h"
#include "battle/setup/rules/match_setup.h"
#include "projectiles/rules/projectiles.h"

// Everything that a match consists of. The classes of this folder change it. Others get it const, unless they
// ask for Match::overrule().
struct MatchField {
  MatchField(const MatchSetup&, const MapData&, BattleHost&);

  DestructibleTerrain terrain;
  SatelliteSystem weather;
  OrbitalCannon cannon;
  Mobiles mobiles;
  Combatants combatants;
  Projectiles shots;
  GameManager rules;
  const double base_gravity;

  const Island& island() const { return terrain.island(); }
  const ColumnTable& columns() const { return terrain.columns(); }
  VehicleBase* mobile(Seat seat) { return mobiles[seat]; }
  const VehicleBase* mobile(Seat seat) const { return mobiles[seat]; }
  CombatantState& combatant(Seat seat) { return combatants[seat]; }
  const CombatantState& combatant(Seat seat) const { return combatants[seat]; }
  bool lives(Seat seat) const { return combatant(seat).is_in_play() && mobile(seat)->is_alive(); }
  bool are_opponents(Seat one, Seat other) const { return mobile(one)->team() != mobile(other)->team(); }

  // With the current weather, as shots feel them.
  Vec effective_wind() const { return weather.get_effective_wind(rules.wind().current_wind()); }
  double effective_gravity() const { return weather.apply_environment_effects(base_gravity, {}).gravity; }

  bool is_anything_moving() const;
};
