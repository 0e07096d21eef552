#include "battlefield.h"

// The ten islands, bare: what they were, what a hundred craters left, and over it the columns that answer for
// the ground.
namespace {

constexpr double SCALE = 640 / 2880.0;

struct Bare {
  std::vector<Outline> whole, rock;
  IslandLook look;
  ColumnTable columns;

  void paint(Painter p) const {
    const auto place = [](Vec world) { return Vec((world.x + 20) * SCALE, (world.y - 300) * SCALE); };
    const auto placed = [&](std::vector<Outline> outlines) {
      for (Outline& outline : outlines)
        for (Vec& point : outline) point = place(point);
      return outlines;
    };
    p.fill(placed(whole), {WHITE, 0.12});
    p.fill(placed(rock), look.terrain_color);
    for (int i = 0; i < ColumnTable::LUT_COLUMN_COUNT; i += 2)
      for (const auto& [top, bottom] : columns.spans(i)) {
        const double x = ColumnTable::sample_x(i);
        p.line({place({x, top}), place({x, bottom})}, {.colour = {WHITE, 0.5}, .width = 0.6});
      }
    for (const Outline& outline : placed(rock))
      p.line(outline, {.colour = look.border_color, .width = 1.2, .closed = true});
  }
};

std::vector<Bare> islands() {
  const auto resources = resources_of_the_game();
  MapLoader loader(*resources);
  Random random(4);
  std::vector<Bare> all;
  for (const std::string& id : loader.get_available_map_files()) {
    const IslandDesign design = design_island(*loader.load_map(id));
    Island island(design.shape);
    const std::vector<Outline> whole = island.active_polygons();
    for (int i = 0; i < 100; ++i)
      island.destroy_area({random.between(0, 2840), random.between(360, 900)}, random.between(18, 66));
    all.push_back({whole, island.active_polygons(), design.look, island.columns()});
  }
  return all;
}

const Sample ISLANDS("islands", [](App) {
  const auto all = std::make_shared<std::vector<Bare>>(islands());
  return [all] {
    return part(Box{{0x10243f, 0x3b6c8f}}, {.lay = GRID, .columns = 2}, each(*all, [](const Bare& it) {
                  return part(it, {.least = {640, 144}});
                }));
  };
});

// Each world as a player sees it, and whole.
struct World {
  Sample near, whole;

  explicit World(int map)
      : near(format_text("world_{:02}", map), [map](App app) { return open(app, map, false); }),
        whole(format_text("world_{:02}_whole", map), [map](App app) { return open(app, map, true); }) {}

  static Sample::Opened open(App app, int map, bool all_of_it) {
    const auto field = std::make_shared<Own<Battlefield>>(app, map);
    if (all_of_it) (*field)->camera->set_panoramic_overview(true);
    return [field] { return Part(*field); };
  }
};
const World WORLDS[] = {World(1), World(2), World(3), World(4), World(5),
                        World(6), World(7), World(8), World(9), World(10)};

// A salvo just now, on an island that had seen others.
const Sample CRATERS(
    "craters",
    [](App app) {
      const auto field = std::make_shared<Own<Battlefield>>(app, 2);
      DestructibleTerrain& terrain = (*field)->terrain;
      Random random(3);
      std::vector<CraterEntry> old;
      for (int i = 0; i < 30; ++i)
        old.push_back({random.between(100, 2740), random.between(380, 800), random.between(25, 60)});
      terrain.apply_craters_snapshot(old);
      terrain.end_step();
      for (const double x : {1020, 1250, 1330, 1600})
        terrain.destroy_area((*field)->ground(x) + Vec(0, 10), x == 1250 ? 75 : 50);
      return [field] { return Part(*field); };
    },
    0.35);

}  // namespace
