#pragma once

#include "battle/flow/match.h"

// How well the bots of one level play.
struct LevelFigures {
  int matches = 0, wins = 0;
  // Of the first, second and third shot at a target that stays where it is: by how many pixels they missed
  // it, all in all, and how many there were.
  std::array<double, 3> miss = {};
  std::array<int, 3> shots_by_number = {};
  int shots = 0, hits = 0, own_goals = 0;
  int teleports = 0, arrived = 0;
  int turns = 0, given_up = 0;  // given_up: that ended without a shot
  int unplayed = 0;             // matches in which the bot died before its first turn
};
void print(const std::map<int, LevelFigures>&);  // a line a level

// Adds a match to the figures of its bots' levels.
class LevelRecord : public Living {
 public:
  LevelRecord(const Match&, std::map<int, LevelFigures>&);

 private:
  LevelFigures& figures_of(Seat seat) { return _figures[_match.combatants[seat].level]; }
  void measure(const ProjectileBase&, ShotEnd);

  const Match& _match;
  std::map<int, LevelFigures>& _figures;
  BotShotPlan _plan;
  bool _has_fired = false;                                    // in this turn
  bool _is_measured = false, _hit = false, _hit_own = false;  // this shot
};
