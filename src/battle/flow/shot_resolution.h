#pragma once

#include "battle/flow/match_field.h"

// How a shot left the match. Its owner's result binds all players of a room.
struct ResolvedTankState {
  Seat slot_idx{0};
  double x = 0, y = 0, rot = 0;
  bool facing_right = true;
  double hp = 0, max_hp = 0, shield_hp = 0;
  int delay = 0, ss_cooldown = 0;
  bool alive = false, eliminated_by_abyss = false;
  MobileId vehicle_id = "toy_soldier";
  bool tag_secondary_alive = false;
};

struct ShotResolution {
  Seat shooter_slot{0};
  int shot_seed = 1;
  std::vector<CraterEntry> craters;        // of this turn
  std::vector<ResolvedTankState> players;  // all who have played, also the dead
  double thor_energy = 0;
  int thor_level = 1;
  int team_a_score_lives = 0, team_b_score_lives = 0;
};

std::vector<ResolvedTankState> resolved_states(const MatchField&);
