/*
 * Checks the table of mobiles and the functions that read it: rules that follow from a mobile's
 * category or firing domain, names, angle limits and the conversion between bars and force. The
 * first test goes through the whole table, so a new mobile has to keep these rules too.
 */
#include "catalogue/vehicle_definitions.h"

#include <gtest/gtest.h>

#include <set>

using namespace VehicleDefinitions;
using enum WeaponType;

namespace {

TEST(Mobiles, keep_what_their_kind_promises) {
  std::set<ShotEffect> effects;
  std::set<std::string> maps;
  for (const MobileDefinition& mobile : MOBILES) {
    SCOPED_TRACE(mobile.id);
    EXPECT_EQ(mobile.max_shield, mobile.category == ArmorCategory::SHIELD ? 300 : 0);
    EXPECT_EQ(mobile.shield_regen, mobile.category == ArmorCategory::SHIELD ? 50 : 0);
    EXPECT_EQ(mobile.hp_regen, mobile.category == ArmorCategory::BIONIC ? 35 : 0);
    maps.insert(mobile.exclusive_map);
    for (const WeaponType type : {SHOT1, SHOT2, SS}) {
      const WeaponDefinition& weapon = mobile.weapon(type);
      // Only hybrids fire underground, and their first shot still goes through the air.
      EXPECT_EQ(weapon.is_subterranean, mobile.firing_domain == FiringDomain::HYBRID && type != SHOT1);
      EXPECT_EQ(weapon.wind, mobile.weapon(SHOT1).wind);
      // The pair is copied by auto; a reference into the temporary map would dangle after this
      // line.
      const auto [low, high] = std::map<WeaponType, std::pair<int, int>>{
          {SHOT1, {235, 250}}, {SHOT2, {355, 370}}, {SS, {595, 620}}}[type];
      EXPECT_TRUE(low <= weapon.delay && weapon.delay <= high) << weapon.delay;
      effects.insert(weapon.effect);
    }
  }
  // Sets drop repeats, so for ten mobiles with three weapons each these counts mean that no effect
  // and no map is shared.
  EXPECT_EQ(effects.size(), 30u);
  EXPECT_EQ(maps.size(), 10u);
}

TEST(Mobiles, are_found_by_old_names_too) {
  EXPECT_EQ(resolve_vehicle_id(" sky_diver "), MobileId("sky_diver"));
  EXPECT_EQ(resolve_vehicle_id("paper_hero"), MobileId("sky_diver"));
  // Capitals count, so this name is unknown and the default steps in. The next line gives a
  // fallback of its own.
  EXPECT_EQ(resolve_vehicle_id("SKY_DIVER"), MobileId("toy_soldier"));
  EXPECT_EQ(resolve_vehicle_id("mapa_01", "energy_monk"), MobileId("energy_monk"));
  EXPECT_EQ(find_vehicle(""), std::nullopt);
  EXPECT_EQ(find_vehicle("magma_crag").value()->weapon(SS).delay, 615);
}

TEST(Mobiles, aim_as_their_weapon_travels) {
  EXPECT_EQ(get_weapon_angle_limits("toy_engineer", SHOT1), (AngleLimits{-85, -5}));
  EXPECT_EQ(get_weapon_angle_limits("toy_engineer", SHOT2), (AngleLimits{-30, 45}));
  // With true as the third argument the second shot gets the limits of the first.
  EXPECT_EQ(get_weapon_angle_limits("toy_engineer", SHOT2, true), (AngleLimits{-85, -5}));
  EXPECT_EQ(get_weapon_angle_limits("sky_diver", SS), (AngleLimits{-90, -15}));
}

TEST(Mobiles, turn_bars_into_force_and_back) {
  EXPECT_EQ(bars_to_force(2), 530);
  // A bar is 265, so 1060 is reached with four bars and a fifth adds nothing.
  EXPECT_EQ(bars_to_force(5), 1060);
  EXPECT_EQ(bars_to_force(-1), 0);
  EXPECT_EQ(force_to_bars(530), 2);
  EXPECT_EQ(force_to_bars(9, 0), 0);
}

}  // namespace
