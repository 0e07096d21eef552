/*
 * Runs Screens frame by frame and checks when one scene gives way to the next: behind the curtain,
 * after loading, and while other changes are asked for. Root owns the Screens and hands it two
 * functions, one that loads and one that makes a Shown. Both go through the fixture, so a test
 * sets loading, when_made or when_entered beforehand and reads made, left and taps afterwards.
 */
#include "kit/screens.h"

#include <gmock/gmock.h>

#include "engine/canvas/composer.h"
#include "engine/tree/show.h"
#include "kit/buttons.h"

using enum Scene;

namespace {

constexpr Seconds FRAME = 1.0 / 60;

// All screens are alike: a button that counts its taps. The test notes which are made and left.
struct ScreensTest : testing::Test {
  struct Shown : Widget {
    ScreensTest& test;
    Scene scene;
    Shown(ScreensTest& test, Scene scene) : test(test), scene(scene) {}
    void entered() override {
      // Emptied before it is called, so it acts once, even if it leads to another screen being
      // entered.
      if (const auto act = std::exchange(test.when_entered, nullptr)) act();
    }
    void leaving() override { test.left.push_back(scene); }
    Part picture() override {
      return button(BLUE, "TOQUE", [this] { ++test.taps; });
    }
  };
  struct Root : Widget {
    ScreensTest& test;
    Own<Screens> screens;
    explicit Root(ScreensTest& test)
        : test(test),
          screens(
              [this](Scene) { return load(); },
              [&test](Scene scene) {
                test.made.push_back(scene);
                if (const auto act = std::exchange(test.when_made, nullptr)) act();
                return screen<Shown>(test, scene);
              }) {}
    Task load() { co_await seconds(test.loading, REAL); }
    Part picture() override { return screens; }
  };

  Stage stage;
  Seconds loading = 0;  // how long each screen takes
  int taps = 0;
  std::vector<Scene> made, left;
  std::function<void()> when_made, when_entered;
  // Declared after the members that its screens write to, so these are still there while it is
  // destroyed.
  Own<Root> root{*this};
  Screens& screens = *root->screens;

  void SetUp() override {
    stage.shows([this] { return Part(root); });
    // A time of 0 changes at once, without a curtain. This puts MAIN_MENU first in made.
    screens.change_scene_smooth(MAIN_MENU, 0);
    stage.advance(FRAME);
  }
  void tap() { stage.press("TOQUE"), stage.release(); }
  void play(int frames) {
    for (int i = 0; i < frames; ++i) stage.advance(FRAME);
  }
};

TEST_F(ScreensTest, change_behind_the_curtain_which_lets_no_touch_through) {
  screens.change_scene_smooth(LOBBY_ROOM);
  // After 2 frames the curtain is falling over the old screen, after 8 it is lifting from the new
  // one, and after 20 it is gone. Both screens have the same button, so a tap let through at
  // either moment would count.
  play(2);
  tap();
  EXPECT_EQ(screens.scene(), MAIN_MENU);
  play(6);
  tap();
  EXPECT_EQ(screens.scene(), LOBBY_ROOM);
  EXPECT_THAT(left, testing::ElementsAre(MAIN_MENU));
  EXPECT_EQ(taps, 0);
  play(12);
  tap();
  EXPECT_EQ(taps, 1);
}

TEST_F(ScreensTest, draw_their_first_frame_before_the_curtain_lifts) {
  inside::Composer composer(inside::palette_of(stage));
  const auto corners = [&] {
    composer.compose(inside::show(stage, FRAME), 1280, 720);
    return composer.corners.size();
  };
  const size_t seen = corners();
  screens.change_scene_smooth(LOBBY_ROOM);
  while (left.empty()) corners();
  // The loop stops at the frame in which the old screen is left. That frame must already hold the
  // new screen besides the curtain, and so more corners than a screen alone.
  EXPECT_GT(composer.corners.size(), seen);  // the curtain, too
}

TEST_F(ScreensTest, wait_for_the_next_one_to_load_but_not_for_ever) {
  // 1 s is 60 frames: the menu is still there after 55, and the lobby has come after 65.
  loading = 1;
  screens.change_scene_smooth(LOBBY_ROOM);
  play(55);
  EXPECT_EQ(screens.scene(), MAIN_MENU);
  play(10);
  EXPECT_EQ(screens.scene(), LOBBY_ROOM);
  play(20);
  loading = 1000;
  screens.change_scene_smooth(BATTLE_ARENA);
  // 200 frames are 3.3 s, far less than the 1000 s of loading: the change goes ahead without it.
  play(200);
  EXPECT_EQ(screens.scene(), BATTLE_ARENA);
}

TEST_F(ScreensTest, the_change_that_began_first_wins_until_its_screen_is_there) {
  screens.change_scene_smooth(LOBBY_ROOM);
  play(2);
  // Comes while the first change is under way and is dropped. The same wish counts once the lobby
  // is entered, which is why made holds BATTLE_ARENA once.
  screens.change_scene_smooth(BATTLE_ARENA);
  when_entered = [this] { screens.change_scene_smooth(BATTLE_ARENA); };
  play(5);
  EXPECT_EQ(screens.scene(), LOBBY_ROOM);
  play(20);
  EXPECT_EQ(screens.scene(), BATTLE_ARENA);
  EXPECT_THAT(made, testing::ElementsAre(MAIN_MENU, LOBBY_ROOM, BATTLE_ARENA));
}

TEST_F(ScreensTest, a_direct_return_is_undone_by_no_change_under_way) {
  for (const int frames : {1, 4, 8, 12}) {  // while the curtain falls, and while it lifts
    screens.change_scene_smooth(BATTLE_ARENA);
    play(frames);
    screens.change_scene_smooth(MAIN_MENU, 0);
    EXPECT_EQ(screens.scene(), MAIN_MENU);
    play(1);
    // The screens share this counter, and earlier rounds have added to it.
    taps = 0;
    tap();
    EXPECT_EQ(taps, 1) << frames;
    // Time enough for the older change to come through after all, if it were still alive.
    play(30);
    EXPECT_EQ(screens.scene(), MAIN_MENU) << frames;
  }
}

TEST_F(ScreensTest, a_screen_may_send_the_player_elsewhere_while_it_is_made) {
  // Asked for in the middle of making BATTLE_ARENA, and it wins over that screen.
  when_made = [this] { screens.change_scene_smooth(MAIN_MENU, 0); };
  screens.change_scene_smooth(BATTLE_ARENA);
  play(30);
  EXPECT_EQ(screens.scene(), MAIN_MENU);
  EXPECT_TRUE(stage.sees("TOQUE"));
  when_made = [this] { screens.change_scene_smooth(LOBBY_ROOM); };
  screens.change_scene_smooth(BATTLE_ARENA);
  // Long enough for two changes, as the one asked for in the making may follow the first.
  play(60);
  EXPECT_EQ(screens.scene(), LOBBY_ROOM);
}

}  // namespace
