/*
 * Works out where everything on a battle's glass lies, from its size, the notch and the number of
 * players. The top bar and the console are placed first, from the edges inwards, and then what
 * lies between them, which is measured from both. Widths come from tables for wide and narrow
 * glasses, and the top bar is squeezed further if that isn't enough. The result is a plain
 * HudPlaces, which keeps no link to its input.
 */
#include "battle/hud/hud_places.h"

#include "battle/hud/fire_control.h"
#include "battle/hud/turn_board.h"
#include "kit/safe_area.h"

namespace {

constexpr float TOP_BAR = 48, CONSOLE = 110;
constexpr Vec CHAT = {620, 204};  // four lines, and the keys above them
// Three keys of 58 at steps of 57 make 172, so neighbours share one unit. place_between() has
// those steps as numbers, which have to change along with these.
constexpr float PAD = 172, PAD_KEY = 58;
constexpr float WEAPON_GAP = 5, ITEM_GAP = 9;
constexpr float BEHIND = 4;  // how far the teams' signs reach behind the wind and the time

struct TopSizes {
  float gap, turn, wing, plaque, order, gains;
};
constexpr TopSizes NARROW_TOP = {5, 238, 148, 96, 162, 176}, WIDE_TOP = {8, 282, 178, 110, 204, 222};

struct ConsoleSizes {
  float from_width, gap, own, weapons, fire, rival, angle, middle_gap;
};
// From wide to narrow, since the first row that fits is taken. The last one starts at 0 and
// catches the rest.
constexpr ConsoleSizes CONSOLES[] = {
    {1550, 10, 248, 280, 168, 154, 188, 12},
    {1400, 10, 232, 264, 162, 144, 176, 12},
    {1200, 8, 194, 214, 146, 120, 142, 10},
    {0, 6, 176, 196, 136, 112, 116, 8}};

float end_of(const Rect& it) {
  return it.x + it.w;
}
float foot_of(const Rect& it) {
  return it.y + it.h;
}

void divide(const Rect& row, float gap, std::initializer_list<Rect*> cards) {
  // The gaps are taken off before dividing: a row of 280 with 4 cards and gaps of 5 gives (280 -
  // 15) / 4 = 66.25 for a card.
  const float count = float(cards.size()), width = (row.w - (count - 1) * gap) / count;
  float x = row.x;
  // exchange() hands out the old x and moves on to the next card's.
  for (Rect* card : cards) *card = {std::exchange(x, x + width + gap), row.y, width, row.h};
}

// Where a notch leaves too little, all but the dial is squeezed.
TopSizes squeezed(TopSizes sizes, float room, float beside_dial) {
  // What can't shrink: the dial's room, less the overlap of the signs on both sides, and three
  // gaps.
  const float fixed = 2 * (beside_dial - BEHIND) + 3 * sizes.gap;
  const float needed = sizes.turn + 2 * (sizes.wing + sizes.plaque) + sizes.order + sizes.gains;
  // For NARROW_TOP in a room of 1000 beside a dial of 36: (1000 - 79) / 1064 is about 0.866, so
  // the turn goes from 238 to 206. Sizes don't grow above the table's, nor shrink below 0.7 of it.
  const float part = std::clamp((room - fixed) / needed, 0.7f, 1.f);
  for (float* it : {&sizes.turn, &sizes.wing, &sizes.order, &sizes.gains}) *it = std::floor(*it * part);
  // A plaque keeps at least 82, even when the others shrink further.
  sizes.plaque = std::max(82.f, std::floor(sizes.plaque * part));
  return sizes;
}

void place_top_bar(HudPlaces& places, Vec glass, const SafeMargins& safe) {
  const float top = safe.top > 8 ? safe.top : 6, end = glass.x - safe.right;
  const bool has_room = end - safe.left >= 1356;
  places.menu = {safe.left, top + 2, has_room ? 88 : 78, 42};
  const float left = end_of(places.menu) + (has_room ? 8 : 6), width = end - left;
  places.top_bar = {left, top, width, TOP_BAR};

  const bool is_short = width < 1168;
  const float beside_dial = is_short ? 36 : 40, dial = is_short ? 80 : 86;
  const TopSizes size =
      squeezed(glass.x >= 1500 && width >= 1378 ? WIDE_TOP : NARROW_TOP, width, beside_dial);
  // From the dial's middle to the outer edge of a team's sign.
  const float half = size.wing + size.plaque + beside_dial - BEHIND;
  // The leftmost and rightmost middle that keep the teams' signs off the turn on one side and the
  // order on the other. On a glass of 1600 without margins they are 710 and 834, so the middle is
  // 800. If the two cross, the first wins and the order has to give way.
  const float first = left + size.turn + size.gap + half,
              last = end - size.order - size.gains - 2 * size.gap - half;
  const float middle = std::round(std::max(first, std::min(glass.x / 2, last)));  // the glass's, if possible

  places.turn = {left, top + 3, size.turn, 42};
  const float whose = size.turn >= 260 ? 121 : 107;
  places.weather = {left + whose, places.turn.y + 4, size.turn - whose - 5, 34};
  places.wind = {middle - beside_dial - size.plaque, top + 4, size.plaque, 40};
  places.time = {middle + beside_dial, top + 4, size.plaque, 40};
  places.allies = {places.wind.x + BEHIND - size.wing, top + 2, size.wing, 44};
  places.enemies = {end_of(places.time) - BEHIND, top + 2, size.wing, 44};
  places.dial = {middle - dial / 2, top - 6, dial, dial};
  places.banners = {middle, foot_of(places.dial) + 18};
  places.gains = {end - size.gains, top + 3, size.gains, 42};
  // Normally right before the gains. Where that would run into the enemies' sign, it starts a gap
  // after that sign instead.
  places.order = {
      std::max(places.gains.x - size.gap - size.order, end_of(places.enemies) + size.gap),
      top + 3,
      size.order,
      42};
}

void place_console(HudPlaces& places, Vec glass, const SafeMargins& safe) {
  const float left = safe.left <= 12 ? 8 : safe.left, right = safe.right <= 12 ? 8 : safe.right;
  const float below = safe.bottom <= 8 ? 6 : std::max(20.f, safe.bottom);
  places.console = {left, glass.y - below - CONSOLE, glass.x - left - right, CONSOLE};
  // Goes by the console's width, not the glass's, so a notch at the side can lead to a smaller
  // row.
  const ConsoleSizes& size = *std::ranges::find_if(
      CONSOLES, [&](const ConsoleSizes& it) { return places.console.w >= it.from_width; });
  const float top = places.console.y;
  places.own = {left + 12, top + 10, size.own, 90};
  places.weapons = {end_of(places.own) + size.gap, top + 14, size.weapons, 82};
  places.fire = {end_of(places.console) - 12 - size.fire, top + 7, size.fire, 96};
  places.rival = {places.fire.x - size.gap - size.rival, top + 10, size.rival, 90};

  // The middle gets what the fixed cards on both sides leave. At a console of 1584 starting at 8,
  // it runs from 579 to 1227: the angle takes 188, the items 448, and the ruler below them the
  // full 648.
  const float from = end_of(places.weapons) + 21, to = places.rival.x - 21;
  places.angle = {from, top + 9, size.angle, 56};
  const float items = end_of(places.angle) + size.middle_gap;
  places.items = {items, top + 9, to - items, 56};
  places.ruler = {from, top + 70, to - from, 32};
  divide(places.weapons, WEAPON_GAP, {&places.shot1, &places.shot2, &places.special, &places.fire_mode});
  divide(places.items, ITEM_GAP, {&places.item1, &places.item2, &places.item3, &places.item4});
}

// Needs the top bar, the weapons, the gains and the console, so it has to run after the other two.
void place_between(HudPlaces& places, Vec glass, const SafeMargins& safe, int players) {
  const float left = safe.left + 6, below_top = foot_of(places.top_bar) + 6;
  places.pad = {left, places.console.y - 8 - PAD, PAD, PAD};
  const auto key = [&](float x, float y) { return Rect(left + x, places.pad.y + y, PAD_KEY, PAD_KEY); };
  places.left = key(0, 57), places.right = key(114, 57), places.up = key(57, 0), places.down = key(57, 114);

  places.tag = {places.weapons.x, places.console.y - 52, 96, 44};
  // Enlarges the place of the delays, whose height also depends on the players.
  // BattleHud::boards() gets the factor back by dividing the width by TurnBoard::WIDTH.
  const float larger = glass.x >= 1400 ? 1.15f : 1;  // a phone's is long, and small
  places.delays = {left, below_top, larger * TurnBoard::WIDTH, larger * TurnBoard::height(players)};
  places.bonuses = {end_of(places.gains) - 300, below_top, 300, 88};
  places.chat = {left, places.pad.y - 38, 98, 32};
  places.chat_lines = {end_of(places.delays) + 10, places.tag.y - 6 - CHAT.y, CHAT.x, CHAT.y};
}

}  // namespace

// The same scale without its rim that FireControl reads a finger on: half of MAX_SHOOT_FORCE lies
// in its middle.
Vec HudPlaces::on_ruler(double force) const {
  const Rect scale = ruler.grown(-FireControl::RULER_RIM);
  return {scale.x + scale.w * force / MAX_SHOOT_FORCE, scale.centre().y};
}

HudPlaces hud_places(Vec glass, Edges notch, int players) {
  // No glass is smaller, but before the first layout it has no size.
  const Vec least = SafeAreaHelper::BASE_VIEWPORT_SIZE;
  glass = {std::max(glass.x, least.x), std::max(glass.y, least.y)};
  const SafeMargins safe = SafeAreaHelper::get_safe_margins(glass, notch);
  HudPlaces places;
  place_top_bar(places, glass, safe);
  place_console(places, glass, safe);
  place_between(places, glass, safe, players);
  // How far the controls reach in from the left, the top, the right and the bottom, as distances
  // from the glass's edges and not as a rectangle. With no margins below, the last is 6 + 110 =
  // 116.
  places.covered = {
      end_of(places.pad), foot_of(places.dial), glass.x - end_of(places.console), glass.y - places.console.y};
  return places;
}
