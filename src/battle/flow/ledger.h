#pragma once

#include "battle/flow/shot_flow.h"

// Who did what to whom. It hears each hit and books it: to its shooter, if that was an opponent, and to the
// orbital cannon, whoever lost the points.
class Ledger : public Living {
 public:
  Ledger(Schedule&, const MatchField&, const ShotFlow&);

  struct Damage {
    int victim;
    std::optional<int> attacker;  // only an opponent
    Hit hit;
    double health_left;
  };
  struct Kill {
    int killer, victim;
    int kills;          // of the killer, with this one
    int kills_in_shot;  // with the same shot
    bool is_last_life;  // or the victim comes back
    Vec place;
  };
  Signal<const Damage&> damage_done;
  Signal<int> thor_level_rose;
  Signal<const Kill&> kill_recorded;

  std::optional<int> resolve_combat_killer_for_victim(int victim) const;
  void record_participant_kill(int victim, int life, bool is_last_life);  // once a life

  void attribute_craters();  // once a tick

 private:
  void book(const VehicleBase& victim, const Hit&);

  const MatchField _field;
  const ShotFlow& _flow;
  size_t _attributed_craters = 0;
  int _kills_in_shot = 0, _kills_shot = 0;
};
