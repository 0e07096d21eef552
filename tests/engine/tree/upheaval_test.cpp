// Widgets that are dropped, made and moved while somebody is in the middle of them.
#include <deque>

#include <gtest/gtest.h>
#if __has_feature(address_sanitizer)
#include <sanitizer/allocator_interface.h>
#else
#include <malloc.h>
#endif

#include "engine/controls.h"
#include "engine/stage.h"

namespace {

// AddressSanitizer puts its own allocator in place of malloc, and the C library's count would miss
// what that hands out, so each build asks its own source.
size_t memory_in_use() {
#if __has_feature(address_sanitizer)
  return __sanitizer_get_current_allocated_bytes();
#else
  return mallinfo2().uordblks;
#endif
}

// One of several in a list. What it does when it's told is up to the test.
struct Member : Widget {
  std::string name;
  std::string& log;
  std::function<void()> pressed, on_entering, on_leaving, while_pictured;
  int frames = 0;

  Member(std::string name, std::string& log) : name(std::move(name)), log(log) { live(); }
  Task live() {
    for (;;) co_await next_frame(), ++frames;
  }
  Part picture() override {
    // The hook is taken out before it's called. So it runs once, and it lives on as a temporary
    // even if it drops this member along with the field it came from.
    if (while_pictured) std::exchange(while_pictured, nullptr)();
    // `pressed` isn't taken out like the other hooks. When it erases its own member, the function
    // still runs from a field of that widget, which must last until the call returns.
    return part({.least = {100, 20}}, on_tap([this] { pressed ? pressed() : void(); }), Text{name});
  }
  void entered() override {
    // Logged before the hook, so that a member that drops itself on entering gives "+a-a" in that
    // order.
    log += "+" + name;
    if (on_entering) std::exchange(on_entering, nullptr)();
  }
  void leaving() override {
    log += "-" + name;
    if (on_leaving) std::exchange(on_leaving, nullptr)();
  }
};

struct Upheaval : testing::Test {
  // Declared before the stage and the members and so destroyed after them, as members hold a
  // reference to it and write to it when they leave.
  std::string log;
  Stage stage;
  std::vector<Own<Member>> members;

