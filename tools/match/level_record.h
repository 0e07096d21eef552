#pragma once

#include "battle/flow/match.h"

// How well the bots of one level play.
struct LevelFigures {
  int matches = 0, wins = 0;
  std::array<double, 3> miss = {};  // of the first three shots at a target that rested, in pixels beside it
  std::array<int, 3> shots_by_number = {};
  int shots = 0, hits = 0, own_goals = 0;
  int teleports = 0, arrived = 0;
  int turns = 0, given_up = 0;  // the latter without a shot
  int unplayed = 0;             // who died before their first turn
};
void print(const std::map<int, LevelFigures>&);  // a line a level

// Adds a match to the figures of its bots' levels.
class LevelRecord : public Living {
 public:
  LevelRecord(const Match&, std::map<int, LevelFigures>&);

 private:
  LevelFigures& its(Seat seat) { return _figures[_match.combatants[seat].level]; }
  void measure(const ProjectileBase&, ShotEnd);

  const Match& _match;
  std::map<int, LevelFigures>& _figures;
  BotShotPlan _plan;
  bool _has_fired = false, _is_measured = false, _hit = false, _hit_own = false;  // this shot
};
