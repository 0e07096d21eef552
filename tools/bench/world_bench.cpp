/*
 * Measures what craters cost: cutting one into an island, painting a frame of the terrain with and
 * without a new one, replaying a long list of them, and asking the finished ground for solid
 * points and surfaces. Random places come from fixed seeds, so every run meets the same ground.
 * Setting up and putting the ground back happen before the loop or with the clock stopped.
 */
#include <benchmark/benchmark.h>

#include "engine/canvas/composer.h"
#include "engine/tree/show.h"
#include "world/terrain_view.h"

namespace {

// Braces fix the order of the draws, x before y. A radius drawn in the call comes before both, so
// one seed gives one list of craters.
CraterEntry anywhere(Random& random, double radius) {
  return {random.between(60, 2780), random.between(420, 820), radius};
}
Island battered(int craters) {
  Island island({});
  Random random(7);
  for (int i = 0; i < craters; ++i) {
    const CraterEntry crater = anywhere(random, random.between(25, 66));
    island.destroy_area({crater.x, crater.y}, crater.radius);
  }
  return island;
}

// The hole, the smoothing around it, columns and collision, on an island with a hundred craters or a few
// more.
void crater_unseen(benchmark::State& state) {
  const Island before = battered(100);
  Island island = before;
  Random random(11);
  int cut = 0;
  for (auto _ : state) {
    // Without this the island would wear away as the rounds go on. It keeps each timed cut on an
    // island with 100 to 115 craters.
    if (++cut % 16 == 0) {
      state.PauseTiming();
      island = before;
      state.ResumeTiming();
    }
    const CraterEntry crater = anywhere(random, 60);
    island.destroy_area({crater.x, crater.y}, crater.radius);
  }
}
BENCHMARK(crater_unseen)->Unit(benchmark::kMicrosecond);

// All of a frame in which a battered island is seen whole, up to its finished triangles: with another crater,
// and without.
void paint_island(benchmark::State& state, bool crater) {
  Random random(7);
  DestructibleTerrain terrain({});
  // Hides the function of the same name, but seed and order of draws are the same, so these are
  // the craters of battered(100).
  std::vector<CraterEntry> battered;
  while (battered.size() < 100) battered.push_back(anywhere(random, random.between(25, 66)));
  terrain.apply_craters_snapshot(battered);
  Stage stage;
  Own<TerrainView> view(terrain, design_island({}).look);
  stage.shows([&] { return part({.at = {640, 155}, .lay = POINT, .scale = 0.45}, view); });
  inside::Composer composer(inside::palette_of(stage));
  const auto show = [&] {
    composer.compose(inside::show(stage, 1 / 60.0), 1280, 720);
    // Emptied after every frame, so that no frame starts with the entries of the one before.
    for (inside::Sheet& sheet : composer.sheets.all()) sheet.fresh.clear();
    benchmark::DoNotOptimize(composer.corners.data());
  };
  // The first frames, which have everything still to build, stay out of the timing.
  for (int i = 0; i < 10; ++i) show();
  int cut = 0;
  for (auto _ : state) {
    if (crater) {
      state.PauseTiming();  // until the one before has cooled
      // Back to the hundred craters in every sixteenth round, as in crater_unseen.
      if (++cut % 16 == 0) terrain.apply_craters_snapshot(battered), terrain.end_step();
      // Three steps of a whole second, each followed by a normal frame through the composer, so
      // that the composer has also caught up before the clock runs.
      for (int i = 0; i < 3; ++i) inside::show(stage, 1), show();
      state.ResumeTiming();
      const CraterEntry next = anywhere(random, 60);
      terrain.destroy_area({next.x, next.y}, next.radius);
      terrain.end_step();
    }
    show();
  }
  // The list holds three entries for a triangle: 300 entries count as 100.
  state.counters["triangles"] = double(composer.triangles.size()) / 3;
}
void crater(benchmark::State& state) {
  paint_island(state, true);
}
void island_still(benchmark::State& state) {
  paint_island(state, false);
}
BENCHMARK(crater)->Unit(benchmark::kMicrosecond);
BENCHMARK(island_still)->Unit(benchmark::kMicrosecond);

void crater_replay(benchmark::State& state) {
  Random random(13);
  std::vector<CraterEntry> list;
  while (list.size() < 200) list.push_back(anywhere(random, random.between(25, 66)));
  Island island({});
  for (auto _ : state) island.apply_craters_snapshot(list);
}
BENCHMARK(crater_replay)->Unit(benchmark::kMillisecond);

// Places as they come in a match, too many for the processor to predict the branches.
void ground_query(benchmark::State& state) {
  // A copy, because the island it comes from is gone at the end of this line.
  const ColumnTable columns = battered(100).columns();
  Random random(17);
  std::vector<Vec> places;
  while (places.size() < 1024) places.emplace_back(random.between(0, 2840), random.between(300, 1000));
  size_t next = 0;
  for (auto _ : state) {
    // The places come round again: the query after number 1023 uses place 0.
    const Vec place = places[next++ % places.size()];
    // Argument 0 asks whether the place is solid. Argument 1 looks for the surface from -1000,
    // above all of the places, and 2 looks from the height of the place itself.
    if (state.range(0) == 0)
      benchmark::DoNotOptimize(columns.is_point_solid(place));
    else
      benchmark::DoNotOptimize(columns.get_surface_y_at(place.x, state.range(0) == 1 ? -1000 : place.y));
  }
}
BENCHMARK(ground_query)->ArgName("solid_surface_floor")->DenseRange(0, 2);

}  // namespace
