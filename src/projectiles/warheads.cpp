/*
 * Builds a weapon shot's picture from three parts: the warhead with its ornaments, the embers
 * around it and the ribbons behind it. All three take sizes and amounts from the tier's row and
 * colours from the shot's look, so a mobile's weapons stay alike and differ by tier. Nothing is
 * remembered between frames: pulses and turns come from the time passed in, and the ribbons from
 * the points that the caller has gathered.
 */
#include "projectiles/warheads.h"

#include "engine/controls.h"
#include "kit/light.h"
#include "kit/surfaces.h"

namespace {

constexpr Colour GOLDEN = 0xffd700;
constexpr double GROWS = 1.2, GOLDEN_LIGHT = 1.33;

// One row for each result of tier_of, which is the index; a row's figures are for a shot at its
// plain size, before zoom, growth and gold.
struct Tier {
  float side;  // of the picture
  // The first scales the accent's lines, the second is the wake's length.
  float ornaments, wake;
  // Amounts of particles, for the two kinds that embers gives to all tiers.
  int glows, afterimages;
  Seconds fades;
  Vec glow, afterimage;  // sizes, from and to
  // How far the ribbons swing out, then the widths of smoke and of plain lines.
  float helix, smoke, line;
};
constexpr Tier TIERS[] = {
    {51.2f, 1, 72, 18, 22, 0.26, {9, 20}, {8, 17}, 14.5f, 8.5f, 5.2f},
    {57.6f, 1.16f, 88, 18, 30, 0.32, {9, 20}, {11, 22}, 17.5f, 10, 5.2f},
    {86.4f, 1.36f, 126, 34, 42, 0.4, {9, 27}, {13, 28}, 21, 12.5f, 6.6f}};

struct Body {
  std::string picture;
  float side;
  void paint(Painter p) const { p.draw(Picture{.path = picture, .fit = Picture::STRETCH}, around(0, side)); }
};

struct Aura {
  Colour colour, second;
  float reach, strength;
  void paint(Painter p) const {
    shine_around(p, 0, reach, {colour.mixed(INK, 0.12), 0.75f * strength});
    shine_around(p.glowing(), 0, 0.8 * reach, {second, 0.45f * strength});
  }
};

// Only the corner just ahead of the middle has colour; the other three are clear, so the light
// runs out towards the tail and both edges. The second cone is shorter and narrower and lies on
// top as a bright heart.
struct Wake {  // to the left
  Colour colour, second;
  float length, half;
  void paint(Painter p) const {
    const auto cone = [&](Colour inner, Colour outer, float long_, float wide) {
      const Colour colours[] = {outer.faded(0), inner, outer.faded(0), outer.faded(0)};
      p.fill({{0, -wide}, {0.3f * wide, 0}, {0, wide}, {-long_, 0}}, colours);
    };
    cone({colour, 0.9}, colour, length, half);
    cone({second.mixed(WHITE, 0.6), 0.9}, second, 0.7f * length, 0.6f * half);
  }
};

// An arc fills 0.55 of its quarter, about 50 degrees, and leaves 40 open.
struct Ring {  // four arcs, so that it's seen to turn
  Colour colour;
  float radius;
  void paint(Painter p) const {
    for (int i = 0; i < 4; ++i)
      p.arc(
          0, radius, i * PI / 2, (i + 0.55) * PI / 2, {.colour = {colour, 0.6}, .width = 2.2, .round = true});
  }
};

struct Moons {
  Colour colour, second;
  float away;
  void paint(Painter p) const {
    // One lies to each side of the shot, the upper in the first colour and the lower in the
    // second.
    for (const double side : {-1.0, 1.0}) {
      const Vec at = {0, side * away};
      const Colour light = side < 0 ? colour : second;
      shine_around(p.glowing(), at, 15, {light, 0.9});
      p.disc(at, 5.5, light.mixed(INK, 0.7));
      p.disc(at, 4, light.mixed(WHITE, 0.4));
    }
  }
};

struct Core {
  Colour colour;
  void paint(Painter p) const { shine_around(p.glowing(), 0, 9, {colour, 0.8}); }
};

using Lines = std::vector<std::vector<Vec>>;
// The accent is the index, so these rows must keep the order of the enum; no assertion guards
// them. The row for NONE is empty and draws nothing. Points are for a shot that flies to the
// right, with the tail at negative x.
const Lines& lines_of(Accent accent) {
  static const Lines LINES[] = {
      {},
      {{{-27, -8}, {-33, -3}, {-27, 2}, {-33, 7}}},
      {{{-24, -8}, {-34, -13}}, {{-24, 8}, {-34, 13}}},
      {{{-23, -14}, {-30, 0}, {-23, 14}}},
      {{{-29, 9}, {-12, 21}, {12, 21}, {29, 9}}},
      {{{-23, -15}, {-30, -5}, {-25, 5}, {-33, 15}}},
      {{{-22, -16}, {-31, 0}, {-22, 16}}},
      {{{-30, -14}, {-46, -14}}, {{-34, 0}, {-54, 0}}, {{-30, 14}, {-46, 14}}},
      {{{-24, -12}, {-33, -8}, {-27, 0}, {-33, 8}, {-24, 12}}},
      {{{-20, -19}, {-31, -9}, {-31, 9}, {-20, 19}}}};
  return LINES[size_t(accent)];
}

struct Trim {  // around the picture: what tells mobile and tier
  Accent accent;
  Colour second;
  int tier;
  void paint(Painter p) const {
    const Painter grown = p.scaled(TIERS[tier].ornaments);
    for (const std::vector<Vec>& points : lines_of(accent))
      grown.line(points, {.colour = {second, 0.7}, .width = 2.4, .round = true});
    // The bracket ahead of the warhead belongs to the middle tier alone; the highest has the crown
    // in its place.
    if (tier == 1)
      p.line({{27, -14}, {39, 0}, {27, 14}}, {.colour = {second, 0.8}, .width = 2.6, .round = true});
    if (tier < 2) return;
    std::vector<Vec> crown;
    std::vector<Colour> colours;
    // Sixteen corners, 22.5 degrees apart, make eight rays: the odd ones lie at 30 and are bright,
    // the even ones are clear at 74 and 58 by turns. So long and short rays alternate and fade
    // outwards.
    for (int i = 0; i < 16; ++i) {
      crown.push_back(at_angle(i * PI / 8, i % 2 ? 30 : i % 4 ? 58 : 74));
      colours.push_back({second, i % 2 ? 0.95 : 0.0});
    }
    p.fill(crown, colours);
  }
};

}  // namespace

