// The ugly cases: things that die, move or change while they're in use. Each has its story here; in
// upheaval_test.cpp all happens at any moment.
#include <gtest/gtest.h>

#include "engine/tree/theatre.h"

namespace {

Part button(const char* text, std::function<void()> tapped) {
  return part(Box{}, {.least = {0, 44}}, on_tap(std::move(tapped)), Text{text});
}

struct Ugly : testing::Test {
  Stage stage;
};

class Popup : public Widget {
 public:
  explicit Popup(std::function<void()> pressed = nullptr, std::function<void()> ended = nullptr)
      : _pressed(std::move(pressed)), _ended(std::move(ended)) {}
  Signal<> closed;
  int ticks = 0;
  // The loop has no exit, so `end` runs when the task is ended from outside, here by dropping the
  // popup. It reads _ended through `this`, so the popup's fields must still be alive at that
  // moment.
  Task count() {
    const Finally end([this] { _ended ? _ended() : void(); });
    for (;;) co_await next_frame(), ++ticks;
  }

 private:
  Part picture() override {
    return part(
        {.lay = COLUMN},
        button(
            "CLOSE",
            [this] {
              // In the first test the listener drops this very popup from inside closed(). The
              // write after it goes through `this`, so the object has to last until the handler
              // returns.
              closed();
              ticks = -1000;  // still there, although somebody has dropped it
            }),
        button("PRESS", _pressed ? _pressed : [] {}));
  }
  std::function<void()> _pressed, _ended;
};

TEST_F(Ugly, a_widget_may_be_dropped_in_its_own_callback) {
  Maybe<Popup> popup;
  stage.shows([&] { return part({}, popup); });
  popup.make();
  popup.get()->count();
  stage.listen(popup.get()->closed, [&] { popup.drop(); });
  stage.advance(0.1);
  stage.press("CLOSE");
  stage.release();
  // Checked before the next frame: the Maybe is empty at once, even while the widget's own handler
  // was on the stack.
  EXPECT_FALSE(popup);
  stage.advance(0.1);
  EXPECT_FALSE(stage.sees("CLOSE"));
}

TEST_F(Ugly, a_widget_may_be_replaced_in_its_own_tap) {
  Maybe<Popup> popup;
  int pressed = 0;
  // Each tap makes the next popup and so replaces the one whose handler is running. `pressed` and
  // `again` are captured by reference from the test, so they outlive the handler that goes.
  std::function<void()> again = [&] { popup.make([&] { ++pressed, again(); }); };
  stage.shows([&] { return part({}, popup); });
  again();
  // Each round taps the popup that the round before made. One that didn't react would leave
  // `pressed` short of 5.
  for (int i = 0; i < 5; ++i) stage.press("PRESS"), stage.release(), stage.advance(0.4);
  EXPECT_EQ(pressed, 5);
}

struct Row {
  std::string name;
};
class Names : public Widget {
 public:
  std::vector<Row> rows;
  std::vector<std::string> tapped;
  Vec scrolled;

