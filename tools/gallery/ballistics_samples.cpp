/*
 * Works out where each shot would fly over a small made-up island and draws the lines as sketches.
 * The lines come from the game's own muzzle and trajectory code, so a change there shows up here.
 * Everything is computed once when the sample opens; the returned function only lays out the
 * finished tiles.
 */
#include "ballistics/muzzle.h"
#include "ballistics/physics_calculator.h"
#include "sketch.h"
#include "world/rules/island.h"

// The aim lines of all thirty weapons, in still air: a tile for each mobile, which fires all three from one
// place. They end where they meet the ground.
namespace {

Island hilly_island() {
  Island island(
      {.surface = {{20, 520}, {400, 400}, {800, 540}, {1300, 380}, {1800, 545}, {2300, 420}, {2820, 520}}});
  // Holes in the slopes give the lines more than smooth hills to meet.
  for (const Vec hole : {Vec(700, 560), Vec(1020, 480), Vec(1560, 500), Vec(2050, 520)})
    island.destroy_area(hole, 55);
  return island;
}

std::vector<Vec> aim_line(const ColumnTable& columns, Vec mobile, MobileId id, WeaponType type) {
  const WeaponDefinition& weapon = id->weapon(type);
  // Each type gets its own angle, so the lines fan out: type 1 flies at -40, type 3 at -26. Lines
  // below ground share one angle and differ in force, 700 for type 1 and 1100 for type 3.
  const double angle = weapon.is_subterranean ? 30 : -47 + 7 * int(type);
  // Room for the longest line. The calculator fills it from the front and returns the part it has
  // written.
  std::vector<Vec> points(240);
  const Launch launch = {
      .from = start_of_shot(columns, muzzle(mobile, 0), mobile, angle, weapon.is_subterranean),
      .angle = angle,
      .force = weapon.is_subterranean ? 500 + 200.0 * int(type) : 820,
      .gravity = 400 * id->gravity_factor};
  const std::span written =
      weapon.is_subterranean
          ? PhysicsCalculator::get_subterranean_trajectory_points(launch, weapon.traj_style, columns, points)
          : PhysicsCalculator::get_trajectory_points(launch, weapon.traj_style, points);
  // A line in the air ends before its first point in solid ground, or runs to its full length if
  // it meets none. One below ground would be cut off by this test, so it is kept whole.
  const auto ground = weapon.is_subterranean
                          ? written.end()
                          : std::ranges::find_if(written, [&](Vec at) { return columns.is_point_solid(at); });
  // The count is taken from written but applied to points, which is right only because both begin
  // at the same point.
  points.resize(size_t(ground - written.begin()));
  return points;
}

const Sample AIM_LINES("aim_lines", [](App) {
  const Island island = hilly_island();
  // Has the shape of a tile: 2000 by 845 shrinks to 426 by 180.
  constexpr Rect VIEW = {300, -40, 2000, 845};
  std::vector<Sketch> tiles;
  for (const MobileId mobile : MobileId::all()) {
    Sketch sketch = {.view = VIEW, .rock = island.active_polygons(), .title = mobile->name};
    const Vec place = {420, island.columns().get_surface_y_at(420)};
    // Raised by its own size, so that the mark stands on the ground and does not sink into it.
    sketch.marks.push_back({place + Vec(0, -26), 26});
    for (const WeaponType type : {WeaponType::SHOT1, WeaponType::SHOT2, WeaponType::SS}) {
      // Types count from 1, the array from 0.
      const Colour colour = std::array<Colour, 3>{0x38bdf8, 0xfb923c, 0xfde047}[size_t(type) - 1];
      std::vector<Vec> line = aim_line(island.columns(), place, mobile, type);
      // Centres each name in its third of the width: type 1 at about 633, type 2 at 1300.
      const Vec below = {VIEW.x + VIEW.w * (int(type) - 0.5) / 3, VIEW.y + VIEW.h - 50};
      sketch.notes.push_back({below, mobile->weapon(type).weapon_name, colour});
      // Copied here and moved away in the next line; the other way round, this one would be left
      // with an empty line.
      sketch.lines.push_back({line, colour});
      sketch.lines.push_back({std::move(line), colour, 2, true});
    }
    tiles.push_back(std::move(sketch));
  }
  return [tiles] {
    return part(Box{{0x10243f, 0x3b6c8f}}, {.lay = GRID, .columns = 3}, each(tiles, [](const Sketch& it) {
                  return part(Box{CLEAR}, {.least = {426, 180}, .clips = true}, part(it, {}));
                }));
  };
});

}  // namespace
