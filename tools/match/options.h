#pragma once

#include "ai/bot_tactical_brain.h"
#include "battle/flow/match_record.h"
#include "battle/setup/rules/battle_map.h"

// --map N|all --mode NAME|all --team-size N|all --seed S --matches N --levels A,B --tell turns
inline constexpr int TURNS_AT_MOST = 2000;  // then a match is given up

struct Options {
  std::vector<std::string> maps = {"mapa_01"};
  std::vector<MatchRuleMode> modes = {MatchRuleMode::SCORE};
  std::vector<int> team_sizes = {1};
  int64_t seed = 1;
  int matches = 1;
  std::optional<std::array<int, 2>> levels;  // of the teams: to see which is the stronger, and by how much
  bool tells_turns = false;                  // a line for each, too

  MatchSetup setup(int match) const;  // all combinations take turns

 private:
  MatchSetup duel(int match) const;
};

// Nothing: they're wrong, and it has been said why.
std::optional<Options> read_options(std::span<char* const> arguments, MapLoader&);
