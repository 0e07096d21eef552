/*
 * Paints nested frames as meshes, each fading from its outer outline to its inner one.
 */
#include "world/edge_light.h"

#include "world/band.h"

void EdgeLight::paint(Painter p) const {
  const auto line = [&](Vec inset) {
    const Vec end = p.size() - inset;
    return std::vector<Vec>{inset, {end.x, inset.y}, end, {inset.x, end.y}};
  };
  const auto fade = [&](Vec from, double from_alpha, Vec to, double to_alpha) {
    const std::vector<Colour> outer(4, colour.faded(from_alpha)), inner(4, colour.faded(to_alpha));
    p.mesh(band(line(from), line(to), true), band(outer, inner, true), {}, {});
  };
  if (rim > 0) fade(0, 1, rim, 1);
  // Most of the light goes within the first 40% of the reach.
  fade(rim, 0.7, reach * 0.4, 0.25);
  fade(reach * 0.4, 0.25, reach, 0);
}
