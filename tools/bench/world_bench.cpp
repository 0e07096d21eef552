#include <benchmark/benchmark.h>

#include "world/rules/island.h"

namespace {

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
void crater(benchmark::State& state) {
  const Island before = battered(100);
  Island island = before;
  Random random(11);
  int cut = 0;
  for (auto _ : state) {
    if (++cut % 16 == 0) {
      state.PauseTiming();
      island = before;
      state.ResumeTiming();
    }
    const CraterEntry crater = anywhere(random, 60);
    island.destroy_area({crater.x, crater.y}, crater.radius);
  }
}
BENCHMARK(crater)->Unit(benchmark::kMicrosecond);

void crater_replay(benchmark::State& state) {
  Random random(13);
  std::vector<CraterEntry> list;
  while (list.size() < 200) list.push_back(anywhere(random, random.between(25, 66)));
  Island island({});
  for (auto _ : state) island.apply_craters_snapshot(list);
}
BENCHMARK(crater_replay)->Unit(benchmark::kMillisecond);

// Places as they come in a match, too many to be learnt by heart.
void ground_query(benchmark::State& state) {
  const ColumnTable columns = battered(100).columns();
  Random random(17);
  std::vector<Vec> places;
  while (places.size() < 1024) places.emplace_back(random.between(0, 2840), random.between(300, 1000));
  size_t next = 0;
  for (auto _ : state) {
    const Vec place = places[next++ % places.size()];
    if (state.range(0) == 0)
      benchmark::DoNotOptimize(columns.is_point_solid(place));
    else
      benchmark::DoNotOptimize(columns.get_surface_y_at(place.x, state.range(0) == 1 ? -1000 : place.y));
  }
}
BENCHMARK(ground_query)->ArgName("solid_surface_floor")->DenseRange(0, 2);

}  // namespace
