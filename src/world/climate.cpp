#include "world/climate.h"

#include <cmath>

#include "engine/controls.h"
#include "kit/light.h"

namespace {

constexpr Seconds FADES = 0.9;
constexpr Vec BASE = {1280, 720};  // for the places below

struct Moment {
  Seconds now;
  Vec glass, wind;
  Vec at(Vec on_base) const { return on_base * glass * Vec(1 / BASE.x, 1 / BASE.y); }
};

Part nothing(const Moment&) {
  return {};
}

// Solar wind

struct Ribbon {
  float length;
  Seconds time;
  int number;

  void paint(Painter p) const {
    std::vector<Vec> points;
    for (int i = 0; i <= 18; ++i) {
      const double along = i / 18.0 - 0.5;
      points.emplace_back(along * length, 7.5 * std::sin(5.8 * along + 5.5 * time + number));
    }
    const std::vector<float> widths = {0, 1, 1, 0.8};
    const auto line = [&](Points part, Colour colour, float width) {
      std::vector<float> its;
      for (const float it : widths) its.push_back(it * width);
      p.line(part, {.colour = colour, .round = true, .widths = its});
    };
    line(points, {0xff7a14, 0.34}, 26);
    line(points, {0xffc02e, 0.95}, 8);
    line({points.begin() + 5, points.begin() + 15}, {0xfff6d0, 0.95}, 3.2);
    const Vec tip = points.back();
    p.fill({tip + Vec(24, 0), tip + Vec(-8, -12), tip, tip + Vec(-8, 12)}, 0xffd24a);
  }
};

Part ribbons(const Moment& it) {
  constexpr Vec ANCHORS[] = {
      {275, 205}, {905, 190}, {560, 175}, {380, 330}, {760, 300}, {640, 415}, {880, 395}, {300, 410}};
  constexpr double WAY = 340;
  const double direction = it.wind.length() > 0.05 ? it.wind.angle() : 0;
  int i = -1;
  return part({.across = BEGIN, .down = BEGIN, .lay = POINT}, each(ANCHORS, [&](Vec anchor) {
                ++i;
                const double gone = std::fmod(it.now * (190 + 38 * (i % 3)) + 95 * i, WAY);
                return part(
                    Ribbon{165.f + 34 * (i % 3), it.now, i},
                    {.at = it.at(anchor) + at_angle(direction, gone - WAY / 2),
                     .lay = POINT,
                     .turn = direction,
                     .alpha = 0.75 * std::sin(PI * gone / WAY)});
              }));
}

// Mirror

struct Prism {
  float radius;
  void paint(Painter p) const {
    std::vector<Vec> body;
    for (int i = 0; i < 6; ++i) body.push_back(at_angle(PI / 6 + i * PI / 3, radius) * Vec(0.9, 1.12));
    p.fill(body, {{0xb78cff, 0.6}, {0x6a2ee0, 0.5}});
    p.fill({body[3], body[4], {0, 0}, body[2]}, {0x67e8f9, 0.5});
    p.line(body, {.colour = {0xe9dcff, 0.9}, .width = 1.8, .closed = true});
    p.line({body[4] * 0.7, body[3] * 0.7}, {.colour = {WHITE, 0.9}, .width = 2, .round = true});
    shine_around(p.glowing(), body[5] * 0.8, 7, WHITE);
  }
};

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
  int i = -1;
  return part({.across = BEGIN, .down = BEGIN, .lay = POINT}, each(ANCHORS, [&](Vec anchor) {
                ++i;
                const Vec bob = {8 * std::sin(1.8 * it.now + i * 1.3), 7 * std::sin(2.3 * it.now + i * 2.1)};
                return part(
                    Prism{14.f + i * 5 % 8},
                    {.at = it.at(anchor) + bob,
                     .lay = POINT,
                     .turn = 0.25 * std::sin(1.2 * it.now + i * 0.9),
                     .alpha = 0.8});
              }));
}

// Double death

struct RubyEdge {
  void paint(Painter p) const {
    constexpr Colour RUBY = {0xe00f33, 0.42};
    const Vec size = p.size(), band = {120, 90};
    const auto side = [&](Vec a, Vec b, Vec inner_b, Vec inner_a) {
      const Vec corners[] = {a, b, inner_b, a, inner_b, inner_a};
      const Colour clear = RUBY.faded(0), inks[] = {RUBY, RUBY, clear, RUBY, clear, clear};
      p.mesh(corners, inks, {}, {});
    };
    const Vec corners[] = {{0, 0}, {size.x, 0}, size, {0, size.y}};
    const Vec inner[] = {band, {size.x - band.x, band.y}, size - band, {band.x, size.y - band.y}};
    for (int i = 0; i < 4; ++i) side(corners[i], corners[(i + 1) % 4], inner[(i + 1) % 4], inner[i]);
    p.draw(Box{.fill = CLEAR, .border = 2.5, .border_colour = {0xfa2e52, 0.45}}, p.all().grown(-1.5));
  }
};

Part ruby_edge(const Moment& it) {
  return part(RubyEdge{}, {.alpha = 0.85 + 0.15 * std::sin(4.2 * it.now)});
}

// Moon: it hangs large in the sky, and whatever is loose floats up.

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
      p.disc(at + Vec(radius * 0.12, radius * 0.16), radius * 0.84, {0xcdd3f0, 0.9});
    }
  }
};

