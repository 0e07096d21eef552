/*
 * Foretells a player's place after a shot and draws the order of turns in two sizes: a board with
 * rows, and a plate with a single line of it. The board draws its rows in the order given and
 * sorts nothing, so the caller must put the next player first. The delays on the board are written
 * as the distance to that first row. Its height is worked out apart from the painting, from the
 * same constants, so both must change together.
 */
#include "battle/hud/turn_board.h"

#include "kit/captions.h"
#include "kit/icons.h"

namespace {

constexpr float HEAD = 24, FOOT = 22, BELOW = 5;
constexpr int MOST_ROWS = 8, DENSE_FROM = 5;
constexpr Colour GOLD_LINE = 0xfbbf24;

struct RowSize {
  float height, gap;
};
// From five rows on they move closer: a row takes 25.5 with its gap instead of 27.
RowSize size_of(int rows) {
  return rows < DENSE_FROM ? RowSize{25, 2} : RowSize{24, 1.5};
}

struct RowLook {
  Fill back;
  Colour border, name;
};
// The order of the questions matters: the first row is gold even if it's the player's own, which
// then shows in its blue back.
RowLook look_of(const TurnRow& it, bool is_first) {
  if (is_first) return {{it.is_own ? Colour(0x243d61) : Colour(0x4a3d10), 0.9}, GOLD_LINE, 0xfef08a};
  if (it.is_own) return {{Colour(0x1a3b6b), 0.85}, {0x52d1ff, 0.8}, 0xe0f2fe};
  return {{Colour(0x0a1224), 0.7}, {0x385c8a, 0.4}, it.team.mixed(WHITE, 0.62)};
}

// A box with a text in its middle.
void pill(Painter p, Rect room, Fill fill, Colour border, const std::string& text, Colour ink) {
  p.draw(Box{.fill = fill, .corners = 5, .border = 1, .border_colour = border}, room);
  p.draw(caption(text, 13, ink), room);
}

// Points at the player on turn. That needn't be the first row: while a player thinks, the delay grows.
void turn_mark(Painter p, bool is_own) {
  const double middle = p.size().y / 2;
  // The arrow begins 7 left of the row, which itself is 5 inside the board, so it sticks out by 2
  // there. The dark outline comes first and the colour covers its inner half.
  const std::vector<Vec> arrow = {{-7, middle - 7}, {4.5, middle}, {-7, middle + 7}};
  p.line(arrow, {.colour = INK, .width = 5, .closed = true, .round = true});
  p.fill(arrow, is_own ? OWN_TURN : OTHERS_TURN);
}

}  // namespace

// Only players with strictly less delay go ahead, so a tie favours the one who shoots. With a
// delay of 100, a cost of 50 and others at 120, 150 and 180, the new delay is 150 and the place 2.
// At a cost of 20 nobody is below 120, so the place is 1 and the player goes again. A cost below 0
// counts as 0.
TurnPreview compute_post_shot_turn_preview(int delay, int shot_cost, const std::vector<int>& others) {
  TurnPreview it = {.shot_cost = std::max(0, shot_cost)};
  it.projected_delay = delay + it.shot_cost;
  it.target_rank =
      1 + int(std::ranges::count_if(others, [&](int other) { return other < it.projected_delay; }));
  it.is_double_turn = it.target_rank == 1;
  it.text = it.is_double_turn ? format_text("⚡ PÓS-TIRO (+{}): JOGA DE NOVO!", it.shot_cost)
                              : format_text("Pós-Tiro (+{}): vai p/ {}º", it.shot_cost, it.target_rank);
  return it;
}

// Four rows need 24 + 4 * 27 + 2 + 22 + 5 = 161. Ten are cut to eight, which need 257. The caller
// should ask for this height, since the foot is placed from the lower edge and the rows from the
// upper one.
float TurnBoard::height(int rows) {
  const RowSize row = size_of(rows);
  return HEAD + float(std::min(rows, MOST_ROWS)) * (row.height + row.gap) + 2 + FOOT + BELOW;
}

std::string TurnBoard::picture_of(MobileId mobile) {
  return format_text("src/assets/vehicles/default_composed/{}.png", mobile->id);
}

