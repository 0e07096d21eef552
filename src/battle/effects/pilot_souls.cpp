/*
 * Lets a pilot's picture rise out of the view with beating wings, a trail, sparks and falling
 * feathers. rise() adds a Soul with its start, and fly_on() raises its goal if the view moves. The
 * rest is worked out from age: way() gives the place at a given age, so trail, sparks and feathers
 * ask it about earlier moments instead of keeping a history. soul() puts the layers together, with
 * body() in front.
 */
#include "battle/effects/pilot_souls.h"

#include "kit/light.h"
#include "world/passing.h"

namespace {

constexpr const char* WINGS = "src/assets/avatars/items/back_angel_wings.png";

// Short ways are flown more slowly than SPEED: LEAST_HEIGHT would take 560 / 295 = 1.9 s, but
// SHORTEST makes it 2.05.
constexpr double SPEED = 295, LEAST_HEIGHT = 560, ABOVE_GLASS = 165;
constexpr Seconds SHORTEST = 2.05, LONGEST = 6.5;
constexpr Seconds COMES = 0.14, GROWS = 0.18, GOES = 0.32, RING = 0.5;

constexpr double STARTS_ABOVE = 34, SWAYS = 22, SWAYS_A_SECOND = 1.1;
constexpr double PILOT = 110, HALO_ABOVE = 58;

constexpr Seconds TRAIL = 1.05;
constexpr int TRAIL_POINTS = 25;

constexpr int FEATHERS = 10;
// Ten feathers at 0.096 s fill FEATHER_AGAIN exactly, so the stream stays even from round to
// round. A feather falls for less than FEATHER_AGAIN, so one number has at most one in the air.
constexpr Seconds FIRST_FEATHER = 0.06, NEXT_FEATHER = 0.096, FEATHER_AGAIN = 0.96, FEATHER_FALLS = 0.92;

constexpr Colour GOLD = 0xffe66b, CYAN = 0x73e6ff;
struct Spark {
  Seconds behind;
  Vec at;
  double size;
  Colour colour;
};
constexpr Spark SPARKS[] = {
    {0.04, {-34, -22}, 0.44, GOLD},
    {0.12, {36, -16}, 0.38, CYAN},
    {0.22, {-24, 18}, 0.42, GOLD},
    {0.34, {26, 22}, 0.36, CYAN},
    {0.48, {-14, 28}, 0.46, GOLD},
    {0.64, {18, 30}, 0.34, CYAN},
    {0.8, {-8, 34}, 0.4, GOLD},
};

struct Streak {
  std::vector<Vec> points;  // the oldest first
  void paint(Painter p) const {
    const auto line = [&](float width, Colour tail, Colour middle, Colour head) {
      p.glowing().line(
          points,
          {.round = true,
           .widths = {0.16f * width, 0.65f * width, width},
           .colours = {tail.faded(0), middle, head}});
    };
    line(18, CYAN, {CYAN, 0.3}, {GOLD, 0.48});
    line(5.5, WHITE, {WHITE, 0.54}, {0xfffbe6, 0.84});
  }
};

struct Wing {  // the left one, about its root
  void paint(Painter p) const {
    constexpr double SCALE = 0.345;
    // The root is at (196, 228) in the picture; shifting it to the origin lets body() turn and
    // mirror the wing about it.
    p.draw(
        Picture{.path = WINGS, .fit = Picture::STRETCH, .region = {0, 0, 206, 440}},
        {-196 * SCALE, -228 * SCALE, 206 * SCALE, 440 * SCALE});
  }
};

struct Figure {
  std::shared_ptr<const Image> pilot;
  void paint(Painter p) const { p.draw(Picture{.image = pilot}, around(0, PILOT)); }
};

struct Halo {
  void paint(Painter p) const {
    const Vec reach = {27, 9};
    for (const double width : {19.0, 15.0, 11.0, 7.0})
      p.glowing().ring(0, reach, {.colour = {0xffb020, 0.1}, .width = width});
    p.ring(0, reach, {.colour = 0xffbe24, .width = 4.5});
    p.ring(0, reach, {.colour = 0xfffbd6, .width = 2});
  }
};

struct Feather {
  Colour colour;
  void paint(Painter p) const {
    p.fill({{-17, 1}, {-8, -5}, {6, -6}, {18, 0}, {6, 5}, {-8, 5}}, colour);
    p.line({{-21, 2}, {14, 0}}, {.colour = {0xc99a3d, 0.8}, .width = 1.4, .round = true});
  }
};

struct Star {
  Colour colour;
  void paint(Painter p) const {
    shine_around(p.glowing(), 0, 16, {colour, 0.7});
    p.glowing().fill({{-18, 0}, {0, -2.5}, {18, 0}, {0, 2.5}}, colour);
    p.glowing().fill({{0, -18}, {2.5, 0}, {0, 18}, {-2.5, 0}}, colour);
  }
};

}  // namespace

