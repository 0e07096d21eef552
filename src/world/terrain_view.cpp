/*
 * Keeps drawable pieces of the island in step with the terrain. A change of the terrain triggers
 * new triangles and edges, a search for new craters, and a list of crumbs that fall. Edge strips
 * that didn't change keep their old object and their slot. Drawing then reads these lists and
 * works out glow and fall from the time that has passed.
 */
#include "world/terrain_view.h"

#include "engine/controls.h"
#include "world/passing.h"

namespace {

constexpr Seconds GLOW = 2.2, RUBBLE = 0.75, FALL = 0.9;
constexpr double GRAVITY = 580;

// Strips that stay keep their places, and so what was painted of them.
void renew(std::vector<SharedStrip>& places, std::vector<EdgeStrip> strips) {
  // With A, B, C in place and A, C, D, E wanted, B is emptied, D takes its slot and E goes to the
  // end: A, D, C, E. A match is taken out of `strips`, so that it can't be used twice.
  for (SharedStrip& place : places) {
    const auto same = place ? std::ranges::find(strips, *place) : strips.end();
    if (same == strips.end())
      place = nullptr;
    else
      strips.erase(same);
  }
  auto place = places.begin();
  for (EdgeStrip& strip : strips) {
    place = std::find(place, places.end(), nullptr);
    // insert may move the whole vector, so its result must replace the old iterator.
    if (place == places.end()) place = places.insert(place, nullptr);
    *place = std::make_shared<EdgeStrip>(std::move(strip));
  }
}

template <class L>
Part each_of(const std::vector<SharedStrip>& strips, L like) {
  return each(strips, [&](const SharedStrip& strip) {
    // An empty slot still yields an empty part, which keeps the later strips at their positions.
    if (!strip) return Part();
    L look = like;
    look.strip = strip;
    return Part(std::move(look));
  });
}

}  // namespace

TerrainView::TerrainView(const DestructibleTerrain& terrain, IslandLook look)
    : _look(std::move(look)), _props(_look.surface_prop_keys, terrain) {
  // Both counts are set before the first follow, or craters from before this view would start to
  // glow.
  _craters_seen = terrain.island().carved_craters_history().size();
  _times_restored = terrain.island().times_restored();
  follow(terrain.island());
  listen(terrain.terrain_modified, [this, &terrain] {
    follow(terrain.island());
    // The crumb is copied, so its fall doesn't depend on the terrain's own list.
    for (const Outline& crumb : terrain.crumbs())
      pass_by(_falling, {std::make_shared<Outline>(crumb), now()}, FALL);
  });
}

void TerrainView::follow(const Island& island) {
  _triangles = std::make_shared<std::vector<Vec>>(triangles(island.active_polygons()));
  IslandEdges edges = edges_of(island);
  // Must come before the loop, so that a new crater gets its glowing strips at once. The loop in
  // turn must come before `edges.scorched` is moved away.
  note_fresh(island);
  for (Fresh& it : _fresh)
    if (now() - it.since < GLOW) renew(it.glowing, part_within(edges.scorched, it.crater));
  renew(_rims, std::move(edges.rims));
  renew(_undersides, std::move(edges.undersides));
  renew(_scorched, std::move(edges.scorched));
}

void TerrainView::note_fresh(const Island& island) {
  const auto& craters = island.carved_craters_history();
  // A restored island has a new history, so counting starts again at 0 and old glows go. Craters
  // not made here are counted as seen but don't glow.
  if (std::exchange(_times_restored, island.times_restored()) != island.times_restored()) {
    _craters_seen = 0;
    _fresh.clear();
  }
  for (; _craters_seen < craters.size(); ++_craters_seen)
    if (craters[_craters_seen].made_here) pass_by(_fresh, {craters[_craters_seen], now(), {}}, GLOW);
}

Part TerrainView::picture() {
  const Stone stone = {_look.terrain_texture, _look.terrain_color};
  // Later parts cover earlier ones: the rock hides the sunken feet of the props, and the rims lie
  // over rubble and glow.
  return part(
      {.lay = POINT},
      each_of(_undersides, Gloom{.colour = {0x050a1a, 0.5}, .reach = 26}),
      _props,
      each_of(_rims, Gloom{.colour = {BLACK, 0.3}, .reach = -20}),
      Rock{_triangles, stone},
      each_of(_undersides, Underside{.stone = stone, .rim = _look.rim_color}),
      each_of(_scorched, Burnt{.stone = stone}),
      each(_fresh, [this](const Fresh& it) { return fresh(it); }),
      each(_falling, [this](const Falling& it) { return falling(it); }),
      each_of(_rims, Rim{.texture = _look.border_texture, .colour = _look.border_color}));
}

Part TerrainView::fresh(const Fresh& it) const {
  const Seconds age = now() - it.since;
  // Cools fast at first: after 1.1 of the 2.2 seconds it is at 0.75, and the glow's alpha is down
  // to 0.225.
  const double cooled = quad_out(age / GLOW);
  const Colour ember = Colour(0xff6a00).mixed(0x3b1a08, cooled);
  return part(
      {.lay = POINT, .visible = age < GLOW},
      who(it.since),
      part({.lay = POINT, .alpha = 0.9 * (1 - cooled), .tint = ember}, each_of(it.glowing, Embers{})),
      part(
          Particles{
              .amount = 18,
              .life = RUBBLE,
              .burst = 0.95,
              .again = false,
              .pull = {0, GRAVITY},
              .direction = -PI / 2,
              .spread = 115 * PI / 180,
              .spin = 2 * PI,
              .speed = {110, 260},
              .size = {7, 15},
              .colours = {_look.terrain_color.mixed(WHITE, 0.12)},
              .picture = {.path = CHUNK}},
          {.at = {it.crater.x, it.crater.y}}));
}

Part TerrainView::falling(const Falling& it) const {
  const Seconds age = now() - it.since;
  const Vec centre = around(*it.crumb).centre();
  const double way = std::fmod(centre.x, 2) < 1 ? 1 : -1;
  // The crumb's points are places in the world. Moving its centre to the origin makes it turn
  // around itself; the outer part puts it back and lets it drop, by 234.9 after 0.9 seconds.
  return part(
      {.at = centre + Vec(0, GRAVITY / 2 * age * age),
       .lay = POINT,
       .visible = age < FALL,
       .turn = 2.5 * way * age,
       .alpha = 1 - quad_in(age / FALL)},
      part(Crumb{it.crumb, {_look.terrain_texture, _look.terrain_color}}, {.at = centre * -1, .lay = POINT}));
}
