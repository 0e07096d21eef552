/*
 * Takes a MobileLook through driving, charging, a shot, a hit, low health and removal; it expects
 * no values, so it passes if nothing breaks on the way.
 */
#include <gtest/gtest.h>

#include "engine/stage.h"
#include "examples/mobile_look.h"

TEST(MobileLook, lives_through_a_battle) {
  Stage stage;
  Random random(1);
  MobileState state;
  Rig rig;
  rig.pilot = [](Face) { return Picture{}; };
  Maybe<MobileLook> look;
  stage.shows([&] { return part({.at = {400, 500}, .lay = POINT, .turn = 0.2}, look); });
  // The look reads state through this function.
  look.make(rig, [&] { return state; }, random);
  state.speed.x = 60;
  stage.advance(1);
  state.charge = 0.5;
  stage.advance(1);
  state.charge = -1;
  look.get()->shoot(-0.7, 1060, 3);
  look.get()->take_hit(200, false);
  stage.advance(1);
  state.health = 0.2;
  stage.advance(10);
  look.drop();
  stage.advance(1);
}
