#pragma once

#include "ai/bot_tactical_brain.h"
#include "battle/flow/match_record.h"
#include "battle/setup/rules/battle_map.h"

namespace CLI {
class App;
}

inline constexpr int TURNS_AT_MOST = 2000;  // then a match is given up

struct Options {
  std::vector<std::string> maps = {"mapa_01"};
  std::vector<MatchRuleMode> modes = {MatchRuleMode::SCORE};
  std::vector<int> team_sizes = {1};
  int64_t seed = 1;
  int matches = 1;
  std::optional<std::array<int, 2>> levels;  // of the two teams' bots, which are alike otherwise
  bool tells_turns = false;                  // prints a line for each turn, too

  void offer(CLI::App&, const std::vector<std::string>& islands);
  // Of a match by its number. The numbers go through all combinations of map, mode and team size.
  MatchSetup setup(int match) const;

 private:
  MatchSetup setup_to_compare_levels(int match) const;
};
