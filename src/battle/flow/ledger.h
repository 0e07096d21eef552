#pragma once

#include "battle/flow/shot_flow.h"

// Who did what to whom. Each hit counts for a shooter of the other team, and always for the orbital cannon.
class Ledger : public Living {
 public:
  Ledger(Schedule&, MatchField&, const ShotFlow&);

  struct Damage {
    Seat victim;
    std::optional<Seat> attacker;  // only if it was an opponent
    Hit hit;
    double health_left;
  };
  struct Kill {
    Seat killer, victim;
    int kills;          // of the killer, with this one
    int kills_in_shot;  // with the same shot
    bool is_last_life;  // otherwise the victim comes back
    Vec place;
  };
  Signal<const Damage&> damage_done;
  Signal<int> thor_level_rose;
  Signal<const Kill&> kill_recorded;

  std::optional<Seat> resolve_combat_killer_for_victim(Seat victim) const;
  void record_participant_kill(Seat victim, int life, bool is_last_life);  // only once for each life

 private:
  void book(const VehicleBase& victim, const Hit&);

  MatchField& _field;
  const ShotFlow& _flow;
  BySeat<int> _kills_in_shot = {};  // before the turn's shot: since the turn began
};
