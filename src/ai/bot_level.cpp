/*
 * Settles a bot's level in the constructor and again at each resolve(), unless it was chosen for
 * the match.
 */
#include "ai/bot_level.h"

#include "catalogue/ranks.h"

namespace {

constexpr int WITHOUT_ANY_LEVEL = 12;

bool is_level(int level) {
  return level >= Ranks::MIN_LEVEL && level <= Ranks::MAX_LEVEL;
}
int average(const std::vector<int>& levels) {
  double sum = 0;
  for (const int level : levels) sum += Ranks::clamp_level(level);
  // Halves round up: levels 4 and 5 give 5.
  return int(std::floor(sum / double(levels.size()) + 0.5));
}

}  // namespace

BotLevel::BotLevel(int own, int rival_level)
    : _own(own),
      _now(
          is_level(rival_level) ? rival_level
          : own > 0             ? Ranks::clamp_level(own)
                                : WITHOUT_ANY_LEVEL),
      _is_chosen(is_level(rival_level)) {}

void BotLevel::resolve(const std::vector<int>& human_levels) {
  if (_is_chosen || human_levels.empty()) return;
  const int theirs = average(human_levels);
  const bool are_several = human_levels.size() > 1;
  if (!std::exchange(_has_met_people, true)) {
    // Decided at the first meeting only, and before _own changes: afterwards the comparison would
    // hold for any group.
    _follows_the_only_one = _own == theirs || _own <= 0;
    if (are_several) _own = theirs;  // also when only one of them is left
  }
  _now = are_several || _follows_the_only_one ? theirs : Ranks::clamp_level(_own);
}
