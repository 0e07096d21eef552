#pragma once

#include <vector>

// How strong a bot plays. A level chosen for all opponents counts first; two people or more are met at their
// average; otherwise it's the bot's own, or that of the one whom it was made to match. Its aim follows them
// through the match. What players read is the level at which it began: that stands in its seat.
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
