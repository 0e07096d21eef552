/*
 * Darkens the glass except for what a step is about, and points at it with rings and words. The
 * constructor reads LIGHTS and WORDS for the step and settles the holes, shades, rings, marks and
 * callouts; spread() then moves the callouts' boxes apart. shown() turns this into parts, with
 * veil() cutting the dark area round the holes, and adds only the movement that depends on time. A
 * changed lesson or HUD therefore needs a new TutorialSpotlight.
 */
#include "battle/tutorial/tutorial_spotlight.h"

#include "battle/tutorial/rich_line.h"
#include "kit/safe_area.h"

namespace {

constexpr Colour GOLDEN = 0xfef08a, CYAN = 0x38bdf8, EMERALD = 0x4ade80;
constexpr Surface TO_DO = {0xfcd34d, 0xd97706, 0x7c2d12, 0xfffbeb},
                  TO_SEE = {0x38bdf8, 0x0369a1, 0x0c4a6e, 0xe0f2fe};

using enum BeginnerTutorial::Step;
// Stands beside the steps in the tables below, so it must not equal any value of Step.
constexpr int DUAL_ARMED = -1;  // the second half of the step ITEM

// A control that a step leaves light, with so much around it. Those to be used have a ring.
struct Light {
  // The control is a pointer to a member, so the table stays constant while the rectangle is read
  // from the HudPlaces at hand.
  int step;
  Rect HudPlaces::* control;
  double around;
  Colour ring = CLEAR;
};

enum Side : uint8_t { ABOVE, BELOW, BESIDE };  // the last: to the right
enum Along : uint8_t { MIDDLE, LAST, IDEAL };  // the last two on the ruler

// Words that point at a control, from so far away.
struct Words {
  // away leads from the pointer's tip to the box's centre. For ABOVE its y counts upwards; for
  // BESIDE its x counts to the box's near edge. surface is a reference, so it has to name a
  // constant that lives as long as the table.
  int step;
  Rect HudPlaces::* control;
  Side side;
  const char* text;
  const Surface& surface;
  Vec away;
  Along along = MIDDLE;
};

// clang-format off
constexpr Light LIGHTS[] = {
  {MOVE,       &HudPlaces::pad,     8},
  {MOVE,       &HudPlaces::own,     5},
  {MOVE,       &HudPlaces::delays,  6, CYAN},
  {MOVE,       &HudPlaces::left,    0, GOLDEN},
  {MOVE,       &HudPlaces::right,   0, GOLDEN},
  {ANGLE,      &HudPlaces::pad,     8},
  {ANGLE,      &HudPlaces::top_bar, 4},
  {ANGLE,      &HudPlaces::angle,   6, CYAN},
  {ANGLE,      &HudPlaces::wind,    8, CYAN},
  {ANGLE,      &HudPlaces::up,      0, GOLDEN},
  {ANGLE,      &HudPlaces::down,    0, GOLDEN},
  {SHOOT,      &HudPlaces::top_bar, 4},
  {SHOOT,      &HudPlaces::angle,   5},
  {SHOOT,      &HudPlaces::ruler,   8, CYAN},
  {SHOOT,      &HudPlaces::fire,    8, GOLDEN},
  {WEAPON,     &HudPlaces::weapons, 8},
  {WEAPON,     &HudPlaces::delays,  8, EMERALD},
  {WEAPON,     &HudPlaces::shot2,   8, GOLDEN},
  {ITEM,       &HudPlaces::items,   6},
  {ITEM,       &HudPlaces::delays,  6},
  {ITEM,       &HudPlaces::item1,   8, GOLDEN},
  {DUAL_ARMED, &HudPlaces::ruler,   8, CYAN},
  {DUAL_ARMED, &HudPlaces::fire,    8, GOLDEN},
  {WEATHER,    &HudPlaces::wind,    6},
  {WEATHER,    &HudPlaces::weather, 5, GOLDEN},
};
constexpr Words WORDS[] = {
  {MOVE,       &HudPlaces::right,  BESIDE, "USE ◀ ▶ (GASTA MOV)!",       TO_DO,  {30, -26}},
  {MOVE,       &HudPlaces::delays, BELOW,  "SOMA LEVE +DELAY",           TO_SEE, {12, 28}},
  {ANGLE,      &HudPlaces::up,     ABOVE,  "MIRE EM ▲ / ▼!",             TO_DO,  {22, 30}},
  {ANGLE,      &HudPlaces::wind,   BELOW,  "CONFIRA O VENTO (00-26)!",   TO_SEE, {0, 23}},
  {SHOOT,      &HudPlaces::ruler,  ABOVE,  "PINO LAST!",                 TO_SEE, {0, 94},    LAST},
  {SHOOT,      &HudPlaces::ruler,  ABOVE,  "SOLTE NA ZONA OURO!",        TO_DO,  {64, 93},   IDEAL},
  {SHOOT,      &HudPlaces::fire,   ABOVE,  "SEGURE AQUI!",               TO_DO,  {0, 45}},
  {WEAPON,     &HudPlaces::shot2,  ABOVE,  "TOQUE NO TIRO 2!",           TO_DO,  {0, 43}},
  {WEAPON,     &HudPlaces::delays, BELOW,  "⚡ OLHE SEU +DELAY: JOGA 2X!", GREEN, {36, 30}},
  {ITEM,       &HudPlaces::item1,  ABOVE,  "ATIVE F1 DUAL (+DELAY)!",    TO_DO,  {0, 41}},
  {DUAL_ARMED, &HudPlaces::ruler,  ABOVE,  "SOLTE NA ZONA OURO!",        TO_DO,  {0, 91},    IDEAL},
  {DUAL_ARMED, &HudPlaces::fire,   ABOVE,  "SEGURE AQUI!",               TO_DO,  {0, 45}},
};
// clang-format on

constexpr double TEXT = 15, HEIGHT = 34, BESIDE_TEXT = 13;
constexpr double TIP_OFF = 6, RING_OFF = 5;
constexpr double MARGIN = 10, APART_ACROSS = 16, APART_DOWN = 10;
constexpr Vec WITHIN = {4, 6};  // how far a box keeps from its room's edges
// Parting one pair can push a box against a third, so the pairs are gone through repeatedly, but
// with a fixed end.
constexpr int PASSES = 6;

Vec size_of(const char* text, Stage& stage) {
  // Has to measure at the size that shown() draws with, or RichLine would shrink the words. A text
  // 120.4 wide gives a box of 147.
  return {std::ceil(RichLine{text, TEXT}.width(stage) + 2 * BESIDE_TEXT), HEIGHT};
}

Vec within(const TutorialSpotlight::Callout& callout, Rect room) {
  // The range for the box's centre, not for its corner: in a room from 0 to 1000, a box 200 wide
  // may have its centre from 104 to 896. If the box is larger than the room, the length is
  // negative and counts as 0, which keeps std::clamp's bounds in order.
  const Rect free = {
      room.x + callout.size.x / 2 + WITHIN.x,
      room.y + callout.size.y / 2 + WITHIN.y,
      room.w - callout.size.x - 2 * WITHIN.x,
      room.h - callout.size.y - 2 * WITHIN.y};
  const auto clamped = [](float at, float from, float length) {
    return std::clamp(at, from, from + std::max(0.f, length));
  };
  return {clamped(callout.centre.x, free.x, free.w), clamped(callout.centre.y, free.y, free.h)};
}

// Where the mobiles fight. It stays light, except for the controls that lie over it.
Rect arena(const HudPlaces& hud, Vec glass) {
  const float top = hud.top_bar.y + hud.top_bar.h + 2;
  return {0, top, glass.x, hud.console.y - 2 - top};
}
// These lie inside the arena's hole, where the veil can't darken them, so they get shades of their
// own when a step doesn't light them.
constexpr Rect HudPlaces::* OVER_ARENA[] = {&HudPlaces::delays, &HudPlaces::pad};

// Looks

struct Veil {
  std::vector<Rect> pieces, shades;
  void paint(Painter p) const {
    constexpr Colour DARK = {0x060e26, 0.5};
    for (const Rect& it : pieces) p.draw(Box{.fill = DARK}, it);
    for (const Rect& it : shades) p.draw(Box{.fill = DARK, .corners = 14}, it);
  }
};

struct RingLook {
  Colour colour;
  void paint(Painter p) const {
    p.draw(
        Box{.fill = CLEAR, .corners = 14, .border = 5, .border_colour = colour.faded(0.4)}, p.all().grown(4));
    p.draw(Box{.fill = CLEAR, .corners = 11, .border = 5, .border_colour = INK}, p.all().grown(1));
    p.draw(Box{.fill = CLEAR, .corners = 10, .border = 3, .border_colour = colour}, p.all());
  }
};

// Cuts a ring that would leave the glass, without moving its other edges: from x -3 and width 100
// it becomes x 5 and width 92. The 5 leaves room for the glow, which RingLook draws 4 outside.
Rect on_glass(Rect ring, Vec glass) {
  constexpr float WIDTH = 5;
  const float left = std::max(ring.x, WIDTH), top = std::max(ring.y, WIDTH);
  return {
      left,
      top,
      std::min(ring.x + ring.w, glass.x - WIDTH) - left,
      std::min(ring.y + ring.h, glass.y - WIDTH) - top};
}

struct IdealZone {
  void paint(Painter p) const {
    const Rect all = p.all();
    p.draw(Box{.fill = CLEAR, .corners = 6, .border = 2, .border_colour = INK}, all.grown(2));
    p.draw(Box{.fill = {0xfacc15, 0.55}, .corners = 4.5, .border = 2.2, .border_colour = GOLDEN});
    p.draw(Box{.fill = INK}, {all.w / 2 - 3, -2, 6, all.h + 4});
    p.draw(Box{.fill = WHITE}, {all.w / 2 - 1.5, -1, 3, all.h + 2});
  }
};

struct Pointer {  // from a box to what it tells of
  Vec from, to;
  Colour colour;
  void paint(Painter p) const {
    constexpr double HALF = 5.5, HEAD = 13, HEAD_LENGTH = 15;
    // The max avoids a division by zero when both ends coincide. From (0, 0) to (0, 60), along is
    // (0, 1) and the neck lies at (0, 45); the shaft is 11 wide and the head 26.
    const Vec way = to - from, along = way * (1 / std::max(1.f, way.length())), side = {-along.y, along.x};
    const Vec neck = to - along * HEAD_LENGTH;
    const Vec arrow[] = {
        from + side * HALF,
        neck + side * HALF,
        neck + side * HEAD,
        to,
        neck - side * HEAD,
        neck - side * HALF,
        from - side * HALF};
    p.line(arrow, {.colour = INK, .width = 5, .closed = true, .round = true});
    p.fill(arrow, colour);
  }
};

}  // namespace

