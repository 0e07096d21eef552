#pragma once

#include "ai/plain_bot.h"
#include "battle/flow/match_record.h"
#include "battle/setup/rules/battle_map.h"

// --map N|all --mode NAME|all --team-size N|all --seed S --matches N
struct Options {
  std::vector<std::string> maps = {"mapa_01"};
  std::vector<MatchRuleMode> modes = {MatchRuleMode::SCORE};
  std::vector<int> team_sizes = {1};
  int64_t seed = 1;
  int matches = 1;

  MatchSetup setup(int match) const;  // all combinations take turns
};

// Nothing: they're wrong, and it has been said why.
std::optional<Options> read_options(std::span<char* const> arguments, MapLoader&);
