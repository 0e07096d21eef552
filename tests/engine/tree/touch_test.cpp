// Fingers, mice and keys: who gets a press, who keeps it, and how it ends.
#include <gtest/gtest.h>

#include <numeric>

#include "engine/controls.h"
#include "engine/tree/theatre.h"

namespace {

// Writes what the painter knows of touches into the text, so that a test can ask the stage whether
// it sees "fire held". The words come in a fixed order: held, pointed, off.
struct Face {  // paints how it's touched
  std::string name = {};
  void paint(Painter p) const {
    std::string all = name;
    if (p.held()) all += " held";
    if (p.pointed_at()) all += " pointed";
    if (!p.enabled()) all += " off";
    p.draw(Text{.text = all});
  }
};

struct Touching : testing::Test {
  Stage stage;
  std::string log;
  std::vector<Hold> holds;

  // Keeps the pointer and not a copy of the text, so what has to outlive the callback, as a
  // literal does. The log shows both the order and the number of calls.
  auto note(const char* what) {
    return [this, what] { log += what; };
  }
  // Copies the hold out of the reaction, so that a test can still ask it how it ended after the
  // part or its widget is gone.
  auto keep() {
    return [this](Hold hold) { holds.push_back(hold); };
  }
  // Takes turn, scale and pivot from place and ignores its other fields, as room settles the
  // position and size. The name is also what a tap adds to the log, so a space at its end keeps
  // two taps apart.
  Part button(const char* name, Rect room, Place place = {}) {
    Place whole = exactly(room);
    whole.turn = place.turn, whole.scale = place.scale, whole.pivot = place.pivot;
    return part(Face{name}, whole, on_tap(note(name)));
  }
  void tap(Vec at) { stage.press(at), stage.release(); }
};

struct Cushion : Face {  // gives way
  double sinks() const { return 4; }
};

TEST_F(Touching, what_lies_on_a_held_key_goes_down_with_it) {
  stage.shows([&] {
    return part(
        {},
        part(
            Cushion{{"key"}},
            exactly({0, 0, 100, 100}),
            on_tap([] {}),
            part(
                Cushion{{"badge"}}, exactly({10, 10, 40, 40}), part(Face{"text"}, exactly({0, 0, 20, 20})))));
  });
  const auto y_of = [&](const char* text) {
    return part_that_says(inside::Backstage::theatre(stage), text)->place.origin.y;
  };
  // The key's own origin stays at 0, while its content sinks by 4: the badge goes from 10 to 14,
  // and the text at its corner with it. Had the badge sunk as well, the text would be at 18.
  stage.press("key");
  EXPECT_EQ(y_of("key"), 0);
  EXPECT_EQ(y_of("badge"), 14);
  EXPECT_EQ(y_of("text"), 14);  // the badge itself isn't held
  EXPECT_FALSE(stage.sees("badge held"));
  stage.release();
  EXPECT_EQ(y_of("text"), 10);
}

TEST_F(Touching, each_tap_that_does_something_is_told) {
  int taps = 0;
  stage.listen(stage.tapped, [&] { ++taps; });
  stage.shows([&] {
    return part(
        {},
        button("tap", {0, 0, 100, 100}),
        part(Face{"hold"}, exactly({200, 0, 100, 100}), on_press(keep())),
        part(Face{"none"}, exactly({400, 0, 100, 100})));
  });
  // The second part reacts to the press but has no on_tap, and the third has no reaction, so one
  // tap is told for three presses.
  for (const char* text : {"tap", "hold", "none"}) stage.press(text), stage.release();
  EXPECT_EQ(taps, 1);
}

TEST_F(Touching, two_thumbs_hold_two_parts_at_once) {
  stage.shows([&] {
    return part(
        {},
        part(Face{"angle"}, exactly({0, 0, 100, 100}), on_press(keep())),
        part(Face{"fire"}, exactly({200, 0, 100, 100}), on_press(keep())));
  });
  stage.press(Vec{50, 50}, 1);
  stage.press(Vec{250, 50}, 2);
  ASSERT_EQ(holds.size(), 2u);
  stage.drag({500, 10}, 1);  // far over the other one
  stage.release(2);
  EXPECT_TRUE(holds[0].on());
  EXPECT_FALSE(holds[1].on());
  // A hold counts from the corner of its part: 50 + 500 and 50 + 10 make (550, 60). share()
  // divides by the size of 100 and stops at 1, so 5.5 becomes 1 while 0.6 stays.
  EXPECT_EQ(holds[0].at(), (Vec{550, 60}));
  EXPECT_EQ(holds[0].share(), (Vec{1, 0.6}));
  EXPECT_TRUE(stage.sees("angle held"));
  EXPECT_FALSE(stage.sees("fire held"));
  stage.release(1);
  EXPECT_TRUE(holds[0].released());
  EXPECT_FALSE(stage.sees("held"));
}

TEST_F(Touching, a_finger_that_slides_off_a_button_taps_nothing_unless_it_comes_back) {
  stage.shows(
      [&] { return part({}, button("buy ", {0, 0, 100, 100}), button("other ", {100, 0, 100, 100})); });
  stage.press(Vec{50, 50});
  // 50 + 80 is 130, which lies on the other button. Neither hears a tap: the first has lost the
  // finger, and the second wasn't pressed.
  stage.drag({80, 0});
  stage.release();
  EXPECT_EQ(log, "");
  stage.press(Vec{50, 50});
  stage.drag({80, 0});
  stage.drag({-80, 0});
  stage.release();
  EXPECT_EQ(log, "buy ");
}

// A window's last key lies over others, and fades when it's tapped.
TEST_F(Touching, a_hasty_second_tap_misses_what_a_closing_window_uncovers) {
  enum { OPEN, FADES, GONE } window = OPEN;
  stage.shows([&] {
    return part(
        {},
        button("shop ", {0, 0, 100, 100}),
        button("menu ", {100, 0, 100, 100}),
        window == GONE ? Part()
                       : part(
                             {.ghost = window == FADES},
                             button("next ", {100, 0, 100, 100}),
                             button("close ", {0, 0, 100, 100})));
  });
  const Vec left = {50, 50}, right = {150, 50};
  // Clears the log first, then lets the window fade as soon as its closing key has been heard. A
  // fading window is a ghost, so the second tap would reach the shop below it, unless it comes too
  // soon.
  const auto tap_twice = [&](Vec at, Seconds apart) {
    log.clear();
    tap(at);
    if (log == "close ") window = FADES;
    stage.advance(apart);
    tap(at);
  };
  // The second of waiting keeps the last tap of one round from counting as the first of the next.
  const auto open_again = [&] { window = OPEN, stage.advance(1); };
  tap_twice(right, 0.1);
  EXPECT_EQ(log, "next next ") << "what stays takes both";
  tap_twice(left, 0.2);
  EXPECT_EQ(log, "close ");
  open_again();
  tap_twice(left, 0.5);
  EXPECT_EQ(log, "close shop ") << "late enough to be meant";
  open_again();
  tap(left);
  window = GONE;
  log.clear();
  // No time passes between these two taps, but they are 100 apart, so the menu button hears the
  // second one at once.
  tap(right);
  EXPECT_EQ(log, "menu ") << "elsewhere, it's no second tap";
}

TEST_F(Touching, what_hides_at_the_press_keeps_the_finger) {
  bool hidden = false;
  stage.shows([&] {
    return part(
        {},
        part(Face{"below"}, {}, on_tap(note("below")), on_press([&](Hold) { log += "pressed"; })),
        part(Face{"above"}, {.visible = !hidden}, on_press([&](Hold hold) {
               // The part hides itself from within its own press. It is still in the picture,
               // unlike one that has gone, so its hold stays on, follows the drag and ends as
               // released. What lies below hears neither press nor tap.
               hidden = true;
               holds.push_back(hold);
             })));
  });
  stage.press(Vec{600, 300});
  stage.advance(0.1);
  stage.drag({20, 0});
  EXPECT_TRUE(holds.at(0).on());
  EXPECT_EQ(holds[0].moved(), (Vec{20, 0}));
  stage.release();
  EXPECT_TRUE(holds[0].released());
  EXPECT_EQ(log, "");
}

TEST_F(Touching, a_popup_that_a_watcher_closes_still_shields_what_lies_below) {
  bool open = true;
  stage.shows([&] {
    return part(
        {},
        part(Face{"below"}, {}, on_tap(note("below"))),
        open ? part(Face{"popup"}, {}, on_tap(note("popup"))) : Part(),
        part({}, on_any_press([&](Hold) { open = false; })));
  });
  // The watcher takes the popup away during the press itself. The finger must not fall through to
  // the part below then, and the popup can't be tapped either, as it's gone by the release.
  tap({600, 300});
  EXPECT_EQ(log, "");
  // Pressed 300 away from the first tap, so that it can't be taken for a hasty second one in the
  // same place.
  tap({300, 300});
  EXPECT_EQ(log, "below");
}

TEST_F(Touching, every_hold_ends_exactly_once) {
  struct Screen : Widget {
    Touching& test;
    explicit Screen(Touching& test) : test(test) {}
    Part picture() override { return part(Face{"in a widget"}, {}, on_press(test.keep())); }
  };
  Maybe<Screen> screen;
  bool there = true, enabled = true;
  struct Case {
    const char* what;
    std::function<void()> end;
    bool released;
  };
  // The flag tells a hold that ended with its finger lifted from one that was cut short. If the
  // part goes and the finger lifts before the next frame, it still counts as cut short. The last
  // case presses at y 719, below the 600 that the widget covers, so it ends the old hold without
  // making a new one.
  const Case cases[] = {
      {"released", [&] { stage.release(); }, true},
      {"gone", [&] { there = false; }, false},
      {"gone, and lifted in the same frame", [&] { there = false, stage.release(); }, false},
      {"disabled", [&] { enabled = false; }, false},
      {"its widget dropped", [&] { screen.drop(); }, false},
      {"its widget replaced", [&] { screen.make(*this); }, false},
      {"in the background", [&] { stage.cancel_all(); }, false},
      {"pressed again without a release", [&] { stage.press(Vec{1, 719}); }, false}};
  stage.shows([&] {
    return part(
        {.enabled = enabled},
        !there ? Part() : part(exactly({0, 0, 1280, 600}), screen ? Part(screen) : Part()));
  });
  for (const Case& it : cases) {
    SCOPED_TRACE(it.what);
    there = enabled = true;
    screen.make(*this);
    holds.clear();
    stage.press(Vec{600, 300});
    ASSERT_EQ(holds.size(), 1u);
    EXPECT_TRUE(holds[0].on());
    it.end();
    stage.advance(0.02);
    EXPECT_FALSE(holds[0].on());
    EXPECT_EQ(holds[0].released(), it.released);
    // This late release must not turn a hold that was cut short into a released one. The wait
    // after it also separates the press from that of the next case, which comes in the same place.
    stage.release();
    stage.advance(0.4);
    EXPECT_EQ(holds[0].released(), it.released);
    EXPECT_EQ(holds.size(), 1u);
  }
}

TEST_F(Touching, watchers_see_all_presses_and_take_none) {
  stage.shows([&] {
    return part(
        {}, part(exactly({100, 100, 10, 10}), on_any_press(keep())), button("button", {0, 0, 50, 50}));
  });
  stage.press(Vec{20, 20});
  ASSERT_EQ(holds.size(), 1u);
  // The watcher begins at (100, 100) and is 10 wide, so the press at (20, 20) lies outside it. It
  // is told nevertheless, with a place of -80 counted from its own corner, and the button still
  // gets its tap.
  EXPECT_EQ(holds[0].at(), (Vec{-80, -80}));
  stage.drag({5, 0});
  EXPECT_EQ(holds[0].moved(), (Vec{5, 0}));
  stage.release();
  EXPECT_TRUE(holds[0].released());
  EXPECT_EQ(log, "button");
}

TEST_F(Touching, a_part_may_leave_its_press_to_what_lies_below) {
  stage.shows([&] {
    return part(
        {},
        part(Face{"lower"}, {}, on_press(keep())),
        part(Face{"upper"}, {}, on_tap(note("upper")), on_press([&](Hold hold) {
               holds.push_back(hold);
               hold.pass_on();
             })));
  });
  stage.press(Vec{600, 300});
  // The upper part stores its hold before passing it on, so it is the first in the list. Passing
  // on ends that hold without a release and makes a new one for the lower part; the upper one's
  // on_tap stays silent too.
  ASSERT_EQ(holds.size(), 2u);
  EXPECT_FALSE(holds[0].on());
  EXPECT_TRUE(holds[1].on());
  EXPECT_FALSE(stage.sees("upper held"));
  stage.release();
  EXPECT_FALSE(holds[0].released());
  EXPECT_TRUE(holds[1].released());
  EXPECT_EQ(log, "");
}

TEST_F(Touching, the_uppermost_part_that_stops_touches_has_them) {
  struct Case {
    const char* what;
    std::function<Part()> above;
    const char* heard;
  };
  // Each case lays one part over another that taps "below". An empty string means that nobody
  // hears the tap: solid and disabled parts stop it without reacting. With a scale of 0 across, a
  // part has no width left to be hit.
  const Case cases[] = {
      {"without reactions", [] { return part(Face{"x"}, {}); }, "below"},
      {"solid", [] { return part({.solid = true}); }, ""},
      {"disabled", [&] { return part({.enabled = false}, on_tap(note("above"))); }, ""},
      {"a ghost", [&] { return part({.ghost = true}, part({}, on_tap(note("above")))); }, "below"},
      {"hidden", [&] { return part({.visible = false}, on_tap(note("above"))); }, "below"},
      {"a watcher", [&] { return part({}, on_any_press([](Hold) {})); }, "below"},
      {"with a tip only", [&] { return part({}, tip("?")); }, "below"},
      {"flat", [&] { return part({.scale = {0, 1}}, on_tap(note("above"))); }, "below"},
      {"on a lower layer", [&] { return part({.order = -1}, on_tap(note("above"))); }, "below"},
      {"with a reaction", [&] { return part({}, on_tap(note("above"))); }, "above"}};
  for (const Case& it : cases) {
    log.clear();
    stage.shows([&] { return part({}, part({}, on_tap(note("below"))), it.above()); });
    tap({600, 300});
    EXPECT_EQ(log, it.heard) << it.what;
  }
}

TEST_F(Touching, parts_are_hit_where_they_are_seen) {
  stage.shows([&] {
    return part(
        {.at = {100, 50}, .scale = 2, .pivot = 0},
        button("grown", {10, 10, 20, 20}),
        button("turned", {100, 100, 100, 10}, {.turn = PI / 2, .pivot = 0}),
        button("mirrored", {300, 10, 20, 20}, {.scale = {-1, 1}, .pivot = 0}));
  });
  // The outer part maps a point to (100 + 2x, 50 + 2y), so "grown" covers x 120 to 160 and y 70 to
  // 110. "turned" hangs down from its corner, at x 280 to 300 and y 250 to 450, and "mirrored"
  // reaches left from 700 to 660. The points (310, 255) and (710, 80) would hit if turn and
  // mirroring were ignored.
  const std::pair<Vec, const char*> points[] = {
      {{125, 75}, "grown"},
      {{155, 105}, "grown"},
      {{165, 75}, ""},
      {{290, 400}, "turned"},
      {{310, 255}, ""},
      {{670, 80}, "mirrored"},
      {{710, 80}, ""}};
  for (const auto& [at, heard] : points) {
    log.clear();
    tap(at);
    EXPECT_EQ(log, heard) << at.x << ", " << at.y;
  }
  stage.press(Vec{290, 400});
  stage.release();
}

TEST_F(Touching, keys_press_the_topmost_enabled_part_that_wants_them) {
  bool enabled = true;
  stage.shows([&] {
    return part(
        {},
        part({}, key(KEY_BACK), on_tap(note("lower"))),
        part({.enabled = enabled}, key(KEY_BACK), on_tap(note("upper"))),
        part({.solid = true}),
        part(exactly({10, 10, 40, 40}), key(KEY_SPACE), on_press(keep())));
  });
  const auto strike = [&](Key key) { stage.press(key), stage.release(key); };
  // The solid part on top stops touches but not keys, so the upper part hears this one. Once that
  // is disabled, the key goes on to the lower part, whereas a finger would be stopped there.
  strike(KEY_BACK);
  enabled = false;
  strike(KEY_BACK);
  strike(KEY_ENTER);  // nobody's
  EXPECT_EQ(log, "upperlower");

  stage.point({20, 20});
  stage.press(KEY_SPACE);
  // A finger pressed and lifted elsewhere must neither end nor move the hold of the key. That one
  // follows the pointer: (30, 20) less the part's corner at (10, 10) makes (20, 10).
  stage.press(Vec{600, 600});
  stage.release();
  stage.point({30, 20});
  ASSERT_EQ(holds.size(), 1u);
  EXPECT_EQ(holds[0].by(), KEYBOARD);
  EXPECT_EQ(holds[0].at(), (Vec{20, 10}));
  stage.release(KEY_SPACE);
  EXPECT_TRUE(holds[0].released());
}

TEST_F(Touching, a_part_that_only_names_a_key_keeps_it_from_what_lies_below) {
  stage.shows([&] {
    // The upper part has no reaction at all. Being solid wouldn't stop the key, as the test before
    // shows; naming it does.
    return part({}, part({}, key(KEY_BACK), on_tap(note("screen"))), part({.solid = true}, key(KEY_BACK)));
  });
  stage.press(KEY_BACK), stage.release(KEY_BACK);
  EXPECT_EQ(log, "");
}

TEST_F(Touching, a_pointer_is_noticed_and_told_tips_on_the_glass) {
  double x = 1180;
  stage.shows([&] {
    return part(
        {},
        part(
            Face{"shop"},
            exactly({x, 650, 100, 70}),
            on_tap([] {}),
            tip("A loja abre quando você chega ao nível 5")));
  });
  // The pointer is near the lower right corner of the glass, where a tip beside it would stick
  // out. After 0.3 s it is too early for the tip, after 0.7 s it's there, and it has to fit on the
  // glass above the part's top at 650.
  stage.point({1270, 710});
  EXPECT_TRUE(stage.sees("shop pointed"));
  stage.advance(0.3);
  EXPECT_FALSE(stage.sees("A loja"));
  stage.advance(0.4);
  const inside::SeenPart* const tip = part_that_says(inside::Backstage::theatre(stage), "A loja");
  ASSERT_TRUE(tip);
  const Rect box = inside::box_of(tip->place, tip->node->size);
  EXPECT_TRUE(box.x > 0 && box.x + box.w < 1280 && box.y > 0);
  EXPECT_LT(box.y + box.h, 650) << "it covers what it tells of";
  x = 500;  // it moves away from under the pointer
  stage.advance(0.1);
  EXPECT_FALSE(stage.sees("pointed"));
  EXPECT_FALSE(stage.sees("A loja"));
}

struct Lists : Touching {
  // Shared with the list: scrolling writes it, and a test may set it. 30 rows of 50 in a room 300
  // high let y go from 0 to 1200.
  Vec place;
  Place room = {.least = {200, 300}, .across = BEGIN, .down = BEGIN, .lay = COLUMN};
  std::vector<int> rows = std::vector<int>(30);

