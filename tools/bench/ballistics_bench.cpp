/*
 * Times two pieces of flight maths: the points of an underground aim line, and a hundred steps of
 * one flight, which goes on from iteration to iteration.
 */
#include <benchmark/benchmark.h>

#include "ballistics/physics_calculator.h"
#include "world/rules/island.h"

namespace {

// The aim line of a burrowing weapon that goes as far as it can, while its player turns the cannon.
void burrow_preview(benchmark::State& state) {
  const Island island({});
  const ColumnTable& columns = island.columns();
  Random random(3);
  std::vector<Launch> launches;
  std::array<Vec, 120> buffer;
  const auto preview = [&](const Launch& launch) {
    return PhysicsCalculator::get_subterranean_trajectory_points(launch, TrajStyle::SUB_DEEP, columns, buffer)
        .size();
  };
  // Keeps drawing until 256 launches give more than 70 points each, so that short lines don't
  // flatter the mean. There is no other way out: if lines got shorter, this would hang before any
  // timing.
  while (launches.size() < 256) {
    const double x = random.between(100, 1000);
    const Launch launch = {{x, columns.get_surface_y_at(x) - 12}, random.between(0, 20), 1060, 400};
    if (preview(launch) > 70) launches.push_back(launch);
  }
  size_t next = 0, points = 0;
  for (auto _ : state) points += preview(launches[next++ % launches.size()]);
  // next has counted the iterations, so this is the mean length of a line.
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
