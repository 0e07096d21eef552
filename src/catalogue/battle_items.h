#pragma once

#include "catalogue/vehicle_definitions.h"

// What can be taken into a match. Each item can be used once, on its owner's turn.

// The first three wait for their owner's next shot, the others take effect at once.
enum class BattleItemType : uint8_t { SHOT_MODIFIER, HEAL_POT, TELEPORT, ENERGY, WIND, GUARD };

struct BattleItem {
  const char* id;
  const char* name;
  const char* icon;
  int delay;
  BattleItemType type;
  int shots_count;
  double heal_pct;  // a share of the full health, from 0 to 1
  double heal_amount;
  const char* desc;  // {} stands for the delay, which some pilots lower

  bool is_instant() const { return type > BattleItemType::TELEPORT; }
};

// "dual_plus" is the heal pot, whatever its id says: saves know it by that.
inline constexpr std::string_view BATTLE_ITEM_IDS[] = {
    "dual", "dual_plus", "teleport", "energy_kit", "wind_change", "bungee_guard"};
extern const std::array<BattleItem, std::size(BATTLE_ITEM_IDS)> BATTLE_ITEMS;
using BattleItemId = Id<BATTLE_ITEM_IDS, BATTLE_ITEMS>;

// Four different items. In a match, the place of a used one stays empty.
using BattleDeck = std::array<std::optional<BattleItemId>, 4>;

struct ItemUseCheck {
  bool valid = true;
  const char* reason = "OK";  // for the player
};

namespace BattleItems {

std::optional<BattleItemId> find_item(const std::string& text);  // old names too

// What is unknown or repeated is dropped, and the catalogue's first items fill the deck.
BattleDeck sanitize_unique_deck(const std::vector<std::string>& texts);
BattleDeck sanitize_unique_deck(std::span<const BattleItemId> items);
BattleDeck get_default_inventory();
BattleDeck build_bot_tactical_deck_for_level(int level, int team_size = 1);
std::vector<std::string> texts_of(const BattleDeck&);  // an empty place is an empty text
bool holds(const BattleDeck&, BattleItemId);

int get_effective_item_delay(BattleItemId, double multiplier);  // the pilot's: outfits lower it

std::optional<BattleItemId> consume_slot(BattleDeck&, int slot);  // nothing: the slot was empty
int consume_item(BattleDeck&, BattleItemId);                      // its slot, or -1: it isn't in the deck

}  // namespace BattleItems
