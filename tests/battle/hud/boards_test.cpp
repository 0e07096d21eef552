// What the boards say, as plain functions.
#include <gtest/gtest.h>

#include "battle/hud/hud_places.h"
#include "battle/hud/names.h"
#include "battle/hud/turn_board.h"
#include "battle/hud/wind_dial.h"

// The mark is replaced wherever it stands, even inside a word: Robot ends in bot and becomes
// RoRival. If nothing remains, the name is RIVAL.
TEST(Names, lose_the_mark_of_bots_and_nothing_of_peoples) {
  const std::pair<const char*, const char*> CASES[] = {
      {"BOT_Alpha", "Alpha"},
      {"Bot - Zeca", "Zeca"},
      {"BOT", "RIVAL"},
      {"Robot", "RoRival"},
      {"[BOT] Max", "[] Max"},
      {"  Malu ", "Malu"},
      {"", "RIVAL"}};
  for (const auto& [name, clean] : CASES) EXPECT_EQ(sanitize_no_bot_text(name), clean);

  // A person's name keeps such letters, and its braces too, as it isn't taken for a format. Only
  // line breaks become spaces, and a blank name of the local player becomes Você.
  SeatPlan person = {.is_bot = false, .is_local_human = true};
  for (const auto& [name, shown] :
       {std::pair("Botelho", "Botelho"),
        {"Zé • {} da Lua", "Zé • {} da Lua"},
        {"a\nb", "a b"},
        {" \n", "Você"}}) {
    person.name = name;
    EXPECT_EQ(shown_name(person), shown);
  }
}

// The rank is one more than the number of others whose delay is below the shooter's delay plus the
// cost. With 50 + 400 = 450 against 10, 20 and 460, two come first, so he is third. On a tie, 245
// against 245, the shooter goes first. The text names the cost alone, not the sum.
TEST(TurnPreview, tells_who_comes_after_the_shot) {
  const struct {
    int delay, cost;
    std::vector<int> others;
    int rank;
    const char* text;
  } CASES[] = {
      {0, 245, {120}, 2, "Pós-Tiro (+245): vai p/ 2º"},
      {0, 245, {245}, 1, "⚡ PÓS-TIRO (+245): JOGA DE NOVO!"},
      {0, 300, {300, 100}, 2, "Pós-Tiro (+300): vai p/ 2º"},
      {50, 400, {10, 20, 460}, 3, "Pós-Tiro (+400): vai p/ 3º"},
      {9, 200, {}, 1, "⚡ PÓS-TIRO (+200): JOGA DE NOVO!"}};
  for (const auto& it : CASES) {
    const TurnPreview preview = compute_post_shot_turn_preview(it.delay, it.cost, it.others);
    EXPECT_EQ(preview.target_rank, it.rank);
    EXPECT_EQ(preview.is_double_turn, it.rank == 1);
    EXPECT_EQ(preview.text, it.text);
  }
}

// Full wind is shown as 26, and the weather can raise it to 1.8 times that, 46.8 or rounded 47.
// Anything stronger stays at 47.
TEST(Wind, is_shown_up_to_what_the_weather_makes_of_it) {
  for (const auto& [part, value] : {std::pair(0.0, 0), {0.5, 13}, {1.0, 26}, {1.8, 47}, {2.0, 47}})
    EXPECT_EQ(compute_display_wind_value(Vec(0, 115 * part), 115), value);
}

// On every glass, also with a notch on either side.
TEST(HudPlaces, keep_what_is_pressed_apart_and_on_the_glass) {
  const std::pair<Vec, Edges> GLASSES[] = {
      {{1280, 720}, {}},
      {{1560, 720}, {60, 0, 0, 20}},
      {{1560, 720}, {0, 0, 60, 0}},
      {{1280, 960}, {}},
      {{1280, 720}, {150, 0, 0, 0}},
      {{1920, 720}, {}}};
  for (const auto& [glass, notch] : GLASSES) {
    SCOPED_TRACE(glass.x);
    const HudPlaces it = hud_places(glass, notch, 8);
    std::vector<Rect> all = {it.menu,  it.chat,   it.chat_lines, it.tag,     it.left,      it.right,
                             it.up,    it.down,   it.own,        it.angle,   it.ruler,     it.rival,
                             it.fire,  it.delays, it.turn,       it.allies,  it.dial,      it.enemies,
                             it.order, it.shot1,  it.shot2,      it.special, it.fire_mode, it.item1,
                             it.item2, it.item3,  it.item4};
    for (size_t a = 0; a < all.size(); ++a) {
      // A notch takes away room at the sides only; up and down the whole glass counts.
      EXPECT_TRUE(all[a].x >= notch.left && all[a].x + all[a].w <= glass.x - notch.right) << a;
      EXPECT_TRUE(all[a].y >= 0 && all[a].y + all[a].h <= glass.y) << a;
      // Each pair is compared once. Two places are apart if one lies wholly beside, above or below
      // the other, where an overlap of 5 across or 1 down is still allowed.
      for (size_t b = 0; b < a; ++b) {
        const bool apart = all[a].x + all[a].w <= all[b].x + 5 || all[b].x + all[b].w <= all[a].x + 5 ||
                           all[a].y + all[a].h <= all[b].y + 1 || all[b].y + all[b].h <= all[a].y + 1;
        EXPECT_TRUE(apart) << a << " and " << b;
      }
    }
  }
}
