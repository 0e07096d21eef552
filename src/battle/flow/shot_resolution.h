#pragma once

#include "battle/flow/match_field.h"

// One mobile as a turn has left it. Whatever a mobile keeps from one turn to the next belongs here and into
// battle_records.cpp, or players who reconnect would play a different match.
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

// The match as a turn has left it. In a room, that of the device that decided the turn counts for all.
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

// The other way round: this match takes over what another device has sent. What is the same already isn't
// touched, and players who have left don't come back. True if anything was different here.
bool apply_state(MatchField&, const ResolvedTankState&);  // of a mobile that is still in play
bool apply_resolution(MatchField&, const ShotResolution&, const std::vector<CraterEntry>& all_craters);
