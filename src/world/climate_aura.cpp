/*
 * Paints the light around the satellite, with the part's own origin as the centre. Turns and
 * pulses are computed straight from `now`, so nothing has to be kept from frame to frame. What
 * should move by itself sits in a nested part with its own turn.
 */
#include "world/climate_looks.h"

#include "kit/light.h"

namespace {

struct Corona {
  void paint(Painter p) const {
    shine_around(p.glowing(), 0, 150, {0xff8a1e, 0.6});
    for (int i = 0; i < 12; ++i) {
      const double angle = i * PI / 6;
      // Rays alternate: even ones reach out to 138, odd ones to 120.
      p.fill(
          {at_angle(angle - 0.1, 84), at_angle(angle, i % 2 ? 120 : 138), at_angle(angle + 0.1, 84)},
          {0xffb52e, 0.9});
    }
  }
};

struct TwoColours {
  void paint(Painter p) const {
    // The arcs are half a circle each and meet at 115 and 295 degrees, the latter being -65 again.
    p.arc(0, 102, -65 * PI / 180, 115 * PI / 180, {.colour = 0x5eead4, .width = 5});
    p.arc(0, 102, 115 * PI / 180, 295 * PI / 180, {.colour = 0xf05cff, .width = 5});
  }
};

struct Octagon {
  void paint(Painter p) const {
    std::vector<Vec> points;
    for (int i = 0; i < 8; ++i) points.push_back(at_angle(i * PI / 4, 124));
    p.line(points, {.colour = {0xcaa6ff, 0.95}, .width = 3.5, .closed = true});
  }
};

struct Embers {
  void paint(Painter p) const {
    for (int i = 0; i < 6; ++i) {
      // Reads as (i % 2) * 8: embers lie at 112 and 120 in turn.
      const Vec at = at_angle(i * PI / 3, 112 + i % 2 * 8);
      shine_around(p.glowing(), at, 15, 0xff9a2e);
      p.disc(at, 4, 0xffe08a);
    }
    p.ring(0, 100, {.colour = {0xff3a4e, 0.9}, .width = 4});
  }
};

}  // namespace

Part corona(const Moment& it) {
  return part(Corona{}, {.lay = POINT, .turn = 0.75 * it.now, .scale = 1 + 0.04 * std::sin(5.2 * it.now)});
}

Part looking_glass(const Moment& it) {
  // Only the octagon turns; the coloured ring stands still.
  return part(
      {.lay = POINT},
      Glow{160, {0x9a4cff, 0.6}},
      part(Octagon{}, {.lay = POINT, .turn = -0.55 * it.now}),
      part(TwoColours{}, {.lay = POINT}));
}

Part embers(const Moment& it) {
  return part(
      {.lay = POINT, .scale = 1 + 0.04 * std::sin(5.2 * it.now)},
      Glow{160, {0xff2038, 0.7}},
      part(Embers{}, {.lay = POINT, .turn = 1.3 * it.now}));
}
