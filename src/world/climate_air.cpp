/*
 * Draws what a weather puts in the air between the world and the glass. A function here takes one
 * Moment and builds its Part from that alone, so streaks, crystals and the edge's glow move purely
 * as functions of `now`. The two clouds of particles take only the glass's size from it. Places of
 * streaks and crystals are written for a glass of 1280 by 720, and Moment::at stretches them to
 * the real one.
 */
#include "world/climate_looks.h"

#include "engine/controls.h"
#include "kit/light.h"
#include "world/edge_light.h"

namespace {

struct Ribbon {
  float length;
  Seconds time;
  int number;

  void paint(Painter p) const {
    std::vector<Vec> points;
    for (int i = 0; i <= 18; ++i) {
      const double along = i / 18.0 - 0.5;
      // The number shifts the wave's phase, so that ribbons beside each other don't wave in step.
      points.emplace_back(along * length, 7.5 * std::sin(5.8 * along + 5.5 * time + number));
    }
    const std::vector<float> widths = {0, 1, 1, 0.8};
    const auto line = [&](Points part, Colour colour, float width) {
      std::vector<float> scaled;
      for (const float it : widths) scaled.push_back(it * width);
      p.line(part, {.colour = colour, .round = true, .widths = scaled});
    };
    line(points, {0xff7a14, 0.34}, 26);
    line(points, {0xffc02e, 0.95}, 8);
    // The end is exclusive: the bright core covers points 5 to 14 of 0 to 18, a little nearer to
    // the tip than to the tail.
    line({points.begin() + 5, points.begin() + 15}, {0xfff6d0, 0.95}, 3.2);
    const Vec tip = points.back();
    p.fill({tip + Vec(24, 0), tip + Vec(-8, -12), tip, tip + Vec(-8, 12)}, 0xffd24a);
  }
};

struct Prism {
  float radius;
  void paint(Painter p) const {
    std::vector<Vec> body;
    for (int i = 0; i < 6; ++i) body.push_back(at_angle(PI / 6 + i * PI / 3, radius) * Vec(0.9, 1.12));
    p.fill(body, {{0xb78cff, 0.6}, {0x6a2ee0, 0.5}});
    // Height grows downwards, so corner 4 is the top one. This facet lies on the left, and the
    // shine below sits at the upper right.
    p.fill({body[3], body[4], {0, 0}, body[2]}, {0x67e8f9, 0.5});
    p.line(body, {.colour = {0xe9dcff, 0.9}, .width = 1.8, .closed = true});
    p.line({body[4] * 0.7, body[3] * 0.7}, {.colour = {WHITE, 0.9}, .width = 2, .round = true});
    shine_around(p.glowing(), body[5] * 0.8, 7, WHITE);
  }
};

}  // namespace

Part ribbons(const Moment& it) {
  constexpr Vec ANCHORS[] = {
      {275, 205}, {905, 190}, {560, 175}, {380, 330}, {760, 300}, {640, 415}, {880, 395}, {300, 410}};
  constexpr double WAY = 340;
  // In a near calm the wind's angle says little, so they fly to the right.
  const double direction = it.wind.length() > 0.05 ? it.wind.angle() : 0;
  return part({.across = BEGIN, .down = BEGIN, .lay = POINT}, each(int(std::size(ANCHORS)), [&](int i) {
                // The way gone in this lap. Ribbon 4 starts at 380, which wraps to 40, so it's 130
                // before its anchor with an alpha of about 0.27. The sine is 0 at both ends of a
                // lap, which hides the jump back.
                const double gone = std::fmod(it.now * (190 + 38 * (i % 3)) + 95 * i, WAY);
                return part(
                    Ribbon{165.f + 34 * (i % 3), it.now, i},
                    {.at = it.at(ANCHORS[i]) + at_angle(direction, gone - WAY / 2),
                     .lay = POINT,
                     .turn = direction,
                     .alpha = 0.75 * std::sin(PI * gone / WAY)});
              }));
}

Part prisms(const Moment& it) {
  constexpr Vec ANCHORS[] = {
      {285, 250},
      {352, 355},
      {430, 200},
      {548, 300},
      {640, 185},
      {735, 330},
      {822, 215},
      {905, 375},
      {965, 260}};
  return part({.across = BEGIN, .down = BEGIN, .lay = POINT}, each(int(std::size(ANCHORS)), [&](int i) {
                const Vec bob = {8 * std::sin(1.8 * it.now + i * 1.3), 7 * std::sin(2.3 * it.now + i * 2.1)};
                // Reads as (i * 5) % 8, so neighbours differ clearly: 14, 19, 16, 21 and so on,
                // never above 21.
                return part(
                    Prism{14.f + i * 5 % 8},
                    {.at = it.at(ANCHORS[i]) + bob,
                     .lay = POINT,
                     .turn = 0.25 * std::sin(1.2 * it.now + i * 0.9),
                     .alpha = 0.8});
              }));
}

Part ruby_edge(const Moment& it) {
  // Swings between 0.7 and 1, about once in 1.5 seconds.
  return part(EdgeLight{{0xe00f33, 0.5}, {120, 90}}, {.alpha = 0.85 + 0.15 * std::sin(4.2 * it.now)});
}

Part floating_dust(const Moment& it) {
  const Colour dust = {0xf2f5ff, 0.85};
  return part(
      Particles{
          .amount = 34,
          .life = 7,
          .already = 7,
          .stay = false,
          .area = it.glass,
          .pull = {0, -5},
          .direction = -PI / 2,
          .spread = PI / 5,
          .speed = {8, 30},
          .size = {6, 15},
          .colours = {dust.faded(0), dust, dust, dust.faded(0)},
          .picture = puff()},
      {});
}

Part fog_banks(const Moment& it) {
  const Colour fog = {0xaab2c4, 0.28};
  return part(
      Particles{
          .amount = 14,
          .life = 14,
          .already = 14,
          .stay = false,
          .area = it.glass * Vec(1.2, 0.8),
          .spread = PI / 8,
          .speed = {8, 26},
          .size = {300, 560},
          .colours = {fog.faded(0), fog, fog, fog.faded(0)},
          .picture = puff()},
      {});
}
