/*
 * Lays out small pictures and compares the rectangles their parts get on the glass with numbers
 * worked out by hand. Most rules stand in a table: each entry builds its content in a box of
 * 200×100 and leaves a Spot for every part whose place matters. The tests after it cover what a
 * table can't, such as zoomed figures, taps and sizes that change. Several use pictures that read
 * their own layout through size() or on_glass(), so that a change made by the test must have
 * settled before the next answer, or come to rest if it never can.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/tree/theatre.h"

namespace {

Part box(Place place = {}) {
  return part(Box{}, place);
}
Part sized(float width, float height) {
  return box({.least = {width, height}});
}

// What a box of 200×100 on the glass makes of its content.
struct Arrangement {
  const char* what;
  // It fills the spots it is given, in the order of the places below. A spot whose part is hidden
  // must give an empty rectangle.
  std::function<Part(std::vector<Spot>&)> content;
  std::vector<Rect> places;
};
const Arrangement ARRANGEMENTS[] = {
    {"a part fills its room, one that names its size lies in the middle",
     [](auto& at) { return part({}, at[0] = box(), at[1] = sized(20, 10)); },
     {{0, 0, 200, 100}, {90, 45, 20, 10}}},
    {"sides, edges and offsets",
     [](auto& at) {
       // The insides leave 200 - 10 - 30 = 160 by 100 - 20 - 40 = 40, starting at 10, 20. The
       // small box ends at the right edge 170, moved by 1: 170 - 5 + 1 = 166.
       return part(
           {.inside = {10, 20, 30, 40}},
           at[0] = box(),
           at[1] = box({.at = {1, 2}, .least = 5, .across = END, .down = BEGIN}),
           at[2] = box({.least = {5, 0}, .across = WHOLE, .down = END}));
     },
     {{10, 20, 160, 40}, {166, 22, 5, 5}, {10, 60, 160, 0}}},
    {"a row gives each what it needs, and all of its height",
     [](auto& at) {
       // The second box names a height, so it lies in the middle of the row's 100 instead of
       // filling them.
       return part({.lay = ROW, .gap = 5}, at[0] = box({.least = {30, 0}}), at[1] = sized(20, 10));
     },
     {{0, 0, 30, 100}, {35, 45, 20, 10}}},
    {"a row packs its content",
     [](auto& at) {
       // The content takes 30 + 10 + 20 = 60, so it starts at (200 - 60) / 2 = 70.
       return part({.lay = ROW, .gap = 10, .pack = CENTRE}, at[0] = sized(30, 10), at[1] = sized(20, 10));
     },
     {{70, 45, 30, 10}, {110, 45, 20, 10}}},
    {"a row in the middle is as wide as its content and the gaps between",
     [](auto& at) {
       return part({}, at[0] = part({.across = CENTRE, .lay = ROW, .gap = 10}, sized(30, 10), sized(20, 10)));
     },
     {{70, 0, 60, 100}}},
    {"neighbours share by their ratio what the others leave",
     [](auto& at) {
       // Two gaps and the box without a share take 60, which leaves 140 for 1 + 3 parts: 35 and
       // 105. The least width of 20 is no extra, only a lower bound that 35 already meets.
       return part(
           {.lay = ROW, .gap = 10},
           at[0] = box({.least = {20, 0}, .share = 1}),
           at[1] = box({.least = {40, 0}}),
           at[2] = box({.share = 3}));
     },
     {{0, 0, 35, 100}, {45, 0, 40, 100}, {95, 0, 105, 100}}},
    {"a part that needs more than its share gets it, and the others divide the rest",
     [](auto& at) {
       // An even share would be 33.3, too little for the first. It gets its 60, and the remaining
       // 40 are divided into 20 and 20.
       return part(
           {.lay = COLUMN},
           at[0] = box({.least = {0, 60}, .share = 1}),
           at[1] = box({.share = 1}),
           at[2] = box({.share = 1}));
     },
     {{0, 0, 200, 60}, {0, 60, 200, 20}, {0, 80, 200, 20}}},
    {"what is hidden takes no room and no gap, nothing neither",
     [](auto& at) {
       // The last box lies at 10 + 10 = 20, after one gap and not three.
       return part(
           {.lay = COLUMN, .gap = 10},
           at[0] = sized(10, 10),
           at[1] = box({.least = 30, .visible = false}),
           Part(),
           at[2] = sized(10, 10));
     },
     {{95, 0, 10, 10}, {}, {95, 20, 10, 10}}},
    {"an empty text keeps its height",
     [](auto& at) {
       return part({.lay = COLUMN}, at[0] = part(Text{}, {.least = {0, 15}}), at[1] = sized(10, 10));
     },
     {{0, 0, 200, 15}, {95, 15, 10, 10}}},
    {"a text that wraps takes what a row has left",
     [](auto& at) {
       // The text isn't given its width on a single line but the 200 - 50 = 150 that remain.
       const Text words = {.text = "Um texto que não cabe numa só linha deste lugar", .lines = 9};
       return part({.lay = ROW}, at[0] = box({.least = {50, 0}}), at[1] = part(words, {}));
     },
     {{0, 0, 50, 100}, {50, 0, 150, 100}}},
    {"a grid has equal columns, and rows as high as their highest",
     [](auto& at) {
       // A column is (200 - 10) / 2 = 95 wide. The first row is 30 high, so its box of 10 lies in
       // the middle at 10, and the second row starts at 30 + 10 = 40.
       return part(
           {.lay = GRID, .columns = 2, .gap = 10},
           at[0] = box({.least = {0, 10}}),
           at[1] = box({.least = {0, 30}}),
           at[2] = box({.least = {0, 20}}));
     },
     {{0, 10, 95, 10}, {105, 0, 95, 30}, {0, 40, 95, 20}}},
    {"a list's parts lie directly in what it lies in",
     [](auto& at) {
       // The gap of 5 also applies between the list's parts and to the box after it, as if they
       // stood in the row one by one.
       return part(
           {.lay = ROW, .gap = 5},
           each(2, [&](int i) { return at[size_t(i)] = box({.least = {10, 0}}); }),
           at[2] = box({.least = {10, 0}}));
     },
     {{0, 0, 10, 100}, {15, 0, 10, 100}, {30, 0, 10, 100}}},
    {"content pushes its size up through everything that names none",
     [](auto& at) {
       // The wider box needs 30 and the insides add 5 on both sides, so the part gets 40 though it
       // names no width. The sharing box takes the other 160.
       return part(
           {.lay = ROW},
           at[0] = part({.inside = 5}, part({.lay = COLUMN, .gap = 4}, sized(30, 10), sized(20, 10))),
           at[1] = box({.share = 1}));
     },
     {{0, 0, 40, 100}, {40, 0, 160, 100}}},
    {"what lies around a point has it in its middle, unless a side is named",
     [](auto& at) {
       // With its sides named, the second box ends at the point across and begins at it downwards:
       // 100 - 10 = 90 and 50. A point within a point has no size, whatever its content.
       return part(
           {.at = {100, 50}, .lay = POINT},
           at[0] = sized(20, 10),
           at[1] = box({.least = 10, .across = END, .down = BEGIN}),
           at[2] = part({.lay = POINT}, sized(4, 4)));
     },
     {{90, 45, 20, 10}, {90, 50, 10, 10}, {100, 50, 0, 0}}},
    {"turned and scaled about its pivot",
     [](auto& at) {
       // Both boxes first lie at 80, 40. A quarter turn about the middle swaps width and height.
       // The other box is scaled about its lower left corner, so the left edge 80 and the lower
       // edge 60 stay: 60 - 2 × 20 = 20.
       return part(
           {},
           at[0] = box({.least = {40, 20}, .turn = PI / 2}),
           at[1] = box({.least = {40, 20}, .scale = {0.5, 2}, .pivot = {0, 1}}));
     },
     {{90, 30, 20, 40}, {80, 20, 20, 40}}},
};

TEST(Layout, gives_every_part_its_place) {
  for (const auto& [what, content, places] : ARRANGEMENTS) {
    SCOPED_TRACE(what);
    Stage stage;
    std::vector<Spot> spots(places.size());
    stage.shows([&] { return part({}, part(exactly({0, 0, 200, 100}), content(spots))); });
    stage.advance(0.01);
    for (size_t i = 0; i < places.size(); ++i) {
      const Rect is = spots[i].on_glass(), wanted = places[i];
      // Places are reckoned in floats, and the turn brings in a sine and cosine, hence a tolerance
      // instead of equality.
      EXPECT_THAT(
          (std::vector{is.x, is.y, is.w, is.h}),
          testing::Pointwise(testing::FloatNear(0.01f), {wanted.x, wanted.y, wanted.w, wanted.h}))
          << "part " << i;
    }
  }
}

TEST(Layout, figures_lie_around_a_point_and_grow_about_it) {
  Stage stage;
  Spot exact, around, deep;
  Camera camera = {.centre = {100, 100}, .zoom = 2};
  stage.shows([&] {
    return part(
        camera.place({1280, 720}),
        part(
            {.at = {150, 100}, .lay = POINT, .scale = 0.5},
            exact = part(Box{}, exactly({10, 10, 20, 20})),
            around = part(Box{}, {.least = 40}),
            part({.lay = POINT, .scale = 3}, deep = part(Box{}, {.least = 4}))));
  });
  stage.advance(0.01);
  EXPECT_EQ(exact.on_glass(), (Rect{750, 370, 20, 20}));
  EXPECT_EQ(around.on_glass(), (Rect{720, 340, 40, 40}));
  EXPECT_EQ(deep.on_glass(), (Rect{734, 354, 12, 12}));
}

TEST(Layout, what_names_its_size_keeps_it_in_the_middle_with_its_content) {
  Stage stage;
  Spot caption;
  int pressed = 0;
  stage.shows([&] {
    return part(
        {}, part(Box{}, {.least = {100, 40}}, on_tap([&] { ++pressed; }), caption = part(Text{"OK"}, {})));
  });
  // The press goes to the text, which has no tap of its own; the box around it must receive it.
  stage.press("OK");
  stage.release();
  EXPECT_EQ(pressed, 1);
  EXPECT_EQ(caption.on_glass(), (Rect{590, 340, 100, 40}));
}

TEST(Layout, knows_a_wrapped_texts_height_once_its_width_is_settled) {
  Stage stage;
  Spot text, below;
  double width = 400;
  Text words = {.text = "Um texto comprido que precisa de várias linhas quando fica estreito", .lines = 9};
  stage.shows([&] {
    return part(
        {.lay = COLUMN, .pack = BEGIN},
        part({.least = {width, 0}, .across = BEGIN, .lay = COLUMN}, text = part(words, {})),
        below = part(Box{}, {.least = {0, 10}}));
  });
  const float wide = text.on_glass().h;
  // Only the variable changes. The next question for a place must lay the picture out again,
  // without a step of time in between.
  width = 100;
  EXPECT_GT(text.on_glass().h, 3 * wide);
  EXPECT_EQ(below.on_glass().y, text.on_glass().h);
  words.text = "Curto";
  // The wide text has a whole number of lines. Dividing its height by that number must give the
  // height of the short one, which has a single line.
  EXPECT_EQ(text.on_glass().h, wide / std::round(wide / text.on_glass().h));
  EXPECT_EQ(below.on_glass().y, text.on_glass().h);
}

// A picture that answers its own question wrongly is asked again before anybody sees it.
TEST(Layout, shows_nothing_in_a_wrong_place_for_a_frame) {
  struct Half : Widget {
    Spot inner;
    Part picture() override {
      // The size is known only after a layout, so the first answer rests on an old one and must be
      // corrected. The follower depends on that in turn, as its picture is asked before the
      // half's.
      return inner = part(Box{}, {.least = size() * 0.5, .across = BEGIN, .down = BEGIN});
    }
  };
  Stage stage;
  Own<Half> half;
  Spot follower;
  double width = 400;
  stage.shows([&] {
    const Rect at = half->inner.on_glass();
    return part(
        {},
        follower = part(Box{}, exactly({at.x, at.y + at.h, at.w, 1})),
        part({.least = {width, 100}, .across = BEGIN, .down = BEGIN}, half));
  });
  EXPECT_EQ(follower.on_glass(), Rect(0, 50, 200, 1));
  width = 600;
  EXPECT_EQ(follower.on_glass(), Rect(0, 50, 300, 1));
  EXPECT_EQ(half->size(), Vec(600, 100));
  stage.resize({800, 600});
  EXPECT_EQ(stage.glass(), Vec(800, 600));
}

// Also for those in a list that has moved, and without being a frame late.
TEST(Layout, lets_a_picture_ask_for_its_own_parts) {
  Stage stage;
  int lines = 0;
  Spot newest;
  stage.shows([&] {
    const Rect at = newest.on_glass();
    return part(
        {},
        part(
            {.least = {300, 100}, .across = BEGIN, .down = BEGIN, .lay = COLUMN},
            scrolls(NEWEST),
            each(std::views::iota(1, lines), [](int) { return sized(300, 30); }),
            newest = sized(300, 30)),
        part(Box{}, exactly({310, at.y, 10, at.h})));
  });
  for (const auto& [count, y] : {std::pair(10, 70.f), {2, 30.f}, {20, 70.f}}) {
    lines = count;
    stage.advance(0.01);
    // The marker is the last part of the picture and so the last one laid out. It is read right
    // after one step, when it must already match the newest line.
    const inside::SeenPart& marker = parts_laid_out(inside::Backstage::theatre(stage)).back();
    EXPECT_EQ(inside::box_of(marker.place, marker.node->size), Rect(310, y, 10, 30));
  }
}

TEST(Layout, comes_to_rest_when_a_picture_contradicts_itself) {
  struct Restless : Widget {
    // Either answer leads to the other: a width of 100 asks for 10, and 10 asks for 100. The
    // layout has to give up at some point instead of asking forever.
    Part picture() override { return part(Box{}, {.least = {size().x > 50 ? 10 : 100, 10}}); }
  };
  Stage stage;
  Own<Restless> restless;
  stage.shows([&] { return part({.lay = ROW}, restless); });
  stage.advance(0.1);
  EXPECT_TRUE(restless->seen());
}

}  // namespace