void TurnBoard::paint(Painter p) const {
  const Vec size = p.size();
  // Rows past the eighth aren't drawn, and the foot keeps its place below the rest.
  const int count = std::min(int(rows.size()), MOST_ROWS);
  p.draw(Box{.fill = {BLACK, 0.35}, .corners = 10}, {0, 3, size.x, size.y});
  p.draw(
      Box{.fill = {{0x14264a, 0.92}, {0x0a1428, 0.92}},
          .corners = 9,
          .border = 1.5,
          .border_colour = {0x42c2f5, 0.8}});
  p.draw(Box{.fill = GOLD_LINE}, {10, 1.5, size.x - 20, 1.5});
  p.draw(Icon{Icon::HOURGLASS}, {9, 5, 15, 15});
  p.draw(caption_from_left("ORDEM DE TURNO", 13, GOLD_LINE), {27, 4, size.x - 78, 17});
  Text column = caption("+DLY", 13, 0x7dd3fc);
  column.across = END;
  p.draw(column, {size.x - 58, 4, 49, 17});

  const RowSize row_size = size_of(count);
  for (int i = 0; i < count; ++i)
    row(p.in({5, HEAD + float(i) * (row_size.height + row_size.gap), size.x - 10, row_size.height}), i);
  const Rect foot = {5, size.y - BELOW - FOOT, size.x - 10, FOOT};
  if (is_double_turn)
    pill(p, foot, {0x1c7a3c, 0x0f4a26}, GOLD_LINE, preview, 0xfde047);
  else
    pill(p, foot, {0x14284d, 0x0d1a36}, {0x48adef, 0.7}, preview, 0xbae6fd);
}

void TurnBoard::row(Painter p, int number) const {
  const TurnRow& it = rows[size_t(number)];
  const Vec size = p.size();
  const bool is_first = number == 0;
  const RowLook look = look_of(it, is_first);
  // Rounded to whole units so that the pills' edges stay sharp: a row of 25 gives 3.5, which
  // becomes 4, and a row of 24 gives 3.
  const float pill_top = std::floor((size.y - 18) / 2 + 0.5f);
  p.draw(Box{.fill = look.back, .corners = 6, .border = 1, .border_colour = look.border});
  p.draw(Box{.fill = it.team, .corners = 1.5}, {2.5, 4, 3, size.y - 8});
  pill(
      p,
      {8, pill_top, 24, 18},
      is_first ? Fill{0xfde047, 0xd99a16} : Fill{0x17263f},
      is_first ? Colour(0xfef08a) : Colour(0x476fa3, 0.7),
      format_text("{}º", number + 1),
      is_first ? WHITE : Colour(0xcbd5e1));
  p.draw(Picture{picture_of(it.mobile)}, {34, (size.y - 22) / 2, 26, 22});

  // The first row's badge holds a word and is wider, so it leaves less for the name. In a row of
  // 210 it begins at 149, and the name gets 83, from 63 to 146.
  const float badge = is_first ? 58 : 48, left = size.x - 3 - badge;
  p.draw(yielding(caption_from_left(it.name, 13, look.name)), {63, 0, left - 66, size.y});
  // With delays of 200 and 260 the second row reads "+60". A row with less delay than the first,
  // which can happen if the caller keeps a player on top, reads "+0" and not a negative number.
  pill(
      p,
      {left, pill_top, badge, 18},
      it.has_turn ? Fill{0x4a3a10, 0x2c2208} : Fill{0x0f1c38},
      is_first      ? GOLD_LINE
      : it.has_turn ? Colour(0xf59e0b)
                    : it.team.faded(0.55),
      is_first ? "VEZ (0)" : format_text("+{}", std::max(0, it.delay - rows[0].delay)),
      is_first || it.has_turn ? Colour(0xfde047) : Colour(0x93c5fd));
  if (it.has_turn) turn_mark(p, it.is_own);
}

void TurnOrder::paint(Painter p) const {
  constexpr float ROOM_FOR_TWO = 170;
  constexpr size_t SHOWN = 3;
  const Vec size = p.size();
  p.draw(Plate{.rim = 0xffc94a, .body = 0x1a2440, .border = 0x8a6a2a, .radius = 11});
  // The lines below read the first player, so an empty order leaves just the plate.
  if (all.empty()) return;
  const float room = size.x - 12;
  const auto written = [](const std::string& text) { return caption(text, 13, 0xe0f2fe); };
  std::string line = all[0].name;
  // Two names need a room of 170; with less, the next player's name stands alone.
  if (all.size() == 2 && room >= ROOM_FOR_TWO) line += " ▶ " + all[1].name;
  // From three players on, seats and delays replace the names. Up to three are added while the
  // line still fits. The first is taken unmeasured, so the line isn't empty even on a narrow
  // plate.
  if (all.size() > 2) {
    line.clear();
    for (const Next& it : all | std::views::take(SHOWN)) {
      const std::string longer =
          format_text("{}{}{}P +{}", line, line.empty() ? "" : " ▶ ", it.seat, it.delay);
      if (!line.empty() && p.measure(written(longer)).x > room) break;  // a cut number reads as another one
      line = longer;
    }
  }
  p.draw(caption(format_text("{}P • TURNO", all[0].seat), 13, 0xffd95a), {6, 4, room, 16});
  p.draw(yielding(written(line)), {6, 20, room, 17});
}
