#pragma once

#include "ai/bot_mind.h"

namespace BotAI {

// Four different items. What is missing is filled up in the order that suits a bot with or without allies.
BattleDeck sanitize_unique_4_items(const BattleDeck&, bool prefer_team_loadout);

}  // namespace BotAI

// How strong a bot plays. A level chosen for all opponents counts first; two people or more are met at their
// average; otherwise it's the bot's own, or that of the one whom it was made to match.
class BotLevel {
 public:
  BotLevel(int own, int rival_level);

  int now() const { return _now; }
  void resolve(const std::vector<int>& human_levels);  // at each of its turns

 private:
  int _own, _now;
  const bool _is_chosen;
  bool _has_met = false, _follows = false;  // people
};
