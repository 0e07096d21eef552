#include "battle/hud/wind_dial.h"

#include "kit/captions.h"
#include "kit/icons.h"
#include "kit/light.h"

namespace {

constexpr int MAP_SCALE = 26, SCALE = 47;
constexpr double SIDE = 86, BODY = 39;  // as it's designed

struct Metal {
  Colour light, dark, ring;
};
Metal metal_of(WindClimate climate) {
  if (climate == WindClimate::SOLAR) return {0xffd28a, 0xc2410c, 0xff8418};
  if (climate == WindClimate::MIRROR) return {0xe9d5ff, 0x6b21a8, 0xc084fc};
  return {0xfff3b0, 0xb45309, 0x52e0ff};
}

constexpr double degrees(double angle) {
  return angle * PI / 180;
}

}  // namespace

WindClimate wind_climate(WeatherPhase phase) {
  return phase == WeatherPhase::SOLAR_WIND ? WindClimate::SOLAR
         : phase == WeatherPhase::MIRROR   ? WindClimate::MIRROR
                                           : WindClimate::CALM;
}

int compute_display_wind_value(Vec effective_wind, double max_wind) {
  return std::min(SCALE, int(std::lround(effective_wind.length() / std::max(1.0, max_wind) * MAP_SCALE)));
}

Colour colour_of_wind(int value, WindClimate climate) {
  if (climate == WindClimate::SOLAR || value > MAP_SCALE) return 0xff8418;
  return value > 18 ? 0xff9440 : value > 0 ? 0xffe052 : 0x52e0ff;
}

void WindDial::paint(Painter p) const {
  const double unit = std::min(p.size().x, p.size().y) / SIDE;
  const Painter its = p.at(p.size() * 0.5).scaled(unit);
  waves(its);
  glow(its);
  body(its);
  if (climate == WindClimate::MIRROR) mirrored(its);
  if (blows) arrow(its.at(0, angle));
  its.disc(0, 5.4, INK);
  its.disc(0, 4.2, {0xfde047, 0xd97706});
  its.disc({-1, -1.2}, 1.2, WHITE);
  speaker(its.at({28.5, 26.5}).scaled(1 + 0.08 * swell()));
}

double WindDial::swell() const {
  return std::sin(PI * pulse);
}

// To both sides of the body. A new wind throws them further out.
void WindDial::waves(Painter p) const {
  const double out = swell();
  const auto both = [&](double radius, double reach, Colour colour, double width) {
    for (const double middle : {0.0, PI}) {
      p.arc(
          0,
          radius,
          middle - reach,
          middle + reach,
          {.colour = {INK, 0.8}, .width = width + 2, .round = true});
      p.arc(0, radius, middle - reach, middle + reach, {.colour = colour, .width = width, .round = true});
    }
  };
  both(43.8 + 1.5 * out, degrees(36), Colour(0x38dfff).mixed(WHITE, 0.4 * out), 2.1 + 0.7 * out);
  both(48 + 2.8 * out, degrees(28), Colour(0xffc53d).mixed(WHITE, 0.3 * out), 1.7 + 0.6 * out);
  if (pulse > 0)
    for (const double middle : {0.0, PI})
      p.arc(
          0,
          50 + 14 * pulse,
          middle - degrees(26),
          middle + degrees(26),
          {.colour = {0xd5fbff, 0.9 * (1 - pulse)}, .width = 2.4, .round = true});
}

void WindDial::glow(Painter p) const {
  const double light = 0.5 + 0.5 * std::sin(5.8 * age);
  if (climate == WindClimate::CALM) return shine_around(p, 0, BODY + 9 + 5 * swell(), {0x9be8ff, 0.35});
  const Colour ring = metal_of(climate).ring;
  p.ring(0, BODY + 4 + 2 * light, {.colour = {ring, 0.4 + 0.2 * light}, .width = 5.4});
  if (climate != WindClimate::SOLAR) return;
  for (int ray = 0; ray < 8; ++ray) {
    const Painter its = p.at(0, degrees(22.5 + 45 * ray));
    const double tip = BODY + 8 + 2.4 * light;
    its.fill({{BODY + 1, -3.4}, {tip + 1.6, 0}, {BODY + 1, 3.4}}, INK);
    its.fill({{BODY + 1, -2.4}, {tip, 0}, {BODY + 1, 2.4}}, 0xffb03a);
  }
}