TutorialSpotlight::TutorialSpotlight(
    const LessonNow& lesson, const HudPlaces& places, Vec its_glass, Edges notch, Stage& stage)
    : glass(its_glass) {
  HudPlaces hud = places;
  // Changes the copy only: below, lights and words for the wind take in its dial too.
  hud.wind = hud.wind.with(hud.dial);
  const int step = lesson.step == ITEM && lesson.is_dual_armed ? DUAL_ARMED : lesson.step;
  holes = {arena(hud, glass)};
  std::vector<Rect HudPlaces::*> lit;
  for (const Light& it : LIGHTS) {
    if (it.step != step) continue;
    // A control over the arena needs no hole, only to be spared its shade, so its around has no
    // effect. In SHOOT neither of them is lit and both get shades; in ITEM only the pad does.
    const bool is_over_arena = std::ranges::find(OVER_ARENA, it.control) != std::end(OVER_ARENA);
    if (is_over_arena) lit.push_back(it.control);
    if (!is_over_arena) holes.push_back((hud.*it.control).grown(it.around));
    if (it.ring != CLEAR) rings.push_back({hud.*it.control, it.ring});
  }
  for (Rect HudPlaces::* const it : OVER_ARENA)
    if (std::ranges::find(lit, it) == lit.end()) shades.push_back((hud.*it).grown(4));

  const auto on_ruler = [&](double force) { return hud.on_ruler(force * MAX_SHOOT_FORCE).x; };
  const double last = on_ruler(LastMark::clamped(lesson.last_force)), ideal = on_ruler(lesson.ideal_force);
  if (step == SHOOT || step == DUAL_ARMED) {
    // Half the zone's width: a ruler of 300 would give 8.4 and gets 11, one of 500 gets 14.
    const double half = std::max(11.0, 0.028 * hud.ruler.w);
    ideal_zone = {ideal - half, hud.ruler.y - 2.0, 2 * half, hud.ruler.h + 4.0};
    const Rect scale = hud.ruler.grown(-FireControl::RULER_RIM);
    // The width is 0 because the mark stands at a single x. That's why shown() tests the height,
    // and not empty(), to see whether there is one.
    if (lesson.last_force > 0) last_mark = {last, scale.y, 0, scale.h};
  }

  for (const Words& it : WORDS) {
    if (it.step != step) continue;
    const Rect at = hud.*it.control;
    const Vec size = size_of(it.text, stage), middle = at.centre();
    const double x = it.along == LAST ? last : it.along == IDEAL ? ideal : double(middle.x);
    // Only the sideways part of ABOVE is turned. With last at 200 and ideal at 300, the box for
    // the ideal zone has its centre at 364; with the two swapped, at 136.
    const int leans =
        it.along == MIDDLE || last <= ideal ? 1 : -1;  // two words on the ruler, away from each other
    const Vec tip = it.side == ABOVE   ? Vec(x, at.y - TIP_OFF)
                    : it.side == BELOW ? Vec(x, at.y + at.h + TIP_OFF)
                                       : Vec(at.x + at.w + TIP_OFF, middle.y);
    const Vec centre = tip + (it.side == ABOVE   ? Vec(leans * it.away.x, -it.away.y)
                              : it.side == BELOW ? it.away
                                                 : it.away + Vec(size.x / 2, 0));
    callouts.push_back({it.text, it.surface, centre, size, tip});
  }
  if (step == WEATHER) {
    // The satellite has no place in HudPlaces, so the tables can't name it, and its hole, ring and
    // words are made here. In this step the caller has to supply its rectangle.
    const Rect satellite = lesson.satellite;
    holes.push_back(satellite.grown(6));
    rings.push_back({satellite, CYAN});
    const Vec tip = {satellite.centre().x, satellite.y + satellite.h + TIP_OFF};
    callouts.push_back(
        {"⚡ SATÉLITE THOR!", TO_SEE, tip + Vec(-6, 30), size_of("⚡ SATÉLITE THOR!", stage), tip});
  }
  // Comes last, when all boxes are known. It moves centres and leaves tips alone, so the pointers
  // still end at their controls.
  spread(callouts, SafeAreaHelper::get_safe_content_rect(glass, notch, MARGIN));
}

