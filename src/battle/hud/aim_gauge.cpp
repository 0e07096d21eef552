#include "battle/hud/aim_gauge.h"

#include "kit/captions.h"

namespace {

constexpr double INNER = 18, BANDS[] = {INNER, 58, 95, 132};  // of the hybrids' gauge

struct GaugeLook {
  double arc, dots, tip;  // how far from the muzzle
  Colour first, second, needle;
  const char* domain;
};
constexpr GaugeLook LOOKS[] = {
    {65, 71, 83, 0xff3333, 0x33ff33, 0xffd700, ""},
    {132, 132, 144, 0x38daff, 0x38daff, 0xffd700, " AÉREO"},
    {132, 132, 144, 0xf5a623, 0x34d399, 0xfde047, " SUB"}};

}  // namespace

void AimGauge::paint(Painter p) const {
  if (kind != PLAIN) bands(p);
  limits(p);
  needle(p);
}

void AimGauge::bands(Painter p) const {
  constexpr double STRENGTHS[] = {0.3, 0.22, 0.14};
  const Colour colour = LOOKS[kind].first;
  for (int i = 0; i < 3; ++i)
    p.arc(
        0,
        (BANDS[i] + BANDS[i + 1]) / 2,
        from,
        to,
        {.colour = colour.faded(STRENGTHS[i] + 0.05 * pulse), .width = BANDS[i + 1] - BANDS[i]});
  for (const double radius : {BANDS[1], BANDS[2]})
    for (int dash = 0; dash < 22; dash += 2)
      p.arc(
          0,
          radius,
          mix(from, to, dash / 22.0),
          mix(from, to, (dash + 1) / 22.0),
          {.colour = colour.faded(0.5), .width = 1.7});
}

void AimGauge::limits(Painter p) const {
  const GaugeLook& look = LOOKS[kind];
  const Colour arc = kind == PLAIN ? Colour(0x00e0ff, 0.6 + 0.14 * pulse) : look.second.faded(0.94);
  p.arc(0, look.arc, from, to, {.colour = {BLACK, 0.85}, .width = 7, .round = true});
  p.arc(0, look.arc, from, to, {.colour = arc, .width = 3.8, .round = true});
  if (kind != PLAIN)
    for (const double angle : {from, to}) hand(p, angle, look.dots, {WHITE, 0.35}, 1.6);
  for (const auto& [angle, colour] : {std::pair(from, look.first), {to, look.second}}) {
    p.disc(at_angle(angle, look.dots), 5.8, {BLACK, 0.94});
    p.disc(at_angle(angle, look.dots), 3.9, colour);
  }
}

void AimGauge::hand(Painter p, double angle, double reach, Colour colour, double width) const {
  const Vec begin = at_angle(angle, kind == PLAIN ? 0 : INNER), end = at_angle(angle, reach);
  p.line({begin, end}, {.colour = {BLACK, 0.9 * colour.a}, .width = width + 4, .round = true});
  p.line({begin, end}, {.colour = colour, .width = width, .round = true});
}

void AimGauge::needle(Painter p) const {
  const GaugeLook& look = LOOKS[kind];
  const Vec tip = at_angle(now, look.tip);
  hand(p, now, look.tip, look.needle, 3.5);
  if (last) {
    hand(p, *last, look.tip - 6, {WHITE, 0.5}, 2.2);
    p.disc(at_angle(*last, look.tip - 6), 5, {BLACK, 0.7});
    p.disc(at_angle(*last, look.tip - 6), 3.5, {WHITE, 0.7});
  }
  const double lock = 8.2 + 2.5 * pulse;
  p.ring(tip, lock, {.colour = {BLACK, 0.9}, .width = 4.6});
  p.ring(tip, lock, {.colour = {0x00f2ff, 0.85}, .width = 2});
  p.disc(tip, 7, BLACK);
  p.disc(tip, 5, look.needle);
  p.disc(tip, 2.4, WHITE);
  number(p, tip);
}

void AimGauge::number(Painter p, Vec tip) const {
  const Vec size = kind == PLAIN ? Vec(52, 26) : Vec(100, 26);
  const Vec aside = {faces_right ? 16 : -16 - size.x * writing, kind == BELOW_GROUND ? -12 : -10};
  const Painter pill = p.at(tip + aside).scaled(writing).in({0, 0, size.x, size.y});
  pill.draw(Box{.fill = {BLACK, 0.6}, .corners = 10}, {0, 2, size.x, size.y});
  pill.draw(
      Box{.fill = {0x050a17, 0.92},
          .corners = 9,
          .border = 1.5,
          .border_colour = kind == PLAIN ? Colour(0xffdb2e) : LOOKS[kind].second});
  pill.draw(caption(format_text("{}°{}", elevation, LOOKS[kind].domain), 15));
}

void AimLine::paint(Painter p) const {
  if (points.size() < 2) return;
  p.line(points, {.width = width, .round = true, .colours = {colour, colour, colour.faded(0.25)}});
}
