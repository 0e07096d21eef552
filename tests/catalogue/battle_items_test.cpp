#include "catalogue/battle_items.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace BattleItems;
using testing::ElementsAre;

namespace {

struct Mobile : ItemUser, WindRoller {
  double healed = 0, multiplier = 1;
  int delay = 0, winds = 0;
  bool guarded = false, ss_armed = false;

  void heal_hp(double amount) override { healed += amount; }
  void add_delay(int points) override { delay += points; }
  void activate_bungee_guard() override { guarded = true; }
  double item_delay_multiplier() const override { return multiplier; }
  bool is_bungee_guarded() const override { return guarded; }
  bool is_ss_armed() const override { return ss_armed; }
  void randomize_wind() override { ++winds; }
};

TEST(BattleItems, make_a_deck_of_four_whatever_was_saved) {
  using Texts = std::vector<std::string>;
  EXPECT_THAT(
      texts_of(sanitize_unique_deck(Texts{"HEAL_POT", " dual ", "dual", "", "laser", "heal_1"})),
      ElementsAre("dual_plus", "dual", "energy_kit", "teleport"));
  EXPECT_EQ(sanitize_unique_deck(Texts{}), get_default_inventory());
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
  Mobile mobile;
  EXPECT_EQ(get_effective_item_delay("dual", mobile), 250);
  mobile.multiplier = 0.85;
  EXPECT_EQ(get_effective_item_delay("dual", mobile), 213);
  mobile.multiplier = 0.3;
  EXPECT_EQ(get_effective_item_delay("dual", mobile), 125);
}

TEST(BattleItems, tell_the_delay_that_they_cost) {
  for (const BattleItem& item : BATTLE_ITEMS)
    EXPECT_THAT(item.desc, testing::HasSubstr(format_text("(+{} Delay)", item.delay))) << item.id;
}

TEST(BattleItems, are_refused_with_a_reason) {
  Mobile mobile;
  EXPECT_TRUE(validate_use("dual", mobile).valid);
  EXPECT_FALSE(validate_use("dual", mobile, WeaponType::SS).valid);
  EXPECT_TRUE(validate_use("energy_kit", mobile, WeaponType::SS).valid);
  mobile.ss_armed = true;
  EXPECT_STREQ(validate_use("dual", mobile).reason, "Não é permitido usar Dual com o Tiro Especial (SS)!");
  EXPECT_TRUE(validate_use("bungee_guard", mobile).valid);
  mobile.guarded = true;
  EXPECT_STREQ(validate_use("bungee_guard", mobile).reason, "Bungee Guard já está ativo neste turno!");
}

TEST(BattleItems, leave_their_place_empty_once_used) {
  BattleDeck deck = get_default_inventory();
  EXPECT_EQ(consume_slot(deck, 1), BattleItemId("dual_plus"));
  EXPECT_EQ(consume_slot(deck, 1), std::nullopt);
  EXPECT_THAT(texts_of(deck), ElementsAre("dual", "", "teleport", "energy_kit"));
}

TEST(BattleItems, take_effect_and_charge_their_delay) {
  Mobile mobile;
  mobile.multiplier = 0.9;
  const auto use = [&](BattleItemId item) { return apply_instant_effect(item, mobile, mobile); };
  EXPECT_EQ(use("energy_kit").message, "+250 HP recuperados!");
  EXPECT_EQ(mobile.healed, 250);
  EXPECT_EQ(use("wind_change").delay_applied, 72);
  EXPECT_EQ(mobile.winds, 1);
  EXPECT_EQ(use("bungee_guard").message, "Bungee Guard ativado (50% de redução de dano)!");
  EXPECT_TRUE(mobile.guarded);
  EXPECT_EQ(use("teleport").message, "Teleporte preparado!");
  EXPECT_EQ(mobile.delay, 90 + 72 + 90 + 90);
}

}  // namespace
