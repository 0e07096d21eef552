/*
 * Works out the wind's number and colour and paints the dial around it. The painter is moved to
 * the middle and scaled once, so the drawing below uses the design's units, with y growing
 * downwards. The layers go from back to front: waves, glow, body, the mirror's marks, the needle,
 * its hub and the speaker. The angle turns the needle, the pulse drives the short swell of a new
 * wind, and the age keeps the glow of a special climate moving.
 */
#include "battle/hud/wind_dial.h"

#include "kit/captions.h"
#include "kit/icons.h"
#include "kit/light.h"

namespace {

constexpr int MAP_SCALE = 26, SCALE = 47;
constexpr double SIDE = 86, BODY = 39;  // as it's designed

struct Metal {
  Colour light, middle, dark, ring;
};
Metal metal_of(WindClimate climate) {
  if (climate == WindClimate::SOLAR) return {0xffe0a3, 0xf97316, 0x7c2d12, 0xff8418};
  if (climate == WindClimate::MIRROR) return {0xf3e8ff, 0xa855f7, 0x4c1d95, 0xc084fc};
  return {0xfff3b0, 0xeab308, 0x854d0e, 0x52e0ff};
}

constexpr double degrees(double angle) {
  return angle * PI / 180;
}

}  // namespace

// A phase that doesn't change the wind itself counts as calm, however hard it blows.
WindClimate wind_climate(WeatherPhase phase) {
  return phase == WeatherPhase::SOLAR_WIND ? WindClimate::SOLAR
         : phase == WeatherPhase::MIRROR   ? WindClimate::MIRROR
                                           : WindClimate::CALM;
}

// A wind at its usual maximum reads 26. At 1.8 times that it's 46.8, which rounds to 47, the
// highest number shown. A maximum below 1 counts as 1, so nothing is divided by 0.
int compute_display_wind_value(Vec effective_wind, double max_wind) {
  return std::min(SCALE, int(std::lround(effective_wind.length() / std::max(1.0, max_wind) * MAP_SCALE)));
}

// Outside the solar climate, 0 is blue, 1 to 18 yellow, 19 to 26 orange, and more than that the
// solar orange. In the solar climate even a 0 has that last colour.
Colour colour_of_wind(int value, WindClimate climate) {
  if (climate == WindClimate::SOLAR || value > MAP_SCALE) return 0xff8418;
  return value > 18 ? 0xff9440 : value > 0 ? 0xffe052 : 0x52e0ff;
}

void WindDial::paint(Painter p) const {
  // The shorter side decides, so the dial stays round in an oblong room. A room of 172 by 200
  // gives a unit of 2.
  const double unit = std::min(p.size().x, p.size().y) / SIDE;
  const Painter dial = p.at(p.size() * 0.5).scaled(unit);
  waves(dial);
  glow(dial);
  body(dial);
  if (climate == WindClimate::MIRROR) mirrored(dial);
  // The needle's painter is turned, so the needle itself is drawn pointing right. Without wind
  // just the hub is left, as there's no direction to show.
  if (blows) needle(dial.at(0, angle));
  dial.disc(0, 4, INK);
  dial.disc(0, 2.6, {0xfef3c7, 0xd97706});
  speaker(dial.at({28.5, 26.5}).scaled(1 + 0.08 * swell()));
}

// A pulse of 0 or 1 gives 0 and one of 0.5 gives 1, so what swells starts and ends at rest without
// a jump.
double WindDial::swell() const {
  return std::sin(PI * pulse);
}

// To both sides of the body. A new wind throws them further out.
void WindDial::waves(Painter p) const {
  const double out = swell();
  // The middles 0 and PI are the right and the left side. The dark arc is 2 wider than the
  // coloured one on it, which leaves a rim of 1 along both edges.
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
  // This third pair runs outwards and fades instead of coming back: at a pulse of 0.5 its radius
  // is 57 and its alpha 0.45. At 0 it must be skipped, or a resting dial would show it at its
  // brightest.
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
  // Swings between 0 and 1 with the age. The calm dial doesn't use it and glows by the swell
  // alone.
  const double light = 0.5 + 0.5 * std::sin(5.8 * age);
  if (climate == WindClimate::CALM) return shine_around(p, 0, BODY + 9 + 5 * swell(), {0x9be8ff, 0.35});
  const Colour ring = metal_of(climate).ring;
  p.ring(0, BODY + 4 + 2 * light, {.colour = {ring, 0.4 + 0.2 * light}, .width = 5.4});
  if (climate != WindClimate::SOLAR) return;
  // The rays stand between the compass points, at 22.5, 67.5 and so on, where the body has its
  // pins. The dark triangle is larger, so an outline is left around the bright one.
  for (int ray = 0; ray < 8; ++ray) {
    const Painter beam = p.at(0, degrees(22.5 + 45 * ray));
    const double tip = BODY + 8.5 + 2.4 * light;
    beam.fill({{BODY - 1, -6}, {tip + 3, 0}, {BODY - 1, 6}}, INK);
    beam.fill({{BODY - 1, -4}, {tip, 0}, {BODY - 1, 4}}, {0xfde047, 0xf97316});
  }
}