void WindDial::body(Painter p) const {
  const Metal metal = metal_of(climate);
  p.disc({0, 2.6}, BODY + 2.4, {BLACK, 0.5});
  p.disc(0, BODY + 1.8, INK);
  p.disc(0, BODY + 0.4, {metal.light, metal.dark});
  p.disc(0, BODY - 3.4, INK);
  p.disc(0, BODY - 4.4, {0x2a5598, 0x0b1a3a});
  p.arc(0, BODY - 1.5, PI * 1.12, PI * 1.5, {.colour = {WHITE, 0.85}, .width = 1.8, .round = true});
  p.disc(0, 23.5, {0x071128, 0x142c58});
  p.ring(0, 23.5, {.colour = metal.ring.mixed(WHITE, 0.5 * swell()), .width = 1.6 + 0.6 * swell()});
  for (int tick = 0; tick < 12; ++tick)
    if (tick % 3) {
      const Painter its = p.at(0, degrees(30 * tick));
      its.line({{27, 0}, {31.5, 0}}, {.colour = {0xbfe0ff, 0.75}, .width = 1.5, .round = true});
    }
  constexpr struct {
    const char* letter;
    Vec at;
  } LETTERS[] = {{"N", {0, -29}}, {"S", {0, 29}}, {"O", {-29, 0}}, {"L", {29, 0}}};
  for (const auto& [letter, place] : LETTERS)
    p.draw(caption(letter, 13, place.y < 0 ? 0xffd95a : 0xd9efff), around(place, {20, 16}));
}

// Where the wind would blow, and that east and west have changed places.
void WindDial::mirrored(Painter p) const {
  p.arc(0, 17.5, degrees(-150), degrees(-30), {.colour = 0xf0abfc, .width = 2.2, .round = true});
  p.arc(0, 17.5, degrees(30), degrees(150), {.colour = 0x67e8f9, .width = 2.2, .round = true});
  if (!blows) return;
  const Painter ghost = p.at(0, calm_angle);
  for (int dash = 0; dash < 4; ++dash)
    ghost.line(
        {{4.8 + 3.5 * dash, 0}, {std::min(16.8, 6.9 + 3.5 * dash), 0}},
        {.colour = {0xe9d5ff, 0.7}, .width = 2});
  ghost.fill({{14.8, -3.9}, {21.2, 0}, {14.8, 3.9}}, {0x67e8f9, 0.7});
}

void WindDial::arrow(Painter p) const {
  const std::vector<Vec> whole = {
      {22, 0}, {4, 8}, {5.4, 3}, {-12, 3.6}, {-8, 0}, {-12, -3.6}, {5.4, -3}, {4, -8}};
  const bool is_solar = climate == WindClimate::SOLAR;
  p.line(whole, {.colour = INK, .width = 4.4, .closed = true, .round = true});
  p.fill(whole, is_solar ? 0xffe85a : 0xffc424);
  const std::vector<Vec> far_side = {{22, 0}, {-8, 0}, {-12, -3.6}, {5.4, -3}, {4, -8}};
  p.fill(far_side, is_solar ? 0xff7814 : 0xff5e2a);
  p.line({{7, 5}, {17, 1}}, {.colour = {WHITE, 0.75}, .width = 1.2, .round = true});
}

void WindDial::speaker(Painter p) const {
  p.disc(0, 9.6, INK);
  p.disc(0, 8.4, {0xfde68a, 0xb45309});
  p.disc(0, 7, 0x0b1a3a);
  p.draw(Icon{Icon::SPEAKER, 0xfff3b0}, around(0, 11));
}
