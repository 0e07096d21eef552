/*
 * Draws a wide strip of the chosen map behind the letters VS and follows the room when its map
 * changes. The map on show and the map the room wants are kept apart: a task compares them frame
 * by frame, loads the pictures of a new one and then swaps it in. The strip is painted from back
 * to front: background, ground, the teams' lights, captions. The line of the ground comes from the
 * terrain points but is waved and squeezed to fill the strip, so it's an ornament and no measure
 * of the battlefield.
 */
#include "lobby/map_view.h"

#include "battle/setup/rules/battle_map.h"
#include "kit/captions.h"
#include "kit/teams.h"
#include "world/backdrop.h"
#include "world/rules/themes.h"

namespace {

constexpr double FROM = -260, TO = 1920;          // what is seen of the world
constexpr double LOWEST_GROUND = 1040;            // below lies the island's base
constexpr double PEAK = 280, VALLEY = 610;        // and where they are seen:
constexpr double PEAK_AT = 0.3, VALLEY_AT = 0.7;  // in parts of the height
constexpr int STEPS = 96;
constexpr double TILE = 240;  // so wide is one piece of the ground's picture

// Goes straight from point to point, and keeps the height of the first or last point beyond the
// ends. The points must be sorted by x. Between (100, 400) and (200, 500), x = 150 gives 450.
double ground_at(const std::vector<Vec>& ground, double x) {
  if (ground.empty()) return 480;
  if (x <= ground.front().x) return ground.front().y;
  for (size_t i = 1; i < ground.size(); ++i) {
    const Vec from = ground[i - 1], to = ground[i];
    // Two points almost above each other would mean dividing by nearly zero, so the first one's
    // height is taken.
    if (x <= to.x) return to.x - from.x < 0.0001 ? from.y : mix(from.y, to.y, (x - from.x) / (to.x - from.x));
  }
  return ground.back().y;
}

struct Silhouette {
  std::vector<Vec> ground;  // in the world
  std::string rock, turf;   // pictures
  Colour colour;

  void paint(Painter p) const {
    const Vec size = p.size();
    std::vector<Vec> edge;
    for (int i = 0; i <= STEPS; ++i) {
      const double part = double(i) / STEPS, x = mix(FROM, TO, part);
      const double wave = 42 * std::sin(0.0085 * x) + 26 * std::cos(0.019 * x);
      // A ground of 445 with no wave lies halfway between PEAK and VALLEY: (445 - 280) / 330 =
      // 0.5, which is drawn at half the strip's height. Without the clamp, very high or low ground
      // would leave the band between 0.3 and 0.7.
      const double depth = std::clamp((ground_at(ground, x) + wave - PEAK) / (VALLEY - PEAK), 0.0, 1.0);
      edge.push_back({part * size.x, mix(PEAK_AT, VALLEY_AT, depth) * size.y});
    }
    std::vector<Vec> corners, on_picture;
    for (size_t i = 1; i < edge.size(); ++i) {
      // Each step becomes two triangles that reach from the edge down to the bottom of the strip.
      const Vec a = edge[i - 1], b = edge[i], below_a = {a.x, size.y}, below_b = {b.x, size.y};
      for (const Vec corner : {a, b, below_a, below_a, b, below_b}) {
        corners.push_back(corner);
        // A picture coordinate of 1 is one whole picture, so a corner at x = 480 gets 2 and the
        // rock repeats every 240 instead of being stretched.
        on_picture.push_back(corner * (1 / TILE));
      }
    }
    p.mesh(corners, std::vector(corners.size(), WHITE), on_picture, Picture{rock});
    std::vector<Vec> shadow = edge;
    for (Vec& it : shadow) it.y += 2.5f;
    p.line(shadow, {.colour = {BLACK, 0.52}, .width = 7, .round = true});
    p.line(edge, {.width = 9.5, .round = true, .picture = turf});
  }
};

struct Sides {  // each team's light falls in from its side
  void paint(Painter p) const {
    const Vec size = p.size();
    for (const Team team : {Team::A, Team::B}) {
      // The same triangles serve both sides, since only the outer edge changes; the light fades to
      // nothing in the middle.
      const float edge = team == Team::A ? 0 : size.x, middle = size.x / 2;
      const Vec corners[] = {
          {edge, 0}, {middle, 0}, {edge, size.y}, {edge, size.y}, {middle, 0}, {middle, size.y}};
      const Colour colour = TEAM_COLOURS[int(team)], lit = {colour, 0.6}, dark = {colour, 0.0};
      p.mesh(corners, std::vector{lit, dark, lit, lit, dark, dark}, {}, {});
    }
  }
};

}  // namespace

// The first map is loaded at once, so picture() has something to show before follow() has run.
MapView::MapView(const Services& services, MapLoader& maps, const LobbyRoom& room)
    : _services(services),
      _maps(maps),
      _room(room),
      _map(load_battle_map(maps, room.map(), 0)),
      _id(room.map()) {}

std::vector<std::string> MapView::pictures(const MapData& map) {
  const IslandLook look = design_island(map).look;
  return {background_of(map), look.terrain_texture, look.border_texture};
}

// The one before stays until the new one is there.
Task MapView::follow() {
  for (;; co_await next_frame()) {
    // A copy, as the room may choose another map while the pictures load. _id then gets the name
    // of what was really loaded, and the next round notices the difference.
    const std::string wanted = _room.map();
    if (wanted == _id) continue;
    const MapData map = load_battle_map(_maps, wanted, 0);
    co_await _services.load(pictures(map));
    _map = map;
    _id = wanted;
  }
}

Part MapView::picture() {
  const IslandLook look = design_island(_map).look;
  std::vector<Vec> ground;
  // Points at the island's base would pull the line down to the valley, so they're left out. If
  // fewer than two remain, that's no line any more, and all points are used.
  std::ranges::copy_if(
      _map.terrain_points, std::back_inserter(ground), [](Vec it) { return it.y < LOWEST_GROUND; });
  if (ground.size() < 2) ground = _map.terrain_points;
  const std::string name = upper_case(_map.name);
  return part(
      Box{.fill = _map.bg_color},
      {.clips = true},
      part(Picture{.path = background_of(_map), .fit = Picture::COVER}, {}),
      part(Silhouette{ground, look.terrain_texture, look.border_texture, look.terrain_color}, {}),
      part(Sides{}, {}),
      part({.at = {0, -22}}, caption("VS", 60, 0xfde047)),
      part(
          Box{.fill = {{0x050a16, 0.0}, {0x050a16, 0.85}}},
          {.least = {0, 66}, .across = WHOLE, .down = END, .inside = {8, 8, 8, 24}},
          caption(_room.is_map_random() ? "🎲 MAPA ALEATÓRIO • " + name : name, 18)));
}
