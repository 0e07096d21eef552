/*
 * Paints the moon and the far lightning behind the island. Lightning needs no memory: the strike's
 * number and age follow from `now`, and the number alone settles the bolt's place and, for a given
 * height, its shape.
 */
#include "world/climate_looks.h"

#include "kit/light.h"

namespace {

struct FullMoon {
  void paint(Painter p) const {
    shine_around(p.glowing(), 0, 190, {0xc4d4ff, 0.5});
    p.disc(0, 74, {0xfffdf2, 0xd9def8});
    for (const auto& [at, radius] :
         {std::pair(Vec(-26, -22), 17.f),
          {{22, 8}, 22.f},
          {{-18, 32}, 11.f},
          {{30, -36}, 8.f},
          {{-48, 10}, 7.f}}) {
      p.disc(at, radius, {0xb9c0e6, 0.75});
      // Moved to the lower right by a fifth of the radius, it leaves a darker crescent at the
      // upper left, which makes a hollow of the disc.
      p.disc(at + Vec(radius * 0.12, radius * 0.16), radius * 0.84, {0xcdd3f0, 0.9});
    }
  }
};

struct Bolt {
  int number;
  float height;
  void paint(Painter p) const {
    // Seeded by the number, or the bolt would take another shape on each frame.
    Random random(uint64_t(number) + 1);
    std::vector<Vec> points = {{0, -10}};
    // A step goes down by at least 18, so this ends, at most 46 below `height`.
    while (points.back().y < height)
      points.push_back(points.back() + Vec(random.between(-34, 34), random.between(18, 46)));
    const Vec fork = points[points.size() / 2];
    const Vec twig[] = {
        fork, fork + Vec(random.between(-70, 70), 46), fork + Vec(random.between(-90, 90), 88)};
    shine_around(p.glowing(), {0, 0}, height, {0x8ab8ff, 0.5});
    for (const auto& [colour, width] :
         {std::pair(Colour(0x7fb0ff, 0.35), 13.0), {Colour(0xbfe0ff), 4.5}, {WHITE, 2.0}}) {
      p.line(points, {.colour = colour, .width = width, .round = true});
      p.line(twig, {.colour = colour, .width = 0.6 * width, .round = true});
    }
  }
};

}  // namespace

Part moon(const Moment& it) {
  return part(FullMoon{}, {.at = it.at({255, 168}), .across = BEGIN, .down = BEGIN, .lay = POINT});
}

Part distant_bolts(const Moment& it) {
  constexpr Seconds EVERY = 3.4, LASTS = 0.5;
  // At 7 seconds it's strike 2 with an age of 0.2: the flicker has come back from its dip and
  // faded to 0.83.
  const int number = int(it.now / EVERY);
  const Seconds age = it.now - number * EVERY;
  const double flicker = age < 0.08 ? 1 : age < 0.14 ? 0.35 : 1 - (age - 0.14) / (LASTS - 0.14);
  // Strikes in a row land far apart: 0.2, 0.818, then 0.436.
  const double across = std::fmod(0.2 + number * 0.618, 1);
  return part(
      {.visible = age < LASTS, .alpha = std::clamp(flicker, 0.0, 1.0)},
      Box{.fill = {{0xcfe0ff, 0.4}, {0xcfe0ff, 0.05}}},
      part(
          Bolt{number, float(it.glass.y * 0.42)},
          {.at = {it.glass.x * (0.08 + 0.84 * across), 0}, .across = BEGIN, .down = BEGIN, .lay = POINT}));
}
