/*
 * Checks where the camera looks as shots, fingers, impacts and the overview compete for it. The
 * fixture keeps the mobile and the shot as plain values which the camera reads through callbacks,
 * so a test moves a target by assigning to it and then advances the stage. An empty shot means
 * that it is over, and the camera returns to the mobile. Fingers are in pixels of the glass,
 * centres in world units; at a zoom of 1 the two scales agree.
 */
#include "world/battle_camera.h"

#include <gtest/gtest.h>

// The camera on a glass of 1280×720, with a mobile in the middle of the world and a shot.
struct BattleCameraTest : testing::Test {
  Stage stage;
  // A fixed seed, so that the shaking is the same in every run.
  Random random{1};
  Vec mobile = {1400, 480};
  std::optional<Vec> shot;
  Own<BattleCamera> camera{stage, random, [this] { return at_mobile(); }};

  BattleCameraTest() {
    stage.shows([this] { return part({}, camera); });
    stage.advance(0.1);
    camera->focus_on_character(at_mobile());
  }
  CameraTarget at_mobile() {
    return [this] { return std::optional(mobile); };
  }
  void shoot(Vec from) {
    shot = from;
    camera->track_projectile([this] { return shot; });
  }
  Vec centre() const { return camera->view().centre; }
};

// The sides of the view stop at -212 and 3052 at every zoom. At 0.8 the glass shows 1600 across,
// so the centre stops at -212 + 800 = 588 and 3052 - 800 = 2252.
TEST_F(BattleCameraTest, keeps_within_the_world) {
  struct Case {
    double zoom;
    Vec low, high;
  };
  for (const Case& it : {
           Case{1, {428, -180}, {2412, 960}},
           Case{0.8, {588, -162}, {2252, 962}},
           Case{0.45, {1210.2, 188}, {1629.8, 612}},
       }) {
    camera->set_user_zoom(it.zoom);
    camera->hold_at({-9000, -9000});
    EXPECT_NEAR(centre().x, it.low.x, 0.1) << it.zoom;
    EXPECT_NEAR(centre().y, it.low.y, 0.1) << it.zoom;
    camera->hold_at({9000, 9000});
    EXPECT_NEAR(centre().x, it.high.x, 0.1) << it.zoom;
    EXPECT_NEAR(centre().y, it.high.y, 0.1) << it.zoom;
  }
}

TEST_F(BattleCameraTest, comes_gently_to_rest_at_the_worlds_end) {
  mobile = {2900, 480};
  camera->hand_back_to(at_mobile());
  double speed = 0, hardest = 0;
  for (int i = 0; i < 120; ++i) {
    const float before = centre().x;
    stage.advance(1 / 60.0);
    // The greatest loss of speed from one frame to the next, in px per frame. A camera that ran
    // into the limit at full speed would lose it all at once.
    hardest = std::max(hardest, speed - (centre().x - before));
    speed = centre().x - before;
  }
  EXPECT_NEAR(centre().x, 2412, 1);
  EXPECT_LT(hardest, 15);
}

// The shot at -3000 is beyond the world's upper limit, so the view's top stops at -612. For the
// mobile at 480 to stay above 700 on the glass, 1092 px must fit there, which needs a zoom below
// about 0.64.
TEST_F(BattleCameraTest, keeps_the_ground_below_a_high_shot_in_sight) {
  shoot({1400, 300});
  stage.advance(3);
  EXPECT_NEAR(camera->view().zoom, 1, 0.01);
  shot = {1400, -3000};
  stage.advance(3);
  const double top = camera->view().in_world({640, 0}, {1280, 720}).y;
  EXPECT_NEAR(top, -612, 1);
  EXPECT_LT(camera->view().on_glass(mobile, {1280, 720}).y, 700);
  shot.reset();
  stage.advance(3);
  EXPECT_NEAR(camera->view().zoom, 1, 0.01);
}

TEST_F(BattleCameraTest, keeps_the_ground_above_the_controls) {
  // The lowest 116 px lie under the controls, so the mobile must stay above 604 on the glass while
  // the shot stays below its top.
  camera->covered_by([] { return Edges(0, 0, 0, 116); });
  mobile.y = 600;
  for (const double height : {300, 100, -100, -300, -600}) {
    shoot({1400, height});
    stage.advance(3);
    EXPECT_LT(camera->view().on_glass(mobile, {1280, 720}).y, 720 - 116) << height;
    EXPECT_GT(camera->view().on_glass(*shot, {1280, 720}).y, 0) << height;
  }
}

