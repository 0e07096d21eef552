#pragma once

#include "battle/flow/shot_flow.h"

// Who did what to whom. It hears each hit and books it: to its shooter, if that was an opponent, and to the
// orbital cannon, whoever lost the points.
class Ledger : public Living {
 public:
  Ledger(Schedule&, MatchField&, const ShotFlow&);

  struct Damage {
    Seat victim;
    std::optional<Seat> attacker;  // only an opponent
    Hit hit;
    double health_left;
  };
  struct Kill {
    Seat killer, victim;
    int kills;          // of the killer, with this one
    int kills_in_shot;  // his with the same shot
    bool is_last_life;  // or the victim comes back
    Vec place;
  };
  Signal<const Damage&> damage_done;
  Signal<int> thor_level_rose;
  Signal<const Kill&> kill_recorded;

  std::optional<Seat> resolve_combat_killer_for_victim(Seat victim) const;
  void record_participant_kill(Seat victim, int life, bool is_last_life);  // once a life

 private:
  void book(const VehicleBase& victim, const Hit&);

  MatchField& _field;
  const ShotFlow& _flow;
  BySeat<int> _kills_in_shot = {};  // or since the turn began
};