std::vector<std::string> PilotSouls::pictures() {
  return {WINGS, "src/shaders/soul.glsl"};
}

PilotSouls::PilotSouls(std::function<double()> top) : _top(std::move(top)) {
  fly_on();
}

// If the view moves up meanwhile, souls rise higher to leave it.
Task PilotSouls::fly_on() {
  // The body runs before the first wait. max() lets a height grow but not shrink. Once a flight is
  // longer than SHORTEST, it goes at SPEED, so more height prolongs it without shifting the soul.
  for (;; co_await next_frame())
    for (Soul& it : _souls) it.height = std::max(it.height, height_to_leave(it.from));
}

void PilotSouls::rise(Vec from, std::shared_ptr<const Image> pilot, bool faces_right) {
  pass_by(_souls, {from, std::move(pilot), faces_right, now(), height_to_leave(from)}, LONGEST);
}

double PilotSouls::height_to_leave(Vec from) const {
  // y grows downwards. From 900 with the edge at 300, the height is 765 and the flight takes 2.59
  // s. The upper bound of 1917.5 keeps a flight within LONGEST, the time that rise() gives to
  // pass_by().
  return std::clamp(from.y - _top() + ABOVE_GLASS, LEAST_HEIGHT, SPEED * LONGEST);
}

Seconds PilotSouls::Soul::duration() const {
  return std::max(SHORTEST, height / SPEED);
}

Vec PilotSouls::Soul::way(Seconds age) const {
  const double sway = SWAYS * straight(age / 0.22) * std::sin(2 * PI * SWAYS_A_SECOND * age);
  return {sway, -STARTS_ABOVE - height / duration() * age};
}

double PilotSouls::Soul::leaving(Seconds age) const {
  // The argument is negative until GOES before the end, and sine_both() has to give 0 there.
  return sine_both((age - duration() + GOES) / GOES);
}

Part PilotSouls::picture() {
  return part({.lay = POINT}, each(_souls, [this](const Soul& it) { return soul(it); }));
}

Part PilotSouls::soul(const Soul& soul) const {
  const Seconds age = now() - soul.since;
  if (age >= soul.duration()) return {};
  const double shown = straight(age / COMES) * (1 - soul.leaving(age));

  std::vector<Vec> trail;
  // 25 points over the last 1.05 s, about 0.044 s apart. At a younger age the span starts at 0, so
  // the trail begins short.
  for (int i = 0; i < TRAIL_POINTS; ++i)
    trail.push_back(soul.way(mix(std::max(0.0, age - TRAIL), age, i / (TRAIL_POINTS - 1.0))) + Vec(0, 14));
  const auto spark = [&](const Spark& look) {
    // The distance from SPARKS is the spark's number, so look has to refer to the array's own
    // element; a copy would break it.
    const double twinkle = 0.65 + 0.35 * std::sin(14 * age + 2.1 * (&look - SPARKS));
    return part(
        Star{look.colour},
        {.at = soul.way(age - look.behind) + look.at,
         .lay = POINT,
         .visible = age > look.behind,
         .alpha = 0.9 * shown,
         .scale = look.size * twinkle});
  };
  return part(
      {.at = soul.from, .lay = POINT},
      part(Streak{std::move(trail)}, {.lay = POINT, .alpha = shown}),
      part(
          Glow{{48, 23}, {0x8febff, 0.62}},
          {.at = {0, -18},
           .lay = POINT,
           .visible = age < RING,
           .alpha = 1 - straight(age / RING),
           .scale = mix(0.86, 2.2, straight(age / RING))}),
      each(FEATHERS, [&](int i) { return feather(soul, age, i); }),
      each(SPARKS, spark),
      part({.at = soul.way(age), .lay = POINT, .alpha = shown}, body(soul, age)));
}