void spread(std::vector<TutorialSpotlight::Callout>& boxes, Rect room) {
  for (auto& it : boxes) it.centre = within(it, room);
  for (int pass = 0; pass < PASSES; ++pass)
    for (size_t i = 0; i < boxes.size(); ++i)
      for (size_t j = i + 1; j < boxes.size(); ++j) {
        auto &one = boxes[i], &other = boxes[j];
        // The least distance between centres: two boxes 150 wide need 166 across, and heights of
        // 34 need 44 down. Enough distance in either direction keeps them apart.
        const Vec needed = (one.size + other.size) * 0.5 + Vec(APART_ACROSS, APART_DOWN);
        const auto across = [&] { return std::abs(one.centre.x - other.centre.x); };
        const float down = std::abs(one.centre.y - other.centre.y);
        if (across() >= needed.x || down >= needed.y) continue;
        // Each box takes half of what is lacking, and 0.5 more against rounding: at 100 of 166,
        // both move 33.5 and end 167 apart. With equal centres, the first goes left.
        const float by = (needed.x - across()) / 2 + 0.5f, side = one.centre.x <= other.centre.x ? -1 : 1;
        one.centre.x += side * by, other.centre.x -= side * by;
        one.centre = within(one, room), other.centre = within(other, room);
        // across() measures again, because within() may have pushed a box back. down still holds
        // the old distance, as the move was sideways.
        if (across() >= needed.x - 0.5f) continue;
        // The glass's edge holds one of them.
        one.centre.y += (one.centre.y <= other.centre.y ? -1 : 1) * (needed.y - down + 2);
        one.centre = within(one, room);
      }
}

