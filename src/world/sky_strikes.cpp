/*
 * Shows beams, lightning and light pillars for a fraction of a second each. A strike is stored
 * once, with its place and its starting time, in one of three lists, and its life is handed to
 * pass_by. Drawing changes nothing: size and opacity are worked out anew from the age. Beams and
 * lightning start from the cannon's events, while pillars and lightning can also be asked for
 * directly.
 */
#include "world/sky_strikes.h"

#include "engine/controls.h"
#include "kit/light.h"
#include "world/passing.h"

namespace {

constexpr Seconds BEAM = 0.42, BEAM_SWELLS = 0.18, PILLAR = 0.45, BOLT = 0.3;
// Longer than BEAM, so the sparks still fly when the ray and the flash have gone.
constexpr Seconds SPARKS = 0.5;
constexpr double STRIKE_SHAKE = 26, LIGHTNING_SHAKE = 8;
constexpr double CORE = 0.2;  // of a pillar's width
// Negative heights lie above the world's upper edge at y = 0, so pillars and bolts come in from
// beyond it.
constexpr double PILLAR_TOP = -160, BOLT_TOP = -50;

// Slow at first, then fast: half-way through its life a thing still has 1 - 0.25 = 0.75 of its
// opacity.
double fading(Seconds age, Seconds life) {
  return 1 - quad_in(age / life);
}

// Painted from its own origin, the muzzle, so `to` is an offset. Wide orange light comes first and
// the thin white line later, since what is painted later lies on top. At level 3 the outer width
// grows from 48 to 64.8 as it swells.
struct Ray {
  Vec to;
  int level;
  double swollen;  // 0 to 1

  void paint(Painter p) const {
    const double outer = (36 + 4 * level) * mix(1, 1.35, swollen),
                 mid = (18 + 2.5 * level) * mix(1, 1.25, swollen);
    shine(p, {}, to, 1.6 * outer, {0xff9a10, 0.75}, {0xff9a10, 0.75});
    shine(p, {}, to, 1.2 * mid, {0xffe040, 1.0}, {0xffe040, 1.0});
    p.line({Vec(), to}, {.colour = {0xffee55, 0.9}, .width = 0.7 * mid, .round = true});
    p.line({Vec(), to}, {.colour = {WHITE, 0.98}, .width = 7 + 1.2 * level, .round = true});
    shine_around(p, {}, outer, {0xffc830, 0.9});
    std::vector<Vec> star;
    // Twelve corners, 30 degrees apart, with the odd ones pulled in to 0.52 of the radius, make a
    // star of six points.
    for (int i = 0; i < 12; ++i)
      star.push_back(at_angle(i * PI / 6, (16 + 2.2 * level) * (i % 2 ? 0.52 : 1)));
    p.fill(star, {0xfff5b8, 0.92});
  }
};

struct Flash {  // where it hits
  double radius;
  void paint(Painter p) const {
    shine_around(p, {}, radius * 1.4, {0xff9a10, 0.9});
    shine_around(p, {}, radius * 0.8, {0xffe040, 1.0});
    shine_around(p, {}, radius * 0.5, WHITE);
  }
};

// Needs at least one colour, as the first and the last are read without asking. The foot is at the
// origin and the light rises towards negative y.
struct Light {
  std::vector<Colour> colours;
  float width, height;

  void paint(Painter p) const {
    // Up to 60 percent of the height the light keeps its full strength; from there it fades to
    // nothing at the top.
    const Vec bend = {0, -height * 0.6}, top = {0, -height};
    const auto line = [&](Painter p, Colour colour, double width) {
      shine(p, {}, bend, width, colour, colour);
      shine(p, bend, top, width, colour, colour.faded(0));
    };
    line(p.glowing(), colours[0].faded(0.6), 1.3 * width);
    // The colours narrow from the full width towards the core. With two colours and a width of 128
    // they are 128 and 76.8 wide, and the white core after them 25.6.
    for (size_t i = 0; i < colours.size(); ++i)
      line(p, colours[i], width * mix(1, CORE, double(i) / double(colours.size())));
    line(p, WHITE, CORE * width);
    shine_around(p.glowing(), {}, {0.7f * width, 0.2f * width}, colours.back());
  }
};

struct Zigzag {
  std::vector<Vec> points;
  void paint(Painter p) const {
    p.line(points, {.colour = {0x99ddff, 0.3}, .width = 16, .round = true});
    p.line(points, {.colour = 0x99ddff, .width = 6, .round = true});
    p.line(points, {.colour = WHITE, .width = 2, .round = true});
  }
};

}  // namespace

