#pragma once

#include "ai/bot_situation.h"

// A bot chooses its enemy twice. Before it acts it faces one, walks towards him and uses items against him:
// that must be quick and look natural, so it goes by what anybody sees. Then it weighs all of them by what
// its weapons would do, and fires at the first whom it can hit. In a match of eight, one shot in six goes to
// another than whom it faced, as with people who aim, and see something better.
struct RankedEnemyEntry {
  const BotView::Mobile* enemy;
  double enemy_total_hp;         // with its shield
  std::array<double, 3> damage;  // estimated, of each weapon
  const BotView::Mobile* close_ally =
      nullptr;  // the bot's, the nearest to the enemy, if any is in danger there
  double min_ally_dist = 99999;
  double sort_score = 0;
};

namespace BotAI {

// Whoever is weak, near, soon on turn, and not beside the bot's own friends.
std::optional<Seat> select_target_for_bot(const BotView&);

using WeaponProfiles = std::array<WeaponBallisticProfile, 3>;

// The best one first: whom it can finish, who is weak, soon on turn or near, and not beside its own friends.
std::vector<RankedEnemyEntry> rank_living_enemies_for_turn(
    const BotView&, const WeaponProfiles&, bool ss_available);

// The weapons to try, in this order. The roll lies within 0 and 1.
std::vector<WeaponType> select_weapon_priority_for_enemy(
    const BotView&, const RankedEnemyEntry&, int level, bool ss_available, double roll);

}  // namespace BotAI
