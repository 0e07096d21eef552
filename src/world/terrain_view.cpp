#include "world/terrain_view.h"

#include <cmath>

#include "engine/controls.h"
#include "world/passing.h"

namespace {

using Strip = std::shared_ptr<const EdgeStrip>;
using Corners = std::shared_ptr<const std::vector<Vec>>;

constexpr Seconds GLOW = 2.2, RUBBLE = 0.75;
constexpr Colour EARTH = 0x3b281e;
constexpr double LIT = 320;  // the highest ground
constexpr Colour DEEP = 0x9a90b8;

// Nothing is seen of the triangles' own edges: lines lie over them all. Light gets lost on the way down.
struct Rock {
  Corners triangles;
  std::string texture;
  Colour colour;  // without a texture

  void paint(Painter p) const {
    const Picture picture = {.path = texture};
    const Vec size = picture.least(p);
    if (size.x <= 0) return p.mesh(*triangles, {&colour, 1}, {}, {});
    std::vector<Vec> on_picture;  // fixed to the world, a texel a pixel
    std::vector<Colour> light;
    for (const Vec corner : *triangles) {
      on_picture.emplace_back(corner.x / size.x, corner.y / size.y);
      light.push_back(WHITE.mixed(DEEP, (corner.y - LIT) / (MAP_ISLAND_BOTTOM_Y - LIT)));
    }
    p.mesh(*triangles, light, on_picture, picture);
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

Vec into_rock(Vec from, Vec to) {
  const Vec way = to - from;
  return Vec(-way.y, way.x) * (1 / std::max(way.length(), 1e-6f));
}

// Each point of the strip, moved into the rock.
std::vector<Vec> inside(const EdgeStrip& strip, double by) {
  const auto& points = strip.points;
  const size_t count = points.size();
  std::vector<Vec> moved;
  for (size_t i = 0; i < count; ++i) {
    const Vec before = i > 0 || strip.closed ? into_rock(points[(i + count - 1) % count], points[i]) : Vec();
    const Vec after = i + 1 < count || strip.closed ? into_rock(points[i], points[(i + 1) % count]) : Vec();
    const Vec both = before + after;
    moved.push_back(points[i] + both * (by / std::max(both.length(), 1e-6f)));
  }
  return moved;
}

// Fades from the edge to where its points lie in `to`. A half-clear line would cover itself where it bends.
void shade(Painter p, const EdgeStrip& strip, const std::vector<Vec>& to, const std::vector<Colour>& inks) {
  const auto& points = strip.points;
  std::vector<Vec> corners;
  std::vector<Colour> colours;
  for (size_t i = 0; i + !strip.closed < points.size(); ++i) {
    const size_t next = (i + 1) % points.size();
    const Colour from = inks[i], on = inks[next], clear = from.faded(0);
    if (from.a <= 0 && on.a <= 0) continue;
    corners.insert(corners.end(), {points[i], points[next], to[next], points[i], to[next], to[i]});
    colours.insert(colours.end(), {from, on, clear, from, clear, clear});
  }
  p.mesh(corners, colours, {}, {});
}
void shade_inside(Painter p, const EdgeStrip& strip, double depth, Colour colour) {
  shade(p, strip, inside(strip, depth), std::vector(strip.points.size(), colour));
}

// Behind the rock, the air darkens below the island and a little above its ground, by how far it reaches.
struct Gloom {
  Strip strip;
  double reach = 26;  // downwards
  Colour colour = {0x050a1a, 0.5};

  void paint(Painter p) const {
    const size_t count = strip->points.size();
    const std::vector<Vec> inner = inside(*strip, 1);
    std::vector<Vec> to = strip->points;
    std::vector<Colour> inks;
    for (size_t i = 0; i < count; ++i) {
      const bool ends = !strip->closed && (i == 0 || i + 1 == count);
      const double faces = (to[i].y - inner[i].y) * (reach > 0 ? 1 : -1);
      inks.push_back(colour.faded(ends ? 0 : std::clamp(faces, 0.0, 1.0)));
      to[i].y += float(reach);
    }
    shade(p, *strip, to, inks);
  }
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
    shade_inside(p, *strip, 44, {0x080a14, 0.6});
    shade_inside(p, *strip, 16, {0x0d0f1a, 0.7});
    draw(p, {inside(*strip, 3.5), strip->closed}, {rim, 0.7}, 3);
    draw(p, *strip, {0x140e0c, 0.94}, 4.8);
  }
};
struct Burnt {
  Strip strip;
  void paint(Painter p) const {
    shade_inside(p, *strip, 26, {0x1a0d08, 0.75});
    draw(p, *strip, {0x2b1d16, 0.9}, 7);
  }
};
struct Core {
  Strip strip;
  void paint(Painter p) const { draw(p, *strip, {0x110d0b, 0.95}, 3.5); }
};
struct Embers {  // white: they take their colour from the part, which cools
  Strip strip;
  void paint(Painter p) const {
    shade_inside(p.glowing(), *strip, 20, {WHITE, 0.85});
    draw(p, *strip, WHITE, 5);
  }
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
      each_of(_undersides, Gloom{}),
      each_of(_scorched, Gloom{}),
      _props,
      each_of(_rims, Gloom{.reach = -20, .colour = {BLACK, 0.3}}),
      Rock{_triangles, _look.terrain_texture, _look.terrain_color},
      each_of(_undersides, Underside{.rim = _look.rim_color}),
      each_of(_scorched, Burnt{}),
      each_of(_scorched, Core{}),
      each(_fresh, [this](const Fresh& it) { return fresh(it); }),
      each_of(_rims, Rim{.texture = _look.border_texture, .colour = _look.border_color}));
}

Part TerrainView::fresh(const Fresh& it) const {
  const Seconds age = now() - it.since;
  const double cooled = quad_out(age / GLOW);
  const Colour ember = Colour(0xff6a00).mixed(0x3b1a08, cooled);
  return part(
      {.lay = POINT, .visible = age < GLOW},
      part({.lay = POINT, .alpha = 0.9 * (1 - cooled), .tint = ember}, each_of(it.glowing, Embers{})),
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
          {.at = {it.crater.x, it.crater.y}}));
}
