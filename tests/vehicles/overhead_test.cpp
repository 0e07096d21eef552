/*
 * Checks the texts over mobiles: names with their delay, the numbers of hits, announcements and
 * speech. A test sets a state or adds a text, advances the stage so that it's laid out, and then
 * asks what is seen and where. To find a text's place, several tests press it and let a part
 * beneath note the spot; others read the pieces drawn.
 */
#include <gtest/gtest.h>

#include "engine/tree/show.h"
#include "vehicles/combat_text.h"
#include "vehicles/overhead_display.h"

TEST(CombatText, hits_of_a_salvo_add_up_and_finish_without_their_mobile) {
  Stage stage;
  Own<CombatText> texts;
  Maybe<OverheadDisplay> mobile;
  stage.shows([&] { return part({}, mobile, texts); });
  MobileStatus status = {.name = "Ana", .delay = 12, .has_turn = true};
  // The display asks for the status again as time goes on, so a changed `status` shows after the
  // next advance.
  mobile.make([&] { return status; });
  stage.advance(0.1);
  EXPECT_TRUE(stage.sees("Ana [+12]"));
  status.delay = -3;
  stage.advance(0.1);
  EXPECT_TRUE(stage.sees("Ana [-3]"));

  texts->add_hit(Seat{1}, {300, 400}, {.health_lost = 100, .shown = 100}, false);
  stage.advance(1);
  // A second later the hit still joins the first: 100 + 70 = 170, in two hits. The number belongs
  // to `texts`, so dropping the mobile takes its name away but not the number.
  texts->add_hit(Seat{1}, {300, 400}, {.shield_lost = 20, .health_lost = 50, .shown = 70}, false);
  mobile.drop();
  stage.advance(1);
  EXPECT_TRUE(stage.sees("-170"));
  EXPECT_TRUE(stage.sees("2 HITS!"));
  EXPECT_FALSE(stage.sees("Ana"));
  stage.advance(0.7);
  EXPECT_FALSE(stage.sees("-170"));
}

TEST(CombatText, numbers_of_those_who_stand_close_rise_side_by_side) {
  Stage stage;
  Own<CombatText> texts;
  Vec pressed;
  stage.shows([&] { return part({}, part({}, on_press([&](Hold hold) { pressed = hold.at(); })), texts); });
  // Numbers of different seats are set 130 apart around the first: 470, 600, 730. The second hit
  // of seat 1 adds up to 200 and keeps the first one's x of 600, not 590.
  for (const auto& [seat, x, damage] :
       {std::tuple(Seat{1}, 600, 100), {Seat{2}, 570, 250}, {Seat{3}, 640, 370}, {Seat{1}, 590, 100}})
    texts->add_hit(seat, {x, 300}, {.health_lost = double(damage), .shown = double(damage)}, false);
  stage.advance(0.3);
  for (const auto& [text, x] : {std::pair("-250", 470), {"-200", 600}, {"-370", 730}}) {
    stage.press(text), stage.release();
    EXPECT_NEAR(pressed.x, x, 2) << text;
  }
}

TEST(CombatText, announces_nothing_below_a_board_on_the_glass) {
  Stage stage;
  Own<CombatText> texts;
  Vec pressed;
  stage.shows([&] { return part({}, part({}, on_press([&](Hold hold) { pressed = hold.at(); })), texts); });
  // The board spans x 20 to 240 and y 60 to 310. A text at (100, 200) moves to its right, one at y
  // 500 stays.
  texts->keep_out_of([] { return Rect(20, 60, 220, 250); });
  for (const auto& [text, at, x] :
       {std::tuple("under it", Vec(100, 200), 330), {"far below", {100, 500}, 100}}) {
    texts->announce(text, at, WHITE);
    stage.advance(0.1);
    stage.press(text), stage.release();
    EXPECT_NEAR(pressed.x, x, 2) << text;
  }
}

