/*
 * Draws a moving mark around a shot from nothing but its velocity and the clock, so no state is
 * kept between frames. Three layers share one centre: a flame tail that turns with the flight and
 * carries the sparks as its child, a pulsing halo, and a badge that stays upright because no turn
 * is passed to it.
 */
#include "projectiles/double_death_aura.h"

#include "kit/light.h"

namespace {

struct Flame {  // pointing to the left, away from where the shot flies
  void paint(Painter p) const {
    const auto layer = [&](double length, double half, Colour colour) {
      p.fill(
          {{0, -half}, {-0.35 * length, -0.8 * half}, {-length, 0}, {-0.35 * length, 0.8 * half}, {0, half}},
          colour);
    };
    layer(112, 17, {0xdc143c, 0.75});
    layer(81, 12, {0xff7a1e, 0.85});
    layer(49, 7, {0xfff0a8, 0.95});
  }
};

struct Halo {
  void paint(Painter p) const {
    shine_around(p.glowing(), 0, 44, {0xdc143c, 0.9});
    p.ring(0, 23, {.colour = {0xff6aa0, 0.85}, .width = 3});
  }
};

struct Sparks {
  void paint(Painter p) const {
    for (int i = 0; i < 5; ++i) p.disc({-22 - 18 * i, i % 2 ? 9 : -9}, 4.5 - 0.7 * i, 0xffd24a);
  }
};

struct Badge {
  void paint(Painter p) const {
    p.fill({{-6, -31}, {6, -31}, {0, -23}}, 0xfde047);
    const Rect plate = {-26, -54, 52, 24};
    p.draw(Box{.fill = 0x9f1239, .corners = 7, .border = 2, .border_colour = 0xfde047}, plate);
    p.draw(Text{.text = "2X", .size = 14, .colour = 0xfef9c3, .outline = 3, .bold = 0.58}, plate);
  }
};

}  // namespace

Part double_death_aura(Vec velocity, Seconds now) {
  // Swings between 0 and 1 about three times a second, as 18 / 2π is 2.9. The flame stretches with
  // it in length only, the halo all round.
  const double flicker = 0.5 + 0.5 * std::sin(18 * now);
  return part(
      {.lay = POINT},
      part(
          Flame{},
          {.lay = POINT, .turn = velocity.angle(), .scale = {1 + 0.12 * flicker, 1}},
          part(Sparks{}, {.at = {-std::fmod(95 * now, 16), 0}, .lay = POINT})),
      part(Halo{}, {.lay = POINT, .scale = 1 + 0.13 * flicker}),
      part(Badge{}, {.lay = POINT}));
}
