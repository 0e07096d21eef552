/*
 * Draws a small picture of a shot's path, either through the air or below a ground line. Flights
 * come from constant tables, first by effect and otherwise by weapon, and their curves are
 * functions of a part from 0 to 1 that give places in a unit square. Only when drawn are these
 * places stretched to the room left inside the margins, so the tables hold for any size. Burrows
 * have no table, and follow the depth profile of the ballistics.
 */
#include "shop/trajectory_sketch.h"

#include "ballistics/burrow.h"
#include "kit/surfaces.h"

namespace {

// Places go from the muzzle to where a plain shot lands, and from the sketch's upper edge, which is 0, down
// to the ground, which is 1.
Vec arc(double t, Vec from, Vec over, Vec to) {
  // A quadratic Bézier curve: `over` pulls it but isn't reached. From {0, 1} over {0.5, 0.02} to
  // {1, 1}, the highest place is at 0.51, halfway between the ground and `over`.
  const double rest = 1 - t;
  return from * (rest * rest) + over * (2 * rest * t) + to * (t * t);
}
Vec straight(double t, Vec from, Vec to) {
  return from + (to - from) * t;
}
// One high hump with a ripple of three half waves on it. The two sides mirror the ripple, so their
// strands meet at both ends and cross at a third and two thirds of the way.
Vec wave(double t, int side) {
  return {t, 1 - 0.72 * std::sin(PI * t) + side * 0.087 * std::sin(3 * PI * t)};
}
// A cubic Bézier curve from the muzzle to {0.78, 1}. It swings out to about 0.85 before it turns
// back, and its end has to agree with where its sketch in OWN lands.
Vec boomerang(double t) {
  const double rest = 1 - t;
  return Vec(0.58, -0.08) * (3 * rest * rest * t) + Vec(1.03, 0.48) * (3 * rest * t * t) +
         Vec(0, 1) * (rest * rest * rest) + Vec(0.78, 1) * (t * t * t);
}

struct Way {
  Colour colour;
  int points;  // 0: a solid beam
  // A plain function pointer, so the lambdas in the tables can't capture anything.
  Vec (*at)(double part);
};
struct Dot {
  Vec at;
  double radius;
  Colour colour;
};
struct Sketch {
  // These lists only refer to their elements and don't own them, which suits constants that last
  // for the whole run.
  std::initializer_list<Way> ways;
  std::initializer_list<Dot> dots = {};  // where it bounces or splits
  Vec lands = 1;
};
struct OwnSketch {
  ShotEffect effect;
  Sketch sketch;
};

constexpr Vec MUZZLE = {0, 1};
constexpr Colour BOUNCE = 0xfef08a;

// clang-format off
constexpr OwnSketch OWN[] = {
  {ShotEffect::WIND_BOOMERANG, {{{0x34d399, 15, boomerang}}, {}, {0.78, 1}}},
  {ShotEffect::COSMIC_BALL, {{
    {0x60a5fa, 9, [](double t) { return arc(t, MUZZLE, {0.33, 0.02}, {0.65, 1}); }},
    {0x93c5fd, 6, [](double t) { return arc(t, {0.65, 1}, {0.83, 0.42}, 1); }}},
    {{{0.65, 1}, 2.3, BOUNCE}}}},
  {ShotEffect::COSMIC_BOUNCE, {{
    {0x38bdf8, 7, [](double t) { return arc(t, MUZZLE, {0.21, 0.04}, {0.42, 1}); }},
    {0x7dd3fc, 6, [](double t) { return arc(t, {0.42, 1}, {0.58, 0.34}, {0.74, 1}); }},
    {0xbae6fd, 5, [](double t) { return arc(t, {0.74, 1}, {0.87, 0.54}, 1); }}},
    {{{0.42, 1}, 2.1, BOUNCE}, {{0.74, 1}, 2.1, BOUNCE}}}},
  {ShotEffect::CHI_ORB, {{{0xfacc15, 15, [](double t) { return wave(t, 1); }}}}},
  {ShotEffect::CHI_HEAL, {{
    {0xfacc15, 15, [](double t) { return wave(t, 1); }},
    {0x22d3ee, 15, [](double t) { return wave(t, -1); }}}}},
  {ShotEffect::LASER_BEAM, {{{0xf472b6, 12, [](double t) { return arc(t, MUZZLE, {0.5, 0.44}, 1); }}}}},
  {ShotEffect::PRISM_SPLIT, {{
    {0xf472b6, 7, [](double t) { return arc(t, MUZZLE, {0.24, 0.22}, {0.47, 0.14}); }},
    {0xe879f9, 6, [](double t) { return straight(t, {0.47, 0.14}, {0.88, 1}); }},
    {0x67e8f9, 6, [](double t) { return straight(t, {0.47, 0.14}, 1); }},
    {0xfef08a, 6, [](double t) { return straight(t, {0.47, 0.14}, {0.94, 1}); }}},
    {{{0.47, 0.14}, 2.5, WHITE}}}},
  {ShotEffect::PRISM_BLAST, {{
    {0xfacc15, 13, [](double t) { return arc(t, MUZZLE, {0.5, -0.08}, 1); }},
    {{0xfef08a, 0.72}, 0, [](double t) { return Vec(1, t); }}}}}};

// Used when an effect has no sketch of its own. The second one draws two paths, of which the
// fainter lands a little short, at 0.94.
constexpr Sketch USUAL_ONES[] = {  // by WeaponType
  {{{0x34d399, 13, [](double t) { return arc(t, MUZZLE, {0.5, 0.02}, 1); }}}},
  {{{0x7dd3fc, 13, [](double t) { return arc(t, MUZZLE, {0.5, -0.08}, 1); }},
    {{0x38bdf8, 0.82}, 11, [](double t) { return arc(t, MUZZLE, {0.47, 0.28}, {0.94, 1}); }}}},
  {{{0xfacc15, 14, [](double t) { return arc(t, MUZZLE, {0.5, -0.12}, 1); }}}}};
// clang-format on

const Sketch& sketch_of(ShotEffect effect, WeaponType weapon) {
  // Gives a reference into the tables, so nothing is copied.
  const auto own = std::ranges::find(OWN, effect, &OwnSketch::effect);
  return own != std::end(OWN) ? own->sketch : USUAL_ONES[size_t(weapon) - 1];
}

// Dashes and dots take turns.
void draw_way(Painter p, const Way& way, auto place) {
  // Only the two ends are asked for, so a beam is straight whatever its function does in between.
  if (!way.points) {
    const Vec beam[] = {place(way.at(0)), place(way.at(1))};
    return p.line(beam, {.colour = way.colour, .width = 1.8});
  }
  // There is one step fewer than points: 7 points give dashes at steps 0, 2 and 4, and dots at 1,
  // 3 and 5. A single point draws nothing, and so never divides by 0.
  for (int i = 0; i + 1 < way.points; ++i) {
    const Vec here = place(way.at(i / (way.points - 1.0))),
              next = place(way.at((i + 1) / (way.points - 1.0)));
    // Stops at 72% of the step, which leaves a gap before the next dot.
    const Vec dash[] = {here, here + (next - here) * 0.72};
    if (i % 2)
      p.disc(here, 1.3, way.colour.faded(0.85));
    else
      p.line(dash, {.colour = way.colour, .width = 2.2, .round = true});
  }
}

void draw_flight(Painter p, Rect room, const Sketch& sketch) {
  const auto place = [&](Vec at) { return Vec(room.x, room.y) + at * Vec(room.w, room.h); };
  const Vec ground[] = {{6, room.y + room.h + 1}, {p.size().x - 6, room.y + room.h + 1}};
  p.line(ground, {.colour = 0x5b7196, .width = 1.6});
  // The paths come first, so that bounces, muzzle and landing lie on top of them.
  for (const Way& way : sketch.ways) draw_way(p, way, place);
  for (const Dot& dot : sketch.dots) p.disc(place(dot.at), dot.radius, dot.colour);
  p.disc(place(MUZZLE), 2.8, 0x38bdf8);
  p.disc(place(sketch.lands), 3.2, 0xfb923c);
}

void draw_burrow(Painter p, Rect room, WeaponType weapon) {
  // By weapon, as a part of the earth's height: the SS goes all the way down.
  constexpr double DEPTHS[] = {0.72, 0.9, 1};
  constexpr int DOTS = 15;
  const bool erupts = weapon == WeaponType::SS;
  // The ground line lies at 24% of the room. With a room from 9 and 50 high, it's at 21, and 38
  // are left below it.
  const double ground = room.y + 0.24 * room.h, deep = room.y + room.h - ground;
  const Vec edge[] = {{6, ground}, {p.size().x - 6, ground}};
  p.draw(Box{.fill = {Colour(0x8a5220), 0.34}}, {3, ground, p.size().x - 6, deep + 2});
  p.line(edge, {.colour = {0xd97706, 0.8}, .width = 1.8});
  const auto place = [&](double part) {
    const double depth = DEPTHS[size_t(weapon) - 1] * eval_subterranean_u_profile(part);
    return Vec(room.x + room.w * part, ground + 1 + deep * depth);
  };
  // The first and last places are left out, as the larger discs for entry and exit go there. That
  // makes 13 dots.
  for (int i = 1; i < DOTS - 1; ++i)
    p.disc(place(i / (DOTS - 1.0)), 1.7, erupts ? Colour(0xfacc15) : Colour(0xf59e0b));
  const Vec exit = place(1);
  p.disc(place(0), 3, 0x34d399);
  p.disc(exit, 3.4, 0xfb923c);
  // Only the SS bursts out of the ground, with an arc and a short jet above its exit.
  if (!erupts) return;
  const Vec jet[] = {exit, exit + Vec(0, -7.5)};
  p.arc(exit, 6.2, PI, 2 * PI, {.colour = {0xfef08a, 0.85}, .width = 1.6});
  p.line(jet, {.colour = {0xfde047, 0.9}, .width = 1.8});
}

}  // namespace

void TrajectorySketch::paint(Painter p) const {
  constexpr float BESIDE = 13, ABOVE = 9, BELOW = 5;
  const Rect room = {BESIDE, ABOVE, p.size().x - 2 * BESIDE, p.size().y - ABOVE - BELOW};
  // A picture no larger than its margins has no room, as with a width of 26 or less, so nothing is
  // drawn.
  if (room.empty()) return;
  if (burrows)
    draw_burrow(p, room, weapon);
  else
    draw_flight(p, room, sketch_of(effect, weapon));
}
