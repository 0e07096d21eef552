/*
 * Checks how an aim turns its own angle into one in the world, and what it remembers as weapons
 * and mobiles change. Negative angles point up.
 */
#include "vehicles/rules/aim.h"

#include <gtest/gtest.h>

namespace {

using enum WeaponType;

TEST(Aim, points_into_the_world) {
  const struct {
    bool right;
    // Facing left mirrors the angle before the tilt is added: -180 + 45 + 10 = -125, shown as 180
    // - 125 = 55. The shown elevation ends at 90.
    double angle, tilt, real;
    int shown;
  } CASES[] = {
      {true, -45, 0, -45, 45},
      {false, -45, 0, -135, 45},
      {true, -45, 10, -35, 35},
      {false, -45, 10, -125, 55},
      {true, 30, 0, 30, -30},
      {true, -85, -20, -105, 90},
  };
  for (const auto& it : CASES) {
    Aim aim("toy_engineer");
    if (it.angle > 0) aim.choose_weapon(SHOT2);
    aim.set_facing(it.right);
    aim.set_current_angle(it.angle);
    const double tilt = it.tilt * PI / 180;
    EXPECT_NEAR(aim.get_real_shoot_angle(tilt), it.real, 1e-9);
    EXPECT_EQ(aim.get_true_elevation_angle(tilt), it.shown);
    EXPECT_NEAR(aim.to_local(it.real, tilt), it.angle, 1e-9);
    EXPECT_NEAR(aim.to_local(it.real + 360, tilt), it.angle, 1e-9);
  }
}

TEST(Aim, finds_the_last_angle_of_each_kind_of_weapon) {
  Aim aim("toy_engineer");
  aim.set_current_angle(-60);
  aim.choose_weapon(SHOT2);
  EXPECT_EQ(aim.limits(), (AngleLimits{-30, 45}));
  EXPECT_EQ(aim.current_angle(), 18);
  aim.set_current_angle(40);
  aim.choose_weapon(SS, true);  // a capsule flies, whatever fires it
  EXPECT_FALSE(aim.is_subterranean());
  EXPECT_EQ(aim.current_angle(), -60);
  aim.choose_weapon(SS);
  // Weapons of one kind share their angle: the special shot takes the 40 set with SHOT2.
  EXPECT_EQ(aim.current_angle(), 40);

  aim.change_to("sky_diver");  // all its weapons fly
  EXPECT_EQ(aim.weapon(), SS);
  EXPECT_EQ(aim.current_angle(), -15);
  aim.set_current_angle(-500);
  // Not a number is ignored; the -500 before it has been held at -90.
  aim.set_current_angle(NAN);
  EXPECT_EQ(aim.current_angle(), -90);
}

}  // namespace