Part warhead(const Warhead& it, Vec velocity, Seconds now) {
  const Tier& tier = TIERS[it.tier];
  const Colour second = it.look->second, light = it.is_golden ? GOLDEN : it.colour;
  // Only the wake is stretched by this. At 450 it's 1.25 times as long; 180 would give 0.5 and is
  // held at 0.72, so a slow shot still has a wake.
  const double speed = std::clamp(velocity.length() / 360.0, 0.72, 1.42);
  // Growth enlarges body, trim, ring and moons, but gold only the aura: a golden shot that is
  // fully grown has a body of 1.2 and an aura of about 1.6.
  const double grown = mix(1, GROWS, it.grown), lit = (it.is_golden ? GOLDEN_LIGHT : 1) * grown;
  const float half = tier.side / 2;
  // All parts lie in a frame turned to the flight. A shot to the left would stand on its head
  // there, which the mirrored height puts right. The spin is added inside, for the body alone, so
  // wake and trim keep pointing along the way.
  return part(
      {.lay = POINT, .turn = velocity.angle(), .scale = {1, it.is_mirrored ? -1 : 1}},
      part(
          Wake{light, second, tier.wake, 0.75f * half},
          {.lay = POINT,
           .scale = Vec(speed * (1 + 0.14 * std::sin(22 * now)), 1 + 0.08 * std::cos(18 * now))}),
      part(
          Aura{light, it.is_golden ? GOLDEN : second, 1.75f * half, it.is_golden ? 0.6f : 1},
          {.lay = POINT, .scale = lit * (1 + 0.1 * std::sin(15 * now))}),
      part(Trim{it.look->accent, second, it.tier}, {.lay = POINT, .scale = grown}),
      part(
          Body{warhead_picture(it.look->warhead), tier.side},
          {.lay = POINT,
           .order = 2,
           .turn = it.look->spin * now,
           .scale = grown}),  // over a salvo's other lights
      part(Ring{second, half + 4}, {.lay = POINT, .turn = 7.5 * now, .scale = grown}),
      it.tier == 2 ? part(
                         Moons{it.colour.mixed(WHITE, 0.22), second, half + 13},
                         {.lay = POINT, .turn = 11 * now, .scale = grown})
                   : Part(),
      part(Core{second}, {.lay = POINT, .scale = 1 + 0.18 * std::sin(18 * now)}));
}

// When the shot has gone, the particles stay in the picture with an amount of 0. The longest life
// here is 0.42 seconds, which fits into the half second for which ShotLights keeps a gone shot.
Part embers(const Warhead& it, Vec velocity, bool lit) {
  const Tier& tier = TIERS[it.tier];
  const Colour light = (it.is_golden ? Colour(0xffff66) : it.colour).mixed(WHITE, 0.16);
  const Colour after = it.tier == 2 ? it.colour.mixed(it.look->second, 0.38) : it.colour;
  const auto glow = [](Colour colour) { return std::vector<Colour>{{colour, 0.55}, colour.faded(0)}; };
  return part(
      {.lay = POINT},
      Particles{
          .amount = lit ? tier.glows : 0,
          .life = 0.28,
          .size = tier.glow * (it.is_golden ? GOLDEN_LIGHT : 1),
          .colours = glow(light),
          .picture = puff(),
          .glowing = true},
      Particles{
          .amount = lit ? tier.afterimages : 0,
          .life = tier.fades,
          .direction = velocity.angle(),
          .spread = 16 * PI / 180,
          .speed = {6, 22},
          .size = tier.afterimage,
          .colours = glow(after.mixed(WHITE, 0.22)),
          .picture = puff()},
      it.tier == 2 ? Part(Particles{
                         .amount = lit ? 36 : 0,
                         .life = 0.42,
                         .spread = PI,
                         .speed = {18, 52},
                         .size = {6, 13},
                         .colours = {WHITE, it.look->second, it.look->second.faded(0)},
                         .picture = puff()})
                   : Part());
}

