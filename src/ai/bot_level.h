#pragma once

#include <vector>

// How strong a bot plays. The first of these that there is:
//   the level that was chosen for all opponents;
//   the average level of the people in the match, if they are several;
//   that of the only one, if the bot had the same when they met, or none of its own;
//   its own.
// People come and go, so it may change during the match. What players read is the level at which it began,
// which stands in its seat.
class BotLevel {
 public:
  BotLevel(int own, int rival_level);

  int now() const { return _now; }
  void resolve(const std::vector<int>& human_levels);  // at each of its turns

 private:
  int _own, _now;
  const bool _is_chosen;
  bool _has_met_people = false, _follows_the_only_one = false;
};