  Part row(int) { return part(Face{"row"}, {.least = {200, 50}}, on_tap(note("row")), on_press(keep())); }
  Part list() {
    return part(room, scrolls(DOWN, &place), each(rows, [this](int it) { return row(it); }));
  }
  // A frame passes after every drag, so the list can tell the finger's speed: 10 a frame is 600 a
  // second. The caller has to release the finger.
  void swipe(Vec from, Vec by, int frames, int finger = 0) {  // and stays on the glass
    stage.press(from, finger);
    for (int i = 0; i < frames; ++i) stage.drag(by, finger), stage.advance(1 / 60.0);
  }
};

TEST_F(Lists, a_drag_beyond_the_dead_zone_scrolls_instead_of_pressing) {
  stage.shows([&] { return list(); });
  swipe({100, 120}, {0, -7}, 1);
  EXPECT_TRUE(holds.at(0).on());
  EXPECT_EQ(place.y, 0);
  stage.release();
  EXPECT_EQ(log, "row");
  // No single drag is longer than the 7 that was too short before; their sum of 12 is what counts.
  // The hold ends without a release once the list takes the finger, so lifting it taps no row.
  swipe({100, 100}, {0, -3}, 4);
  EXPECT_FALSE(holds.at(1).on());
  EXPECT_FALSE(holds[1].released());
  EXPECT_GT(place.y, 0);
  stage.release();
  EXPECT_EQ(log, "row");
}

TEST_F(Lists, a_flick_glides_on_slows_down_and_stays_within_the_content) {
  stage.shows([&] { return list(); });
  swipe({100, 250}, {0, -10}, 8);
  stage.release();
  const float left = place.y;
  std::vector<float> steps;
  for (int i = 0; i < 10; ++i) {
    const float before = place.y;
    stage.advance(0.05);
    steps.push_back(place.y - before);
  }
  EXPECT_GT(place.y, left + 60);
  // Sorted by greater, a stretch of 0.05 s may not carry the list further than the one before. The
  // last one still moves it, so the glide hasn't ended after half a second.
  EXPECT_TRUE(std::ranges::is_sorted(steps, std::greater()));
  EXPECT_GT(steps.back(), 0);

  tap({100, 100});  // catches it, and presses nothing
  const float caught = place.y;
  stage.advance(0.2);
  EXPECT_EQ(place.y, caught);
  EXPECT_EQ(log, "");

  for (int i = 0; i < 5; ++i) swipe({100, 290}, {0, -40}, 5), stage.release(), stage.advance(0.5);
  // The furthest place is the height of the content less the 300 in view, here 1200. With 8 rows
  // it is 100, and the list is pulled back to it without being touched.
  EXPECT_EQ(place.y, 30 * 50 - 300);
  rows.resize(8);
  stage.advance(0.02);
  EXPECT_EQ(place.y, 8 * 50 - 300);
  // NAN is neither below nor above a limit, so plain comparisons would let it stay. It has to come
  // out as 0.
  place.y = NAN;
  stage.advance(0.02);
  EXPECT_EQ(place.y, 0);
}

TEST_F(Lists, the_game_may_scroll_a_list_too_which_ends_its_glide) {
  stage.shows([&] { return list(); });
  swipe({100, 250}, {0, -30}, 8);
  stage.release();
  stage.advance(0.1);
  // Written from outside while the list still glides. The list has to notice that the place is no
  // longer the one it left, and stop instead of gliding on from it.
  place.y = 0;  // another tab
  stage.advance(0.5);
  EXPECT_EQ(place.y, 0);
}

// The first rows go, another comes, and all turn round: what belongs to one that stays goes with it.
TEST_F(Lists, rows_with_an_identity_keep_their_finger_scrolling_and_text_when_they_move) {
  struct Row {
    std::string name;
    Typing chat = {};
  };
  // Shared pointers keep a row, and so the Typing in it, at one address while the list is cut and
  // reversed. The copy in all keeps the removed rows alive for the checks further down.
  std::vector<std::shared_ptr<Row>> some;
  for (const char* name : {"ana", "rui", "eva", "leo"}) some.push_back(std::make_shared<Row>(name));
  const auto row = [&](const std::string& name, Typing* chat, inside::Trait who = {}) {
    return part(
        {.lay = ROW},
        who,
        part(Face{name}, {.least = {100, 50}}, on_press(keep())),
        part(
            {.least = {100, 50}, .lay = ROW},
            scrolls(ACROSS),
            part({.least = {5000, 50}}, on_tap(note("shelf")))),
        input(chat, {}, "", {.least = {100, 50}}),
        part(Particles{.amount = 5, .burst = 1}, {.least = 50}));
  };
  // Two ways to tell rows apart: by a name given to who(), or by the pointers handed to each(), in
  // which case row() gets no who.
  const struct {
    const char* what;
    std::function<Part()> rows;
  } CASES[] = {
      {"named",
       [&] {
         return each(
             some.size(), [&](size_t i) { return row(some[i]->name, &some[i]->chat, who(some[i]->name)); });
       }},
      {"pointers", [&] { return each(some, [&](const auto& it) { return row(it->name, &it->chat); }); }}};
  const auto all = some;
  for (const auto& [what, rows] : CASES) {
    SCOPED_TRACE(what);
    some = all;
    holds.clear();
    stage.shows([&] { return part({.across = BEGIN, .down = BEGIN, .lay = COLUMN}, rows()); });
    // eva's row lies at y 100 to 150. At x 250 the tap puts the focus in her input, the swipe from
    // 190 sends her shelf gliding, and the press at 50 holds her face with finger 1.
    tap({250, 125});
    swipe({190, 125}, {-10, 0}, 4), stage.release();
    stage.press(Vec{50, 125}, 1);
    inside::Theatre& theatre = inside::Backstage::theatre(stage);
    const inside::Node* const eva = part_that_says(theatre, "eva")->node->parent;
    // content[1] is the shelf, the second part of the row. Its place is noted here to show later
    // that it went on gliding through the change.
    const float gone = eva->content[1]->scrolled.x;

    // ana and rui go, new comes in front, and the reversal makes it leo, eva, new. So eva moves
    // from third to second, and her node, hold, focus and glide have to move with her.
    some.erase(some.begin(), some.begin() + 2);
    some.insert(some.begin(), std::make_shared<Row>("new"));
    std::ranges::reverse(some);
    stage.advance(0.1);
    EXPECT_TRUE(holds.at(0).on());
    EXPECT_TRUE(stage.sees("eva held"));
    EXPECT_EQ(part_that_says(theatre, "eva")->node->parent, eva);
    EXPECT_GT(eva->content[1]->scrolled.x, gone + 10) << "it glides on";
    stage.type("!");
    EXPECT_EQ(all[2]->chat.text, "!");
    // Both cases use the same rows, so the typed text and the focus are cleared for the next one.
    all[2]->chat = {};

    std::erase(some, all[2]);
    stage.advance(0.1);
    EXPECT_FALSE(holds[0].on());
    EXPECT_FALSE(stage.sees("held"));
    stage.release(1);
  }
}

TEST_F(Lists, another_list_in_the_same_place_begins_at_its_top) {
  int tab = 0;
  stage.shows([&] {
    return part(
        {},
        part(
            {.least = {200, 300}, .across = BEGIN, .down = BEGIN, .lay = COLUMN},
            scrolls(DOWN),
            who(tab),
            each(rows.size(), [&](size_t i) {
              return part(Face{format_text("{}:{}", tab, i)}, {.least = {200, 50}});
            })));
  });
  stage.wheel(-1, {100, 100});
  EXPECT_FALSE(stage.sees("0:0"));
  tab = 1;
  EXPECT_TRUE(stage.sees("1:0"));
}

TEST_F(Lists, a_finger_that_rests_before_it_leaves_flicks_nothing) {
  stage.shows([&] { return list(); });
  swipe({100, 250}, {0, -10}, 8);
  // The finger was as fast as in the flick before, but 0.3 s of rest without a drag make that
  // speed void.
  stage.advance(0.3);
  stage.release();
  const float left = place.y;
  stage.advance(0.5);
  EXPECT_EQ(place.y, left);
}

TEST_F(Lists, the_game_may_scroll_a_list_and_remove_it_while_it_glides) {
  bool there = true;
  stage.shows([&] { return part({}, there ? list() : Part()); });
  place.y = 500;
  // At 500 the eleventh row begins at the very top of the room, so y 10 on the glass is 10 within
  // that row. This shows that the place set from outside is used for the press.
  tap({100, 10});
  EXPECT_EQ(holds.at(0).at().y, 10);
  swipe({100, 250}, {0, -10}, 8);
  stage.release();
  there = false;
  stage.advance(0.5);
  there = true;
  place.y = 99999;
  stage.advance(0.1);
  EXPECT_EQ(place.y, 30 * 50 - 300);
}

TEST_F(Lists, a_scaled_and_turned_list_follows_the_finger) {
  stage.shows([&] {
    return part({.at = {400, 0}, .turn = PI / 2, .scale = 2, .pivot = 0}, list());  // down is left
  });
  // Two drags of 10 to the right make 20 on the glass. The list's down points left, so for the
  // list the finger goes up, and at a scale of 2 by 10.
  swipe({300, 100}, {10, 0}, 2);
  EXPECT_NEAR(place.y, 10, 0.01);
}

TEST_F(Lists, a_chat_follows_its_newest_line_only_while_its_end_is_read) {
  int lines = 20;
  Spot last;
  stage.shows([&] {
    return part(
        room,
        scrolls(NEWEST),
        each(std::vector<int>(size_t(lines - 1)), [](int) { return part({.least = {200, 30}}); }),
        last = part(Face{"last"}, {.least = {200, 30}}));
  });
  // 20 lines of 30 are more than the 300 in view. At the end of the list the last line begins at
  // 300 - 30 = 270, and it has to stay there as lines are added.
  EXPECT_EQ(last.on_glass().y, 270);
  lines = 25;
  EXPECT_EQ(last.on_glass().y, 270);
  // Scrolls back, so that the last line lies below the room. A new line then pushes it 30 further
  // down instead of moving what is being read, until the wheel reaches the end again.
  stage.wheel(1, {100, 100});
  const float reading = last.on_glass().y;
  EXPECT_GT(reading, 300);
  lines = 26;
  EXPECT_EQ(last.on_glass().y, reading + 30);
  stage.wheel(-5, {100, 100});
  EXPECT_EQ(last.on_glass().y, 270);
  lines = 40;
  EXPECT_EQ(last.on_glass().y, 270);
}

TEST_F(Lists, of_nested_lists_the_one_that_can_go_that_way_takes_the_finger) {
  Vec shelf;
  stage.shows([&] {
    return part(
        room,
        scrolls(DOWN, &place),
        part(
            {.least = {200, 60}, .lay = ROW},
            scrolls(ACROSS, &shelf),
            each(
                rows,
                [this](int) { return part(Face{"thing"}, {.least = {60, 60}}, on_tap(note("thing"))); })),
        each(rows, [this](int it) { return row(it); }));
  });
  // Both swipes begin on the shelf, and the larger part of the movement decides: -10 across
  // against -2 down goes to the shelf, and the other one to the list around it.
  swipe({100, 30}, {-10, -2}, 4), stage.release(), stage.cancel_all();
  EXPECT_GT(shelf.x, 0);
  EXPECT_EQ(place.y, 0);
  // Lets a glide of the shelf run out. Otherwise it could still move during the next swipe and
  // differ from the place noted here.
  stage.advance(3);
  const Vec before = shelf;
  swipe({100, 30}, {2, -10}, 2), stage.release();
  EXPECT_EQ(shelf, before);
  EXPECT_GT(place.y, 0);
  place.y = 0;
  stage.advance(3);
  place.y = 0;
  stage.wheel(-1, {100, 200});
  EXPECT_GT(place.y, 0);
  EXPECT_EQ(log, "");
}

TEST_F(Lists, a_list_at_its_end_leaves_the_finger_to_the_one_around_it) {
  Vec inner;
  const std::vector<int> few(4);
  const auto line = [this](int it) { return row(it); };
  stage.shows([&] {
    return part(
        room,
        scrolls(DOWN, &place),
        part({.least = {200, 100}, .lay = COLUMN}, scrolls(DOWN, &inner), each(few, line)),
        each(rows, line));
  });
  const auto flick = [&] {
    swipe({100, 90}, {0, -20}, 6), stage.release();
    stage.advance(3);
  };
  // The inner list holds 200 in a height of 100, so it ends at 100. A flick of 120 gets it there,
  // and the outer one gets nothing of the rest. The next flick starts with the inner list at its
  // end and moves the outer one.
  flick();
  EXPECT_EQ(inner.y, 100);
  EXPECT_EQ(place.y, 0);
  flick();
  EXPECT_GT(place.y, 0);
}

TEST_F(Lists, what_is_scrolled_out_of_sight_isnt_hit) {
  stage.shows([&] { return part({}, part({}, on_tap(note("floor"))), list()); });
  // The seventh row would lie here, at 300 to 350, if the room didn't cut it off at 300.
  tap({100, 320});
  EXPECT_EQ(log, "floor");
}

TEST_F(Lists, a_turned_list_is_hit_and_read_where_it_is_seen) {
  stage.shows([&] {
    return part(
        {},
        part({}, on_tap(note("floor"))),
        part(
            {.at = {400, 100}, .turn = PI / 4, .pivot = 0},
            part(
                room,
                scrolls(DOWN, &place),
                part({.least = {200, 300}}, on_tap(note("list"))),
                part(Face{"last"}, {.least = {200, 300}}))));
  });
  // Turned back by 45 degrees, this point is 141 across and 141 down in the list, so it hits.
  // (250, 150) comes out 71 left of its edge, although an upright box around the turned list would
  // contain it.
  tap({400, 300});
  EXPECT_EQ(log, "list");
  tap({250, 150});  // within the box around it
  tap({400, 450});  // below its end, where its content goes on
  EXPECT_EQ(log, "listfloorfloor");
  EXPECT_FALSE(stage.sees("last"));
  // The last part begins at 300, just where the view ends. Scrolling by 50 brings its upper 50
  // into sight.
  place.y = 50;
  EXPECT_TRUE(stage.sees("last"));
}

TEST_F(Lists, a_mouse_scrolls_by_the_bar) {
  const auto number = [](int it) { return part(Face{format_text("<{}>", it)}, {.least = {200, 50}}); };
  std::iota(rows.begin(), rows.end(), 1);
  stage.shows([&] { return part(room, scrolls(DOWN, &place), on_press(keep()), each(rows, number)); });
  EXPECT_TRUE(stage.sees("<6>"));
  EXPECT_FALSE(stage.sees("<7>"));
  stage.press(Vec{196, 20}, 0, MOUSE);
  // 116 is half of the thumb's way, which is thus 232 for the 1200 that the list can go: 1 on the
  // bar is about 5 in the list. The number depends on the length of the bar and its thumb.
  stage.drag({0, 116});
  EXPECT_NEAR(place.y, 600, 1) << "half the way of the thumb is half of the list";
  EXPECT_TRUE(holds.empty());
  // The mouse leaves the bar sideways and goes far past its end. The thumb stays held and the list
  // stops at 1200, and after the release it doesn't glide.
  stage.drag({-100, 500});
  EXPECT_EQ(place.y, 1200);
  EXPECT_TRUE(stage.sees("<30>"));
  stage.release();
  stage.advance(0.5);
  EXPECT_EQ(place.y, 1200);
  stage.press(Vec{196, 30}, 0, MOUSE);
  EXPECT_LT(place.y, 50) << "beside the thumb, it comes";
}

}  // namespace