std::vector<Rect> veil(Vec glass, const std::vector<Rect>& holes) {
  // The glass's own edges are included, so without holes one piece covers everything.
  std::vector<float> edges = {0, glass.y};
  for (const Rect& it : holes)
    for (const float y : {it.y, it.y + it.h}) edges.push_back(std::clamp(y, 0.f, glass.y));
  std::ranges::sort(edges);
  std::vector<Rect> pieces;
  for (size_t i = 1; i < edges.size(); ++i) {
    // No hole begins or ends inside a strip, so its middle tells which holes cross it. Strips
    // don't overlap, which matters because the veil is half transparent and would be darker where
    // two pieces met.
    const float top = edges[i - 1], bottom = edges[i], middle = (top + bottom) / 2;
    if (bottom - top < 0.25f) continue;
    std::vector<Rect> across;
    for (const Rect& it : holes)
      if (it.y <= middle && it.y + it.h >= middle) across.push_back(it);
    std::ranges::sort(across, {}, &Rect::x);
    // An empty hole at the right edge closes the last gap. On a glass 100 wide, holes from 20 to
    // 50 and 40 to 60 leave pieces from 0 to 20 and 60 to 100.
    across.push_back({glass.x, 0, 0, 0});
    float x = 0;
    for (const Rect& it : across) {
      if (it.x - x > 0.5f) pieces.push_back({x, top, it.x - x, bottom - top});
      // The max keeps x from going back when a hole ends inside an earlier, wider one.
      x = std::max(x, it.x + it.w);
    }
  }
  return pieces;
}

