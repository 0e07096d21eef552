#pragma once

#include "profile/rosters.h"

// What a player chooses in his room, as far as he has: its host the first three, anybody else the last.
struct RoomChoices {
  std::optional<int> team_size = {};
  std::optional<MatchRuleMode> rule_mode = {};
  std::optional<std::string> map = {};  // or RANDOM_MAP
  std::optional<bool> is_ready = {};

  void add(const RoomChoices& newer);  // which replace older ones of their kind
  void lay_over(NextMatch&);  // by the room's rules. What he may not choose, or can't any more, is forgotten
};