// Ribbons

namespace {

// The five widths run from the shot to the old end. Smoke of width 10 swells from 5.5 to 12.5 and
// closes at 1.5.
struct Ribbon {
  std::vector<Vec> points;  // the newest first
  Colour colour;
  float width;
  bool swells;

  void paint(Painter p) const {
    const auto line = [&](Colour colour, float more) {
      const auto wide = [&](double part) { return float(part * width) + more; };
      p.line(
          points,
          {.widths = swells ? std::vector{wide(0.55), wide(1.1), wide(1.25), wide(0.8), wide(0.15)}
                            : std::vector{wide(0.92), wide(1), wide(0.7), wide(0.35), 0.f},
           .colours = {colour, colour.faded(0.62), colour.faded(0)}});
    };
    // A plain ribbon gets a dark edge, 3 wider in all and drawn first, so the coloured line lies
    // on it. The last width is a bare 0 without that addition, so both end in the same point.
    if (!swells) line({colour.mixed(INK, 0.7), 0.4}, 3);
    line({colour, swells ? 0.6 : 0.95}, 0);
  }
};

struct Aside {
  double one, other;  // of the way
};
// Gives how far the two ribbons lie to the side at one point. What depends on behind and now runs
// along the ribbon, while smoke goes by the point's number alone, so its billows hang in the air
// where the shot left them.
Aside swing(Ribbons kind, double behind, double part, int number, double helix, Seconds now) {
  // It's 0 at the shot and again from 1 / 1.12, about 0.89 of the length; the min keeps it from
  // going below 0 after that.
  const double waist = std::sin(PI * std::min(1.0, 1.12 * part));  // they meet at the shot, and at their end
  switch (kind) {
    case Ribbons::HELIX: {
      const double aside = std::sin(0.055 * behind - 10.5 * now) * helix * waist;
      return {aside, -aside};
    }
    case Ribbons::WIND: {
      const double turn = 0.055 * behind - 12 * now, reach = 0.75 * helix * waist;
      return {std::sin(turn) * reach, 0.82 * std::cos(turn) * reach};
    }
    case Ribbons::SMOKE:
      return {6.2 * part * std::sin(0.9 * number), 0};
    case Ribbons::SPARK: {
      const double aside = 8 * waist * std::sin(1.75 * number + 40 * now);
      return {aside, -0.65 * aside};
    }
  }
  return {};
}

}  // namespace

// The way comes with its oldest point first and is walked backwards. With one point, last would be
// 0 and the share of the length a division by zero, hence the early return.
Part ribbons(const Warhead& it, std::vector<Vec> way, int newest, double larger, Seconds now) {
  if (way.size() < 2) return {};
  const Tier& tier = TIERS[it.tier];
  const ShotLook& look = *it.look;
  const bool smokes = look.ribbons == Ribbons::SMOKE;
  std::vector<Vec> one, other;
  double behind = 0;
  const size_t last = way.size() - 1;
  // The direction at a point is taken from its two neighbours, and at both ends from the point
  // itself and its one neighbour.
  for (size_t i = 0; i <= last; ++i) {
    const Vec at = way[last - i], ahead = way[last - (i ? i - 1 : 0)],
              after = way[last - std::min(i + 1, last)];
    // Lengths are divided by larger and the swing is multiplied by it, so the waves keep their
    // shape at any zoom.
    behind += (ahead - at).length() / larger;
    const Vec along = ahead - after;
    const float length = along.length();
    // Points that lie on each other have no direction, so there the ribbons aren't swung aside.
    const Vec across = length > 0 ? Vec(along.y, -along.x) * (larger / length) : Vec();
    // A point keeps its number as it ages: 3 behind tick 50 is 47, and so is 4 behind tick 51.
    const Aside aside =
        swing(look.ribbons, behind, double(i) / double(last), newest - int(i), tier.helix, now);
    one.push_back(at + across * aside.one), other.push_back(at + across * aside.other);
  }
  const float wide = float(larger);
  return part(
      {.lay = POINT},
      part(
          Ribbon{std::move(one), look.ribbon, (smokes ? 1.6f * tier.smoke : tier.line) * wide, smokes},
          {.lay = POINT}),
      part(Ribbon{std::move(other), look.other_ribbon, 0.8f * tier.line * wide, false}, {.lay = POINT}));
}