Part TutorialSpotlight::shown(Seconds now) const {
  // pulse runs from 0 to 1 and bounce from 0 to 4.5, each about once a second. The rings therefore
  // lie 5 to 7.5 outside their controls.
  const double pulse = 0.5 + 0.5 * std::sin(5.4 * now), bounce = 4.5 * (0.5 + 0.5 * std::sin(6 * now));
  return part(
      {},
      Veil{veil(glass, holes), shades},
      each(
          rings,
          [&](const Ring& it) {
            return part(
                RingLook{it.colour}, exactly(on_glass(it.around.grown(RING_OFF + 2.5 * pulse), glass)));
          }),
      last_mark.h > 0 ? part(LastMark{}, exactly(last_mark)) : Part(),
      ideal_zone.empty() ? Part()
                         : part({.alpha = 0.75 + 0.25 * pulse}, part(IdealZone{}, exactly(ideal_zone))),
      each(callouts, [&](const Callout& it) {
        // The box swings away from its tip while the tip stays, so the pointer grows and shrinks.
        // The max guards against a box that lies right on its tip.
        const Vec away = it.centre - it.tip,
                  centre = it.centre + away * (bounce / std::max(1.f, away.length()));
        // The pointer starts at the box's centre and comes before the box, which covers its
        // beginning.
        return part(
            {},
            Pointer{centre, it.tip, it.surface.bottom},
            part(
                Slab{it.surface, 10, 4},
                exactly(around(centre, it.size)),
                part(RichLine{it.text, TEXT}, {.inside = {0, 0, 0, 4}})));
      }));
}
