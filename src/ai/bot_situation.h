#pragma once

#include "ai/weapon_profile.h"

// What the ground around a bot means for it.
struct BotTerrainSituation {
  bool trapped_in_deep_pit = false;
  bool bungee_danger = false;  // it may fall into the abyss
  bool thin_floor = false;
  double pit_depth = 0;

  bool calls_for_teleport() const { return trapped_in_deep_pit || thin_floor; }
};

struct ElevationWindow {  // in degrees over the horizon
  double min_elev, max_elev;
};

namespace BotAI {

BotTerrainSituation analyze_terrain_situation(const BotView&);
BotTerrainSituation analyze_terrain_situation(const ColumnTable&, Vec place);  // if it stood there
// An enemy so near to a place that a bot there would hurt itself with every shot at it.
inline constexpr double TOO_NEAR = 200;
const BotView::Mobile* enemy_too_near(const BotView&, Vec place);
double estimate_effective_damage(
    const BotView&, const BotView::Mobile& target, const WeaponBallisticProfile&);
ElevationWindow get_human_elevation_window(int level);  // in which people of its level like to aim

std::optional<BattleItemId> decide_instant_item_before_shot(const BotView&, int level, const BattleDeck&);

}  // namespace BotAI
