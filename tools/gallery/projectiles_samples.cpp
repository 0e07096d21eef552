/*
 * Plays whole shots in a Skirmish and shows the traces as tiles in a grid. Each sample does its
 * simulation while it opens: it places the mobiles, fires, takes the sketch and chooses which part
 * of the world to show. The returned function holds only the finished sketches and lays them out,
 * so drawing never fires a shot again.
 */
#include "skirmish.h"

namespace {

const std::vector<Vec> HILLS = {
    {20, 520}, {400, 400}, {800, 540}, {1300, 380}, {1800, 545}, {2300, 420}, {2820, 520}};
const std::vector<Vec> PLAIN = {{20, 430}, {2820, 430}};

Part tiles(const std::vector<Sketch>& all, int columns, Vec size) {
  return part(
      Box{{0x10243f, 0x3b6c8f}}, {.lay = GRID, .columns = columns}, each(all, [size](const Sketch& it) {
        // Clipping keeps whatever a sketch draws outside its tile from covering the neighbours.
        return part(Box{CLEAR}, {.least = size, .clips = true}, part(it, {}));
      }));
}

// Yellow dots are the aim line, and the blue line is what the shot then does.
const Sample SHOTS("shots", [](App) {
  Schedule schedule;
  std::vector<Sketch> all;
  for (const MobileId mobile : MobileId::all())
    for (const WeaponType type : {WeaponType::SHOT1, WeaponType::SHOT2, WeaponType::SS}) {
      const WeaponDefinition& weapon = mobile->weapon(type);
      Own<Skirmish> skirmish(schedule, HILLS);
      const bool burrows = weapon.is_subterranean;
      skirmish->add(Seat{0}, mobile, 780);
      // Burrowing shots get nearer targets, at 1560, 1710 and 1860 instead of 2050, 2200 and 2350,
      // and are aimed down into the ground, as positive angles point down.
      for (int enemy = 0; enemy < 3; ++enemy)
        skirmish->add(Seat(4 + enemy), "noir_detective", (burrows ? 1560 : 2050) + 150 * enemy);
      skirmish->fire(Seat{0}, type, burrows ? 20 : -42, burrows ? 640 : 740);
      Sketch sketch = skirmish->sketch();
      sketch.view = {680, 0, 1900, 930};
      sketch.title = weapon.weapon_name;
      all.push_back(std::move(sketch));
    }
  return [all] { return tiles(all, 5, {256, 120}); };
});

const Sample BURROW("burrow", [](App) {
  struct Scene {
    const char* title;
    double x, angle, force;
    std::vector<CraterEntry> craters;
  };
  Schedule schedule;
  std::vector<Sketch> all;
  for (const Scene& scene : {
           Scene{"It erupts", 700, 30, 700, {}},
           Scene{
               "It leaves a cliff, and flies on",
               700,
               30,
               700,
               {{900, 470, 80}, {900, 590, 80}, {1010, 470, 80}, {1010, 590, 80}}},
           Scene{"It leaks out of the island", 2350, 25, 900, {}},
           Scene{"It never reached the rock, and tumbles", 700, -20, 600, {}},
       }) {
    Own<Skirmish> skirmish(schedule, PLAIN, scene.craters);
    skirmish->add(Seat{0}, "toy_engineer", scene.x);
    skirmish->fire(Seat{0}, WeaponType::SHOT2, scene.angle, scene.force);
    Sketch sketch = skirmish->sketch();
    // The view starts 200 to the left of the mobile. For the one at 2350 it spans 2150 to 3550,
    // well past the island's end at 2820, so the leaking shot stays in sight.
    sketch.view = {scene.x - 200, 150, 1400, 780};
    sketch.title = scene.title;
    all.push_back(std::move(sketch));
  }
  return [all] { return tiles(all, 2, {640, 356}); };
});

}  // namespace