Part moon(const Moment& it) {
  return part(FullMoon{}, {.at = it.at({255, 168}), .across = BEGIN, .down = BEGIN, .lay = POINT});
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

// Dark fog: banks of it, thin enough to find everybody behind them.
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

// Lightning, far behind the island.

struct Bolt {
  int number;
  float height;
  void paint(Painter p) const {
    Random random(uint64_t(number) + 1);
    std::vector<Vec> points = {{0, -10}};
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

Part distant_bolts(const Moment& it) {
  constexpr Seconds EVERY = 3.4, LASTS = 0.5;
  const int number = int(it.now / EVERY);
  const Seconds age = it.now - number * EVERY;
  const double flicker = age < 0.08 ? 1 : age < 0.14 ? 0.35 : 1 - (age - 0.14) / (LASTS - 0.14);
  const double across = std::fmod(0.2 + number * 0.618, 1);
  return part(
      {.visible = age < LASTS, .alpha = std::clamp(flicker, 0.0, 1.0)},
      Box{.fill = {{0xcfe0ff, 0.4}, {0xcfe0ff, 0.05}}},
      part(
          Bolt{number, float(it.glass.y * 0.42)},
          {.at = {it.glass.x * (0.08 + 0.84 * across), 0}, .across = BEGIN, .down = BEGIN, .lay = POINT}));
}

// Behind the satellite

struct Corona {
  void paint(Painter p) const {
    shine_around(p.glowing(), 0, 150, {0xff8a1e, 0.6});
    for (int i = 0; i < 12; ++i) {
      const double angle = i * PI / 6;
      p.fill(
          {at_angle(angle - 0.1, 84), at_angle(angle, i % 2 ? 120 : 138), at_angle(angle + 0.1, 84)},
          {0xffb52e, 0.9});
    }
  }
};
Part corona(const Moment& it) {
  return part(Corona{}, {.lay = POINT, .turn = 0.75 * it.now, .scale = 1 + 0.04 * std::sin(5.2 * it.now)});
}

struct TwoColours {
  void paint(Painter p) const {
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
struct Glow {
  Colour colour;
  void paint(Painter p) const { shine_around(p.glowing(), 0, 160, colour); }
};
Part looking_glass(const Moment& it) {
  return part(
      {.lay = POINT},
      Glow{{0x9a4cff, 0.6}},
      part(Octagon{}, {.lay = POINT, .turn = -0.55 * it.now}),
      part(TwoColours{}, {.lay = POINT}));
}

struct Embers {
  void paint(Painter p) const {
    for (int i = 0; i < 6; ++i) {
      const Vec at = at_angle(i * PI / 3, 112 + i % 2 * 8);
      shine_around(p.glowing(), at, 15, 0xff9a2e);
      p.disc(at, 4, 0xffe08a);
    }
    p.ring(0, 100, {.colour = {0xff3a4e, 0.9}, .width = 4});
  }
};
Part embers(const Moment& it) {
  return part(
      {.lay = POINT, .scale = 1 + 0.04 * std::sin(5.2 * it.now)},
      Glow{{0xff2038, 0.7}},
      part(Embers{}, {.lay = POINT, .turn = 1.3 * it.now}));
}

// What a phase looks like. Its veil colours the sky, and leaves island and mobiles as they are.
struct PhaseLook {
  Fill veil = CLEAR;
  Part (*sky)(const Moment&) = nothing;
  Part (*air)(const Moment&) = nothing;
  Part (*aura)(const Moment&) = nothing;
};
const PhaseLook LOOKS[WEATHER_PHASES] = {
    {},  // THOR: the satellite itself shows it
    {},  // FORCE: so does its beam
    {.veil = {{0x141c4e, 0.66}, {0x5a68b8, 0.3}}, .sky = moon, .air = floating_dust},
    {.veil = {{0xff7a14, 0.42}, {0xffb52e, 0.14}}, .air = ribbons, .aura = corona},
    {.veil = {{0x0c1636, 0.72}, {0x1c2c5a, 0.2}}, .sky = distant_bolts},
    {.veil = {{0x5c6478, 0.74}, {0x8a92a6, 0.7}}, .air = fog_banks},
    {.veil = {{0x6a2ee0, 0.4}, {0x38d8ff, 0.12}}, .air = prisms, .aura = looking_glass},
    {.veil = {{0x6a0418, 0.55}, {0xd8202e, 0.16}}, .air = ruby_edge, .aura = embers},
};

}  // namespace

Climate::Climate(Schedule& schedule, const SatelliteSystem& weather)
    : Living(schedule), _phase(weather.get_current_phase()), _before(_phase) {
  listen(weather.phase_changed, [this](WeatherPhase phase) {
    if (phase == _phase) return;
    _before = std::exchange(_phase, phase);
    _since = now();
  });
}

std::array<Climate::Shown, 2> Climate::shown() const {
  const double come = straight((now() - _since) / FADES);
  return {{{_before, _before == _phase ? 0 : 1 - come}, {_phase, come}}};
}

Part Climate::sky(Vec glass) const {
  return part({}, each(shown(), [&](const Shown& it) {
                const PhaseLook& look = LOOKS[int(it.phase)];
                return part(
                    {.visible = it.alpha > 0, .alpha = it.alpha},
                    Box{.fill = look.veil},
                    look.sky({now(), glass, {}}));
              }));
}

Part Climate::air(Vec glass, Vec effective_wind) const {
  return part({}, each(shown(), [&](const Shown& it) {
                return part(
                    {.visible = it.alpha > 0, .alpha = it.alpha},
                    LOOKS[int(it.phase)].air({now(), glass, effective_wind}));
              }));
}

Part Climate::aura() const {
  return part({.lay = POINT}, each(shown(), [&](const Shown& it) {
                return part(
                    {.lay = POINT, .visible = it.alpha > 0, .alpha = it.alpha},
                    LOOKS[int(it.phase)].aura({now(), {}, {}}));
              }));
}
