/*
 * Turns the fuzzer's bytes into input for a stage that shows one Screen, three bytes to an action:
 * the first picks the action and the finger, the other two are its arguments. Reactions flip bits
 * in the Screen's state and shrink its rows, and picture() builds from both, so parts vanish while
 * they are held. Holds are copied out before a Screen is replaced. At the end, with input
 * cancelled, one that is still on aborts the run.
 */
#include <cstdlib>

#include "engine/controls.h"
#include "engine/tree/show.h"

// Fingers, keys and a wheel on a screen whose parts hide, go, scroll and are disabled meanwhile, also in
// their own reactions. Every hold has to end once its finger is up.
namespace {

struct Screen : Widget {
  // Twelve rows of 0, so they begin with the same identity. In braces, 12 would be a single row.
  std::vector<int> rows = std::vector<int>(12);
  std::vector<Hold> holds;
  Typing typing = {.most = 20}, other = {};
  double level = 0;
  int mode = 0;
  Vec place;
  unsigned state = 0;  // a bit for whatever may change

  bool is(int bit) const { return state >> bit & 1; }
  // The hold is stored before it may be passed on, so that it is checked at the end too. Flipping
  // by 3 turns bits 0 and 1 over, which disables or enables the screen and hides or shows the
  // pressed part.
  void keep(Hold hold) {
    holds.push_back(hold);
    if (is(5)) hold.pass_on();
    if (is(6)) rows.resize(rows.size() / 2);
    if (is(7)) state ^= 3;
  }

  // Bits 0 to 4 shape the picture, and 5 to 7 steer keep(). The first input flips bit 2 and so
  // takes itself off the screen from its own callback.
  Part picture() override {
    return part(
        {.lay = COLUMN, .enabled = !is(0)},
        part(
            {.least = {0, 50}, .visible = !is(1)},
            on_press([this](Hold hold) { keep(hold); }),
            key(KEY_SPACE)),
        is(2) ? Part() : input(&typing, {}, "?", {.least = {0, 40}}, [this] { state ^= 4; }),
        input(&other, {}, "!", {.least = {0, 40}, .enabled = !is(2)}),
        drop_down(&mode, {}, {{"a"}, {"b", false}, {"c"}}, {.least = {0, 40}}, [this] { state ^= 8; }),
        part(
            {.share = 1, .lay = COLUMN, .turn = is(3) ? 0.5 : 0},
            scrolls(is(4) ? NEWEST : BOTH, is(3) ? nullptr : &place),
            slider(&level, {.least = {0, 40}}, [this] { state ^= 16; }),
            drop_down(&mode, {}, {{"d"}, {"e"}}, {.least = {0, 40}}),
            each(rows, [this](int it) {  // some have the same name
              return part(
                  {.least = {1500, 60}},
                  who(it),
                  tip("row"),
                  on_any_press([this](Hold hold) { holds.push_back(hold); }),
                  on_press([this](Hold hold) { keep(hold); }),
                  on_tap([this] { rows.clear(); }));
            })));
  }
};

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  static Stage stage;
  Maybe<Screen> screen;
  stage.shows([&] { return part({}, screen); });
  std::vector<Hold> holds;
  const auto replace = [&] {
    if (Screen* const it = screen.get()) holds.insert(holds.end(), it->holds.begin(), it->holds.end());
    screen.make();
  };
  replace();
  // At most 80 actions are read, and one or two bytes left at the end are ignored. A first byte of
  // 19 means finger 1 and case 3, a drag.
  for (size_t i = 0; i + 2 < std::min<size_t>(size, 240); i += 3) {
    const int finger = data[i] >> 4 & 1, a = data[i + 1], b = data[i + 2];
    const Vec at = {a * 5, b * 2.8};
    switch (data[i] & 15) {
      case 0:
      case 1:
        stage.press(at, finger, a & 1 ? MOUSE : FINGER);
        break;
      case 2:
      case 3:
        stage.drag({a - 128, b - 128}, finger);
        break;
      case 4:
      case 5:
        stage.release(finger);
        break;
      case 6:
        stage.press(Key(a % 7));
        break;
      case 7:
        stage.release(Key(a % 7));
        break;
      case 8:
        stage.wheel(a - 128, at);
        break;
      case 9:
        stage.point(at);
        break;
      case 10:
        stage.type(std::string_view(reinterpret_cast<const char*>(data + i + 1), 2));
        break;
      case 11:
        if (a & 2) inside::propose(stage, "x\xc3\xa9");
        stage.type(a & 1 ? "\b" : "\n");
        break;
      case 12:
        screen.get()->state ^= unsigned(a);
        screen.get()->typing.focused = b & 1, screen.get()->other.focused = b & 2;
        break;
      case 13:
        if (std::vector<int>& rows = screen.get()->rows; b & 1) {
          rows.resize(size_t(a % 30), b);
        } else if (!rows.empty()) {
          // The check for empty rows comes first, since a remainder by 0 is undefined.
          std::ranges::rotate(rows, rows.begin() + a % ptrdiff_t(rows.size()));
          rows.front() = b;
        }
        break;
      case 14:
        replace();
        break;
      case 15:
        stage.advance(a * 0.002);
        break;
    }
  }
  // Fetches the holds of the last Screen too, which are otherwise still inside it and would escape
  // the check.
  replace();
  stage.cancel_all();
  for (const Hold& hold : holds)
    if (hold.on()) std::abort();
  // The stage is static and outlives this call, but its picture refers to the local screen. It
  // needs another picture before the return, or the next run would begin with a dangling
  // reference.
  screen.drop();
  stage.shows([] { return Part(); });
  stage.advance(0.02);
  return 0;
}