// A ring of metal, with an enamelled face in it and a dark well in the middle, where the needle is seen.
void WindDial::body(Painter p) const {
  constexpr double FACE = BODY - 5.8, WELL = 23;
  const Metal metal = metal_of(climate);
  // The discs shrink from here on and each covers the middle of the one before, so what stays
  // visible of it is a ring. Changing their order would hide the smaller ones.
  p.disc({0, 3}, BODY + 2.2, {BLACK, 0.45});
  p.disc(0, BODY + 2, INK);
  p.disc(0, BODY + 0.4, {metal.light, metal.dark});
  p.disc(0, BODY - 2.6, {metal.dark, metal.middle});
  p.disc(0, FACE + 1.4, INK);
  p.disc(0, FACE, {0x15306a, 0x3d7fd6});
  p.arc(0, BODY - 1.1, PI * 1.08, PI * 1.5, {.colour = {WHITE, 0.85}, .width = 2, .round = true});
  for (int pin = 0; pin < 8; ++pin) {
    const Vec at = at_angle(degrees(22.5 + 45 * pin), BODY - 1.2);
    p.disc(at, 1.9, metal.dark.mixed(INK, 0.4));
    // The light dot is moved up and to the left, so the pin looks round and lit from there.
    p.disc(at + Vec(-0.2, -0.3), 1.1, metal.light);
  }

  p.disc(0, WELL + 1.2, INK);
  p.disc(0, WELL, {0x050d22, 0x173468});
  p.ring(0, WELL, {.colour = metal.ring.mixed(WHITE, 0.5 * swell()), .width = 1.5 + 0.6 * swell()});
  p.disc({0, -WELL * 0.52}, {WELL * 0.74, WELL * 0.4}, {{WHITE, 0.2}, {WHITE, 0.02}});
  // Every third tick is left out, as the four letters stand there.
  for (int tick = 0; tick < 12; ++tick)
    if (tick % 3)
      p.line(
          {at_angle(degrees(30 * tick), 26.4), at_angle(degrees(30 * tick), 30.6)},
          {.colour = {0xd5ecff, 0.8}, .width = 1.6, .round = true});
  constexpr struct {
    const char* letter;
    Vec at;
  } LETTERS[] = {{"N", {0, -28.6}}, {"S", {0, 28.6}}, {"O", {-28.6, 0}}, {"L", {28.6, 0}}};
  // Of the four, north alone has a y below 0, which makes it gold.
  for (const auto& [letter, place] : LETTERS)
    p.draw(caption(letter, 13, place.y < 0 ? 0xffd95a : 0xe6f4ff), around(place, {20, 16}));
}

// Where the wind would blow, and that east and west have changed places.
void WindDial::mirrored(Painter p) const {
  // The arcs run from -150 to -30 and from 30 to 150 degrees. The heads sit where an arc begins
  // and are turned back by 90 degrees, so they point away from it.
  for (const auto& [from, colour] : {std::pair(-150, Colour(0xf0abfc)), {30, 0x67e8f9}}) {
    p.arc(0, 17.5, degrees(from), degrees(from + 120), {.colour = colour, .width = 2.2, .round = true});
    p.at(at_angle(degrees(from), 17.5), degrees(from - 90)).fill({{-1, -4}, {5.5, 0}, {-1, 4}}, colour);
  }
  if (!blows) return;
  const Painter ghost = p.at(0, calm_angle);
  // The dashes begin at 4.8, 8.3, 11.8 and 15.3. The last would end at 17.4 and is cut at 16.8, so
  // that it stays under the head, which begins at 14.8.
  for (int dash = 0; dash < 4; ++dash)
    ghost.line(
        {{4.8 + 3.5 * dash, 0}, {std::min(16.8, 6.9 + 3.5 * dash), 0}},
        {.colour = {0xe9d5ff, 0.7}, .width = 2});
  ghost.fill({{14.8, -3.9}, {21.2, 0}, {14.8, 3.9}}, {0x67e8f9, 0.7});
}

// An arrow, not a compass's needle: its head is bright and broad, its shaft thin and dark.
void WindDial::needle(Painter p) const {
  const bool is_solar = climate == WindClimate::SOLAR;
  // The tip reaches 23, just the radius of the well, and the tail 17 to the other side. The
  // corners must go around in order, since the outline is drawn as one closed line.
  const std::vector<Vec> whole = {
      {23, 0}, {3, 10.5}, {5, 2.8}, {-17, 2.8}, {-17, -2.8}, {5, -2.8}, {3, -10.5}};
  p.line(whole, {.colour = INK, .width = 4.6, .closed = true, .round = true});
  // The side is 1 or -1 and mirrors the half across the shaft. The two halves differ in
  // brightness, which gives the arrow a ridge; the white line below lies on the brighter one.
  const auto half = [&](double side, Colour head, Colour shaft) {  // lit, or turned away
    p.fill({{5, 0}, {5, 2.8 * side}, {-17, 2.8 * side}, {-17, 0}}, shaft);
    p.fill({{23, 0}, {3, 10.5 * side}, {5, 0}}, head);
  };
  half(1, is_solar ? 0xffe85a : 0xffd23c, 0x8fa3c8);
  half(-1, is_solar ? 0xff7814 : 0xff5e2a, 0x5d6f94);
  p.line({{6.6, 6.4}, {17, 1.6}}, {.colour = {WHITE, 0.8}, .width = 1.3, .round = true});
}

// Drawn around its own middle, so the caller's scale makes it swell in place, by up to 8%.
void WindDial::speaker(Painter p) const {
  p.disc(0, 9.6, INK);
  p.disc(0, 8.4, {0xfde68a, 0xb45309});
  p.disc(0, 7, 0x0b1a3a);
  p.draw(Icon{Icon::SPEAKER, 0xfff3b0}, around(0, 11));
}
