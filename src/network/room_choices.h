#pragma once

#include "profile/rosters.h"

// What a player has chosen in his room. The first three are for its host alone, the last for all others.
struct RoomChoices {
  std::optional<int> team_size = {};
  std::optional<MatchRuleMode> rule_mode = {};
  std::optional<std::string> map = {};  // or RANDOM_MAP
  std::optional<bool> is_ready = {};

  void add(const RoomChoices& newer);  // which replace older ones of their kind
  void apply_to(NextMatch&);  // by the room's rules. What he may not choose, or can't any more, is forgotten
};
