/*
 * Drives the fire control on a stage of its own, with just its key and ruler on the screen, and
 * checks how holding and dragging turn into the force of a shot. Touches go in through the stage,
 * and the control answers with signals, which the fixture gathers as counts and as a list of
 * rounded forces. Two flags take the place of a match: whose turn it is, and whether somebody is
 * waited for.
 */
#include "battle/hud/fire_control.h"

#include <gtest/gtest.h>

#include "battle/hud/hud_places.h"
#include "engine/stage.h"

namespace {

constexpr Rect KEY = {1000, 600, 140, 96}, RULER = {400, 640, 400, 44};

struct FireControlTest : testing::Test {
  Stage stage;
  bool has_turn = true, waits = false;
  // Either flag makes this condition false, but only has_turn also disables the key and the ruler.
  // While waits is set, a finger still rests on an enabled key.
  Own<FireControl> fire{stage, [this] { return has_turn && !waits; }};
  std::vector<int> shots;
  int began = 0, ended = 0;

  FireControlTest() {
    stage.shows([this] {
      return part(
          {}, fire->key(at(KEY, {.enabled = has_turn})), fire->ruler(at(RULER, {.enabled = has_turn})));
    });
    stage.listen(fire->fired, [this](double force) { shots.push_back(int(std::lround(force))); });
    stage.listen(fire->began, [this] { ++began; });
    stage.listen(fire->ended, [this] { ++ended; });
    stage.advance(0.1);
  }
  // part is how far along the width the finger lands, so 0.25 on the ruler is 100 of its 400.
  void press(Rect where, int finger = 0, double part = 0.5) {
    stage.press(Vec(where.x + where.w * part, where.centre().y), finger);
  }
  void release(int finger = 0) {
    stage.release(finger);
    stage.advance(0.05);
  }
  void hold(Rect where, Seconds time, double part = 0.5) {
    press(where, 0, part);
    stage.advance(time);
    release();
  }
  void drag(double way) {
    press(KEY);
    stage.drag({way, 0});
    stage.advance(0.05);
    release();
  }
};

// Force grows with time: 0.8 s gives about half, and 3 s is longer than a full charge takes, so it
// stays at the maximum.
TEST_F(FireControlTest, a_hold_charges_and_a_tap_fires_softly) {
  hold(KEY, 0.02);
  hold(KEY, 0.8);
  hold(KEY, 3);
  ASSERT_EQ(shots.size(), 3u);
  EXPECT_EQ(shots[0], MIN_SHOOT_FORCE);
  EXPECT_NEAR(shots[1], MAX_SHOOT_FORCE / 2, 20);
  EXPECT_EQ(shots[2], MAX_SHOOT_FORCE);
  hold(RULER, 0.3);  // only marks a force
  EXPECT_EQ(shots.size(), 3u);
  EXPECT_EQ(fire->force(), 0);
}

// A drag of 140 gives 530 and one of 400 stops at 1060. One of 18 would give about 68, too little
// for a shot, so five touches leave three shots.
TEST_F(FireControlTest, a_drag_charges_by_its_length_either_way) {
  fire->toggle_fire_mode();
  for (const double way : {18.0, -140.0, 400.0}) drag(way);
  hold(RULER, 0.1, 0.25);
  hold(RULER, 0.1, 0.04);  // too little
  EXPECT_EQ(shots, (std::vector<int>{530, 1060, 265}));
}

TEST_F(FireControlTest, a_drag_moves_the_mark_and_a_tap_leaves_it) {
  fire->toggle_fire_mode();
  fire->update_last_shot_power_marker(500);
  hold(KEY, 0.1);
  EXPECT_EQ(fire->last_force(), 500);
  drag(14);  // too little for a shot
  EXPECT_NEAR(*fire->last_force(), 53, 0.1);
  EXPECT_TRUE(shots.empty());
}

// Whatever else happens on the glass.
TEST_F(FireControlTest, a_charge_belongs_to_the_finger_that_began_it) {
  fire->toggle_fire_mode();
  press(KEY, 0);
  stage.press(Vec(100, 100), 1);  // on the battlefield
  stage.drag({400, 0}, 1);
  stage.drag({70, 0}, 0);
  stage.advance(0.1);
  // Only finger 0's way of 70 counts, not the 400 of finger 1.
  EXPECT_EQ(fire->force(), 265);
  release(1);
  EXPECT_TRUE(shots.empty());

  press(KEY, 2);  // begins anew
  stage.drag({140, 0}, 2);
  stage.advance(0.1);
  release(0);
  EXPECT_TRUE(shots.empty());
  stage.press(KEY_SPACE);  // not while another charges
  stage.advance(0.1);
  stage.release(KEY_SPACE);
  EXPECT_TRUE(shots.empty());
  release(2);
  EXPECT_EQ(shots, std::vector<int>{530});
  // The first charge ended without a shot when finger 2 pressed the key, the second when it let
  // go. The space key began none.
  EXPECT_EQ(began, 2);
  EXPECT_EQ(ended, 2);
}

TEST_F(FireControlTest, a_charge_ends_with_its_turn_and_waits_with_the_match) {
  const struct {
    const char* what;
    std::function<void()> happens;
  } CASES[] = {
      {"the turn ends, and the next one is his again",
       [&] {
         has_turn = false;
         stage.advance(0.1);
         has_turn = true;
       }},
      {"the mode changes", [&] { fire->toggle_fire_mode(); }},
      {"somebody is waited for", [&] { waits = true; }},
      {"the game goes to the background", [&] { stage.cancel_all(); }}};
  for (const auto& [what, happens] : CASES) {
    SCOPED_TRACE(what);
    has_turn = true, waits = false;
    press(KEY);
    stage.advance(0.5);
    happens();
    stage.advance(0.5);
    release();
    EXPECT_TRUE(shots.empty());
    EXPECT_EQ(fire->force(), 0);
  }
  waits = false;
  // The second case has left the control in DRAG; this returns to the mode in which holding alone
  // charges.
  fire->toggle_fire_mode();
  press(KEY);
  stage.advance(0.4);
  const double force = fire->force();
  waits = true;
  stage.advance(1);
  // A wait neither ends the charge nor lets it grow, and letting go afterwards still fires.
  EXPECT_EQ(fire->force(), force);
  waits = false;
  release();
  EXPECT_EQ(shots.size(), 1u);
}

}  // namespace
