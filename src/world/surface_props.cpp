/*
 * Draws props on the island and lets those fall that lose their ground. When the terrain changes,
 * the props that settle hands back move into a second list with the time of their fall. Both lists
 * are drawn by the same function, with 0 for a standing prop and a growing share of the fall for
 * the others.
 */
#include "world/surface_props.h"

#include "world/passing.h"

namespace {

constexpr Seconds FALL = 0.42;
constexpr double DEPTH = 92, TURN = 0.65;
constexpr double FOOT = 7, BRIDGE_FOOT = 0.28;  // sunk into the ground; the second in parts of its height

struct PropLook {
  std::string key;
  double height;
  bool mirrored, is_bridge, has_shadow;

  void paint(Painter p) const {
    const Picture picture = {.path = prop_picture(key), .fit = Picture::STRETCH, .mirrored = mirrored};
    const Vec size = picture.least(p);
    // Without a height there is nothing to draw, and the next line would divide by zero.
    if (size.y <= 0) return;
    // The width follows the picture's proportions: one of 200 by 400 drawn 100 high is 50 wide.
    const double width = size.x * height / size.y, foot = is_bridge ? BRIDGE_FOOT * height : FOOT;
    if (has_shadow) p.disc({0, 2}, {0.38 * width, 5.5}, {0x050a14, 0.48});
    p.draw(picture, around({0, foot - height / 2}, {width, height}));
  }
};

Part standing(const StandingProps::Prop& it, double fallen) {
  // The side to which it topples comes from its place, so it stays the same from one picture to
  // the next: x = 100 gives 1, x = 101 gives -1.
  const double way = std::fmod(it.x, 2) < 1 ? 1 : -1;
  return part(
      PropLook{it.key, it.height, it.mirrored, it.is_bridge, !it.at_a_cliff && fallen == 0},
      {.at = {it.x, it.base_y + DEPTH * quad_in(fallen)},
       .lay = POINT,
       .turn = it.tilt + way * TURN * fallen,
       .alpha = 1 - fallen});
}

}  // namespace

std::string prop_picture(const std::string& key) {
  return "src/assets/terrain/props/" + key + ".png";
}

SurfaceProps::SurfaceProps(std::vector<std::string> surface_prop_keys, const DestructibleTerrain& terrain)
    : _standing(std::move(surface_prop_keys), terrain.island()) {
  listen(terrain.terrain_modified, [this, &terrain] {
    for (StandingProps::Prop& prop : _standing.settle(terrain.island()))
      pass_by(_fallen, {std::move(prop), now()}, FALL);
  });
}

Part SurfaceProps::picture() {
  return part(
      {.lay = POINT},
      each(_standing.all(), [](const StandingProps::Prop& prop) { return standing(prop, 0); }),
      each(_fallen, [this](const Fallen& it) {
        const Seconds age = now() - it.since;
        return age < FALL ? standing(it.prop, age / FALL) : Part();
      }));
}
