#include <benchmark/benchmark.h>

#include "ballistics/physics_calculator.h"
#include "world/rules/island.h"

namespace {

Island battered() {
  Island island({});
  Random random(7);
  for (int i = 0; i < 100; ++i)
    island.destroy_area({random.between(60, 2780), random.between(420, 820)}, random.between(25, 66));
  return island;
}

// The aim line of a burrowing weapon: 120 points, from ever other places and angles.
void burrow_preview(benchmark::State& state) {
  const Island island = battered();
  const ColumnTable& columns = island.columns();
  Random random(3);
  std::vector<Launch> launches;
  while (launches.size() < 256) {
    const double x = random.between(200, 2600);
    const Launch launch = {{x, columns.get_surface_y_at(x) - 12}, random.between(10, 40), 1060, 400};
    if (PhysicsCalculator::will_subterranean_shot_enter_ground_cleanly(launch, columns))
      launches.push_back(launch);
  }
  Vec buffer[120];
  size_t next = 0, points = 0;
  for (auto _ : state)
    points += PhysicsCalculator::get_subterranean_trajectory_points(
                  launches[next++ % launches.size()], TrajStyle::SUB_DEEP, columns, buffer)
                  .size();
  state.counters["points"] = double(points) / double(next);
}
BENCHMARK(burrow_preview)->Unit(benchmark::kMicrosecond);

void flight_100_ticks(benchmark::State& state) {
  Flight flight({{400, 500}, -60, 700, 400, {40, 0}});
  for (auto _ : state) {
    for (int tick = 0; tick < 100; ++tick) {
      flight.step();
      benchmark::DoNotOptimize(flight);
    }
  }
}
BENCHMARK(flight_100_ticks)->Unit(benchmark::kMicrosecond);

}  // namespace
