/*
 * Draws a cannon's gauge about its muzzle: the arc of possible angles, the needles for now and for
 * the last shot, a ring at the tip and a pill with the elevation. The kind picks a row from one
 * table of radii and colours, which the painters share so that their pieces meet. Places are
 * relative to the muzzle, and a polyline for the predicted shot is painted here, too.
 */
#include "battle/hud/aim_gauge.h"

#include "kit/captions.h"

namespace {

// Neighbours bound the three bands: 18 to 58, 58 to 95 and 95 to 132. The last must stay equal to
// the arc's radius in the two hybrid rows below, or the bands and the arc part.
constexpr double INNER = 18, BANDS[] = {INNER, 58, 95, 132};  // of the hybrids' gauge

struct GaugeLook {
  double arc, dots, tip;  // how far from the muzzle
  Colour first, second, needle;
  const char* domain;
};
// Indexed by AimGauge::Kind, so the rows must keep the order of that enum.
constexpr GaugeLook LOOKS[] = {
    {65, 71, 83, 0xff3333, 0x33ff33, 0xffd700, ""},
    {132, 132, 144, 0x38daff, 0x38daff, 0xffd700, " AÉREO"},
    {132, 132, 144, 0xf5a623, 0x34d399, 0xfde047, " SUB"}};

// The black line is 4 wider, which leaves a rim of 2 on both sides. Its opacity follows the
// colour's, so a faint hand gets a faint rim.
void hand(Painter p, double angle, double from, double reach, Colour colour, double width) {
  const Vec begin = at_angle(angle, from), end = at_angle(angle, reach);
  p.line({begin, end}, {.colour = {BLACK, 0.9 * colour.a}, .width = width + 4, .round = true});
  p.line({begin, end}, {.colour = colour, .width = width, .round = true});
}

// What follows from the weapon alone, so it's painted once.
struct Bands {
  Colour colour;
  double from, to;

  void paint(Painter p) const {
    constexpr double STRENGTHS[] = {0.28, 0.2, 0.12};
    for (int i = 0; i < 3; ++i) {
      // An arc is stroked along its middle: the band from 18 to 58 becomes a stroke at radius 38
      // that is 40 wide.
      const double middle = (BANDS[i] + BANDS[i + 1]) / 2, width = BANDS[i + 1] - BANDS[i];
      p.arc(0, middle, from, to, {.colour = colour.faded(STRENGTHS[i]), .width = width});
    }
    // The outer edge is left out, since Range draws its arc there.
    for (const double radius : {BANDS[0], BANDS[1], BANDS[2]})
      p.arc(0, radius, from, to, {.colour = colour.mixed(WHITE, 0.3).faded(0.6), .width = 1.8});
  }
};

struct Range {
  AimGauge::Kind kind;
  double from, to;

  void paint(Painter p) const {
    const GaugeLook& look = LOOKS[kind];
    const Colour arc = kind == AimGauge::PLAIN ? Colour(0x00e0ff, 0.7) : look.second.faded(0.94);
    p.arc(0, look.arc, from, to, {.colour = {BLACK, 0.85}, .width = 7.4, .round = true});
    p.arc(0, look.arc, from, to, {.colour = arc, .width = 3.8, .round = true});
    for (const auto& [angle, colour] : {std::pair(from, look.first), {to, look.second}}) {
      if (kind != AimGauge::PLAIN) limit(p, angle, colour);
      p.disc(at_angle(angle, look.dots), 5.8, {BLACK, 0.94});
      p.disc(at_angle(angle, look.dots), 3.9, colour);
    }
  }
  static void limit(Painter p, double angle, Colour colour) {
    constexpr double DASH = 10, STEP = 19;
    // A dash is drawn only if it ends before 132. They begin at 18, 37, 56, 75, 94 and 113.
    for (double at = INNER; at + DASH < BANDS[3]; at += STEP) hand(p, angle, at, at + DASH, colour, 2);
  }
};

struct Needle {
  AimGauge::Kind kind;
  double now;
  std::optional<double> last;

  void paint(Painter p) const {
    const GaugeLook& look = LOOKS[kind];
    const double from = kind == AimGauge::PLAIN ? 0 : INNER;
    hand(p, now, from, look.tip, look.needle, 3.5);
    if (!last) return;
    // Ending 6 short of the present needle keeps the old one recognisable when both angles are
    // equal.
    hand(p, *last, from, look.tip - 6, {WHITE, 0.5}, 2.2);
    p.disc(at_angle(*last, look.tip - 6), 5, {BLACK, 0.7});
    p.disc(at_angle(*last, look.tip - 6), 3.5, {WHITE, 0.7});
  }
};

struct Lock {  // about the needle's tip
  Colour ring;
  void paint(Painter p) const {
    p.ring(0, 9.4, {.colour = {BLACK, 0.9}, .width = 4.6});
    p.ring(0, 9.4, {.colour = {ring, 0.9}, .width = 2});
  }
};

struct Tip {
  Colour needle;
  void paint(Painter p) const {
    p.disc(0, 7, BLACK);
    p.disc(0, 5, needle);
    p.disc(0, 2.4, WHITE);
  }
};

struct Pill {
  Colour border;
  void paint(Painter p) const {
    p.draw(Box{.fill = {BLACK, 0.6}, .corners = 10}, {0, 2, p.size().x, p.size().y});
    p.draw(Box{.fill = {0x050a17, 0.92}, .corners = 9, .border = 1.5, .border_colour = border});
  }
};

}  // namespace

double AimGauge::reach(Kind kind) {
  // A plain gauge gives 83 + 10 = 93. The ring's radius of 9.4 fits into the 10 at its usual
  // scale.
  return LOOKS[kind].tip + 10;
}

Part aim_gauge(Vec muzzle, const AimGauge& it, double pulse) {
  const GaugeLook& look = LOOKS[it.kind];
  const Vec tip = at_angle(it.now, look.tip), size = it.kind == AimGauge::PLAIN ? Vec(52, 26) : Vec(100, 26);
  // On the left, the whole scaled width has to be taken off as well: with writing at 1.5, a plain
  // pill begins 16 + 52 * 1.5 = 94 left of the tip.
  const double beside = it.faces_right ? 16 : -16 - size.x * it.writing;
  return part(
      {.at = muzzle, .lay = POINT},
      Range{it.kind, it.from, it.to},
      Needle{it.kind, it.now, it.last},
      part(
          {.at = tip, .lay = POINT},
          part(
              Lock{it.kind == AimGauge::BELOW_GROUND ? look.second : Colour(0x00f2ff)},
              {.lay = POINT, .scale = 0.9 + 0.25 * pulse}),
          Tip{look.needle}),
      part(
          Pill{it.kind == AimGauge::PLAIN ? Colour(0xffdb2e) : look.second},
          {.at = tip + Vec(beside, it.kind == AimGauge::BELOW_GROUND ? -12 : -10),
           .least = size,
           .across = BEGIN,
           .down = BEGIN,
           .scale = it.writing,
           .pivot = 0},
          caption(format_text("{}°{}", it.elevation, look.domain), 15)));
}

Part aim_bands(Vec muzzle, const AimGauge& it) {
  if (it.kind == AimGauge::PLAIN) return {};
  return part(Bands{LOOKS[it.kind].first, it.from, it.to}, {.at = muzzle, .lay = POINT});
}

void AimLine::paint(Painter p) const {
  // An empty line is allowed and paints nothing.
  if (points.size() < 2) return;
  p.line(points, {.width = width, .round = true, .colours = {colour, colour, colour.faded(end)}});
}
