/*
 * Checks the shop's catalogue and the outfits made from it. The catalogue tests gather prices and
 * bonuses into ranges and compare them with fixed tables, so a new item has to fit its slot and
 * rarity or the table must change. The others follow an outfit from a saved record through
 * read_loadout, wear and write_loadout, add up its bonuses and check what bots wear. Texts from
 * outside become item ids through find_item or read_loadout, which give nothing or a default for
 * unknown names.
 */
#include "catalogue/cosmetics.h"

#include <gtest/gtest.h>

#include <set>

using namespace Cosmetics;
using enum Rarity;

namespace {

// A loadout can be copied byte by byte, so it may not gain a member that owns memory, such as a
// string.
static_assert(std::is_trivially_copyable_v<AvatarLoadout>);
static_assert(
    !std::is_constructible_v<AvatarItemId, std::string>, "what comes from outside passes a resolver");

// Starts with low above high, so the first number sets low, and high too if it is positive. A
// range that got no number stays 1 << 30 .. 0 and thus differs from {0, 0}, which tells a missing
// tier from a free one. Numbers must not be negative, since high starts at 0.
struct Range {
  int low = 1 << 30, high = 0;
  void add(int number) { low = std::min(low, number), high = std::max(high, number); }
  bool operator==(const Range&) const = default;
  friend void PrintTo(const Range& it, std::ostream* out) { *out << it.low << ".." << it.high; }
};

TEST(ShopCatalog, keeps_the_prices_of_each_slot_and_rarity) {
  const struct {
    AvatarSlot slot;
    Rarity rarity;
    int items;
    Range prices;
  } TIERS[] = {
      {AvatarSlot::HEAD, RARE, 8, {5700, 7050}},
      {AvatarSlot::HEAD, EPIC, 10, {18700, 23100}},
      {AvatarSlot::HEAD, LEGENDARY, 11, {485, 560}},
      {AvatarSlot::BODY, RARE, 6, {6400, 7700}},
      {AvatarSlot::BODY, EPIC, 13, {20350, 24750}},
      {AvatarSlot::BODY, LEGENDARY, 10, {515, 595}},
      {AvatarSlot::FACE, RARE, 10, {4950, 6050}},
      {AvatarSlot::FACE, EPIC, 13, {16500, 19800}},
      {AvatarSlot::FACE, LEGENDARY, 5, {430, 485}},
      {AvatarSlot::BACK, RARE, 3, {7150, 8250}},
      {AvatarSlot::BACK, EPIC, 10, {22000, 26400}},
      {AvatarSlot::BACK, LEGENDARY, 16, {550, 640}},
      {AvatarSlot::HEAD, STANDARD, 1, {0, 0}},
      {AvatarSlot::BODY, STANDARD, 1, {0, 0}},
      {AvatarSlot::FACE, STANDARD, 1, {0, 0}},
      {AvatarSlot::BACK, STANDARD, 1, {0, 0}},
  };
  for (const auto& tier : TIERS) {
    Range prices;
    int items = 0;
    for (const AvatarItemId item : get_items_by_slot(tier.slot)) {
      // Counted by slot and rarity together, so moving an item to another tier breaks two rows.
      if (item->rarity != tier.rarity) continue;
      ++items;
      prices.add(item->price);
      // Gem prices go in steps of 5 and others in steps of 50. The lowest legendary price for a
      // head, 485, is no multiple of 50 and so must be in gems.
      EXPECT_EQ(item->price % (item->currency() == Currency::GEMS ? 5 : 50), 0) << item->id;
    }
    EXPECT_EQ(items, tier.items) << name_of(tier.slot) << ' ' << name_of(tier.rarity);
    EXPECT_EQ(prices, tier.prices) << name_of(tier.slot) << ' ' << name_of(tier.rarity);
  }
}

TEST(ShopCatalog, keeps_the_bonuses_of_each_rarity) {
  const std::map<Rarity, std::array<Range, 7>> RANGES = {
      // attack, defence, health, delay, dig, popularity, item delay
      {STANDARD, {{{0, 0}, {0, 0}, {0, 0}, {0, 0}, {0, 0}, {0, 0}, {0, 0}}}},
      {RARE, {{{5, 9}, {5, 9}, {45, 78}, {4, 6}, {5, 7}, {5, 7}, {3, 5}}}},
      {EPIC, {{{9, 14}, {8, 15}, {80, 122}, {6, 9}, {10, 11}, {11, 12}, {6, 8}}}},
      {LEGENDARY, {{{14, 19}, {14, 19}, {124, 165}, {9, 12}, {15, 17}, {18, 20}, {9, 12}}}},
  };
  std::map<Rarity, std::array<Range, 7>> found;
  for (const AvatarItem& item : SHOP_CATALOG) {
    // The names must match the fields in number and order, so a further field in LoadoutStats
    // stops this from compiling until the table covers it.
    const auto& [attack, defense, hp, delay, dig, popularity, item_delay] = item.stats;
    const int stats[] = {attack, defense, hp, delay, dig, popularity, item_delay};
    for (int i = 0; i < 7; ++i) found[item.rarity][i].add(stats[i]);
  }
  // Compares the keys as well: a rarity without items would be absent from found and fail.
  EXPECT_EQ(found, RANGES);
}

TEST(ShopCatalog, derives_three_bonuses_from_the_others) {
  // The numbers stand for attack, defence, health, delay, dig, popularity and item delay. 20 is
  // the highest popularity in the legendary range above, and head_crown is held there.
  const std::map<AvatarItemId, LoadoutStats> ITEMS = {
      {"face_eyepatch", {5, 5, 45, 4, 5, 5, 3}},
      {"back_samurai_banner", {9, 9, 78, 6, 7, 7, 5}},
      {"back_emerald_fairy", {13, 13, 118, 9, 11, 12, 8}},
      {"face_pharaoh_beard", {9, 10, 84, 6, 10, 12, 6}},    // prestigious
      {"head_crown", {15, 14, 135, 10, 16, 20, 10}},        // that would be 21
      {"body_crimson_mecha", {16, 16, 146, 9, 16, 19, 9}},  // 4.5 counts as 5
      {"back_nebula_wings", {19, 19, 165, 12, 17, 20, 12}},
  };
  for (const auto& [item, stats] : ITEMS) EXPECT_EQ(item->stats, stats) << item->id;
}

TEST(ShopCatalog, has_a_name_and_a_description_for_each_item) {
  std::set<std::string> names, descriptions;
  for (const AvatarItem& item : SHOP_CATALOG) {
    names.insert(item.name);
    descriptions.insert(item.desc);
  }
  // A set drops repeats, so equal sizes mean that no two items share a text.
  EXPECT_EQ(names.size(), SHOP_CATALOG.size());
  EXPECT_EQ(descriptions.size(), SHOP_CATALOG.size());
}

TEST(Cosmetics, finds_items_by_old_names_too) {
  // Spaces around a name are dropped and old names lead to their successors, but capitals count.
  // An item without a successor may lead to the empty choice, as face_holo_target does. Mobiles
  // differ in that an empty name gives toy_soldier instead of nothing.
  EXPECT_EQ(find_item(" head_crown "), AvatarItemId("head_crown"));
  EXPECT_EQ(find_item("head_imperial_crown"), AvatarItemId("head_crown"));
  EXPECT_EQ(find_item("face_holo_target"), AvatarItemId("face_none"));
  EXPECT_EQ(find_item("Head_crown"), std::nullopt);
  EXPECT_EQ(find_item("../head_crown"), std::nullopt);
  EXPECT_EQ(find_item(""), std::nullopt);
  EXPECT_EQ(resolve_vehicle_id("runic_golem"), MobileId("energy_monk"));
  EXPECT_EQ(resolve_vehicle_id("paper_hero"), MobileId("sky_diver"));
  EXPECT_EQ(resolve_vehicle_id(""), MobileId("toy_soldier"));
}

TEST(Cosmetics, lets_only_known_outfits_in) {
  // Each row has what was saved, what is written back and what is worn. An unknown text such as
  // ../../secret is not worn but stays in the record, as does the unknown key pet. A number, an
  // empty text or a known item in the wrong slot, like back_cape on the head, is replaced by the
  // default.
  const struct {
    const char *json, *back;
    AvatarLoadout loadout;
  } CASES[] = {
      {"{}",
       R"({"back":"back_none","body":"body_default","face":"face_none","gender":"male","head":"head_default"})",
       {}},
      {R"({"gender": " FEMALE", "head": "head_knight", "body": "../../secret", "face": 7, "back": "back_cape"})",
       R"({"back":"back_cape","body":"../../secret","face":"face_none","gender":"female","head":"head_silver_knight"})",
       {Gender::FEMALE, "head_silver_knight", "body_default", "face_none", "back_cape"}},
      {R"({"gender": "robot", "head": "back_cape", "back": "", "pet": "cat"})",
       R"({"back":"back_none","body":"body_default","face":"face_none","gender":"male","head":"head_default","pet":"cat"})",
       {}},
  };
  for (const auto& [json, back, loadout] : CASES) {
    const Record record = Record::read(json).value();
    EXPECT_EQ(read_loadout(record), loadout) << json;
    // The record goes in again because write_loadout needs it to keep what this code does not
    // know.
    EXPECT_EQ(write_loadout(loadout, record).written(), back);
  }
}

TEST(Cosmetics, keeps_a_newer_versions_item_until_another_is_put_on) {
  const Record save = Record::read(R"({"head": "head_from_next_year"})").value();
  AvatarLoadout loadout = read_loadout(save);
  loadout.wear("face_optrix");
  // The head was not touched, so the unknown name outlives the default that is worn in its place.
  EXPECT_EQ(write_loadout(loadout, save).text("head"), "head_from_next_year");
  loadout.wear("head_chef");
  EXPECT_EQ(write_loadout(loadout, save).text("head"), "head_chef");
}

TEST(Cosmetics, sums_what_an_outfit_gives) {
  const LoadoutStats nothing = calculate_loadout_stats({});
  EXPECT_EQ(nothing, LoadoutStats());
  EXPECT_EQ(nothing.hp_bar(), 18);
  EXPECT_EQ(nothing.summary_text(), "⚔️ +0% | 🛡️ +0% | ❤️ +0 | ⛏️ +0% | ⭐ +0%");

  const LoadoutStats one = calculate_loadout_stats({.face = "face_eyepatch"});
  // The bars start at 18 and not at 0. Delay fits 2 for each point: 18 + 2 × 4 = 26 here and 18 +
  // 2 × 40 = 98 below.
  EXPECT_DOUBLE_EQ(one.attack_bar(), 24.75);
  EXPECT_DOUBLE_EQ(one.delay_bar(), 26);
  EXPECT_NEAR(one.hp_bar(), 24.709, 0.001);
  EXPECT_DOUBLE_EQ(one.dig_bar(), 25.25);

  const LoadoutStats all = calculate_loadout_stats(
      {Gender::MALE, "head_crown", "body_crimson_mecha", "face_kitsune_mask", "back_nebula_wings"});
  // Attack is 15 + 16 + 14 + 19 = 64 over the four items. Its bar would be 18 + 1.35 × 64 = 104.4
  // and stops at 100.
  EXPECT_EQ(all, (LoadoutStats{64, 63, 570, 40, 64, 77, 40}));
  EXPECT_EQ(all.attack_bar(), 100);
  EXPECT_EQ(all.delay_bar(), 98);
  // The text leaves out both delays, so it shows five of the seven sums.
  EXPECT_EQ(all.summary_text(), "⚔️ +64% | 🛡️ +63% | ❤️ +570 | ⛏️ +64% | ⭐ +77%");
}

TEST(Cosmetics, dress_bots_by_seat_and_level) {
  const struct {
    int seat, level;
    AvatarLoadout loadout;
  } CASES[] = {
      {1, 1, {.body = "body_commando_vest"}},
      {2, 1, {Gender::FEMALE, "head_general"}},
      {5, 10, {Gender::MALE, "head_astro_dome", "body_astronaut_suit", "face_dragon_visor"}},
      {8,
       24,
       {Gender::FEMALE,
        "head_pharaoh_nemes",
        "body_pharaoh_regalia",
        "face_pharaoh_beard",
        "back_archangel_bronze"}},
      {8, 99, get_bot_loadout_for_slot(8, 24)},
      {3, 0, {Gender::MALE, "head_viking", "body_pirate_vest", "face_eyepatch"}},
  };
  for (const auto& [seat, level, loadout] : CASES)
    EXPECT_EQ(get_bot_loadout_for_slot(seat, level), loadout) << seat << " at level " << level;

  // Legendary items begin at level 16. Full sets go to no seat up to level 6, to three of the
  // eight up to 15 and to seven from there on.
  for (int level = 1; level <= 24; ++level) {
    int full = 0;
    for (int seat = 1; seat <= 8; ++seat) {
      const AvatarLoadout loadout = get_bot_loadout_for_slot(seat, level);
      EXPECT_EQ(has_legendary_item(loadout), level > 15) << seat << " at level " << level;
      full += has_full_avatar_set_bonus(loadout);
    }
    EXPECT_EQ(full, level <= 6 ? 0 : level <= 15 ? 3 : 7) << level;
  }
}

}  // namespace