// The cannon, the sounds and the random numbers are kept as plain references and must outlive
// their use here. The camera is held by a handle, which is asked before each shake.
SkyStrikes::SkyStrikes(
    const OrbitalCannon& cannon,
    std::function<SatelliteSight()> sight,
    BattleCamera& camera,
    SoundManager& sounds,
    Random& random)
    : _sight(std::move(sight)), _camera(camera), _sounds(sounds), _random(random) {
  // The level is read when the shot is fired, so a later change doesn't alter a beam that is
  // already shown.
  listen(cannon.thor_strike_fired, [this, &cannon](Vec impact) { strike(impact, cannon.thor_level()); });
  listen(cannon.lightning_strike_spawned, [this](Vec target) { strike_lightning(target); });
}

void SkyStrikes::strike(Vec impact, int level) {
  // The muzzle is worked out once, so the beam stays put even if the satellite moves on. It is
  // kept for SPARKS, the longest of its parts.
  pass_by(_beams, {compute_thor_beam_muzzle_origin(impact, _sight()), impact, level, now()}, SPARKS);
  _sounds.play_thor();
  if (BattleCamera* camera = _camera.get()) camera->add_shake(STRIKE_SHAKE);
}

void SkyStrikes::spawn_celestial_sky_pillar(Vec target, LightPillar light) {
  pass_by(_pillars, {target, std::move(light), now()}, PILLAR);
}

void SkyStrikes::strike_lightning(Vec target) {
  spawn_celestial_sky_pillar(target, {.colours = {0x0077ff, 0x77e6ff}});
  std::vector<Vec> points;
  // Goes down by 30 to 60 at a time, so the loop must end. For a target at y = 600 it gives 11 to
  // 22 points; the target itself is added after it, so that the bolt hits exactly.
  for (Vec at = {target.x + _random.between(-40, 40), BOLT_TOP}; at.y < target.y;
       at += Vec(_random.between(-25, 25), _random.between(30, 60)))
    points.push_back(at);
  points.push_back(target);
  pass_by(_bolts, {std::move(points), now()}, BOLT);
  if (BattleCamera* camera = _camera.get()) camera->add_shake(LIGHTNING_SHAKE);
}

Part SkyStrikes::picture() {
  return part(
      {.lay = POINT},
      each(_pillars, [this](const Pillar& it) { return pillar(it); }),
      each(_bolts, [this](const Bolt& it) { return bolt(it); }),
      each(_beams, [this](const Beam& it) { return beam(it); }));
}

Part SkyStrikes::beam(const Beam& it) const {
  const Seconds age = now() - it.since;
  const double alpha = fading(age, BEAM);
  return part(
      {.at = it.from, .lay = POINT, .visible = age < SPARKS},
      who(it.since),
      part(
          Ray{it.to - it.from, it.level, elastic_out(age / BEAM_SWELLS)},
          {.lay = POINT, .visible = alpha > 0, .alpha = alpha}),
      part(
          Flash{60.0 + 6 * it.level},
          {.at = it.to - it.from,
           .lay = POINT,
           .visible = alpha > 0,
           .alpha = alpha,
           .scale = mix(0.5, 1.2, quad_out(age / BEAM_SWELLS))}),
      part(
          Particles{
              .amount = 16 + 4 * it.level,
              .life = SPARKS,
              .burst = 1,
              .again = false,
              .pull = {0, 700},
              .direction = -PI / 2,
              .spread = 1.3,
              .speed = {160, 420},
              .size = {3, 6},
              .colours = {WHITE, 0xffee55, {0xff8800, 0.0}}},
          {.at = it.to - it.from}));
}

Part SkyStrikes::pillar(const Pillar& it) const {
  const Seconds age = now() - it.since;
  // The foot is sunk 15 below the target. Without a height of its own, a pillar on y = 600 stands
  // on 615 and is 775 high, which takes it up to PILLAR_TOP.
  const double foot = it.target.y + 15, height = it.light.height > 0 ? it.light.height : foot - PILLAR_TOP;
  return part(
      Light{it.light.colours, float(it.light.width), float(height)},
      {.at = {it.target.x, foot},
       .lay = POINT,
       .visible = age < PILLAR,
       .scale = {mix(1.42, 0.3, quad_in(age / PILLAR)), 1},
       .alpha = fading(age, PILLAR)});
}

Part SkyStrikes::bolt(const Bolt& it) const {
  const Seconds age = now() - it.since;
  // The points are already places in the world, so the part needs no place of its own.
  return part(Zigzag{it.points}, {.lay = POINT, .visible = age < BOLT, .alpha = fading(age, BOLT)});
}
