/*
 * Paints the plates along the top from plain values that the caller fills in; nothing is kept
 * between two frames. Widths follow the painter's size, and heights are fixed. The plates of the
 * two teams share one drawing that is mirrored for the other side, and wind and time share one
 * long plate whose middle stays free for the dial.
 */
#include "battle/hud/top_bar.h"

#include "battle/hud/turn_board.h"
#include "kit/captions.h"
#include "kit/icons.h"
#include "kit/pictures.h"

namespace {

constexpr double LARGE = 31;  // what decides a shot
constexpr int LAST_SECONDS = 5;

}  // namespace

void TurnSign::paint(Painter p) const {
  const Vec size = p.size();
  const Colour rim = is_own ? OWN_TURN : OTHERS_TURN;
  const Fill fill = is_own ? Fill{0x3aecae, 0x12805f} : Fill{0xf27048, 0x9c2f22};
  p.draw(Plate{.rim = rim, .border = rim.mixed(BLACK, 0.3), .radius = 11});
  // The weather's sign lies at the right end, so the pill stops before it. With a width of 300 and
  // 100 kept free, it's 189 wide and ends at 197.
  const Rect pill = {8, 7, size.x - beside - 11, 28};
  p.draw(
      Box{.fill = fill, .fold = 0.5, .corners = 9, .border = 1.5, .border_colour = rim.mixed(WHITE, 0.4)},
      pill);
  p.draw(yielding(caption(text, 13, is_own ? 0xebfff6 : 0xffe9d6)), pill.grown(-1));
}

void WeatherSign::paint(Painter p) const {
  p.draw(Picture{satellite}, {0, 4, 26, 26});
  p.draw(
      yielding(caption_from_left(name, 13, colour.mixed(WHITE, 0.35))), {28, 0, p.size().x - 28, p.size().y});
}

void Wing::paint(Painter p) const {
  const Vec size = p.size();
  // Keeps the distance to the edge but changes the edge. On a plate 160 wide, a box at 10 with a
  // width of 62 moves to 160 - 10 - 62 = 88. The text in it must change its alignment as well,
  // which is done below for the title.
  const auto side = [&](Rect it) {  // drawn for the left one
    if (!is_own) it.x = size.x - it.x - it.w;
    return it;
  };
  p.draw(Plate{
      .rim = team, .body = team.mixed(0x0a1428, 0.78), .border = team.mixed(BLACK, 0.35), .radius = 12});
  Text title = caption(is_own ? "ALIADOS" : "INIMIGOS", 13, team.mixed(WHITE, 0.7));
  title.across = is_own ? BEGIN : END;
  p.draw(title, side({10, 4, 62, 35}));
  // The icon goes when nobody is left, while the pill still shows the 0.
  if (count > 0) p.draw(Icon{is_own ? Icon::SHIELD : Icon::DIAMOND, team}, side({size.x - 72, 12, 20, 20}));
  const Rect pill = side({size.x - 46, 7, 34, 29});
  p.draw(Box{.fill = {0x050d1f, 0x12264a}, .corners = 8, .border = 1.5, .border_colour = team}, pill);
  p.draw(caption(std::to_string(count), 23), pill);
}

void WindAndTime::paint(Painter p) const {
  const Vec size = p.size();
  p.draw(Plate{.rim = 0xffc94a, .body = 0x1a2440, .border = 0x8a6a2a, .radius = 12});
  p.draw(caption_from_left("VENTO", 13, 0xffe9a8), {9, 3, 42, 36});
  // The number ends 8 before the inner edge of the left plaque: with 96 it reaches from 46 to 88.
  // The clock and the seconds are measured from where the right plaque begins, so both stay clear
  // of the dial.
  p.draw(caption(std::to_string(wind), LARGE, colour_of_wind(wind, climate)), {plaque - 50, 2, 42, 37});
  p.draw(Icon{Icon::CLOCK}, {size.x - plaque + 10, 11, 19, 19});
  // Red from 5 seconds down. A time below 0 is written as 0 but keeps the red.
  const Colour colour = seconds <= LAST_SECONDS ? 0xff4e5c : 0x60fce0;
  p.draw(
      caption(format_text("{}s", std::max(0, seconds)), LARGE, colour),
      {size.x - plaque + 28, 2, plaque - 34, 37});
}

// Knows two looks: whatever isn't solar is painted as the mirror, so it's meant for those two
// climates. The letters are the dial's own for east and west.
void ClimateTag::paint(Painter p) const {
  const bool is_solar = climate == WindClimate::SOLAR;
  p.draw(
      Box{.fill = is_solar ? Fill{0xd9540f, 0x8f2a05} : Fill{0x5b1296, 0x2e054f},
          .corners = 6,
          .border = 1.6,
          .border_colour = is_solar ? 0xfde047 : 0xd8b4fe});
  p.draw(caption(is_solar ? "1.8X" : "L ↔ O", 13, is_solar ? 0xfff6d6 : 0xf0e2ff));
}

void Gains::paint(Painter p) const {
  const Vec size = p.size();
  // The line between gold and GP lies a little right of the centre, as the coin and the gold need
  // more room. At a width of 200 it's at 112, and the GP get 58.
  const float middle = std::round(0.52f * size.x) + 8;
  p.draw(Plate{.rim = 0xffc94a, .body = 0x1a2440, .border = 0x8a6a2a, .radius = 11});
  p.draw(COIN, {8, 9, 24, 24});
  p.draw(caption(format_text("{} Gold", gold), 13, 0xffe052), {32, 4, middle - 34, 34});
  p.draw(Box{.fill = {0xffe9a8, 0.5}}, {middle, 9, 1.5, 24});
  p.draw(Icon{Icon::STAR}, {middle + 5, 11, 19, 19});
  p.draw(caption(format_text("{} GP", gp), 13, 0x9be8ff), {middle + 24, 4, size.x - middle - 30, 34});
}
