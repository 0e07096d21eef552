#include "world/backdrop.h"

#include <cmath>

#include "world/rules/themes.h"

namespace {

constexpr Vec FOLLOWS = {0.24, 0.12};
constexpr double HEIGHT = 1680, LEAST_WIDTH = 1440, REACH = 6000;  // in the world
constexpr Vec CORNER = {-1440, -480};

// Copies of the picture side by side, every second one mirrored, so that they go on into each other.
struct Vista {
  std::string path;

  void paint(Painter p) const {
    const Picture picture = {.path = path};
    const Vec size = picture.least(p);
    if (size.y <= 0) return;
    const double width = std::max(LEAST_WIDTH, size.x * HEIGHT / size.y);
    const int panels = int(std::ceil(REACH / width)) + 1;
    const float edge = 0.5f / size.x, foot = 0.5f / size.y;  // nothing of the other side shines through
    std::vector<Vec> corners, on_picture;
    for (int i = 0; i < panels; ++i)
      for (const Vec side : {Vec(0, 0), Vec(1, 0), Vec(1, 1), Vec(0, 0), Vec(1, 1), Vec(0, 1)}) {
        corners.push_back(CORNER + Vec((i + side.x) * width, side.y * HEIGHT));
        const float x = i % 2 ? 1 - side.x : side.x;
        on_picture.emplace_back(std::clamp(x, edge, 1 - edge), std::clamp(side.y, foot, 1 - foot));
      }
    p.mesh(corners, {&WHITE, 1}, on_picture, picture);
  }
};

}  // namespace

std::string backdrop_picture(const MapData& map) {
  return map.bg_texture.empty() ? find_theme(map.theme).background : map.bg_texture;
}

Part backdrop(const MapData& map, const Camera& camera, Vec glass) {
  const std::string path = backdrop_picture(map);
  return part(
      Box{.fill = map.bg_color},
      {},
      Picture{.path = path, .fit = Picture::COVER},
      part(
          Vista{path},
          {.at = (glass * 0.5 - camera.centre * camera.zoom) * FOLLOWS,
           .across = BEGIN,
           .down = BEGIN,
           .lay = POINT,
           .scale = camera.zoom,
           .alpha = 0.78}));
}
