#pragma once

#include "battle/flow/match_field.h"

// How a turn left the match. Its owner's result binds all players of a room. Whatever a mobile keeps from one
// turn to the next belongs here and into battle_records.cpp, or whoever comes back to the match plays another
// one.
struct ResolvedTankState {
  Seat slot_idx{0};
  double x = 0, y = 0, rot = 0;
  bool facing_right = true;
  double hp = 0, max_hp = 0, shield_hp = 0;
  int delay = 0, ss_cooldown = 0;
  bool alive = false, eliminated_by_abyss = false, is_bungee_guarded = false;
  MobileId vehicle_id = "toy_soldier";
  std::optional<TagPartner> partner;
  BattleDeck deck;
  int kills = 0;
  double damage_dealt = 0;
  bool operator==(const ResolvedTankState&) const = default;
};

struct ShotResolution {
  Seat shooter_slot{0};
  int shot_seed = 1;
  std::vector<CraterEntry> craters;        // of this turn
  std::vector<ResolvedTankState> players;  // all who have played, also the dead
  std::vector<HealPot> heal_pots;
  std::optional<GameManager::Verdict> verdict;  // if this turn decided the match
  double thor_energy = 0;
  int thor_level = 1;
  int team_a_score_lives = 0, team_b_score_lives = 0;
};

ResolvedTankState resolved_state(const MatchField&, Seat);
std::vector<ResolvedTankState> resolved_states(const MatchField&);

// The other way round: what another player says becomes so here. What is so already isn't touched, and who
// has left stays away. True if anything was otherwise.
bool take_state(MatchField&, const ResolvedTankState&);  // of somebody who lives
bool take_result(MatchField&, const ShotResolution&, const std::vector<CraterEntry>& whole_list);
