/*
 * Draws what is seen where a weapon fires: a glow that tightens and brightens with the charge,
 * then smoke, flame and sparks. Both functions work from their arguments alone and keep no state
 * between calls. One table gives each weapon its colour, and for the flash also the size of flame
 * and smoke and the number of sparks.
 */
#include "vehicles/weapon_fire.h"

#include <cmath>

#include "engine/controls.h"
#include "kit/light.h"

namespace {

constexpr Seconds FLASH = 0.22, SMOKE = 0.6;

struct Fire {
  Colour colour;
  float size;
  int sparks;
};
constexpr Fire FIRES[] = {{0x38bdf8, 28, 12}, {0xfb923c, 36, 18}, {0xfde047, 48, 28}};

const Fire& fire_of(WeaponType weapon) {
  // Weapons count from 1, so weapon 3 takes the last row, at index 2. Value 0 has no row and must
  // not come here.
  return FIRES[size_t(weapon) - 1];
}

struct Flame {  // to the right
  Colour colour;
  float size;
  void paint(Painter p) const {
    // At size 28 the outer tongue is 53.2 long, and reaches 15.4 to each side where it's widest.
    const auto tongue = [&](float length, float half, Colour tint) {
      p.fill(
          {{-0.2f * half, -0.6f * half},
           {0.3f * length, -half},
           {0.45f * length, -0.4f * half},
           {length, 0},
           {0.45f * length, 0.4f * half},
           {0.3f * length, half},
           {-0.2f * half, 0.6f * half}},
          tint);
    };
    shine_around(p.glowing(), {0.4f * size, 0}, 1.5 * size, {colour, 0.7});
    tongue(1.9f * size, 0.55f * size, colour);
    tongue(1.3f * size, 0.34f * size, colour.mixed(WHITE, 0.75));
    p.disc(0, size / 2, {colour, 0.5});
    p.disc(0, size / 5, WHITE);
  }
};

struct Charge {  // gathers where the shot will leave
  Colour colour;
  void paint(Painter p) const {
    shine_around(p.glowing(), 0, 30, {colour, 0.9});
    p.ring(0, 21, {.colour = {colour.mixed(WHITE, 0.5), 0.8}, .width = 2.5});
    p.disc(0, 6, {WHITE, 0.9});
  }
};

}  // namespace

Part charge_glow(WeaponType weapon, double charge, Seconds now) {
  const Colour colour = fire_of(weapon).colour;
  return part(
      {.lay = POINT},
      part(
          Charge{colour},
          {.lay = POINT,
           .order = 27,
           .alpha = 0.25 + 0.75 * charge,
           .scale = mix(1.5, 0.75, charge) * (1 + 0.12 * std::sin(30 * now))}),
      part(
          Particles{
              .amount = 18,
              .life = 0.32,
              .spread = PI,
              .speed = {12, 32},
              .size = {2, 4.5},
              .colours = {colour}},
          {.order = 28, .scale = mix(0.75, 1.55, charge)}));
}

Part muzzle_flash(WeaponType weapon, double direction, Seconds age) {
  if (age > SMOKE) return {};
  const Fire& it = fire_of(weapon);
  // Measured by the flame's 0.22 s, though the smoke lasts 0.6: it runs on to about 2.7, so the
  // easings below have to hold their end values.
  const double spent = age / FLASH;
  return part(
      {.lay = POINT, .order = 35},
      Particles{
          .amount = 8,
          .life = SMOKE,
          .burst = 1,
          .again = false,
          .pull = {0, -60},
          .direction = direction,
          .spread = 0.5,
          .speed = {10, 4.2 * it.size},
          .size = {0.35 * it.size, 0.9 * it.size},
          .colours = {{0xe8e4ee, 0.75}, {0x8d8798, 0.4}, {0x8d8798, 0.0}},
          .picture = puff()},
      part(
          Flame{it.colour, it.size},
          {.turn = direction,
           .alpha = 1 - quad_in(spent),
           .scale = Vec(mix(0.8, 1.45, quad_out(spent)), mix(1.2, 0.7, straight(spent)))}),
      Particles{
          .amount = it.sparks,
          .life = 0.28,
          .burst = 0.95,
          .again = false,
          .direction = direction,
          .spread = 0.66,
          .speed = {60, 320},
          .size = {2, 4},
          .colours = {it.colour}});
}
