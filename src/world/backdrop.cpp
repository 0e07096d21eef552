/*
 * Chooses, lists and places the picture behind an island. The drawing and the list for loading
 * take its path from the same function, so what is loaded is what is shown.
 */
#include "world/backdrop.h"

#include "kit/backdrops.h"
#include "world/battle_camera.h"
#include "world/island_looks.h"
#include "world/rules/themes.h"
#include "world/surface_props.h"

namespace {

constexpr Vec FOLLOWS = {0.24, 0.12};
constexpr double GROWS = 0.4;          // by so much less than what is near
constexpr Vec LANDMARK = {0.8, 0.54};  // all pictures have it about there, and there it stays while one zooms

struct Landscape {
  Picture picture;
  Colour instead;  // where it's missing
  void paint(Painter p) const {
    // A picture without a width counts as missing, and the map's plain colour fills its place.
    if (picture.least(p).x > 0) return p.draw(picture);
    p.draw(Box{.fill = instead});
  }
};

}  // namespace

std::string background_of(const MapData& map) {
  return map.bg_texture.empty() ? find_theme(map.theme).background : map.bg_texture;
}

std::vector<std::string> pictures_of(const MapData& map) {
  const IslandLook look = design_island(map).look;
  std::vector<std::string> pictures = {background_of(map), look.terrain_texture, look.border_texture, CHUNK};
  if (find_theme(map.theme).has_sky_clouds()) pictures.emplace_back(Sky::CLOUD);
  for (const std::string& key : look.surface_prop_keys) pictures.push_back(prop_picture(key));
  return pictures;
}

Part backdrop(const MapData& map, const Camera& camera, Vec glass) {
  // At twice the overview's zoom this is 1.4. Further out than the overview it stays 1, so the
  // glass remains filled.
  const double larger = 1 + GROWS * std::max(0.0, camera.zoom / BattleCamera::overview_zoom(glass) - 1);
  const Vec beyond = glass * (larger - 1), way = (BattleCamera::REST - camera.centre) * camera.zoom * FOLLOWS;
  const Vec at = way - beyond * LANDMARK;
  // The clamp keeps the picture's edges outside the glass. At the overview nothing is left over,
  // so it can't shift at all.
  Place place =
      exactly({std::clamp(at.x, -beyond.x, 0.f), std::clamp(at.y, -beyond.y, 0.f), glass.x, glass.y});
  // Scaled from its top left corner, as the clamp above assumes.
  place.scale = larger, place.pivot = 0;
  return part({}, part(Landscape{{.path = background_of(map), .fit = Picture::COVER}, map.bg_color}, place));
}
