/*
 * Completes a bot's deck by listing its own items first and a fixed pool behind them, from which
 * BattleItems makes the final deck.
 */
#include "ai/bot_items.h"

namespace {

constexpr BattleItemId SOLO_POOL[] = {
    "energy_kit", "teleport", "dual", "bungee_guard", "wind_change", "dual_plus"};
constexpr BattleItemId TEAM_POOL[] = {
    "energy_kit", "teleport", "dual_plus", "dual", "bungee_guard", "wind_change"};

}  // namespace

namespace BotAI {

BattleDeck sanitize_unique_4_items(const BattleDeck& deck, bool prefer_team_loadout) {
  std::vector<BattleItemId> items;
  for (const auto& item : deck)
    if (item) items.push_back(*item);
  // Adds the whole pool, even items the deck already has.
  std::ranges::copy(prefer_team_loadout ? TEAM_POOL : SOLO_POOL, std::back_inserter(items));
  return BattleItems::sanitize_unique_deck(items);
}

}  // namespace BotAI
