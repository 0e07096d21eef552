#include "world/terrain_view.h"

#include <cmath>

#include "engine/controls.h"
#include "world/passing.h"

namespace {

using Strip = std::shared_ptr<const EdgeStrip>;
using Corners = std::shared_ptr<const std::vector<Vec>>;

constexpr Seconds GLOW = 2.2, RUBBLE = 0.75;
constexpr Colour EARTH = 0x3b281e;

// Nothing is seen of the triangles' own edges: lines lie over them all.
struct Rock {
  Corners triangles;
  std::string texture;
  Colour colour;  // without a texture

  void paint(Painter p) const {
    const Picture picture = {.path = texture};
    const Vec size = picture.least(p);
    if (size.x <= 0) return p.mesh(*triangles, {&colour, 1}, {}, {});
    std::vector<Vec> on_picture;  // fixed to the world, a texel a pixel
    for (const Vec corner : *triangles) on_picture.emplace_back(corner.x / size.x, corner.y / size.y);
    p.mesh(*triangles, {&WHITE, 1}, on_picture, picture);
  }
};
struct Shade {
  Corners triangles;
  void paint(Painter p) const {
    const Colour colour = {0x050a1a, 0.44};
    p.mesh(*triangles, {&colour, 1}, {}, {});
  }
};

void draw(Painter p, const EdgeStrip& strip, Colour colour, double width, std::string picture = {}) {
  p.line(
      strip.points,
      {.colour = colour,
       .width = width,
       .closed = strip.closed,
       .round = true,
       .picture = std::move(picture)});
}

EdgeStrip moved_into_rock(const EdgeStrip& strip, double by) {
  EdgeStrip moved = strip;
  const size_t count = strip.points.size();
  for (size_t i = 0; i < count; ++i) {
    const size_t end = i > 0 ? i : strip.closed ? count : 1;
    const Vec way = strip.points[end % count] - strip.points[end - 1];
    moved.points[i] += Vec(-way.y, way.x) * (by / way.length());
  }
  return moved;
}

struct RimShadow {  // behind the rock
  Strip strip;
  void paint(Painter p) const { draw(p.at({0, -3}), *strip, {BLACK, 0.52}, 22); }
};
struct Rim {
  Strip strip;
  std::string texture;
  Colour colour;  // without a texture

  void paint(Painter p) const {
    draw(p.at({0, 3}), *strip, {BLACK, 0.55}, 10);
    if (Picture{.path = texture}.least(p).x > 0)
      draw(p, *strip, WHITE, 24, texture);
    else
      draw(p, *strip, colour, 6);
  }
};
struct Underside {
  Strip strip;
  Colour rim;

  void paint(Painter p) const {
    draw(p, moved_into_rock(*strip, 14), {0x080a14, 0.5}, 24);
    draw(p, moved_into_rock(*strip, 6), {0x0d0f1a, 0.72}, 13);
    draw(p, moved_into_rock(*strip, 2.5), {rim, 0.44}, 4.5);
    draw(p, *strip, {0x140e0c, 0.94}, 4.8);
  }
};
struct Line {
  Strip strip;
  Colour colour;
  double width;
  void paint(Painter p) const { draw(p, *strip, colour, width); }
};

// Strips that stay keep their places, and so what was painted of them.
void renew(std::vector<Strip>& places, std::vector<EdgeStrip> strips) {
  for (Strip& place : places) {
    const auto same = place ? std::ranges::find(strips, *place) : strips.end();
    if (same == strips.end())
      place = nullptr;
    else
      strips.erase(same);
  }
  auto place = places.begin();
  for (EdgeStrip& strip : strips) {
    place = std::find(place, places.end(), nullptr);
    if (place == places.end()) place = places.insert(place, nullptr);
    *place = std::make_shared<EdgeStrip>(std::move(strip));
  }
}

template <class L>
Part each_of(const std::vector<Strip>& strips, L like) {
  return each(strips, [&](const Strip& strip) {
    if (!strip) return Part();
    L look = like;
    look.strip = strip;
    return Part(std::move(look));
  });
}

}  // namespace

TerrainView::TerrainView(const DestructibleTerrain& terrain, IslandLook look)
    : _look(std::move(look)), _props(_look.surface_prop_keys, terrain) {
  follow(terrain.island());
  _known = terrain.island().carved_craters_history().size();
  listen(terrain.terrain_modified, [this, &terrain] { follow(terrain.island()); });
}

std::vector<std::string> TerrainView::pictures(const IslandLook& look) {
  return {look.terrain_texture, look.border_texture};
}

void TerrainView::follow(const Island& island) {
  _triangles = std::make_shared<std::vector<Vec>>(triangles(island.active_polygons()));
  IslandEdges edges = edges_of(island);
  note_fresh(island);
  for (Fresh& it : _fresh) renew(it.glowing, part_within(edges.scorched, it.crater));
  renew(_rims, std::move(edges.rims));
  renew(_undersides, std::move(edges.undersides));
  renew(_scorched, std::move(edges.scorched));
}

void TerrainView::note_fresh(const Island& island) {
  const auto& craters = island.carved_craters_history();
  if (std::exchange(_times_restored, island.times_restored()) != island.times_restored()) _known = 0;
  for (; _known < craters.size(); ++_known)
    if (craters[_known].made_here) pass_by(_fresh, {craters[_known], now(), {}}, GLOW);
}

Part TerrainView::picture() {
  return part(
      {.lay = POINT},
      part(Shade{_triangles}, {.at = {0, 16}}),
      _props,
      each_of(_rims, RimShadow{}),
      Rock{_triangles, _look.terrain_texture, _look.terrain_color},
      each_of(_undersides, Underside{.rim = _look.rim_color}),
      each_of(_scorched, Line{.colour = {0x2b1d16, 0.85}, .width = 7}),
      each(_fresh, [this](const Fresh& it) { return fresh(it); }),
      each_of(_scorched, Line{.colour = {0x110d0b, 0.95}, .width = 3.5}),
      each_of(_rims, Rim{.texture = _look.border_texture, .colour = _look.border_color}));
}

Part TerrainView::fresh(const Fresh& it) const {
  const Seconds age = now() - it.since;
  const double cooled = quad_out(age / GLOW);
  const Colour ember = Colour(0xff6a00).mixed(0x3b1a08, cooled);
  return part(
      {.lay = POINT, .visible = age < GLOW},
      part({.lay = POINT, .alpha = 0.9 * (1 - cooled), .tint = ember}, each_of(it.glowing, Line{.width = 5})),
      part(
          Particles{
              .amount = age < RUBBLE ? 18 : 0,
              .life = RUBBLE,
              .burst = 0.95,
              .again = false,
              .pull = {0, 580},
              .direction = -PI / 2,
              .spread = 115 * PI / 180,
              .spin = 2 * PI,
              .speed = {110, 260},
              .size = {3.5, 7},
              .colours = {_look.border_color.mixed(EARTH, 0.45)}},
          {.at = {it.crater.x, it.crater.y}, .layer = 1}));
}
