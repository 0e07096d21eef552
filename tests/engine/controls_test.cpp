/*
 * Plays a user's fingers, mouse and keys on a stage and checks what text fields, selectable text,
 * sliders and drop-down lists do with them. Each fixture shows a picture whose controls point at
 * the fixture's own variables, so a test acts on the stage and then reads those variables, or asks
 * the stage which text is seen. Some tests show a picture of their own instead. Time passes only
 * where a test lets it, which matters for holding a finger still and for whatever settles in the
 * next frame.
 */
#include "engine/controls.h"

#include <gtest/gtest.h>

#include "engine/controls/typing.h"
#include "engine/selectable_text.h"
#include "engine/tree/show.h"
#include "engine/tree/theatre.h"

namespace {

// What the fixtures share. The callback holds the address of the fixture, so this must stay where
// it was made. A tap takes no time at all.
struct Controls : testing::Test {
  Stage stage;
  int calls = 0;
  std::function<void()> call = [this] { ++calls; };
  void tap(Vec at) { stage.press(at), stage.release(); }
  void strike(Key key) { stage.press(key), stage.release(key); }
};

// Two fields of 200 x 40 with a gap of 10: the first covers y from 0 to 40, the second from 50 to
// 90. A tap below them adds 100 to the calls and Enter in the first adds 1, so one number tells
// both apart.
struct Inputs : Controls {
  Typing name = {}, word = {.masked = true};
  Inputs() {
    stage.shows([this] {
      const Text look = {.size = 20, .across = BEGIN};
      return part(
          {.lay = COLUMN, .gap = 10},
          input(&name, look, "Apelido", {.least = {200, 40}, .across = BEGIN}, call),
          input(&word, look, "Senha", {.least = {200, 40}, .across = BEGIN}),
          part({.share = 1}, on_tap([this] { calls += 100; })));
    });
  }
  void focus() { tap({100, 20}); }
};

TEST_F(Inputs, text_goes_to_the_field_in_use_until_enter) {
  EXPECT_TRUE(stage.sees("Apelido"));
  stage.type("lost");
  focus();
  stage.type("Zé");
  stage.type("\b");
  stage.type("oe");
  EXPECT_EQ(name.text, "Zoe");
  EXPECT_TRUE(stage.sees("Zoe"));
  tap({100, 70});
  EXPECT_FALSE(name.focused);
  // The astronaut is three code points but one character: it makes one bullet, and one backspace
  // removes it.
  stage.type("1ç👩‍🚀");
  EXPECT_EQ(word.text, "1ç👩‍🚀");
  EXPECT_TRUE(stage.sees("•••"));
  EXPECT_FALSE(stage.sees("••••"));
  stage.type("\b");
  EXPECT_EQ(word.text, "1ç");
  focus();
  stage.type("\n");
  // Only Enter has called back. Leaving the field by a tap on the other one did not.
  EXPECT_EQ(calls, 1);
  EXPECT_FALSE(name.focused);
  stage.type("late");
  EXPECT_EQ(name.text, "Zoe");
}

TEST_F(Inputs, the_caret_follows_taps_and_arrows) {
  focus();
  stage.type("abcd");
  strike(KEY_LEFT);
  strike(KEY_LEFT);
  stage.type("–");
  EXPECT_EQ(name.text, "ab–cd");
  stage.type("\b");
  stage.type("\b");
  EXPECT_EQ(name.text, "acd");
  tap({5, 20});
  stage.type("\b");
  stage.type(">");
  EXPECT_EQ(name.text, ">acd");
  tap({195, 20});
  stage.type("<");
  EXPECT_EQ(name.text, ">acd<");
  // More steps than there are letters, so the caret stops at the beginning. In the shorter text
  // that the game writes, it must stop after the x in the same way.
  for (int i = 0; i < 9; ++i) strike(KEY_LEFT);
  name.text = "x";  // the game writes too
  strike(KEY_RIGHT);
  strike(KEY_RIGHT);
  stage.type("y");
  EXPECT_EQ(name.text, "xy");
}

// As a chat does that stays open: the caret had stood within the line that was sent.
TEST_F(Inputs, types_in_order_after_the_game_has_emptied_the_field) {
  focus();
  stage.type("abc");
  strike(KEY_LEFT);
  // The caret stood after the second letter. Four more letters carry the new text past that place,
  // where a caret kept from the old text would mix up their order.
  name.text.clear();
  for (const char* letter : {"d", "e", "f", "g"}) stage.type(letter);
  EXPECT_EQ(name.text, "defg");
}

TEST_F(Inputs, the_caret_goes_left_in_what_is_read_from_right_to_left) {
  focus();
  stage.type("אבגד");
  // The end of the text is at its left, so the right arrow steps back over the last letter. The
  // tap near the left edge further down leads to the end for the same reason.
  strike(KEY_RIGHT);
  stage.type("1");
  EXPECT_EQ(name.text, "אבג1ד");
  name = {.text = "אבגד", .focused = true};
  tap({11, 20});
  stage.type("!");
  EXPECT_EQ(name.text, "אבגד!");
}

TEST_F(Inputs, a_desktops_keys_edit_at_both_ends) {
  focus();
  // Editing keys come through the same call as letters. The first DELETE takes the a, the second
  // finds nothing behind the caret.
  for (const auto key :
       {std::string_view("abcd"), inside::TO_BEGIN, inside::DELETE, {"x"}, inside::TO_END, inside::DELETE})
    stage.type(key);
  stage.type("y");
  EXPECT_EQ(name.text, "xbcdy");
}

// Predictions and accents are typed, taken back letter by letter, and typed again.
TEST_F(Inputs, composes_a_text_as_a_phones_keyboard_does) {
  const auto change = [&](int taken_back, const char* typed) {
    for (int i = 0; i < taken_back; ++i) stage.type("\b");
    stage.type(typed);
    stage.advance(0.1);
  };
  focus();
  for (const char* letter : {"n", "a", "o"}) change(0, letter);
  change(2, "ão ");
  change(0, "❤️");
  // The heart is two code points and the family below is five, and the keyboard sends a backspace
  // for each. Together they may take out just that one character: the space before it has to stay,
  // though elsewhere a single backspace removes a whole character.
  change(2, "👨‍👩‍👧");
  EXPECT_EQ(name.text, "não 👨‍👩‍👧");
  change(5, "");
  change(1, "!");
  EXPECT_EQ(name.text, "não!");
}

TEST_F(Inputs, tab_leads_around_all_fields_and_back) {
  Typing code, hidden;
  stage.shows([&] {
    const auto field = [](Typing* it) { return input(it, {}, "", {.least = {200, 40}, .across = BEGIN}); };
    return part(
        {.lay = COLUMN}, field(&name), part({.enabled = false}, field(&hidden)), field(&word), field(&code));
  });
  focus();
  const std::string_view next = inside::TO_NEXT_FIELD, back = inside::TO_FIELD_BEFORE;
  // The way is name, word, code, around to name, back around to code, and back to word. The
  // disabled field is passed over in both directions.
  for (const std::string_view key : {{"a"}, next, {"b"}, next, {"c"}, next, {"d"}, back, {"e"}, back, {"f"}})
    stage.type(key);
  EXPECT_EQ(name.text + " " + word.text + " " + code.text, "ad bf ce");
  EXPECT_EQ(hidden.text, "");
}

TEST_F(Inputs, what_an_input_method_proposes_is_seen_and_not_yet_typed) {
  focus();
  stage.type("ab");
  strike(KEY_LEFT);
  inside::propose(stage, "にほ");
  EXPECT_TRUE(stage.sees("aにほb"));
  inside::propose(stage, "日本");
  EXPECT_TRUE(stage.sees("a日本b"));
  EXPECT_EQ(name.text, "ab");
  // The typed text takes the place of the proposal at the caret instead of joining it.
  stage.type("日本");
  EXPECT_EQ(name.text, "a日本b");
  inside::propose(stage, "x");
  tap({100, 70});
  EXPECT_TRUE(stage.sees("a日本b"));
  EXPECT_FALSE(stage.sees("x")) << "it goes with the field";
}

TEST_F(Inputs, the_game_may_move_the_focus) {
  focus();
  stage.type("a");
  word.focused = true;
  stage.type("b");
  // Works only if name lost its flag when word took over; otherwise this would change nothing and
  // the c would go to word.
  name.focused = true;
  stage.type("c");
  EXPECT_EQ(name.text, "ac");
  EXPECT_EQ(word.text, "b");
  EXPECT_FALSE(word.focused);
  stage.type("\n");
  inside::show(stage, 0.01), inside::show(stage, 0.01);
  EXPECT_GT(inside::idle_time(stage), 0) << "nobody types any more";
}

TEST_F(Inputs, a_disabled_field_takes_nothing_and_goes_on_afterwards) {
  bool enabled = true;
  stage.shows([&] { return part({.enabled = enabled}, input(&name, {}, "", exactly({0, 0, 200, 40}))); });
  focus();
  stage.type("a");
  enabled = false;
  stage.type("b");
  EXPECT_TRUE(inside::typed_at(stage).empty());
  enabled = true;
  // No tap in between: the field is still the one in use.
  stage.type("c");
  EXPECT_EQ(name.text, "ac");
}

TEST_F(Inputs, a_maximum_counts_what_a_reader_calls_characters) {
  name.most = 4;
  focus();
  stage.type("é👍🏽");
  // Two characters are there, so a and b fill the field. The line break within a longer text
  // doesn't act as Enter, since the field still takes letters further down without a new tap.
  stage.type("ab\ncd");
  EXPECT_EQ(name.text, "é👍🏽ab");
  stage.type("x");
  EXPECT_EQ(name.text, "é👍🏽ab");
  name.text.clear();
  // 0xff never occurs in UTF-8, 0x01 is a control character and 0xc3 lacks its second byte. The
  // literal is split because \x01b would be read as one escape.
  stage.type(
      "a\xff\x01"
      "b\xc3");  // damaged
  EXPECT_EQ(name.text, "ab");
}

TEST_F(Inputs, a_text_longer_than_its_field_slides_with_the_caret) {
  focus();
  for (int i = 0; i < 60; ++i) stage.type("W");
  const double end = name.slid;
  EXPECT_GT(end, 200);
  tap({195, 20});  // near the end already
  stage.type("!");
  EXPECT_EQ(name.text.find('!'), name.text.size() - 1);
  for (int i = 0; i < 70; ++i) strike(KEY_LEFT);
  EXPECT_EQ(name.slid, 0);
  // A fresh Typing replaces the slide too, so what is measured next comes from the caret alone.
  word = {.text = name.text, .focused = true};  // the game leads there
  stage.advance(0.01);
  EXPECT_GT(word.slid, end / 2);
}

TEST_F(Inputs, keys_belong_to_the_field_while_one_types) {
  int fired = 0;
  stage.shows([&] {
    return part(
        {},
        input(&name, {}, "", exactly({0, 0, 200, 40})),
        part(exactly({0, 100, 50, 50}), key(KEY_SPACE), on_tap([&] { ++fired; })),
        part(exactly({0, 200, 50, 50}), key(KEY_BACK), on_tap([&] { fired += 10; })));
  });
  focus();
  strike(KEY_SPACE);
  strike(KEY_BACK);
  EXPECT_EQ(fired, 0);
  EXPECT_FALSE(name.focused);
  strike(KEY_SPACE);
  strike(KEY_BACK);
  // 1 for the space key and 10 for the back key. The first back key only ended the typing.
  EXPECT_EQ(fired, 11);
}

TEST_F(Inputs, a_tap_elsewhere_ends_it_first_and_the_window_knows_the_field) {
  EXPECT_TRUE(inside::typed_at(stage).empty());
  focus();
  stage.advance(0.1);
  EXPECT_EQ(inside::typed_at(stage), (Rect{0, 0, 200, 40}));
  tap({100, 500});
  // The tap that ends the typing also reaches the part under it, and it doesn't count as Enter,
  // which would make 101.
  EXPECT_EQ(calls, 100);
  EXPECT_FALSE(name.focused);
  stage.advance(0.1);
  EXPECT_TRUE(inside::typed_at(stage).empty());
}

TEST_F(Controls, a_field_behind_the_keyboard_moves_above_it) {
  Typing chat;
  stage.shows([&] { return part({}, input(&chat, {}, "", exactly({100, 660, 400, 40}))); });
  tap({300, 680});
  stage.keyboard = 300;
  stage.advance(1);
  const Rect field = inside::typed_at(stage);
  // The glass is 720 high, so a keyboard of 300 leaves 420. The field moves above that, but not
  // much further than it must.
  EXPECT_LE(field.y + field.h, 420);
  EXPECT_GT(field.y, 300);
  tap({300, field.y + 20});
  EXPECT_TRUE(chat.focused);
  chat.focused = false;
  stage.keyboard = 0;
  stage.advance(1);
  tap({300, 680});
  EXPECT_TRUE(chat.focused);
}

// The middle piece is half as large as the others, so a selection crosses sizes. The tall part
// below gives the list something to scroll. The device stands before the text, which is built with
// it.
struct Selections : Controls {
  ScriptedDevice device;
  Own<SelectableText> text{
      device,
      RichText{
          {{"Suporte: "}, {"ajuda@jogo.example", WHITE, 0.5}, {".\nAté já"}},
          {.size = 20, .across = BEGIN, .down = BEGIN, .lines = 9}}};
  Vec place;  // of the list
  Selections() {
    stage.shows(
        [this] { return part({.lay = COLUMN}, scrolls(DOWN, &place), text, part({.least = {0, 5000}})); });
  }
};

TEST_F(Selections, a_mouse_marks_what_ctrl_c_copies) {
  strike(KEY_COPY);
  EXPECT_EQ(device.copied, "");
  stage.press({1, 12}, 0, MOUSE);
  stage.drag({500, 0}), stage.release();
  strike(KEY_COPY);
  EXPECT_EQ(device.copied, "Suporte: ajuda@jogo.example.");
  stage.press({500, 40}, 0, MOUSE);
  // A drag is a step, not a place: from (500, 40) this leads to (1, 12).
  stage.drag({-499, -28}), stage.release();
  strike(KEY_COPY);
  EXPECT_EQ(device.copied, "Suporte: ajuda@jogo.example.\nAté já") << "backwards, over two lines";
  EXPECT_EQ(place, Vec());
}

TEST_F(Selections, a_finger_copies_the_word_on_which_it_rests) {
  stage.press({150, 12});
  stage.advance(0.4);
  EXPECT_EQ(device.copied, "");
  stage.advance(0.2);
  EXPECT_EQ(device.copied, "ajuda@jogo.example") << "without the full stop";
  stage.release();
  device.copied.clear();
  stage.press({150, 12});
  // Moving before the time is up gives the finger to the list, and no waiting afterwards copies
  // anything.
  stage.drag({0, -30});
  stage.advance(1);
  EXPECT_EQ(device.copied, "");
  EXPECT_GT(place.y, 0);
}

struct Sliders : Controls {
  double level = 0.5;
  Vec place;
  Sliders() {
    stage.shows([this] {
      return part(
          {.least = {400, 100}, .across = BEGIN, .down = BEGIN, .lay = COLUMN},
          scrolls(DOWN, &place),
          slider(&level, {.least = {230, 50}, .across = BEGIN}, call),
          part({.least = {200, 500}}));
    });
  }
};

TEST_F(Sliders, a_slider_follows_the_finger_and_keeps_it) {
  stage.press(Vec{65, 25});
  // The range is 200 wide and starts at 15: (65 - 15) / 200 = 0.25, and 100 further right it's
  // 0.75.
  EXPECT_NEAR(level, 0.25, 1e-5);
  stage.drag({100, 2});
  EXPECT_NEAR(level, 0.75, 1e-5);
  stage.drag({0, 60});  // no list takes it now
  EXPECT_EQ(place.y, 0);
  stage.drag({900, 0});
  EXPECT_EQ(level, 1);
  stage.release();
  EXPECT_EQ(level, 1);
  // The press, the step to 0.75 and the step to 1. Neither the move straight down nor the release
  // changes the level, so they don't call.
  EXPECT_EQ(calls, 3);
}

TEST_F(Sliders, a_list_that_takes_the_finger_puts_the_slider_back) {
  stage.press(Vec{65, 25});
  stage.drag({0, -20});
  // Back to what it was before the press, which had already set 0.25.
  EXPECT_EQ(level, 0.5);
  EXPECT_EQ(place.y, 20);
  stage.release();
  EXPECT_EQ(level, 0.5);
}

// The box lies in a part that clips at a height of 60, so the open list has to be drawn outside of
// it. The third choice is disabled, and taps that get through to the background are counted.
struct DropDowns : Controls {
  int mode = 0, below = 0;
  std::vector<Choice> choices = {{"1x1"}, {"2x2"}, {"3x3", false}, {"4x4"}};
  Place room = {.at = {10, 10}, .least = {200, 44}, .across = BEGIN, .down = BEGIN};
  DropDowns() {
    stage.shows([this] {
      return part(
          {},
          part({}, on_tap([this] { ++below; })),
          part(
              {.least = {300, 60}, .across = BEGIN, .down = BEGIN, .clips = true},
              drop_down(&mode, {.size = 18}, choices, room, call)));
    });
  }
  void press(const char* text) { stage.press(text), stage.release(), stage.advance(0.02); }
};

TEST_F(DropDowns, one_chooses_among_what_is_enabled) {
  press("1x1");
  EXPECT_TRUE(stage.sees("4x4"));
  press("3x3");
  EXPECT_EQ(mode, 0);
  press("4x4");
  EXPECT_EQ(mode, 3);
  EXPECT_EQ(calls, 1);
  EXPECT_FALSE(stage.sees("2x2"));
  press("4x4");
  EXPECT_TRUE(stage.sees("2x2"));
  // By place, as the box and the list both say 4x4 now. Choosing what is chosen already closes the
  // list without a call.
  tap({60, 200});  // once more, in the list
  EXPECT_FALSE(stage.sees("2x2"));
  EXPECT_EQ(calls, 1);
  EXPECT_EQ(mode, 3);
  EXPECT_EQ(below, 0);
}

TEST_F(DropDowns, it_closes_whenever_its_place_is_no_longer_what_it_was) {
  bool there = true, visible = true, enabled = true;
  Vec place;
  stage.shows([&] {
    return part(
        {},
        part({}, on_tap([this] { ++below; })),
        part(
            {.least = {300, 300}, .across = BEGIN, .down = BEGIN, .lay = COLUMN},
            scrolls(DOWN, &place),
            there ? part({.visible = visible, .enabled = enabled}, drop_down(&mode, {}, choices, room, call))
                  : Part(),
            part({.least = {10, 900}})));
  });
  const struct {
    const char* what;
    std::function<void()> happens;
  } CASES[] = {
      {"a tap outside", [&] { tap({900, 600}); }},
      {"the back key", [&] { strike(KEY_BACK); }},
      {"it goes", [&] { there = false; }},
      {"it's hidden", [&] { visible = false; }},
      {"it's disabled", [&] { enabled = false; }},
      {"what it lies in scrolls", [&] { place.y = 20; }}};
  for (const auto& [what, happens] : CASES) {
    SCOPED_TRACE(what);
    place = {};
    stage.advance(0.1);
    press("1x1");
    ASSERT_TRUE(stage.sees("2x2"));
    happens();
    stage.advance(0.4);
    // Put back before looking: a list that was merely hidden along with its place, and not closed,
    // would be seen again.
    there = visible = enabled = true;
    EXPECT_FALSE(stage.sees("2x2"));
    tap({900, 600});
    // Exactly one, so in the first case the tap that closed the list wasn't passed on to the
    // background.
    EXPECT_EQ(std::exchange(below, 0), 1) << "nothing is in the way any more";
  }
  EXPECT_EQ(calls, 0);
}

// All three share one variable, so that can't tell which of them is open. One is drawn by a
// widget, the other two by the stage's own picture.
TEST_F(DropDowns, of_several_on_one_field_only_the_tapped_one_opens) {
  struct Panel : Widget {
    DropDowns& test;
    explicit Panel(DropDowns& test) : test(test) {}
    Part picture() override { return drop_down(&test.mode, {}, test.choices, test.room); }
  };
  const Own<Panel> panel(*this);
  stage.shows([&] {
    Place second = room, third = room;
    second.at.x = 400, third.at.x = 800;
    return part(
        {}, part({}, panel), drop_down(&mode, {}, choices, second), drop_down(&mode, {}, choices, third));
  });
  for (const float x : {50, 450, 850}) {
    tap({x, 30});
    stage.advance(0.1);
    std::vector<float> lists;
    // The boxes say 1x1, so only an open list says 4x4. There must be one, near the box that was
    // tapped.
    for (const inside::SeenPart& it : parts_seen(inside::Backstage::theatre(stage)))
      if (stage.sees("4x4") && it.node->look && it.node->shown->drawing.says("4x4"))
        lists.push_back(it.place.origin.x);
    ASSERT_EQ(lists.size(), 1);
    EXPECT_NEAR(lists[0], x, 80);
    tap({x, 30});
    stage.advance(0.1);
    EXPECT_FALSE(stage.sees("4x4"));
  }
}

TEST_F(DropDowns, many_choices_scroll_and_stay_on_the_glass) {
  choices.clear();
  for (int i = 0; i < 40; ++i) choices.push_back({"Mapa " + std::to_string(i)});
  mode = 20;
  // Just 60 above the lower edge of the glass, so the list can't simply hang below its box. It
  // must also open near the chosen entry for number 22 to be in sight.
  room.at.y = 660;
  stage.shows([this] { return drop_down(&mode, {.size = 18}, choices, room); });
  press("Mapa 20");
  const inside::SeenPart* const entry = part_that_says(inside::Backstage::theatre(stage), "Mapa 22");
  ASSERT_TRUE(entry);
  const Vec middle = entry->place(entry->node->size * 0.5);
  EXPECT_LT(middle.y, 720);
  tap(middle);
  EXPECT_EQ(mode, 22);
}

}  // namespace
