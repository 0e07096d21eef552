/*
 * Looks up the fire pattern of mobiles and weapons and checks the number of projectiles, their
 * damage, radius, bounces and angles. A pattern can be a weapon's own, shared by its kind, or
 * replaced by the item that is used.
 */
#include <gtest/gtest.h>

#include "ballistics/fire_pattern.h"

namespace {

TEST(FirePattern, has_as_many_projectiles_as_the_garage_promises) {
  for (const MobileId mobile : MobileId::all())
    for (const WeaponType type : {WeaponType::SHOT1, WeaponType::SHOT2, WeaponType::SS}) {
      const WeaponDefinition& weapon = mobile->weapon(type);
      const size_t count = get_fire_pattern(mobile, type).projectiles.size();
      // A prism shot leaves as a single projectile, whatever count its definition gives.
      EXPECT_EQ(count, weapon.effect == ShotEffect::PRISM_SPLIT ? 1 : size_t(weapon.projectile_count))
          << weapon.weapon_name;
    }
}

TEST(FirePattern, is_a_weapons_own_or_that_of_its_kind_or_item) {
  struct Case {
    MobileId mobile;
    WeaponType type;
    double damage, radius;
    int bounces;
  };
  for (const Case& it : {
           Case{"toy_soldier", WeaponType::SHOT1, 1, 1, 0},
           Case{"toy_soldier", WeaponType::SHOT2, 0.5, 0.82, 0},
           Case{"toy_soldier", WeaponType::SS, 0.35, 0.9, 0},  // its own, instead of the special shots' 1.15
           Case{"time_traveler", WeaponType::SS, 1, 1.15, 0},
           Case{"toy_engineer", WeaponType::SHOT2, 1, 1, 0},
           Case{"toy_engineer", WeaponType::SS, 1, 1.12, 0},
           Case{"cosmic_goalie", WeaponType::SHOT1, 1, 1, 1},
           Case{"cosmic_goalie", WeaponType::SHOT2, 0.5, 0.82, 2},
       }) {
    const FirePattern pattern = get_fire_pattern(it.mobile, it.type);
    EXPECT_EQ(pattern.damage, it.damage) << it.mobile->id;
    EXPECT_EQ(pattern.radius, it.radius) << it.mobile->id;
    EXPECT_EQ(pattern.bounces, it.bounces) << it.mobile->id;
  }
  // The item's kind outweighs the weapon: the same SHOT2 had two bounces above and has none here.
  // "dual" has no kind of its own and keeps the weapon's pattern.
  const FirePattern pot = get_fire_pattern("cosmic_goalie", WeaponType::SHOT2, shot_kind("dual_plus"));
  EXPECT_EQ(pot.projectiles.size(), 1u);
  EXPECT_EQ(pot.damage, 0);
  EXPECT_EQ(pot.bounces, 0);
  EXPECT_EQ(shot_kind("dual"), ShotKind::WEAPON);
  EXPECT_EQ(shot_kind("teleport"), ShotKind::TELEPORT);
}

TEST(FirePattern, is_mirrored_for_shots_to_the_left) {
  const FirePattern pair = get_fire_pattern("toy_soldier", WeaponType::SHOT2);
  EXPECT_EQ(pair.angle(0, -45), -45);
  EXPECT_EQ(pair.angle(1, -45), -44.2);
  // The second projectile is turned by 0.8 degrees, and the sign flips for shots to the left: -45
  // + 0.8 = -44.2 and -135 - 0.8 = -135.8.
  EXPECT_EQ(pair.angle(1, -135), -135.8);
}

}  // namespace