  Upheaval() {
    stage.shows([this] { return part({.lay = COLUMN}, each(members, [](auto& it) { return Part(it); })); });
    for (const char* name : {"a", "b", "c"}) members.emplace_back(name, log);
    stage.advance(0.05);
  }
  // a, b, c becomes a, c, then a, c, d, then d, c, a: one goes, one comes and the two that stay
  // change places.
  void turn_round() {
    members.erase(members.begin() + 1);
    members.emplace_back("d", log);
    std::ranges::reverse(members);
  }
  // Asks for the names in a fixed order, so the result tells who is visible but not how they are
  // arranged.
  std::string seen() const {
    std::string seen;
    for (const char* name : {"a", "b", "c", "d"})
      if (stage.sees(name)) seen += name;
    return seen;
  }
  std::string on_stage() const {  // members that entered and didn't leave
    std::string here;
    // A name that isn't found gives npos, and adding 1 wraps that to 0, below any real position
    // plus 1. With "+a-a+a" the last entry counts 5 and the last exit 3, so a is here; one that
    // never entered compares 0 with 0 and isn't.
    for (char name : std::string("abcd"))
      if (log.rfind(std::string("+") + name) + 1 > log.rfind(std::string("-") + name) + 1) here += name;
    return here;
  }
};

TEST_F(Upheaval, a_list_may_be_turned_round_at_any_moment) {
  // Each `arrange` is handed the change and has to bring about the moment at which it runs, at
  // once or in the advance that follows.
  const struct {
    const char* when;
    std::function<void(std::function<void()>)> arrange;
  } MOMENTS[] = {
      {"in the tap of a member that stays",
       [&](auto change) { members[0]->pressed = change, stage.press("a"), stage.release(); }},
      {"in the tap of the member that goes",
       [&](auto change) { members[1]->pressed = change, stage.press("b"), stage.release(); }},
      {"when the one after it enters",
       [&](auto change) { members.emplace_back("e", log), members.back()->on_entering = change; }},
      {"when another leaves",
       [&](auto change) {
         members.emplace_back("e", log);
         stage.advance(0.05);
         members.back()->on_leaving = change;
         // Moved out first, so that the widget goes with `gone`, after pop_back() is done. Its
         // hook changes `members`, which mustn't happen inside one of the vector's own operations.
         const auto gone = std::move(members.back());
         members.pop_back();
       }},
      {"in a fixed step",
       [&](auto change) {
         // The listener stays on the stage after its work, so `done` keeps it quiet in later
         // steps. `change` is copied because arrange() has returned by the time a step comes.
         stage.listen(stage.step, [change, done = false]() mutable {
           if (!std::exchange(done, true)) change();
         });
       }},
  };
  for (const auto& [when, arrange] : MOMENTS) {
    SCOPED_TRACE(when);
    members.clear();
    stage.advance(0.4);
    // Cleared only after the members of the last moment have gone and been logged, or their
    // entries would count in on_stage().
    log.clear();
    for (const char* name : {"a", "b", "c"}) members.emplace_back(name, log);
    stage.advance(0.05);
    const int frames = members[0]->frames;
    bool changed = false;
    arrange([&] {
      if (!std::exchange(changed, true)) turn_round();
    });
    stage.advance(0.05);
    EXPECT_TRUE(changed);
    // Some moments add an "e" that is still in the list. It goes before the checks, and the next
    // advance lets it leave.
    std::erase_if(members, [](auto& it) { return it->name == "e"; });
    stage.advance(0.05);
    EXPECT_EQ(seen(), "acd");
    EXPECT_EQ(on_stage(), "acd");
    // Two advances of 0.05 seconds are six frames at 60 a second. "a" stays through every one of
    // the moments, so its task must not have missed a frame.
    for (auto& it : members)
      if (it->name == "a") EXPECT_GE(it->frames, frames + 6);
  }
}

// Pictures mustn't change anything. When one does all the same, nothing breaks.
TEST_F(Upheaval, a_picture_that_drops_itself_or_others_does_no_harm) {
  Maybe<Member> first, second;
  stage.shows([&] { return part({.lay = COLUMN}, first, second); });
  for (auto* dropped : {&first, &second}) {
    first.make("a", log);
    second.make("b", log);
    stage.advance(0.05);
    // Set once both are on the stage, so the drop comes while a frame is asking for pictures: in
    // the first pass a widget drops itself, in the second its neighbour.
    first.get()->while_pictured = [dropped] { dropped->drop(); };
    stage.advance(0.05);
    EXPECT_EQ(seen(), dropped == &first ? "b" : "a");
  }
  // The last pass left `second` empty. Now the picture of `first` fills it while the frame is
  // under way, and the one advance must be enough to show both.
  first.make("a", log).while_pictured = [&] { second.make("c", log); };
  stage.advance(0.05);
  EXPECT_EQ(seen(), "ac");
}

// Whichever of least() and paint() comes first takes this out and calls it, so it fires once, in
// the middle of layout or painting. It's global because each picture builds its Nosy anew, with
// nothing but a number in it.
std::function<void()> while_measured;
struct Nosy {  // a look that reaches out of itself
  int number;
  Vec least(Painter) const {
    if (while_measured) std::exchange(while_measured, nullptr)();
    return 10;
  }
  void paint(Painter) const {
    if (while_measured) std::exchange(while_measured, nullptr)();
  }
};

TEST_F(Upheaval, widgets_may_go_while_they_are_laid_out_or_painted) {
  for (int frames : {1, 2, 3, 4}) {
    SCOPED_TRACE(frames);
    Maybe<Member> first, second;
    stage.shows([&] { return part({.lay = COLUMN}, first, Nosy{frames}, second); });
    first.make("a", log);
    second.make("b", log);
    // The widget before Nosy in the column goes and the one after it is replaced, while the column
    // itself is being worked on. After even a single frame just "c" may be left.
    while_measured = [&] { first.drop(), second.make("c", log); };
    for (int i = 0; i < frames; ++i) stage.advance(0.02);
    EXPECT_EQ(seen(), "c");
  }
}

TEST_F(Upheaval, a_widget_that_drops_itself_as_it_enters_or_leaves_is_told_once) {
  Maybe<Member> it;
  stage.shows([&] { return part({}, it); });
  stage.advance(0.05);
  log.clear();
  // The hook can be set after make() because entering waits for a later frame.
  it.make("a", log).on_entering = [&] { it.drop(); };
  stage.advance(0.05);
  EXPECT_EQ(log, "+a-a");
  // drop() tells b that it's leaving, and the hook fills the same Maybe again before drop() has
  // returned. The new c must survive that, and b mustn't be told twice.
  it.make("b", log).on_leaving = [&] { it.make("c", log); };
  stage.advance(0.05);
  it.drop();
  stage.advance(0.05);
  EXPECT_EQ(log, "+a-a+b-b+c");
}

TEST_F(Upheaval, a_widget_in_itself_or_in_two_that_hold_each_other_is_refused) {
  struct Box : Widget {
    const Own<Box>* other = nullptr;
    Part picture() override { return other ? part({}, *other, Text{"box"}) : Text{"box"}; }
  };
  Own<Box> one, two;
  stage.shows([&] { return part({}, one, two); });
  one->other = &one;
  stage.advance(0.05);
  // Now each holds the other, and the stage holds both. One of the mentions has to give way
  // without either box vanishing.
  one->other = &two;
  two->other = &one;
  stage.advance(0.05);
  EXPECT_TRUE(one->seen());
  EXPECT_TRUE(two->seen());
  // `two` alone is at the top and `one` is reached through it, so the mention of `two` inside
  // `one` closes the ring and is the one to refuse.
  stage.shows([&] { return part({}, two); });
  stage.advance(0.05);
  EXPECT_TRUE(one->seen());
  EXPECT_TRUE(two->seen());
}

TEST_F(Upheaval, widgets_outlive_their_stage_and_come_back_on_another) {
  auto first = std::make_unique<Stage>();
  Own<Member> guest("g", log);
  first->shows([&] { return part({}, guest); });
  first->advance(0.05);
  EXPECT_TRUE(guest->seen());
  first.reset();
  EXPECT_FALSE(guest->seen());
  stage.shows([&] { return part({}, guest); });
  // There is no advance() on this stage since shows(), so asking for the size has to be enough to
  // get the layout done.
  EXPECT_EQ(guest->size(), Vec(1280, 720));
}

TEST_F(Upheaval, a_widget_moves_from_one_stage_to_another_while_both_go_on) {
  Stage other;
  Own<Member> guest("g", log);
  stage.shows([&] { return part({}, guest); });
  other.shows([] { return Part(); });
  for (int i = 0; i < 5; ++i) stage.advance(1 / 60.0), other.advance(1 / 60.0);
  // For a moment both stages show the guest: the new one claims it before the old one lets go.
  other.shows([&] { return part({}, guest); });
  stage.shows([] { return Part(); });
  other.advance(1 / 60.0);
  log.clear();
  const int frames = guest->frames;
  for (int i = 0; i < 5; ++i) stage.advance(1 / 60.0), other.advance(1 / 60.0);
  // Both stages advance in each round, yet the task must count five frames, not ten: it belongs to
  // one stage at a time.
  EXPECT_EQ(guest->frames, frames + 5);
  EXPECT_EQ(log, "");
  EXPECT_TRUE(other.sees("g"));
}

TEST_F(Upheaval, parts_and_widgets_may_lie_deep_in_each_other) {
  struct Doll : Widget {
    Maybe<Doll> inner;
    explicit Doll(int deep) {
      if (deep) inner.make(deep - 1);
    }
    Part picture() override {
      Part inner = this->inner ? Part(this->inner) : Text{"innermost"};
      // Five parts around each of 101 dolls, 100 down to 0, put the text some 500 parts deep.
      for (int i = 0; i < 5; ++i) inner = part({.inside = 1}, std::move(inner));
      return inner;
    }
  };
  Own<Doll> doll(100);
  stage.shows([&] { return part({}, doll); });
  EXPECT_TRUE(stage.sees("innermost"));
}

// Everything at once, by chance: each reaction of a widget changes something.
struct Storm {
  struct Leaf : Widget {
    Storm& storm;
    bool here = false;
    explicit Leaf(Storm& storm) : storm(storm) { live(); }
    // A leaf must have been told that it left before it's destroyed, however it went.
    ~Leaf() override { EXPECT_FALSE(here); }
    Task live() {
      for (;;) co_await seconds(storm.random.between(0.01, 0.2)), storm.strike(0.3);
    }
    Part picture() override {
      storm.strike(0.002);
      const int all = int(storm.leaves.size());
      // Mixes in the leaf's own width, so pictures depend on layout. With choice 4 and width 100
      // it is 4 + 100 % 7 = 6, which 3 divides, so leaf 6 is mentioned here as well; that may be
      // this leaf itself or one that holds it.
      const int other = storm.choice + int(size().x) % 7;
      return part(
          {.least = {10, 4}, .lay = COLUMN},
          on_tap([this] { storm.strike(1); }),
          on_press([this](Hold hold) { storm.strike(0.5), hold.pass_on(); }),
          Text{"leaf"},
          all && other % 3 == 0 ? Part(storm.leaves[size_t(other % all)]) : Part());
    }
    void entered() override {
      // The flag has to flip each time: entering twice without leaving between, or the reverse in
      // leaving(), fails.
      EXPECT_FALSE(std::exchange(here, true));
      storm.strike(0.2);
    }
    void leaving() override {
      EXPECT_TRUE(std::exchange(here, false));
      storm.strike(0.2);
    }
  };