Part PilotSouls::feather(const Soul& it, Seconds age, int i) const {
  const Seconds first = FIRST_FEATHER + i * NEXT_FEATHER;
  // birth counts the rounds of this feather; floor() makes it negative before the first, where a
  // plain cast to int would give 0. Feather 0 at age 1.5 in a long flight: 1.44 / 0.96 = 1.5, so
  // round 1, born at 1.02 and 0.48 s old. No feather is born in the last 0.25 s.
  const int birth = int(std::floor((std::min(age, it.duration() - 0.25) - first) / FEATHER_AGAIN));
  const Seconds born = first + birth * FEATHER_AGAIN, old = age - born;
  if (birth < 0 || old > FEATHER_FALLS) return {};
  const int kind = i + birth;
  const double side = kind % 2 ? 1 : -1;
  const Vec fallen = {14 * std::sin(5.2 * old + 1.7 * kind) + 12 * side * old, 26 * old};
  return part(
      Feather{kind % 2 ? 0xfffcf0 : 0xffeb8f},
      {.at = it.way(born) + Vec(side * (18 + 7 * (kind % 3)), 2) + fallen,
       .lay = POINT,
       .turn = 0.35 * side + 0.42 * std::sin(4.6 * old + kind),
       .alpha = (1 - old / FEATHER_FALLS) * std::min(1.0, 1.22 - it.leaving(age)),
       .scale = i % 3 ? 0.68 : 0.8});
}

Part PilotSouls::body(const Soul& it, Seconds age) const {
  // A full beat lasts 1.24 s. The wing swings from -25 to 16 degrees, stretched to 1.04 half-way
  // and drawn in to 0.96 at both ends.
  const double beat = std::cos((age - 0.2) * PI / 0.62);
  const double flap = (-25 + 41 * (beat + 1) / 2) * PI / 180, spread = 1.04 - 0.08 * std::abs(beat);
  const auto wing = [&](double side) {
    return part(
        {.at = {7 * side, -5}, .lay = POINT, .scale = {-side, 1}},
        part(Wing{}, {.lay = POINT, .turn = flap, .scale = {spread, 1}, .shader = "soul", .values = {1}}));
  };
  // The cosine runs a quarter ahead of the sine in way(), so the body leans most while it crosses
  // the middle and is upright at the ends of the sway. faces_right mirrors the figure alone, not
  // the wings or the halo.
  return part(
      {.lay = POINT,
       .turn = 5.5 * PI / 180 * std::cos(2 * PI * SWAYS_A_SECOND * age),
       .scale = mix(0.78, 1, straight(age / GROWS))},
      part(Glow{{93, 97}, {0x3dccff, 0.48}}, {.lay = POINT}),
      part(Glow{{61, 63}, {0xffe06b, 0.44}}, {.at = {0, -8}, .lay = POINT}),
      wing(-1),
      wing(1),
      part(
          Figure{it.pilot},
          {.at = {it.faces_right ? -4 : 4, 2},
           .lay = POINT,
           .scale = {it.faces_right ? 1 : -1, 1},
           .shader = "soul"}),
      part(Halo{}, {.at = {0, -HALO_ABOVE + 1.8 * std::sin(7 * age)}, .lay = POINT, .turn = -0.07}));
}
