#pragma once

#include "catalogue/ranks.h"

// How experience becomes levels. A player's level and the XP within it are one number: all XP from level 1
// on. So it can be added, lowered and compared like gold.
struct Progress {
  int level = 1, xp = 0;
  int climbed() const;
  static Progress at(int climbed);
  bool operator==(const Progress&) const = default;
};

struct XpResult {
  int xp_delta = 0;  // as asked for
  Progress before, after;
  int opponent_level = 0;  // of a duel

  bool leveled_up() const { return after.level > before.level; }
  bool leveled_down() const { return after.level < before.level; }
};

namespace Levels {

int get_xp_required_for_level(int level);  // to leave it
int calculate_duel_xp_delta(int player_level, int opponent_level, bool won);

// Nobody falls from the highest level.
Progress after(Progress before, int xp_delta);

}  // namespace Levels
