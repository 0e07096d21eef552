/*
 * Turns each blast that the shots report into a record with its place, size and look, and draws
 * the records anew from their age. The listener set up in the constructor fills the list;
 * picture() hands each record to explosion(), which layers the effects and calls rubble() if
 * there's a crater. Frame, scale and alpha follow from the time since the blast, so nothing is
 * counted down.
 */
#include "projectiles/explosions.h"

#include "engine/controls.h"
#include "kit/light.h"
#include "projectiles/shot_looks.h"
#include "world/island_looks.h"
#include "world/passing.h"

struct Explosions::Kind {
  const char* sheet;
  Colour light, spark;
};

namespace {

using Kind = Explosions::Kind;
// Indexed with the number of the damage type, so the rows have to keep the order of that enum.
// Records point into this table, so it has to outlive them.
constexpr Kind KINDS[] = {  // by damage type
    {"src/assets/vfx/explosion_fire_sheet.png", 0xffaa33, 0xff7700},
    {"src/assets/vfx/explosion_laser_sheet.png", 0xf472b6, 0xff66ff},
    {"src/assets/vfx/explosion_electric_sheet.png", 0x38bdf8, 0x88ccff},
    {"src/assets/vfx/explosion_impact_sheet.png", 0xffaa33, 0xe6b800}};
constexpr Kind EMPOWERED = {"src/assets/vfx/explosion_fire_sheet.png", 0xfde047, 0xffd700};

constexpr int CELL = 256, FRAMES = 16;
constexpr double FRAMES_A_SECOND = 30;
// SMOKE has to stay the longest: when it's over, explosion() hides the whole part with all its
// layers.
constexpr Seconds FLASH = 0.09, LIGHT = 0.42, RING = 0.32, SPARKS = 0.55, SMOKE = 1.1;

constexpr Seconds SALVO = 0.5, RUBBLE = 0.66;

struct Ring {
  void paint(Painter p) const { p.ring(0, 100, {.colour = WHITE, .width = 10}); }
};

// The sheet is four cells wide: frame 6 is column 2 of row 1, so its cell starts at 512, 256. All
// 16 frames take 0.53 s.
struct Frame {
  std::string sheet;
  int number;
  double size;
  void paint(Painter p) const {
    const Rect cell = {number % 4 * CELL, number / 4 * CELL, CELL, CELL};
    p.draw(Picture{.path = sheet, .fit = Picture::STRETCH, .region = cell}, around(0, size));
  }
};

}  // namespace

// EMPOWERED isn't listed because it shares the fire sheet; with a sheet of its own it would have
// to be added here.
std::vector<std::string> Explosions::pictures() {
  std::vector<std::string> all;
  for (const Kind& kind : KINDS) all.emplace_back(kind.sheet);
  return all;
}

Explosions::Explosions(const Projectiles& shots, Colour rock) : _rock(rock) {
  listen(shots.blasted, [this](const ProjectileBase& shot, const Blast& blast) {
    const ShotSetup& it = shot.setup();
    // Asked before the new record joins the list, or it would find itself. Records without a flash
    // count too: with blasts at 0, 0.4 and 0.8 s only the first flashes, as the third is within
    // 0.5 s of the second.
    const bool is_one_of_many = std::ranges::any_of(
        _explosions, [this](const Explosion& other) { return now() - other.since < SALVO; });
    pass_by(
        _explosions,
        {.at = shot.position(),
         .radius = it.explosion_radius,
         .crater = blast.crater_radius,
         .kind = it.is_force_empowered ? &EMPOWERED : &KINDS[size_t(it.damage_type)],
         .weapon = colour_of(it.effect),
         .flashes = !is_one_of_many,
         .since = now(),
         .number = ++_count},
        SMOKE);
  });
}

Part Explosions::picture() {
  return part({.lay = POINT}, each(_explosions, [this](const Explosion& it) { return explosion(it); }));
}

Part Explosions::explosion(const Explosion& it) const {
  const Seconds age = now() - it.since;
  // Radius 60 gives 156 / 256 = 0.61, so a picture 156 wide; the limits hold it between 141 and
  // 422.
  const double size = std::clamp(2.6 * it.radius / CELL, 0.55, 1.65) * CELL;
  const double light = std::clamp(it.radius / 36, 1.35, 3.0) * 0.8;
  const int frame = int(age * FRAMES_A_SECOND);
  return part(
      {.at = it.at, .lay = POINT, .visible = age < SMOKE},
      who(it.number),
      part(
          Particles{
              .amount = 9,
              .life = SMOKE,
              .burst = 1,
              .again = false,
              .pull = {0, -70},
              .spread = PI,
              .speed = {15, 0.9 * it.radius},
              .size = {0.5 * it.radius, 1.1 * it.radius},
              .colours = {{0x3a3340, 0.0}, {0x3a3340, 0.6}, {0x5b5360, 0.35}, {0x5b5360, 0.0}},
              .picture = puff()},
          {.order = -1}),
      part(
          Glow{100, it.kind->light},
          {.lay = POINT, .visible = age < LIGHT, .scale = light, .alpha = 1 - quad_out(age / LIGHT)}),
      part(Frame{it.kind->sheet, frame, size}, {.lay = POINT, .visible = frame < FRAMES}),
      part(
          Ring{},
          {.lay = POINT,
           .visible = age < RING,
           .scale = it.radius / 100 * mix(0.5, 2.1, quad_out(age / RING)),
           .alpha = 0.75 * (1 - straight(age / RING))}),
      part(
          Glow{100, WHITE},
          {.lay = POINT,
           .visible = it.flashes && age < FLASH,
           .scale = light * 0.9,
           .alpha = 0.8 * (1 - straight(age / FLASH))}),
      Particles{
          .amount = 26,
          .life = SPARKS,
          .burst = 0.92,
          .again = false,
          .pull = {0, 520},
          .spread = PI,
          .speed = {90, 260 + it.radius * 2},
          .size = {2.5, 5.5},
          .colours = {WHITE, it.kind->spark, {it.kind->spark, 0.0}}},
      it.crater > 0 ? rubble(it) : Part());
}

// Every third stone has a glint of the weapon.
Part Explosions::rubble(const Explosion& it) const {
  // A crater of 56 gives 7 stones at force 1. Integer division makes 2 of them glint and leaves 5
  // plain, so the two clouds add up to the total.
  const int stones = int(std::clamp(std::round(it.crater / 7.8), 6.0, 12.0));
  const double force = std::clamp(it.crater / 56, 0.82, 1.32);
  const auto flying = [&](int amount, Colour colour) {
    return Particles{
        .amount = amount,
        .life = RUBBLE,
        .burst = 1,
        .again = false,
        .area = {0.7 * it.crater, 6},
        .pull = {0, 920},
        .direction = -PI / 2,
        .spread = 0.36 * PI,
        .spin = 12,
        .speed = Vec(215, 385) * force,
        .size = {11, 21},
        .colours = {colour, colour, colour.faded(0)},
        .picture = {.path = CHUNK}};
  };
  return part(
      {.lay = POINT, .order = 1},
      flying(stones - stones / 3, _rock.mixed(WHITE, 0.12)),
      flying(stones / 3, it.weapon.mixed(_rock, 0.35)));
}
