/*
 * Lays the tutorial over the battle screen: a dark veil with holes, rings around the controls to
 * use, bouncing signs, and a marked zone on the ruler. Two constant tables say which controls each
 * step lights and what it says about them; rows_of() picks the rows, and their member pointers
 * find the rectangles in HudPlaces. picture() asks for lesson and places anew on each call and
 * keeps nothing itself, so only the clock moves the rings and signs.
 */
#include "examples/tutorial_spotlight.h"

namespace {

constexpr Colour GOLDEN = 0xfde047, CYAN = 0x38bdf8, EMERALD = 0x34d399;

// As lessons number them, and what the fifth becomes once its item is armed.
enum Step { MOVE = 1, AIM, FORCE, SECOND_SHOT, DUAL, DUAL_ARMED = -1 };

// A control that the step takes out of the dark, with so much around it. A ring lies about those to be used.
struct Light {
  int step;
  // Names a field of HudPlaces instead of holding a rectangle, so the table can be constant while
  // the places change with the glass.
  Rect HudPlaces::* control;
  double around;
  Colour ring = CLEAR;
};

enum Along { MIDDLE, LAST_FORCE, IDEAL_FORCE };  // the last two on the ruler

// What a sign says about a control. Its middle is so far from the control's upper edge, or with a positive y
// from the lower one.
struct Callout {
  int step;
  Rect HudPlaces::* control;
  const char* text;
  Colour colour;
  Vec off;
  Along along = MIDDLE;
};

// clang-format off
constexpr Light LIGHTS[] = {
  {MOVE,        &HudPlaces::pad,           8},
  {MOVE,        &HudPlaces::left,          8, GOLDEN},
  {MOVE,        &HudPlaces::right,         8, GOLDEN},
  {MOVE,        &HudPlaces::delays,        6, CYAN},
  {AIM,         &HudPlaces::pad,           8},
  {AIM,         &HudPlaces::top_bar,       4},
  {AIM,         &HudPlaces::up,            8, GOLDEN},
  {AIM,         &HudPlaces::down,          8, GOLDEN},
  {AIM,         &HudPlaces::angle,         6, CYAN},
  {AIM,         &HudPlaces::wind,          8, CYAN},
  {FORCE,       &HudPlaces::top_bar,       4},
  {FORCE,       &HudPlaces::angle,         5},
  {FORCE,       &HudPlaces::ruler,         8, CYAN},
  {FORCE,       &HudPlaces::fire,          8, GOLDEN},
  {SECOND_SHOT, &HudPlaces::weapons,       8},
  {SECOND_SHOT, &HudPlaces::shot2,         8, GOLDEN},
  {SECOND_SHOT, &HudPlaces::delays,        8, EMERALD},
  {DUAL,        &HudPlaces::items,         6},
  {DUAL,        &HudPlaces::delays,        6},
  {DUAL,        &HudPlaces::item1,         8, GOLDEN},
  {DUAL_ARMED,  &HudPlaces::ruler,         8, CYAN},
  {DUAL_ARMED,  &HudPlaces::fire,          8, GOLDEN},
};
// The two FORCE signs on the ruler are pushed apart, by -54 and 64, which suits a last force at or
// below the ideal one; centre_of() mirrors both otherwise.
constexpr Callout CALLOUTS[] = {
  {MOVE,        &HudPlaces::pad,           "USE ◀ ▶ (GASTA MOV)!",      GOLDEN,  {28, -34}},
  {MOVE,        &HudPlaces::delays,        "SOMA LEVE +DELAY",          CYAN,    {12, 32}},
  {AIM,         &HudPlaces::up,            "MIRE EM ▲ / ▼!",            GOLDEN,  {22, -36}},
  {AIM,         &HudPlaces::wind,          "CONFIRA O VENTO (00-26)!",  CYAN,    {0, 26}},
  {FORCE,       &HudPlaces::ruler,         "PINO LAST!",                CYAN,    {-54, -98}, LAST_FORCE},
  {FORCE,       &HudPlaces::ruler,         "SOLTE NA ZONA OURO!",       GOLDEN,  {64, -98},  IDEAL_FORCE},
  {FORCE,       &HudPlaces::fire,          "SEGURE AQUI!",              GOLDEN,  {0, -52}},
  {SECOND_SHOT, &HudPlaces::shot2,         "TOQUE NO TIRO 2!",          GOLDEN,  {0, -50}},
  {SECOND_SHOT, &HudPlaces::delays,        "OLHE SEU +DELAY: JOGA 2X!", EMERALD, {36, 34}},
  {DUAL,        &HudPlaces::item1,         "ATIVE F1 DUAL (+DELAY)!",   GOLDEN,  {0, -48}},
  {DUAL_ARMED,  &HudPlaces::ruler,         "SOLTE NA ZONA OURO!",       GOLDEN,  {0, -96},   IDEAL_FORCE},
  {DUAL_ARMED,  &HudPlaces::fire,          "SEGURE AQUI!",              GOLDEN,  {0, -52}},
};
// clang-format on

// The step's rows, without those whose control is nowhere on the glass.
template <class Row, size_t COUNT>
std::vector<Row> rows_of(const Lesson& lesson, const HudPlaces& hud, const Row (&table)[COUNT]) {
  // An armed item matters here only in the fifth step; the others keep their number. A step that
  // no row names gives an empty list.
  const int step = lesson.step == DUAL && lesson.dual_armed ? DUAL_ARMED : lesson.step;
  std::vector<Row> rows;
  for (const Row& row : table)
    if (row.step == step && !(hud.*row.control).empty()) rows.push_back(row);
  return rows;
}

Vec centre_of(const Callout& callout, const Lesson& lesson, const HudPlaces& hud) {
  const Rect at = hud.*callout.control;
  // With an upper edge at 100, a height of 80 and an offset of 32, the sign's middle lies at 212;
  // with an offset of -36 it lies at 64.
  const double y = at.y + (callout.off.y > 0 ? at.h : 0) + callout.off.y;
  if (callout.along == MIDDLE) return {at.centre().x + callout.off.x, y};
  const double force = callout.along == LAST_FORCE ? lesson.last_force : lesson.ideal_force;
  // Forces are shares of the ruler's width. On a ruler at x 200, 600 wide, a last force of 0.5 and
  // an ideal of 0.7 put the signs at 446 and 684. With the forces swapped, the offsets turn round
  // too, and they stand at 674 and 436.
  const int apart = lesson.last_force <= lesson.ideal_force ? 1 : -1;  // two signs on the ruler don't overlap
  return {at.x + at.w * force + callout.off.x * apart, y};
}

// The field between the controls, which stays bright in each step. A control that isn't shown is
// replaced by a fixed margin: on a glass of 1280 x 720 without any, the result is {212, 56, 1068,
// 550}. The least size of 320 x 220 keeps the hole from turning negative on a small glass.
Rect arena(const HudPlaces& hud, Vec glass) {
  const float top = hud.top_bar.empty() ? 56 : std::max(54.f, hud.top_bar.y + hud.top_bar.h + 2);
  const float bottom = hud.weapons.empty() ? glass.y - 114 : std::min(glass.y - 114, hud.weapons.y - 4);
  const float left = hud.delays.empty() ? 212 : std::max(212.f, hud.delays.x + hud.delays.w + 4);
  return {left, top, std::max(320.f, glass.x - left), std::max(220.f, bottom - top)};
}

struct Veil {
  std::vector<Rect> holes;
  void paint(Painter p) const {
    // The glass runs round one way and the holes the other, so inside a hole the windings add up
    // to 0 instead of 1, and to less where holes overlap. Turning the order of a hole's corners
    // would undo this.
    std::vector<Outline> outlines = {{0, {p.size().x, 0}, p.size(), {0, p.size().y}}};
    for (const Rect& hole : holes)
      outlines.push_back(
          {{hole.x, hole.y},
           {hole.x, hole.y + hole.h},
           {hole.x + hole.w, hole.y + hole.h},
           {hole.x + hole.w, hole.y}});
    p.fill(outlines, {0x060e26, 0.44});
  }
};

struct IdealZone {
  void paint(Painter p) const {
    p.draw(Box{.fill = {0xfacc14, 0.5}, .corners = 4.5, .border = 2, .border_colour = GOLDEN});
  }
};

}  // namespace