  Random random;
  int choice = 0, depth = 0;
  std::deque<Maybe<Leaf>> leaves = std::deque<Maybe<Leaf>>(12);
  Stage stage;

  explicit Storm(uint64_t seed) : random(seed) {
    stage.shows([this] {
      strike(0.01);
      return part({.lay = GRID, .columns = 3}, each(leaves, [](auto& it) { return part({}, it); }));
    });
  }
  void strike(double chance) {
    // A strike can set off reactions that strike again, so `depth` stops them after four levels, 0
    // to 3.
    if (depth > 3 || !random.chance(chance)) return;
    ++depth;
    const size_t one = size_t(random.pick(12)), other = size_t(random.pick(12));
    switch (random.pick(7)) {
      case 0:
        leaves[one].drop();
        break;
      case 1:
        leaves[one].make(*this);
        break;
      case 2:
        // Both numbers may be the same, so a swap with itself is among the cases.
        std::swap(leaves[one], leaves[other]);
        break;
      case 3:
        choice = random.pick(12);
        break;
      case 4:
        stage.press({random.between(0, 1280), random.between(0, 720)}, random.pick(3));
        break;
      case 5:
        stage.release(random.pick(3));
        break;
      case 6:
        // Asking for a size in the middle of things can call for layout just when the tree is
        // changing. The cast gives both branches the type void.
        leaves[one] ? (void)leaves[one].get()->size() : stage.cancel_all();
        break;
    }
    --depth;
  }
};

// Nothing is compared here: failures come from the checks in Leaf, from a crash or from a
// sanitizer. The trace names the seed with which to repeat the storm.
TEST(Storm, breaks_nothing) {
  for (uint64_t seed = 1; seed <= 100; ++seed) {
    SCOPED_TRACE(seed);
    Storm storm(seed);
    for (int i = 0; i < 60; ++i) storm.strike(1), storm.stage.advance(1 / 60.0);
  }
}

TEST_F(Upheaval, a_thousand_screens_come_and_go_without_memory_growing) {
  struct Screen : Widget {
    std::string& log;
    std::vector<Own<Member>> members;
    explicit Screen(std::string& log) : log(log) {
      for (int i = 0; i < 5; ++i) members.emplace_back("row " + std::to_string(i), log);
    }
    Part picture() override {
      return part(
          Box{},
          {.lay = COLUMN},
          Particles{},
          each(members, [](auto& it) { return part({.inside = 4}, it); }),
          part(Text{"🎩 a title that needs memory of its own"}, {}, on_tap([this, text = log] {
                 log = text;
               })));
    }
  };
  Maybe<Screen> screen;
  stage.shows([&] { return part({}, screen); });
  const auto come_and_go = [&](int times) {
    for (int i = 0; i < times; ++i) {
      screen.make(log);
      stage.sees("title");
      stage.press("row 3");
      stage.release();
      // Every third screen is dropped, and the others are replaced by the next make(), so both
      // ways of going are covered.
      if (i % 3 == 0) screen.drop();
      stage.advance(1 / 60.0);
      log.clear();
    }
    screen.drop();
    stage.advance(1 / 60.0);
    return memory_in_use();
  };
  // The first hundred rounds let buffers that are kept for reuse reach their size. After that 1000
  // more may add less than 20,000 bytes, so even 20 bytes lost per screen would fail.
  const size_t before = come_and_go(100);
  EXPECT_LT(come_and_go(1000), before + 20'000);
}

}  // namespace
