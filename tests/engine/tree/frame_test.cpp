/*
 * Shows pictures on a stage and checks the frames that result: the order of their pieces, the
 * tints, clips and shaders these inherit, and how much work a frame costs. In the Shown tests a
 * function describes the picture, and each call of frame() lets a sixtieth of a second pass unless
 * told otherwise. Counters inside the theatre tell whether a picture was asked for or something
 * painted, so the tests about saving work compare a counter before and after. The camera's test
 * compares its own reckoning with the place a part really gets.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/tree/show.h"
#include "engine/tree/theatre.h"

namespace {

using inside::Frame;
using inside::Piece;

Part box(float size, Place place = {}) {  // which is known by its size
  place.least = size;
  return part(Box{}, place);
}

struct Shown : testing::Test {
  Stage stage;
  const Frame& frame(Seconds passed = 1 / 60.0) { return inside::show(stage, passed); }
  // Replaces the stage's picture and shows it at once. The frame comes back by reference, so it
  // isn't a copy to compare a later one with.
  const Frame& frame_of(std::function<Part()> picture) {
    stage.shows(std::move(picture));
    return frame();
  }
  std::vector<float> sizes() {
    std::vector<float> sizes;
    for (const Piece& it : frame().pieces) sizes.push_back(it.size.x);
    return sizes;
  }
  long asked() const { return inside::Backstage::theatre(stage).asked; }
};

TEST_F(Shown, is_sorted_by_layer_then_by_the_sum_of_orders_then_as_the_picture_says) {
  frame_of([] {
    return part(
        {},
        box(1, {.layer = 1}),
        box(2, {.order = 2}),
        part({.order = 3}, box(3, {.order = -2}), box(4, {.layer = 1, .order = -4})),
        box(5),
        part(Box{}, {.least = 9}, box(6), box(7, {.behind = true}), box(8)));
  });
  // In layer 0, box 3 has 3 - 2 = 1 and so comes before box 2 with its 2. Box 7 lies behind its
  // parent 9, directly before it. In layer 1, box 4 has 3 - 4 = -1 and precedes box 1 with 0.
  EXPECT_EQ(sizes(), (std::vector<float>{5, 7, 9, 6, 8, 3, 2, 4, 1}));
}

TEST_F(Shown, each_new_explosion_bursts_though_it_takes_an_old_ones_place) {
  int explosion = 1;
  const auto any_flies = [&](Seconds passed) {
    stage.advance(passed);
    return std::ranges::any_of(parts_seen(inside::Backstage::theatre(stage)), [](const auto& it) {
      return it.node->look && it.node->shown->swarm->burning();
    });
  };
  frame_of([&] {
    const Particles burst = {.amount = 5, .life = 0.2, .burst = 1, .again = false};
    // The identity comes from the number. A new number must start a new burst, though the part
    // stands at the same place in the picture as the one that has burnt out.
    return part(burst, {.least = 10}, who(explosion));
  });
  EXPECT_TRUE(any_flies(0.1));
  EXPECT_FALSE(any_flies(0.2));
  explosion = 2;
  EXPECT_TRUE(any_flies(0.1));
}

TEST_F(Shown, hands_tints_clips_and_shaders_down_as_far_as_they_reach) {
  const Frame& frame = frame_of([] {
    return part(
        {.alpha = 0.5, .tint = {0x808080}},
        part(
            Box{},
            {.at = {10, 10},
             .least = {100, 100},
             .across = BEGIN,
             .down = BEGIN,
             .clips = true,
             .own_tint = BLACK,
             .shader = "hit_flash",
             .values = {1}},
            part(Box{}, {.at = {60, 0}, .least = 90, .across = BEGIN, .clips = true}, box(5))));
  });
  ASSERT_EQ(frame.pieces.size(), 3u);
  const Piece &outer = frame.pieces[0], &inner = frame.pieces[1], &innermost = frame.pieces[2];
  // The outer box's own tint replaces the grey for itself alone, and its shader isn't handed on
  // either, while the alpha of 0.5 reaches both.
  EXPECT_EQ(outer.tint, Colour(BLACK, 0.5));
  EXPECT_EQ(inner.tint, Colour(0x808080, 0.5));
  EXPECT_STREQ(outer.shader, "hit_flash");
  EXPECT_EQ(inner.shader, nullptr);
  // A part that clips doesn't clip itself, only its content.
  EXPECT_EQ(outer.clip, -1);
  EXPECT_EQ(frame.clips[size_t(inner.clip)].box(), Rect(10, 10, 100, 100));
  // Both clips together: the outer one spans 10 to 110, the inner one 70 to 160 across and 15 to
  // 105 down, which leaves 40 × 90.
  EXPECT_EQ(frame.clips[size_t(innermost.clip)].box(), Rect(70, 15, 40, 90));
}

TEST_F(Shown, stays_the_same_and_asks_nothing_while_nothing_happens) {
  struct Clock : Widget {
    bool shows_time = false;
    int beats = 0;
    Task beat() {
      for (;;) co_await seconds(1), ++beats;
    }
    Part picture() override {
      return part(Text{shows_time ? format_text("{:.2}", now()) : std::to_string(beats)}, {});
    }
  };
  Own<Clock> clock;
  bool has_smoke = false;
  stage.shows(
      [&] { return part({}, clock, has_smoke ? Part(Particles{.life = 0.2, .again = false}) : Part()); });
  frame(), frame();
  const auto changes = [&](int frames) {
    const long before = asked();
    const uint64_t number = inside::Backstage::theatre(stage).frame.number;
    for (int i = 0; i < frames; ++i) frame();
    // Showing once more with no time passed gives the latest frame's number without moving
    // anything.
    return std::pair(asked() > before, inside::show(stage, 0).number > number);
  };
  using Changes = std::pair<bool, bool>;  // whether a picture was asked, and whether the frame is a new one
  EXPECT_EQ(changes(30), Changes(false, false));
  clock->beat();
  frame();
  // One frame and these 30 make about 0.52 s, so the beat after 1 s is still to come; the next 40
  // pass it.
  EXPECT_EQ(changes(30), Changes(false, false));
  EXPECT_EQ(changes(40), Changes(true, true));
  clock->shows_time = true;
  // A plain field changes unnoticed. The press has the pictures asked again, and from then on the
  // clock is asked anew because its picture read now().
  stage.press(Vec{5, 5}), stage.release();
  EXPECT_EQ(changes(10), Changes(true, true));
  clock->shows_time = false;
  frame();
  EXPECT_EQ(changes(2), Changes(false, false));
  stage.shows([&] { return part({.at = {stage.between_steps(), 0}}, clock); });
  stage.speed = 0.25;
  frame();
  EXPECT_EQ(changes(3), Changes(true, true)) << "it glides, although no step was taken";
  stage.speed = 1;
  stage.shows(
      [&] { return part({}, clock, has_smoke ? Part(Particles{.life = 0.2, .again = false}) : Part()); });
  frame(), frame();
  has_smoke = true;
  stage.press(Vec{5, 5}), stage.release();
  frame();
  // Particles move without their picture being asked, so the frames are new although the counter
  // stands still.
  EXPECT_EQ(changes(5), Changes(false, true));
  // This second outlasts the particles' 0.2 s, after which the frame may rest again.
  frame(1);
  EXPECT_EQ(changes(5).second, false);
  stage.resize({1600, 720});
  EXPECT_EQ(changes(1), Changes(true, true));
}

TEST_F(Shown, paints_only_what_looks_different) {
  struct Button {
    int number;
    void paint(Painter p) const { p.draw(Text{format_text("{} {}", number, p.held() ? "held" : "free")}); }
  };
  int number = 0;
  const auto painted = [&] { return inside::Backstage::theatre(stage).painted; };
  stage.shows([&] {
    return part({}, part(Button{1}, {}), part(Button{number}, {.at = {number, 0}}, on_tap([] {})), box(5));
  });
  EXPECT_TRUE(stage.sees("0 free"));
  long before = painted();
  number = 7;
  EXPECT_TRUE(stage.sees("7 free"));
  // The first button and the box look as before; only the button with the new number is painted
  // again.
  EXPECT_EQ(painted(), before + 1);
  before = painted();
  stage.press("7 free");
  EXPECT_TRUE(stage.sees("7 held"));
  stage.release();
  EXPECT_TRUE(stage.sees("7 free"));
  // One painting for being held and one for being let go, as paint() asks p.held().
  EXPECT_EQ(painted(), before + 2);
}

TEST(Camera, looks_at_the_world_and_finds_the_way_back) {
  const Vec glass = {1280, 720};
  const Camera camera = {.centre = {300, 200}, .zoom = 2, .turn = PI / 6};
  EXPECT_EQ(camera.on_glass({300, 200}, glass), Vec(640, 360));
  const Vec there = camera.on_glass({350, 120}, glass), back = camera.in_world(there, glass);
  EXPECT_NEAR(back.x, 350, 0.01);
  EXPECT_NEAR(back.y, 120, 0.01);

  Stage stage;
  Spot flag, star;
  stage.shows([&] {
    return part(
        {},
        part(camera.place(glass, 0.5), star = part({.at = {150, 100}, .lay = POINT})),
        part(camera.place(glass), flag = part({.at = {350, 120}, .lay = POINT})));
  });
  const Rect at = flag.on_glass();
  EXPECT_NEAR(at.x, there.x, 0.01);
  EXPECT_NEAR(at.y, there.y, 0.01);
  EXPECT_EQ(star.on_glass().centre(), glass * 0.5);  // half as far, for it follows half as much
}

}  // namespace
