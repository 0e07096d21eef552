/*
 * Turns the XP climbed since level 1 into a level and back with one table of sums, and rates duels
 * by the gap between the two levels.
 */
#include "profile/levels.h"

using namespace Ranks;

// The XP that it takes to reach each level, and last, to fill the highest.
static const std::array<int, MAX_LEVEL + 1> REACHED = [] {
  std::array<int, MAX_LEVEL + 1> all = {};
  for (int level = MIN_LEVEL; level <= MAX_LEVEL; ++level)
    all[level] = all[level - 1] + Levels::get_xp_required_for_level(level);
  return all;
}();

int Progress::climbed() const {
  return std::min(REACHED[clamp_level(level) - 1] + std::max(xp, 0), REACHED[MAX_LEVEL]);
}

Progress Progress::at(int climbed) {
  climbed = std::clamp(climbed, 0, REACHED[MAX_LEVEL]);
  // REACHED[1] is 100 and REACHED[2] is 355, so 150 climbed gives level 2 with 50 XP.
  int level = MIN_LEVEL;
  while (level < MAX_LEVEL && climbed >= REACHED[level]) ++level;
  return {level, climbed - REACHED[level - 1]};
}

namespace Levels {

int get_xp_required_for_level(int level) {
  return int(std::round(100 * exact::pow(clamp_level(level), 1.35)));
}

int calculate_duel_xp_delta(int player_level, int opponent_level, bool won) {
  const double gap =
      double(clamp_level(opponent_level) - clamp_level(player_level)) / (MAX_LEVEL - MIN_LEVEL);
  // Equal levels give 120 for a win and -80 for a loss. Beating a stronger player pays more, and
  // losing to one costs less.
  const double reduced = 1 - 0.85 * std::abs(gap);
  if (won) return std::max(5, int(std::round(120 * (gap >= 0 ? 1 + 6 * gap : reduced))));
  return -std::max(5, int(std::round(80 * (gap >= 0 ? reduced : 1 - 1.5 * gap))));
}

Progress after(Progress before, int xp_delta) {
  // REACHED[MAX_LEVEL - 1] is where the highest level begins, so a loss there stops at 0 XP within
  // it.
  const int lowest = before.level == MAX_LEVEL ? REACHED[MAX_LEVEL - 1] : 0;
  return Progress::at(std::max(before.climbed() + xp_delta, lowest));
}

}  // namespace Levels
