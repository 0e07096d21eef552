#include "projectiles/shot_lights.h"

#include "engine/controls.h"
#include "kit/light.h"
#include "kit/surfaces.h"
#include "projectiles/double_death_aura.h"
#include "world/passing.h"

namespace {

constexpr size_t TRAIL = 34;   // ticks
constexpr int BURNS_DOWN = 2;  // points a tick
constexpr double JOINS_ITS_WAY = 10, NEAR_MOUTH = 110;
constexpr Seconds RING = 0.28;
constexpr Colour TELEPORT = 0x38bdf8, HEAL_POT = 0x4ade80, FORCE = 0xffd700;

// By what it does damage with, a shot is known from afar.
struct Manner {
  Vec head;            // its length and height, in parts of a ball's
  double trail, core;  // how wide, and how much of that is white
  double jags;         // to both sides of its way
  Colour young, old;   // what flies off it. Clear: the weapon's own colour
  Seconds lasts;
  Vec grains;
};
constexpr Manner MANNERS[] = {
    {{1.15, 1}, 1.15, 0.35, 0, 0xffd27a, {0x4a3f4c, 0.6}, 0.62, {7, 17}},          // burns and smokes
    {{2, 0.62}, 0.62, 0.7, 0, CLEAR, CLEAR, 0.3, {3, 7}},                          // a bolt of light
    {{1, 1}, 0.75, 0.55, 1.1, WHITE, CLEAR, 0.26, {3, 8}},                         // crackles
    {{1.45, 0.9}, 0.9, 0.25, 0, {0xf3eee6, 0.7}, {0xb9b2c2, 0.4}, 0.5, {5, 12}}};  // a plain shell

struct Tail {
  std::vector<Vec> points;
  Colour colour;
  double size;
  DamageType type;

  const Manner& manner() const { return MANNERS[size_t(type)]; }

  std::vector<Vec> way() const {
    if (manner().jags == 0) return points;
    std::vector<Vec> jagged = points;
    for (size_t i = 1; i + 2 < points.size(); ++i) {
      const double aside = std::sin(12.9898 * double(points[i].x) + 78.233 * double(i));
      const double across = (points[i + 1] - points[i - 1]).angle() + PI / 2;
      jagged[i] += at_angle(across, manner().jags * size * aside);
    }
    return jagged;
  }

  void paint(Painter p) const {
    const std::vector<Vec> points = way();
    const auto line = [&](const Painter& on, double width, Colour colour) {
      on.line(
          points,
          {.round = true,
           .widths = {0.5, float(width)},
           .colours = {colour.faded(0), colour.faded(0.5), colour}});
    };
    const double width = manner().trail * size;
    line(p, width + 0.5 * size, {colour.mixed(INK, 0.6), 0.6});
    line(p, width, {colour, 0.9});
    line(p, manner().core * width, {colour.mixed(WHITE, 0.8), 0.95});
  }
};

struct Dot {  // flying to the right
  Colour colour;
  double size;
  Vec shape;

  void paint(Painter p) const {
    shine_around(p, 0, 3.6 * size, {colour.mixed(INK, 0.15), 0.8});
    shine_around(p.glowing(), 0, 2.4 * size, {colour, 0.5});
    const Vec reach = shape * size;
    p.disc(0, reach + Vec(0.28 * size), colour.mixed(INK, 0.75));
    p.disc(0, reach, colour);
    p.disc(Vec(0.1, -0.1) * size, reach * 0.7, colour.mixed(WHITE, 0.85));
  }
};

struct Pot {  // waits on the ground for whoever comes near
  void paint(Painter p) const {
    shine_around(p, {0, -6}, 30, {HEAL_POT, 0.8});
    p.draw(Text{.text = "🧪", .size = 24}, {-16, -22, 32, 32});
  }
};

struct Ring {
  void paint(Painter p) const { p.ring(0, 18, {.colour = {0xfbbf24, 0.92}, .width = 3.2}); }
};

double size_of(const ShotSetup& it) {
  return it.is_ss_special() ? 13 : it.is_split_child ? 8 : 10.5;
}

}  // namespace

Colour light_of(const ShotSetup& it) {
  if (it.kind == ShotKind::TELEPORT) return TELEPORT;
  if (it.kind == ShotKind::HEAL_POT) return HEAL_POT;
  if (it.is_force_empowered) return FORCE;
  for (const MobileDefinition& mobile : MOBILES)
    for (const WeaponDefinition& weapon : mobile.weapons)
      if (weapon.effect == it.effect) return weapon.color;
  return WHITE;
}

ShotLights::ShotLights(const Projectiles& shots, const Stage& stage) : _shots(shots), _stage(stage) {
  listen(shots.chrono_paused, [this](const ProjectileBase& shot) {
    pass_by(_pauses, {shot.position(), now()}, RING);
  });
}

