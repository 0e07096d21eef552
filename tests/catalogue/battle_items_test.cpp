/*
 * Checks the decks of four items: how saved names become a deck, what bots carry, what items cost
 * and what using one leaves behind. A slot keeps its number for the whole battle, so an empty one
 * is shown as an empty text.
 */
#include "catalogue/battle_items.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace BattleItems;
using testing::ElementsAre;

namespace {

TEST(BattleItems, make_a_deck_of_four_whatever_was_saved) {
  using Texts = std::vector<std::string>;
  // Saved order is kept and a repeated, empty or unknown name takes no slot. heal_1 gives
  // energy_kit, and teleport, the first default item still absent, fills the last place.
  EXPECT_THAT(
      texts_of(sanitize_unique_deck(Texts{"HEAL_POT", " dual ", "dual", "", "laser", "heal_1"})),
      ElementsAre("dual_plus", "dual", "energy_kit", "teleport"));
  EXPECT_EQ(sanitize_unique_deck(Texts{}), get_default_inventory());
  // A fifth item is one too many, so dual is dropped.
  EXPECT_THAT(
      texts_of(sanitize_unique_deck(Texts{"bungee_guard", "wind_change", "energy_kit", "teleport", "dual"})),
      ElementsAre("bungee_guard", "wind_change", "energy_kit", "teleport"));
}

TEST(BattleItems, arm_bots_by_their_level) {
  EXPECT_THAT(
      texts_of(build_bot_tactical_deck_for_level(25)),
      ElementsAre("dual", "energy_kit", "teleport", "bungee_guard"));
  EXPECT_THAT(
      texts_of(build_bot_tactical_deck_for_level(0, 3)),
      ElementsAre("dual", "dual_plus", "energy_kit", "bungee_guard"));
  EXPECT_THAT(
      texts_of(build_bot_tactical_deck_for_level(23)),
      ElementsAre("dual", "energy_kit", "wind_change", "teleport"));
}

TEST(BattleItems, cost_less_for_some_pilots_but_never_less_than_half) {
  EXPECT_EQ(get_effective_item_delay("dual", 1), 250);
  // 250 × 0.85 = 212.5 is rounded up. At 0.3 it would be 75, but half of 250 is the least.
  EXPECT_EQ(get_effective_item_delay("dual", 0.85), 213);
  EXPECT_EQ(get_effective_item_delay("dual", 0.3), 125);
}

TEST(BattleItems, tell_the_delay_that_they_cost) {
  for (const BattleItem& item : BATTLE_ITEMS)
    EXPECT_THAT(
        format_all(item.desc, {item.delay}), testing::HasSubstr(format_text("(+{} Delay)", item.delay)))
        << item.id;
}

TEST(BattleItems, leave_their_place_empty_once_used) {
  BattleDeck deck = get_default_inventory();
  EXPECT_EQ(consume_slot(deck, 1), BattleItemId("dual_plus"));
  // The slot is empty now, and the items behind it have not moved up.
  EXPECT_EQ(consume_slot(deck, 1), std::nullopt);
  EXPECT_THAT(texts_of(deck), ElementsAre("dual", "", "teleport", "energy_kit"));
}

}  // namespace