 private:
  Part picture() override {
    return part(
        {.least = {300, 400}, .across = BEGIN, .down = BEGIN, .lay = COLUMN},
        scrolls(DOWN, &scrolled),
        each(rows, [this](const Row& row) {
          return part(
              Box{},
              {.least = {300, 50}},
              on_tap([this, row] { tapped.push_back(row.name), rows.clear(); }),
              Text{row.name});
        }));
  }
};

TEST_F(Ugly, a_list_that_is_refilled_under_a_finger_taps_what_was_pressed) {
  Own<Names> names;
  stage.shows([&] { return part({}, names); });
  names->rows = {{"Ana"}, {"Rui"}, {"Eva"}};
  stage.press("Rui");
  // "Leo" now stands second, where "Rui" was pressed. The expected tap is still "Rui", so the
  // handler from the moment of the press must be the one that runs.
  names->rows = {{"Zoe"}, {"Leo"}, {"Ivo"}, {"Gil"}};
  stage.advance(0.1);
  stage.release();  // and the tap empties the list that it stands in
  EXPECT_EQ(names->tapped, std::vector<std::string>{"Rui"});
  stage.advance(0.1);
  names->rows = {{"Ana"}, {"Rui"}, {"Eva"}};
  stage.press("Eva");
  names->rows.clear();  // gone altogether: cancelled
  stage.advance(0.1);
  stage.release();
  EXPECT_EQ(names->tapped.size(), 1u);
}

TEST_F(Ugly, a_list_takes_the_finger_over_when_it_is_dragged) {
  Own<Names> names;
  stage.shows([&] { return part({}, names); });
  // Thirty rows at least 50 tall make 1500 or more, well over the list's least height of 400, so
  // there is room for the 60 scrolled below.
  for (int i = 0; i < 30; ++i) names->rows.push_back({"Row " + std::to_string(i)});
  stage.press("Row 5");
  stage.drag({0, -60});
  stage.release();
  EXPECT_TRUE(names->tapped.empty());
  // The finger goes up by 60 and the list moves on by 60, so the sign turns over. Nothing is taken
  // off for the distance it took to recognise the drag.
  EXPECT_EQ(names->scrolled.y, 60);
}

TEST_F(Ugly, a_screen_may_be_dropped_in_the_middle_of_a_task_which_still_cleans_up) {
  struct Screen : Widget {
    int steps = 0, *cleaned;
    std::string late = "a field that is declared late and needs memory of its own";
    explicit Screen(int* cleaned) : cleaned(cleaned) {}
    // Fields are destroyed in reverse order, so `late`, declared before the popup, still has its
    // text when the popup goes and its task calls this.
    Own<Popup> popup{nullptr, [this] { *cleaned += int(late.size() > 10); }};
    std::string later = late;
    Task run() {
      // `later` is the last field and so the first to be destroyed. This task has to end before
      // the screen's fields begin to go, or it would read a dead string.
      const Finally end([this] { *cleaned += int(later.size() > 10); });
      popup->count();
      // run() is parked here for good, as part_of_it() has no end of its own. Dropping the screen
      // must therefore unwind two nested tasks.
      co_await part_of_it();
      steps = 1000;
    }
    Task part_of_it() {
      const Finally end([this] { ++*cleaned; });
      for (;;) co_await seconds(0.01), ++steps;
    }
    Part picture() override { return part({}, popup); }
  };
  int cleaned = 0;
  Maybe<Screen> screen;
  stage.shows([&] { return part({}, screen); });
  screen.make(&cleaned).run();
  stage.advance(0.5);
  // Half a second holds about 50 waits of 0.01, fewer if they stretch to whole frames, so the test
  // asks just for more than 20.
  EXPECT_GT(screen.get()->steps, 20);
  screen.drop();
  // One each from run(), part_of_it() and the popup's count(). No frame passes after drop(), so
  // the cleaning up can't be put off.
  EXPECT_EQ(cleaned, 3);
  stage.advance(0.5);
}

TEST_F(Ugly, a_task_that_replaces_itself_ends_the_old_one_first) {
  struct Lamp : Widget {
    std::string log;
    Task shining;
    Task shine(char name) {
      const Finally end([this, name] { log += char(name + 32); });
      log += name;
      for (;;) co_await next_frame();
    }
    Part picture() override { return {}; }
  };
  Own<Lamp> lamp;
  stage.shows([&] { return part({}, lamp); });
  lamp->shining = lamp->shine('A');
  stage.advance(0.1);
  // The right side is evaluated before the assignment, so a task that ran its body at once would
  // log "ABa". "AaB" needs the new body to wait until the old task has cleaned up.
  lamp->shining = lamp->shine('B');
  EXPECT_EQ(lamp->log, "AaB");
  lamp->shining.stop();
  EXPECT_EQ(lamp->log, "AaBb");
}

TEST_F(Ugly, an_answer_that_comes_too_late_finds_nobody) {
  struct Asker : Widget {
    Signal<int>& go;
    std::vector<std::function<void(std::string)>>& replies;
    std::string& answer;
    Asker(Signal<int>& go, std::vector<std::function<void(std::string)>>& replies, std::string& answer)
        : go(go), replies(replies), answer(answer) {
      ask();
    }
    Task ask() {
      co_await go;
      // Later hands out a function that resumes this task with a value. The test keeps it in
      // `replies`, where it outlives the asker, and `answer` belongs to the test too, so both can
      // be used after the drop.
      answer = co_await inside::Later<std::string>([this](auto reply) { replies.push_back(reply); });
    }
    Part picture() override { return {}; }
  };
  Signal<int> go;
  std::vector<std::function<void(std::string)>> replies;
  std::string answer;
  Maybe<Asker> asker;
  Handle<Asker> watched = asker.make(go, replies, answer);
  go(1);
  replies[0]("in time");
  EXPECT_EQ(answer, "in time");
  // The first asker is replaced here, and the handle to it must then give null instead of the new
  // one in its place.
  asker.make(go, replies, answer);
  EXPECT_FALSE(watched.get());
  go(2);
  asker.drop();
  replies[1]("too late");
  EXPECT_EQ(answer, "in time");
}

#if __has_feature(address_sanitizer) || __has_feature(thread_sanitizer)  // others ask no picture twice
TEST_F(Ugly, a_picture_that_changes_something_is_reported) {
  // A kept part brings another complaint first: the same one twice in a row would be told once.
  const Part kept = part({});
  stage.shows([&] { return kept; });
  stage.advance(0.01);
  int asked = 0;
  // The text differs each time it's asked for, "1" and then "2", and that is the change to be
  // reported.
  stage.shows([&] { return part({}, Text{std::to_string(++asked)}); });
  testing::internal::CaptureStderr();
  stage.advance(0.01);
  EXPECT_NE(testing::internal::GetCapturedStderr().find("changes something"), std::string::npos);
}
#endif

TEST(Schedule, moves_a_match_on_without_a_display) {
  struct TurnClock : Living {
    explicit TurnClock(Schedule& schedule) : Living(schedule) {}
    Signal<> timed_out;
    double warning = 0;
    Task run() {
      co_await seconds(20);
      co_await over(5, [this](double part) { warning = part; });
      timed_out();
    }
  };
  Schedule schedule;
  Own<TurnClock> clock(schedule);
  clock->run();
  // 23 seconds: 20 go to the wait and 3 to the 5 of over(), so the warning is at 3/5 = 0.6. The
  // tolerance of 0.02 is a tenth of a second, or six steps.
  for (int step = 0; step < 23 * 60; ++step) schedule.advance(1 / 60.0);
  EXPECT_NEAR(clock->warning, 0.6, 0.02);
  // 26 seconds in all, past the 25 that the task takes. over() has to finish on exactly 1, not on
  // the last fraction before it.
  for (int step = 0; step < 3 * 60; ++step) schedule.advance(1 / 60.0);
  EXPECT_EQ(clock->warning, 1);
}

TEST_F(Ugly, many_tasks_that_end_at_once_dont_grow_the_stack) {
  struct Chain : Widget {
    int deep = 0;
    // link(0) alone waits for a frame; the 2000 above it wait for each other. One wake-up ends
    // them all in a row, and if each resumed its caller from within its own call, the stack would
    // grow with every link.
    Task link(int left) {
      if (left)
        co_await link(left - 1);
      else
        co_await next_frame();
      ++deep;
    }
    Part picture() override { return {}; }
  };
  Own<Chain> chain;
  stage.shows([&] { return part({}, chain); });
  stage.advance(0.1);
  chain->link(2000);
  stage.advance(0.1);
  EXPECT_EQ(chain->deep, 2001);
}

TEST_F(Ugly, widgets_in_a_list_stay_on_the_stage_when_one_goes) {
  struct Mobile : Widget {
    std::string& log;
    char name;
    int frames = 0;
    Mobile(std::string& log, char name) : log(log), name(name) { live(); }
    Task live() {
      for (;;) co_await next_frame(), ++frames;
    }
    // The layout must be done before a widget hears that it entered. A '?' in the log shows that
    // the size wasn't there yet.
    void entered() override { log += size().x == 1280 ? name : '?'; }
    void leaving() override { log += char(name + 32); }
    Part picture() override { return Text{std::string(1, name)}; }
  };
  std::string log;
  std::vector<Own<Mobile>> mobiles;
  stage.shows([&] {
    // Placed by name, not by index, so a widget keeps its position when the list is reordered: 'C'
    // is 67 and stays at x = 67.
    return part({}, each(mobiles, [](auto& mobile) { return part({.at = {mobile->name, 0}}, mobile); }));
  });
  for (char name : {'A', 'B', 'C', 'D'}) mobiles.emplace_back(log, name);
  stage.advance(0.1);
  mobiles.erase(mobiles.begin());
  // B, C, D becomes C, B, D. Moving within the list counts as neither leaving nor entering, so the
  // log gains just the 'a' of the one erased.
  std::swap(mobiles[0], mobiles[1]);
  stage.advance(0.1);
  EXPECT_EQ(log, "ABCDa");
  EXPECT_EQ(mobiles[0]->name, 'C');
  // Counted over both stretches of 0.1 seconds. Had the task stopped at the swap, the count would
  // have stayed at about half.
  EXPECT_EQ(mobiles[0]->frames, 11);
}

TEST_F(Ugly, a_widget_that_two_pictures_mention_goes_back_when_the_later_one_goes) {
  struct Guest : Widget {
    int entries = 0, exits = 0;
    void entered() override { ++entries; }
    void leaving() override { ++exits; }
    Part picture() override { return Text{"guest"}; }
  };
  struct Host : Widget {
    Own<Guest>& guest;
    double x;
    Host(Own<Guest>& guest, double x) : guest(guest), x(x) {}
    Part picture() override { return part({.at = {x, 0}}, guest); }
  };
  Own<Guest> guest;
  Own<Host> first(guest, 100);
  Maybe<Host> second;
  stage.shows([&] { return part({}, first, second); });
  second.make(guest, 500);
  stage.advance(0.1);
  auto& theatre = inside::Backstage::theatre(stage);
  const long layouts = theatre.arranged;
  stage.advance(0.1);
  // Two pictures claim the same guest, and it can lie in one place only. Once that is settled, a
  // frame without changes mustn't lay out again, as it would if the guest went back and forth.
  EXPECT_EQ(theatre.arranged, layouts);
  second.drop();
  stage.advance(0.1);
  EXPECT_TRUE(guest->seen());
  // Moving between hosts may cost an exit and an entry, so the test compares the difference: the
  // guest is on the stage exactly once.
  EXPECT_EQ(guest->entries - guest->exits, 1);
}

TEST_F(Ugly, a_held_button_looks_held_and_a_kept_part_isnt_shown) {
  struct Face {
    // The word is chosen while painting, so sees() shows the held state although the picture stays
    // the same.
    void paint(Painter p) const { p.draw(Text{.text = p.held() ? "held" : "free"}); }
  };
  Part kept = part(Face{}, {});
  bool keep = false;
  stage.shows([&] { return part({}, keep ? kept : part(Face{}, {}, on_tap([] {}))); });
  EXPECT_TRUE(stage.sees("free"));
  stage.press("free");
  EXPECT_TRUE(stage.sees("held"));
  stage.release();
  EXPECT_TRUE(stage.sees("free"));
  keep = true;
  EXPECT_FALSE(stage.sees("free"));
}

}  // namespace
