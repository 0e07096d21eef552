#include "ai/bot_items.h"

#include "catalogue/ranks.h"

namespace {

constexpr BattleItemId SOLO_POOL[] = {
    "energy_kit", "teleport", "dual", "bungee_guard", "wind_change", "dual_plus"};
constexpr BattleItemId TEAM_POOL[] = {
    "energy_kit", "teleport", "dual_plus", "dual", "bungee_guard", "wind_change"};

constexpr int WITHOUT_ANYBODY = 12;

bool is_level(int level) {
  return level >= Ranks::MIN_LEVEL && level <= Ranks::MAX_LEVEL;
}
int average(const std::vector<int>& levels) {
  double sum = 0;
  for (const int level : levels) sum += Ranks::clamp_level(level);
  return int(std::floor(sum / double(levels.size()) + 0.5));
}

}  // namespace

namespace BotAI {

BattleDeck sanitize_unique_4_items(const BattleDeck& its, bool prefer_team_loadout) {
  std::vector<BattleItemId> items;
  for (const auto& item : its)
    if (item) items.push_back(*item);
  std::ranges::copy(prefer_team_loadout ? TEAM_POOL : SOLO_POOL, std::back_inserter(items));
  return BattleItems::sanitize_unique_deck(items);
}

}  // namespace BotAI

BotLevel::BotLevel(int own, int rival_level)
    : _own(own),
      _now(
          is_level(rival_level) ? rival_level
          : own > 0             ? Ranks::clamp_level(own)
                                : WITHOUT_ANYBODY),
      _is_chosen(is_level(rival_level)) {}

void BotLevel::resolve(const std::vector<int>& human_levels) {
  if (_is_chosen || human_levels.empty()) return;
  const int met = average(human_levels);
  const bool are_several = human_levels.size() > 1;
  if (!std::exchange(_has_met, true)) {
    _follows = _own == met || _own <= 0;
    if (are_several) _own = met;
  }
  _now = are_several || _follows ? met : Ranks::clamp_level(_own);
}
