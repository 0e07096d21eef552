/*
 * Splits a marked line into styled runs and draws them centred in one row. runs_of() makes the
 * runs, the width_of() overloads add up widths from piece to line, and paint() walks the same runs
 * with the same widths. width() and paint() differ only in what measures the text, so a caller can
 * size a box by width() before anything is painted.
 */
#include "battle/tutorial/rich_line.h"

#include "kit/icons.h"

namespace {

// In parts of the line's size.
constexpr double SIGN = 0.95, KEY_TEXT = 0.88, KEY_HEIGHT = 1.4, KEY_INSIDE = 0.42;
constexpr double AROUND_KEY = 2;

struct Style {
  char opens, closes;  // 0: it's plain
  Colour colour;
  Surface key = {};
  bool is_key = false;
};
// The plain style has to stay first, as a new Run starts with it.
const Style STYLES[] = {
    {0, 0, 0xf4f9ff},
    {'*', '*', 0xfde047},
    {'_', '_', 0x67e8f9},
    {'~', '~', 0x6ee7b7},
    {'[', ']', WHITE, {0xfbbf24, 0xd97706, 0x7c2d12, 0xfef3c7}, true},
    {'<', '>', WHITE, {0x38bdf8, 0x0369a1, 0x0c4a6e, 0xbae6fd}, true},
    {'{', '}', WHITE, GREEN, true}};

struct DrawnSign {
  std::string_view letter;
  Icon icon;
};
constexpr DrawnSign SIGNS[] = {
    {"◀", {Icon::LEFT}}, {"▶", {Icon::RIGHT}}, {"▲", {Icon::UP}}, {"▼", {Icon::DOWN}}, {"⚡", {Icon::BOLT}}};

struct Piece {  // a text, or a sign
  std::string text = {};
  const DrawnSign* sign = nullptr;
};
struct Run {
  const Style* style = &STYLES[0];
  std::vector<Piece> pieces = {};
};

// "Use [◀] e" gives a plain run "Use ", a key with one sign, and a plain run " e". Runs don't
// nest: inside one, the marks of other styles are ordinary letters. A mark that is never closed
// styles the rest of the line.
std::vector<Run> runs_of(const std::string& line) {
  std::vector<Run> runs(1);
  for (size_t at = 0; at < line.size();) {
    // Not to be used once runs has grown, since that may move its elements.
    Run& last = runs.back();
    const auto sign = std::ranges::find_if(
        SIGNS, [&](const DrawnSign& it) { return line.compare(at, it.letter.size(), it.letter) == 0; });
    const auto style = std::ranges::find(STYLES, line[at], &Style::opens);
    if (sign != std::end(SIGNS)) {
      last.pieces.push_back({.sign = sign});
      at += sign->letter.size();
    } else if (last.style->opens && line[at] == last.style->closes) {
      runs.emplace_back(), ++at;
    } else if (!last.style->opens && style != std::end(STYLES)) {
      runs.push_back({style}), ++at;
    } else {
      if (last.pieces.empty() || last.pieces.back().sign) last.pieces.emplace_back();
      last.pieces.back().text += line[at++];
    }
  }
  // A mark at the very start, or two marked words without a space between, leaves a run without
  // pieces.
  std::erase_if(runs, [](const Run& it) { return it.pieces.empty(); });
  return runs;
}

Text written(const Run& run, const Piece& piece, double size) {
  // At size 18 a key's letters are 15.84; at 14 they would be 12.32 and are held at 13.
  return caption(piece.text, run.style->is_key ? std::max(13.0, KEY_TEXT * size) : size, run.style->colour);
}

// The measure asks either a painter or the stage.
double width_of(const Run& run, const Piece& piece, double size, const auto& measure) {
  return piece.sign ? SIGN * size : measure(written(run, piece, size)).x;
}
double width_of(const Run& run, double size, const auto& measure) {
  // AROUND_KEY is left out because paint() uses this width for the key's box; only the sum over
  // the line adds it.
  double width = run.style->is_key ? 2 * KEY_INSIDE * size : 0;
  for (const Piece& piece : run.pieces) width += width_of(run, piece, size, measure);
  return width;
}
double width_of(const std::vector<Run>& runs, double size, const auto& measure) {
  double width = 0;
  for (const Run& run : runs)
    width += width_of(run, size, measure) + (run.style->is_key ? 2 * AROUND_KEY : 0);
  return width;
}

}  // namespace

double RichLine::width(Stage& stage) const {
  return width_of(runs_of(text), size, [&](const Text& it) { return engine::measure(stage, it); });
}

void RichLine::paint(Painter p) const {
  const std::vector<Run> runs = runs_of(text);
  const auto measure = [&](const Text& it) { return p.measure(it); };
  double text_size = size;
  while (text_size > smallest && width_of(runs, text_size, measure) > p.size().x) text_size -= 1;

  // A line that is too wide even at the smallest size gets a negative x and sticks out equally on
  // both sides.
  double x = (p.size().x - width_of(runs, text_size, measure)) / 2;
  const double middle = p.size().y / 2, height = KEY_HEIGHT * text_size;
  for (const Run& run : runs) {
    const bool is_key = run.style->is_key;
    if (is_key) {
      x += AROUND_KEY;
      p.draw(
          Slab{run.style->key, 6, 2},
          {x, middle - height / 2, width_of(run, text_size, measure), height + 2});
      x += KEY_INSIDE * text_size;
    }
    for (const Piece& piece : run.pieces) {
      const double width = width_of(run, piece, text_size, measure);
      const Rect room = {x, middle - text_size, width, 2 * text_size};
      // The run's colour doesn't reach signs: they are white in keys and golden elsewhere, and the
      // bolt is golden in both.
      if (!piece.sign)
        p.draw(written(run, piece, text_size), room);
      else
        p.draw(
            Icon{
                piece.sign->icon.kind,
                is_key && piece.sign->icon.kind != Icon::BOLT ? WHITE : Colour(0xfde047)},
            around(room.centre(), width));
      x += width;
    }
    if (is_key) x += KEY_INSIDE * text_size + AROUND_KEY;
  }
}