// Toggling returns whether the overview is on now. Leaving it restores 1.2 as it was, but raises
// 0.7 and 0.62 to 0.85.
TEST_F(BattleCameraTest, remembers_the_zoom_before_the_overview) {
  struct Case {
    double before, after;
  };
  for (const Case& it : {Case{1.2, 1.2}, Case{0.7, 0.85}, Case{0.62, 0.85}}) {
    camera->set_user_zoom(it.before);
    EXPECT_TRUE(camera->toggle_panoramic_overview());
    EXPECT_NEAR(camera->view().zoom, 0.438, 1e-3);
    EXPECT_FALSE(camera->toggle_panoramic_overview());
    EXPECT_NEAR(camera->view().zoom, it.after, 1e-6) << it.before;
  }
  // Zooming out past the limit of 0.438 is itself a way into the overview.
  camera->set_user_zoom(0.3);
  EXPECT_TRUE(camera->is_in_panoramic_overview());
  EXPECT_NEAR(camera->user_zoom_scale(), 0.438, 1e-3);
}

TEST_F(BattleCameraTest, is_back_at_its_mobile_at_once_after_the_overview) {
  mobile = {2300, 480};  // the overview's centre can't be there
  camera->toggle_panoramic_overview();
  stage.advance(0.5);
  camera->toggle_panoramic_overview();
  EXPECT_EQ(centre(), mobile);
}

TEST_F(BattleCameraTest, follows_one_finger_and_stays_there) {
  stage.press({600, 300});
  // Too short to count as a drag yet. Its 3 px aren't lost: with the next 97 the view moves by
  // 100.
  stage.drag({-3, 0});
  stage.advance(0.1);
  EXPECT_EQ(centre(), mobile);
  stage.drag({-97, 0});
  stage.advance(0.1);
  stage.release();
  stage.advance(1);
  EXPECT_NEAR(centre().x, mobile.x + 100, 0.5);
  EXPECT_TRUE(camera->has_manual_pan_lock());
  camera->focus_on_character(at_mobile());
  EXPECT_EQ(centre(), mobile);
  stage.advance(1);
  EXPECT_EQ(centre(), mobile);
}

// The fingers go from 200 to 300 px apart, hence 1.5. Their middle stays at 600, while the finger
// that remains is at 750; without a new start for the pan the view would jump by that difference.
TEST_F(BattleCameraTest, zooms_by_two_fingers_without_a_jump_when_one_leaves) {
  stage.press({500, 300}, 1);
  stage.press({700, 300}, 2);
  stage.advance(0.1);
  stage.drag({-50, 0}, 1);
  stage.drag({50, 0}, 2);
  stage.advance(1);
  EXPECT_NEAR(camera->view().zoom, 1.5, 0.01);
  const Vec before = centre();
  stage.release(1);
  stage.advance(0.5);
  EXPECT_NEAR(centre().x, before.x, 0.5);
}

// A shot takes the view away from a finger that is already down, and that finger doesn't get it
// back when the shot ends.
TEST_F(BattleCameraTest, a_finger_from_before_a_shot_moves_nothing_after_it) {
  stage.press({600, 300});
  stage.advance(0.1);
  shoot({1500, 400});
  stage.drag({-200, 0});
  stage.advance(2);
  EXPECT_NEAR(centre().x, 1500, 1);
  shot.reset();
  stage.drag({-200, 0});
  stage.advance(3);
  EXPECT_NEAR(centre().x, mobile.x, 1);  // whose turn it is
  EXPECT_FALSE(camera->is_tracking_projectile());
}

// The camera ends its slow motion by setting the speed to 1, which it may do only while the speed
// is still its own 0.38. A second impact must not overwrite the foreign 0.2 either.
TEST_F(BattleCameraTest, gives_back_only_its_own_slow_motion) {
  camera->trigger_cinematic_impact({1600, 500}, true);
  stage.advance(0.1);
  EXPECT_EQ(stage.speed, 0.38);
  stage.advance(0.2);
  EXPECT_EQ(stage.speed, 1);

  camera->trigger_cinematic_impact({1600, 500}, true);
  stage.advance(0.1);
  stage.speed = 0.2;  // the last kill has its own
  camera->trigger_cinematic_impact({1600, 500}, true);
  stage.advance(0.5);
  EXPECT_EQ(stage.speed, 0.2);
}

// Two shakes of 30 don't simply add up to 60. At the end the centre must be exactly the mobile's,
// with no remainder.
TEST_F(BattleCameraTest, shakes_and_comes_to_rest) {
  for (int i = 0; i < 2; ++i) camera->add_shake(30);
  double most = 0;
  for (int i = 0; i < 30; ++i) {
    stage.advance(1 / 60.0);
    most = std::max(most, double((centre() - mobile).length()));
  }
  EXPECT_GT(most, 10);
  EXPECT_LT(most, 50);
  stage.advance(3);
  EXPECT_EQ(centre(), mobile);
}