ShotLights::Trail& ShotLights::trail_of(const ProjectileBase& shot) {
  const auto found = std::ranges::find(_trails, shot.id(), &Trail::shot);
  if (found != _trails.end()) return *found;
  return _trails.emplace_back(Trail{
      .shot = shot.id(),
      .colour = light_of(shot.setup()),
      .size = size_of(shot.setup()),
      .type = shot.setup().damage_type,
      .points = {shot.previous_position()}});
}

void ShotLights::leaves(const ProjectileBase& shot, Vec mouth) {
  const Vec aside = mouth - shot.position();
  if (shot.setup().is_split_child || aside.length() > NEAR_MOUTH) return;
  Trail& trail = trail_of(shot);
  trail.aside = aside;
  trail.points = {mouth};
}

void ShotLights::follow(double zoom) {
  _larger = std::max(1.0, 1.1 / zoom);
  for (Trail& trail : _trails) trail.is_drawn = false;
  for (const auto& shot : _shots.all()) {
    if (shot->is_resting_heal_pot()) continue;
    Trail& trail = trail_of(*shot);
    const double beside = 1 - straight(++trail.flown / JOINS_ITS_WAY);
    trail.points.push_back(shot->position() + trail.aside * (beside * beside));
    trail.is_drawn = !shot->has_ended();
  }
  for (Trail& trail : _trails) {
    const size_t most =
        trail.is_drawn ? TRAIL : trail.points.size() - std::min<size_t>(BURNS_DOWN, trail.points.size());
    if (trail.points.size() > most) trail.points.erase(trail.points.begin(), trail.points.end() - long(most));
  }
  std::erase_if(_trails, [](const Trail& trail) { return trail.points.size() < 2; });
}

Vec ShotLights::place(const ProjectileBase& shot) const {
  const auto trail = std::ranges::find(_trails, shot.id(), &Trail::shot);
  const bool is_drawn = trail != _trails.end() && trail->points.size() > 1;
  const Vec from = is_drawn ? trail->points[trail->points.size() - 2] : shot.previous_position(),
            to = is_drawn ? trail->points.back() : shot.position();
  return from + (to - from) * _stage.between_steps();
}

Part ShotLights::picture() {
  return part(
      {.lay = POINT},
      each(_trails, [this](const Trail& it) { return trail(it); }),
      each(_pauses, [this](const Pause& it) { return ring(it); }),
      each(_shots.all(), [this](const auto& shot) { return shot->has_ended() ? Part() : light(*shot); }));
}

Part ShotLights::trail(const Trail& it) const {
  if (it.points.size() < 2) return {};  // it has just left
  Tail tail = {it.points, it.colour, it.size * _larger, it.type};
  if (it.is_drawn) {  // its last point is where the shot will be at the tick's end
    const Vec from = tail.points[tail.points.size() - 2];
    tail.points.back() = from + (tail.points.back() - from) * _stage.between_steps();
  }
  return part(std::move(tail), {.lay = POINT});
}

Part ShotLights::ring(const Pause& it) const {
  const double age = (now() - it.since) / RING;
  return part(
      Ring{},
      {.at = it.at,
       .lay = POINT,
       .visible = age < 1,
       .scale = mix(1, 2.1, std::min(1.0, age)) * _larger,
       .alpha = 1 - straight(age)});
}

Part ShotLights::light(const ProjectileBase& shot) const {
  const Colour colour = light_of(shot.setup());
  if (shot.is_resting_heal_pot())
    return part(Pot{}, {.at = shot.position(), .lay = POINT, .scale = 1 + 0.06 * std::sin(4 * now())});
  const Manner& manner = MANNERS[size_t(shot.setup().damage_type)];
  const bool burrows = shot.is_burrowing();
  const Colour young = manner.young.a > 0 ? manner.young : colour.mixed(WHITE, 0.6),
               old = manner.old.a > 0 ? manner.old : colour;
  return part(
      {.at = place(shot), .lay = POINT, .order = 1, .scale = _larger},
      part(
          {.lay = POINT, .visible = shot.setup().is_double_death && !burrows},
          double_death_aura(shot.velocity(), now())),
      part(Dot{colour, size_of(shot.setup()), manner.head}, {.lay = POINT, .turn = shot.velocity().angle()}),
      Particles{
          .amount = burrows ? 34 : 22,
          .life = burrows ? 0.5 : manner.lasts,
          .pull = {0, burrows ? 500 : 60},
          .spread = PI,
          .speed = {10, burrows ? 150.0 : 46.0},
          .size = burrows ? Vec(4, 11) : manner.grains,
          .colours = {burrows ? Colour(0xc9a26b) : young, burrows ? colour : old, old.faded(0)},
          .picture = puff()});
}
