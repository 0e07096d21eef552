/*
 * Draws a wrecked mobile in two independent parts: the burnt hull with its pulsing embers, and the
 * scrap, smoke and electric arcs around it. Hull and barrel go through the same steps, which build
 * a picture's path and lay a chosen point of it on the origin. The arcs get shape and brightness
 * from age and a seed, without random numbers, so the same age gives the same arc.
 */
#include "vehicles/wreck.h"

#include "engine/controls.h"
#include "kit/light.h"

namespace {

constexpr Vec STANDS = {230, 314};  // in the hull's picture, its point on the ground
constexpr MobileId HAS_BARREL = "toy_soldier";
// The first is a point in the hull's picture, the second one in the barrel's own picture. They are
// laid on each other, and the barrel turns about them.
constexpr Vec TURRET = {309.63, 201.56}, BARREL_PIVOT = {16.14, 39.14};
constexpr double HANGS = 22 * PI / 180;

std::string picture_of(MobileId mobile, const char* part) {
  return std::string("src/assets/vehicles/wrecks/") + mobile->id + part + ".png";
}

struct Burnt {
  std::string path;
  Vec middle;
  void paint(Painter p) const {
    const Picture picture = {.path = path};
    const Vec size = picture.least(p);
    // Shifted so that `middle` falls on the origin: whoever places or turns this part does so
    // about that point.
    p.draw(picture, {-middle.x, -middle.y, size.x, size.y});
  }
};

// The embers are a second picture with the same `middle`, so that they stay on the burnt one. Only
// they take the pulse.
Part layers(MobileId mobile, const std::string& name, Vec middle, double pulse) {
  return part(
      {.lay = POINT},
      Burnt{picture_of(mobile, name.c_str()), middle},
      part(Burnt{picture_of(mobile, (name + "_embers").c_str()), middle}, {.lay = POINT, .alpha = pulse}));
}

struct Scrap {  // not mirrored: it lies where it fell
  void paint(Painter p) const {
    constexpr Colour DARK = 0x1d1824, STEEL = 0x47414f, RUST = 0x8e4a1e;
    const auto piece = [&](Points outline, Colour colour) {
      p.line(outline, {.colour = DARK, .width = 4, .closed = true, .round = true});
      p.fill(outline, colour);
    };
    piece({{-48, -1}, {-44, -6}, {-37, -6}, {-33, -1}, {-37, 3}, {-44, 3}}, STEEL);
    p.disc({-40.5, -1.5}, {2.4, 1.8}, DARK);
    piece({{-20, -2}, {-8, -4}, {-7, 0}, {-19, 2}}, 0x5c5666);
    piece({{17, 2}, {24, -6}, {36, -3}, {33, 2}}, RUST);
    piece({{44, 2}, {45, -5}, {50, -8}, {56, -5}, {57, 2}}, STEEL);
  }
};

// An arc's strength, from 0 to 1: it burns as the mobile dies, and then flashes twice in each period.
double strength(Seconds age, Seconds period, Seconds phase) {
  if (age <= 0.38) return 1 - sine_both((age - 0.28) / 0.1);
  // With period 1.34 and phase 0.52, the first flash after the dying burn comes at age 0.82, where
  // the sum reaches 1.34 and starts again from 0. It lasts until 0.96, and the second goes from
  // 1.04 to 1.13.
  const Seconds turn = std::fmod(age + phase, period);
  if (turn < 0.14) return 1 - 0.25 * turn / 0.14;
  return turn >= 0.22 && turn < 0.31 ? 0.85 : 0;
}

struct Arc {  // one shape a 24th of a second
  int step;
  double seed;
  void paint(Painter p) const {
    const double f = 1.73 * step + seed, along = 0.85 * std::sin(2.1 * f);
    std::vector<Vec> points;
    for (int k = 0; k < 5; ++k) {
      // Both ends (k = 0 and 4) stay on the line, 17 to either side of the middle. The points
      // between swing out by up to 6, 8 and 6.
      const double aside = k % 4 == 0 ? 0 : (k == 2 ? 8 : 6) * std::sin(5.3 * f + 2.9 * k);
      points.push_back(at_angle(along, (k / 2.0 - 1) * 17) + at_angle(along - PI / 2, aside));
    }
    shine_around(p.glowing(), 0, 22, {0x38bdf8, 0.5});
    p.line(points, {.colour = 0x0fa5f4, .width = 5.5, .round = true});
    p.line(points, {.colour = 0xe6faff, .width = 2.6, .round = true});
    for (int i = 0; i < 2; ++i) {
      const double angle = 3.7 * f + 2.6 * i;
      p.disc(at_angle(angle, 11 + 6 * i) * Vec(1, 0.75), 2.2, 0xbff2ff);
    }
  }
};

Part arc(Vec at, double seed, Seconds age, double strength) {
  const double flickers = 0.72 + 0.28 * std::abs(std::sin(43 * age + seed));
  // While the arc is dark its step stays 0, so its shape doesn't change from frame to frame. The
  // limit has to be the same as for `visible`.
  return part(
      Arc{strength > 0.01 ? int(24 * age) : 0, seed},
      {.at = at, .lay = POINT, .visible = strength > 0.01, .order = 4, .alpha = flickers * strength});
}

}  // namespace

// These have to be the same paths that the hull's layers ask for: a new layer there needs its
// picture here too.
std::vector<std::string> wreck_pictures(MobileId mobile) {
  std::vector<std::string> all = {picture_of(mobile, ""), picture_of(mobile, "_embers")};
  if (mobile == HAS_BARREL)
    for (const char* part : {"_barrel", "_barrel_embers"}) all.push_back(picture_of(mobile, part));
  return all;
}

Part burnt_hull_of(MobileId mobile, Seconds now) {
  // Swings between 0.4 and 1, so the embers never go out. The index shifts the beat, so that
  // different mobiles don't glow in step.
  const double pulse = 0.7 + 0.3 * std::sin(2.6 * now + mobile.index());
  return part(
      {.lay = POINT},
      layers(mobile, "", STANDS, pulse),
      mobile == HAS_BARREL ? part(
                                 {.at = TURRET - STANDS, .lay = POINT, .turn = HANGS},
                                 layers(mobile, "_barrel", BARREL_PIVOT, pulse))
                           : Part());
}

Part wreckage(bool faces_right, Seconds age) {
  // Mirrors only where smoke and arcs stand: the second arc is at x = 27 when facing right, and at
  // -27 when facing left.
  const double way = faces_right ? 1 : -1;
  return part(
      {.lay = POINT},
      part(Scrap{}, {.lay = POINT, .order = 2}),
      part(
          Particles{
              .amount = 12,
              .life = 2,
              .pull = {0, -14},
              .direction = -PI / 2,
              .spread = 0.4,
              .speed = {12, 26},
              .size = {14, 32},
              .colours = {{0x17171c, 0.0}, {0x17171c, 0.5}, {0x35323c, 0.3}, {0x35323c, 0.0}},
              .picture = puff()},
          {.at = {-6 * way, -44}, .order = 1}),
      arc({-10 * way, -24}, 1.9, age, strength(age, 1.08, 0)),
      arc({27 * way, -42}, 6.3, age, strength(age, 1.34, 0.52)));
}