TEST(CombatText, tells_beside_a_mobile_however_large_it_writes) {
  Stage stage;
  Own<CombatText> texts([] { return 2.0; });
  stage.shows([&] { return part({}, texts); });
  texts->announce_beside("one more line that is long", {400, 300}, WHITE);
  stage.advance(0.1);
  const auto& pieces = inside::show_now(stage).pieces;
  const inside::Piece& pill = pieces[pieces.size() - 2];  // the uppermost but its text
  // The pill's left edge lies 72 from the mobile, times the text scale of 2: 400 + 144 = 544.
  EXPECT_NEAR(pill.place(Vec()).x, 400 + 2 * 72, 1);
}

TEST(CombatText, calls_out_beside_the_number_of_a_hit) {
  Stage stage;
  Own<CombatText> texts;
  Vec pressed;
  stage.shows([&] { return part({}, part({}, on_press([&](Hold hold) { pressed = hold.at(); })), texts); });
  texts->call_out_within([] { return Rect(0, 160, 1280, 400); });
  texts->add_hit(Seat{1}, {600, 250}, {.health_lost = 100, .shown = 100}, false);
  // At 560 the call would run into the number at 600 and moves to 755; at 300 there is room.
  for (const auto& [text, from, x] : {std::tuple("in the way", Vec(560, 0), 755), {"aside", {300, 0}, 300}}) {
    texts->call_out(text, from, WHITE);
    stage.advance(0.1);
    stage.press(text), stage.release();
    EXPECT_NEAR(pressed.x, x, 2) << text;
  }
}

// Whatever strangers write stays clear of the turn's sign, and on the glass.
TEST(Speech, has_three_lines_at_most_and_grows_upwards) {
  Stage stage;
  MobileStatus status = {.name = "Ana"};
  Own<OverheadDisplay> mobile([&] { return status; });
  stage.shows([&] { return part({.at = {640, 400}, .lay = POINT}, mobile); });
  stage.advance(0.1);
  const auto bubble = [&](const std::string& text) {
    mobile->say(text);
    stage.advance(0.1);
    const auto& pieces = inside::show_now(stage).pieces;
    const inside::Piece& it = pieces[pieces.size() - 2];  // the uppermost but its text
    const Vec from = it.place(Vec()), to = it.place(it.size);
    return Rect{from.x, from.y, to.x - from.x, to.y - from.y};
  };
  std::string endless;
  for (int i = 0; i < 200; ++i) endless += "blá ";
  const Rect one = bubble("Oi!"), most = bubble(endless);
  // Equal lower edges mean that further lines push the bubble's top upwards.
  EXPECT_NEAR(one.y + one.h, most.y + most.h, 0.5);
  EXPECT_GT(most.h, 2 * one.h);
  EXPECT_LT(most.h, 3.2 * one.h);
  EXPECT_LT(most.w, 230);
  status.room_above = 190;
  EXPECT_NEAR(bubble(endless).y, 400 - 190, 0.5) << "where it would lie behind the controls";
  EXPECT_NEAR(bubble("Oi!").y, 400 - 190, 0.5);
  status.room_left = [] { return 40.f; };
  EXPECT_NEAR(bubble(endless).x, 640 - 40, 0.5) << "where it would lie behind the board";
  // The default for the left comes back first, so the right limit alone decides: 640 + 30 = 670.
  status.room_left = MobileStatus().room_left, status.room_right = 30;
  const Rect last = bubble(endless);
  EXPECT_NEAR(last.x + last.w, 640 + 30, 0.5) << "where it would leave the glass";

  mobile->say("Sua vez");
  // A new sentence replaces the old one and is gone between 3.5 and 4.1 s later.
  stage.advance(3.5);
  EXPECT_TRUE(stage.sees("Sua vez"));
  EXPECT_FALSE(stage.sees("Oi!"));
  stage.advance(0.6);
  EXPECT_FALSE(stage.sees("Sua vez"));
}
