/*
 * Paints a cloudy sky, a lit podium and a plain wall panel, each fitted to the size of the painter
 * it gets. Nothing is kept between calls, and what is painted later covers what came before, so
 * the order of the calls is the order of depth.
 */
#include "kit/backdrops.h"

#include "kit/light.h"
#include "kit/surfaces.h"

void Sky::paint(Painter p) const {
  struct Cloud {
    // x and y are shares of the sky and mark the cloud's middle; width is a fixed length, and the
    // height is half of it.
    double x, y, width, alpha;
  };
  constexpr Cloud CLOUDS[] = {
      {0.06, 0.4, 240, 0.35},
      {0.5, 0.28, 300, 0.3},
      {0.12, 0.95, 520, 0.9},
      {0.5, 1, 640, 0.9},
      {0.9, 0.96, 560, 0.9}};
  p.draw(Box{.fill = {0x0f5ac8, 0xa8e6ff}});
  for (const Cloud& it : CLOUDS)
    p.faded(it.alpha).draw(
        Picture{CLOUD}, engine::around(p.size() * Vec(it.x, it.y), {it.width, it.width * 0.5}));
}

void Podium::paint(Painter p) const {
  constexpr double FLAT = 0.17, WIDEST = 190;
  const Vec size = p.size();
  // In a room of 300 x 400 the width decides: 126 against 220 and 190.
  const double radius = std::min({size.x * 0.42, size.y * 0.55, WIDEST});
  // The 12 below the disc hold its thickness: the lowest disc is shifted by 8 and 3 larger, so it
  // ends 1 above the lower edge.
  const Vec reach = {radius, radius * FLAT}, middle = {size.x / 2, size.y - reach.y - 12},
            lamp = {middle.x, 0};
  const Painter glows = p.glowing();
  for (const double part : {1.0, 0.62})
    for (const int side : {-1, 1}) {
      const Vec edge = {side * radius * part, 0};
      // Two triangles for one half of the cone, whose corners pair one by one with the colours
      // below. Only the disc's middle is lit, so the light fades towards the lamp and the rim.
      const Vec cone[] = {lamp, middle, middle + edge, lamp, middle + edge, lamp + edge * 0.3};
      const Colour lit = {light, 0.34}, dark = {light, 0.0};
      glows.mesh(cone, std::vector{dark, lit, dark, dark, dark, dark}, {}, {});
    }
  shine_around(glows, middle, reach * Vec(1.35, 2.2), {light, 0.5});
  // From the bottom up: dark edge, side, dark rim, top and inner face. Each leaves a strip of the
  // one before in sight, so the order can't change.
  p.disc(middle + Vec(0, 8), reach + Vec(3), INK);
  p.disc(middle + Vec(0, 6), reach, {light.mixed(INK, 0.45), light.mixed(INK, 0.75)});
  p.disc(middle, reach + Vec(2), INK);
  p.disc(middle, reach, {light.mixed(WHITE, 0.7), light});
  p.disc(middle, reach * 0.84, {light.mixed(INK, 0.55), light.mixed(INK, 0.2)});
}

void Wall::paint(Painter p) const {
  p.draw(Box{.fill = {0x1b3f8f, 0x0a1a44}, .corners = 14, .border = 2.5, .border_colour = 0x4f8fdc});
}
