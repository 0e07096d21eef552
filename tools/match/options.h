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
  std::optional<std::array<int, 2>> levels;  // of the teams: to see which is the stronger, and by how much
  bool tells_turns = false;                  // a line for each, too

  void offer(CLI::App&, const std::vector<std::string>& islands);
  MatchSetup setup(int match) const;  // all combinations take turns

 private:
  MatchSetup duel(int match) const;
};
