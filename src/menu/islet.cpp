/*
 * Paints a floating piece of ground and sets a mobile on it. Stone and grass share one jagged
 * curve with different measures, and on_islet() joins islet and mobile in one box that's scaled as
 * a whole.
 */
#include "menu/islet.h"

#include "kit/pilots.h"

void Islet::paint(Painter p) const {
  const Vec size = p.size();
  // Its edge from the left to the right, between a flat top and a belly that hangs in steps.
  const auto edge = [&](double inset, double top, double depth, double rough) {
    std::vector<Vec> edge;
    for (int i = 0; i <= 40; ++i) {
      // The belly is 0 at both ends and 1 in the middle, and scales the teeth too, so the ends
      // stay at `top`. For the stone at height 120 the middle lies at 16 + 86 - 1.8, about 100.
      const double part = i / 40.0, belly = std::pow(std::sin(part * PI), 0.7);
      const double tooth = std::sin(i * 1.9) * 0.6 + std::sin(i * 0.83 + 1) * 0.4;
      edge.push_back({inset + part * (size.x - 2 * inset), top + belly * (depth + tooth * rough)});
    }
    return edge;
  };
  const std::vector<Vec> stone = edge(12, 16, size.y - 34, 9);
  p.fill(stone, rock);
  p.line(stone, {.colour = INK, .width = 5, .round = true});
  p.line(
      edge(40, 26, size.y - 74, 7),
      {.colour = {rock.top.mixed(WHITE, 0.3), 0.35}, .width = 4, .round = true});

  // The lower edge runs to the right, then the crown comes back to the left, which closes the
  // outline. The crown rises from 10 to 4 in the middle.
  std::vector<Vec> grass = edge(4, 14, 20, 5);
  for (int i = 0; i <= 10; ++i)
    grass.push_back({size.x - 4 - (size.x - 8) * i / 10, 10 - std::sin(i * PI / 10) * 6});
  p.fill(grass, turf);
  p.line(grass, {.colour = INK, .width = 4, .closed = true, .round = true});
}

Part on_islet(const Islet& islet, Part mobile, Vec foot, double scale, bool mirrored) {
  constexpr float TURF = 17;  // into which the wheels sink a little
  constexpr Vec MOBILE = PilotInMobile::SIZE;
  constexpr float GROUND = PilotInMobile::GROUND;
  Place place = exactly({foot.x - MOBILE.x / 2, foot.y - GROUND, MOBILE.x, MOBILE.y});
  place.scale = Vec(mirrored ? -scale : scale, scale);
  // The pivot lies on the ground line, so neither scaling nor mirroring moves the wheels away from
  // `foot`.
  place.pivot = {0.5, GROUND / MOBILE.y};
  return part(
      place,
      part(islet, exactly({(MOBILE.x - Islet::SIZE.x) / 2, GROUND - TURF, Islet::SIZE.x, Islet::SIZE.y})),
      part(exactly({0, 0, MOBILE.x, MOBILE.y}), std::move(mobile)));
}