// Keeps the functions and not their results, so that each picture follows the battle as it stands.
TutorialSpotlight::TutorialSpotlight(std::function<HudPlaces()> places, std::function<Lesson()> lesson)
    : _places(std::move(places)), _lesson(std::move(lesson)) {}

Part TutorialSpotlight::picture() {
  const Lesson lesson = _lesson();
  // While a shot flies there's neither veil nor sign, so the whole glass is open to view.
  if (lesson.shot_flies) return {};
  HudPlaces hud = _places();
  // Changes only this local copy, and does so before the rows are picked, so that the light and
  // the sign of the pad both use the widened rectangle.
  if (lesson.step == MOVE) hud.pad = hud.pad.with(hud.left).with(hud.right);  // which may stand without it
  const std::vector<Light> lights = rows_of(lesson, hud, LIGHTS);
  std::vector<Rect> holes = {arena(hud, size())};
  for (const Light& it : lights) holes.push_back((hud.*it.control).grown(it.around));
  // pulse swings between 0 and 1, bounce between 0 and 4.5.
  const double pulse = 0.5 + 0.5 * std::sin(5.4 * now()), bounce = 4.5 * (0.5 + 0.5 * std::sin(6 * now()));
  // On a ruler 600 wide this gives 16.8; below about 393 the floor of 11 takes over and keeps the
  // zone visible.
  const double half_zone = std::max(11.0, 0.028 * hud.ruler.w);
  const bool forces = (lesson.step == FORCE || lesson.dual_armed) && !hud.ruler.empty();
  return part(
      {.layer = 90},
      Veil{holes},
      each(
          lights,
          [&](const Light& it) {
            // Lights without a ring come here as well, but their border is CLEAR and can't be
            // seen.
            return part(
                Box{.fill = CLEAR, .corners = 10, .border = 4, .border_colour = it.ring},
                exactly((hud.*it.control).grown(5 + pulse)));
          }),
      part(
          IdealZone{},
          {.at = {hud.ruler.x + hud.ruler.w * lesson.ideal_force - half_zone, hud.ruler.y - 2},
           .least = {2 * half_zone, hud.ruler.h + 4},
           .across = BEGIN,
           .down = BEGIN,
           .visible = forces,
           .alpha = 0.8 + 0.2 * pulse}),
      each(rows_of(lesson, hud, CALLOUTS), [&](const Callout& it) {
        // A sign is 200 wide, so a centre of at least 110 leaves 10 free at either edge. The clamp
        // needs a glass at least 220 wide, or its bounds would cross. The bounce only lifts the
        // sign from its place.
        const Vec centre = centre_of(it, lesson, hud);
        return part(
            Slab{{.top = it.colour, .bottom = it.colour}, 10, 3},
            exactly(around({std::clamp(centre.x, 110.f, size().x - 110), centre.y - bounce}, {200, 36})),
            caption(it.text, 14));
      }));
}
