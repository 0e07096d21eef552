#include "world/backdrop.h"

#include <cmath>

#include "world/rules/themes.h"
#include "world/surface_props.h"

namespace {

constexpr Vec FOLLOWS = {0.24, 0.12};
constexpr double HEIGHT = 1680, LEAST_WIDTH = 1440, REACH = 6000;  // in the world
constexpr Vec CORNER = {-1440, -480};
constexpr double FAR = 0.5, NEAR = 0.7;  // whoever sees the whole island sees the whole picture
constexpr double FADES = 0.78;           // from here down, so that one doesn't see where it ends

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
    std::vector<Colour> colours;
    const auto add = [&](int panel, double top, double bottom) {
      for (const Vec side : {Vec(0, 0), Vec(1, 0), Vec(1, 1), Vec(0, 0), Vec(1, 1), Vec(0, 1)}) {
        const float x = panel % 2 ? 1 - side.x : side.x, y = mix(top, bottom, side.y);
        corners.push_back(CORNER + Vec((panel + side.x) * width, y * HEIGHT));
        on_picture.emplace_back(std::clamp(x, edge, 1 - edge), std::clamp(y, foot, 1 - foot));
        colours.push_back({WHITE, y < 1 ? 1.0 : 0.0});
      }
    };
    for (int i = 0; i < panels; ++i) add(i, 0, FADES), add(i, FADES, 1);
    p.mesh(corners, colours, on_picture, picture);
  }
};

std::string background_of(const MapData& map) {
  return map.bg_texture.empty() ? find_theme(map.theme).background : map.bg_texture;
}

}  // namespace

std::vector<std::string> pictures_of(const MapData& map) {
  const IslandLook look = design_island(map).look;
  std::vector<std::string> pictures = {background_of(map), look.terrain_texture, look.border_texture};
  for (const std::string& key : look.surface_prop_keys) pictures.push_back(prop_picture(key));
  return pictures;
}

Part backdrop(const MapData& map, const Camera& camera, Vec glass) {
  const std::string path = background_of(map);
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
           .alpha = 0.92 * sine_both((camera.zoom - FAR) / (NEAR - FAR))}));
}
