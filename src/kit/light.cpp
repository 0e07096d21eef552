/*
 * Builds soft light from triangles whose colours fade to nothing at the outer corners, and one
 * small round image for particles. The meshes go to the painter at once; the image is made on the
 * first call and shared afterwards.
 */
#include "kit/light.h"

void shine(Painter p, Vec from, Vec to, double width, Colour from_colour, Colour to_colour) {
  // Half the width, at right angles to the way; the 1 keeps a line without length from dividing by
  // zero.
  const Vec way = to - from, aside = Vec(way.y, -way.x) * (width / 2 / std::max(1.f, way.length()));
  for (const Vec side : {aside, aside * -1}) {
    const Colour colours[] = {from_colour, to_colour, to_colour.faded(0), from_colour.faded(0)};
    const Vec corners[] = {from, to, to + side, from + side};
    std::vector<Vec> mesh;
    std::vector<Colour> inks;
    for (const int i : {0, 1, 2, 0, 2, 3}) mesh.push_back(corners[i]), inks.push_back(colours[i]);
    p.mesh(mesh, inks, {}, {});
  }
}

void shine_around(Painter p, Vec centre, Vec reach, Colour colour) {
  constexpr int PIECES = 32;
  std::vector<Vec> mesh;
  std::vector<Colour> inks;
  for (int i = 0; i < PIECES; ++i)
    for (const double angle : {-1.0, i + 0.0, i + 1.0}) {
      // A fan of 32 triangles, in which -1 stands for the centre.
      mesh.push_back(angle < 0 ? centre : centre + at_angle(angle * 2 * PI / PIECES, 1) * reach);
      inks.push_back(colour.faded(angle < 0 ? 1 : 0));
    }
  p.mesh(mesh, inks, {}, {});
}

Picture puff() {
  static const auto image = [] {
    constexpr int SIDE = 32;
    auto it = std::make_shared<Image>(SIDE, SIDE);
    for (int y = 0; y < SIDE; ++y)
      for (int x = 0; x < SIDE; ++x) {
        const double away = Vec(x + 0.5 - SIDE / 2, y + 0.5 - SIDE / 2).length() / (SIDE / 2);
        it->set(x, y, {WHITE, double(sine_both(1.25 * (1 - away)))});
      }
    return it;
  }();
  return {.image = image};
}
