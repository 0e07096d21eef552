/*
 * Measures the ground under a battle: cutting craters out of it, splitting it into triangles,
 * rebuilding what answers questions about it, and asking those questions. Each case starts from
 * the same worn island, since its random numbers have a fixed seed. The questions share ask(),
 * which draws places and directions beforehand and leaves just the question itself to the loop.
 */
#include <benchmark/benchmark.h>

#include "engine/core/geometry.h"

namespace {

// A polygon of 28 corners; with a radius of 60 its edges are about 13 long.
Outline disc(Vec centre, double radius) {
  Outline outline;
  for (int i = 0; i < 28; ++i) outline.push_back(centre + at_angle(2 * PI * i / 28, radius));
  return on_grid(outline);
}

// An island 3,000 wide with a thousand edges or so, after a hundred craters of radius 60.
struct Island {
  Random random{7};
  std::vector<Outline> rock = {{}};
  Ground ground;

  Island() {
    // The top runs from left to right and the underside back again, which makes one closed outline
    // of 502 points. The top lies between 450 and 550 and the underside between 560 at the ends
    // and about 1,122 in the middle, so they never cross.
    for (int x = 200; x <= 3200; x += 12) rock[0].emplace_back(x, 500 + 50 * exact::sin(x / 130.0));
    for (int x = 3200; x >= 200; x -= 12) rock[0].emplace_back(x, 560 + 0.00025 * (x - 200.0) * (3200 - x));
    // Each crater is cut from what the last one left. The rock may fall into several outlines.
    for (int i = 0; i < 100; ++i) rock = without(rock, {disc(place(), 60)});
    // The ground doesn't follow the rock by itself, so it is renewed after the last cut.
    ground.renew(rock);
  }
  Vec place() { return {random.between(250, 3150), random.between(440, 900)}; }
};

void crater_cut(benchmark::State& state) {
  Island island;
  size_t edges = 0;
  for (const Outline& outline : island.rock) edges += outline.size();
  // The result is dropped, so each cut meets the same island, at another place.
  for (auto _ : state) benchmark::DoNotOptimize(without(island.rock, {disc(island.place(), 60)}));
  state.counters["edges"] = double(edges);
}
BENCHMARK(crater_cut)->Unit(benchmark::kMicrosecond);

void crater_triangles(benchmark::State& state) {
  const Island island;
  for (auto _ : state) benchmark::DoNotOptimize(triangles(island.rock));
}
BENCHMARK(crater_triangles)->Unit(benchmark::kMicrosecond);

void ground_renew(benchmark::State& state) {
  Island island;
  for (auto _ : state) island.ground.renew(island.rock);
}
BENCHMARK(ground_renew)->Unit(benchmark::kMicrosecond);

// Questions as they come in a match: 1,024 places, so that the processor can't predict the branches. The
// island's thousand edges should cost no more than the twelve of a pebble, asked from beside it.
void ask(benchmark::State& state, auto question) {
  Island island;
  // Only 12 has a meaning here. The other argument, 1000, just labels the island, whose edges it
  // doesn't change.
  const bool pebble = state.range(0) == 12;
  if (pebble) {
    Outline outline;
    for (int i = 0; i < 12; ++i) outline.push_back(Vec{1700, 700} + at_angle(2 * PI * i / 12, 25));
    island.ground.renew({outline});
  }
  std::vector<std::pair<Vec, Vec>> ways;
  while (ways.size() < 1024) {
    const Vec beside = {island.random.between(1650, 1750), island.random.between(650, 750)};
    const Vec from = pebble ? beside : island.place();
    // Questions start in the open air only; places inside rock are drawn again.
    if (!island.ground.solid(from))
      ways.emplace_back(from, from + at_angle(island.random.between(0, 2 * PI), 1));
  }
  size_t next = 0;
  for (auto _ : state) {
    const auto& [from, to] = ways[next++ % ways.size()];
    // to lies 1 away from from, so the difference is a unit vector, which the questions stretch to
    // 12, 50 or 1,000.
    benchmark::DoNotOptimize(question(island.ground, from, to + from * -1));
  }
}
void ground_ray_short(benchmark::State& state) {
  ask(state, [](const Ground& ground, Vec from, Vec way) { return ground.ray(from, from + way * 12); });
}
void ground_ray_long(benchmark::State& state) {
  ask(state, [](const Ground& ground, Vec from, Vec way) { return ground.ray(from, from + way * 1000); });
}
void ground_circle(benchmark::State& state) {
  ask(state,
      [](const Ground& ground, Vec from, Vec way) { return ground.circle(from, from + way * 12, 20); });
}
void ground_fits(benchmark::State& state) {
  ask(state, [](const Ground& ground, Vec from, Vec) { return ground.fits(from, 20); });
}
void ground_solid(benchmark::State& state) {
  ask(state, [](const Ground& ground, Vec from, Vec way) { return ground.solid(from + way * 50); });
}
BENCHMARK(ground_ray_short)->ArgName("edges")->Arg(12)->Arg(1000);
BENCHMARK(ground_ray_long)->ArgName("edges")->Arg(12)->Arg(1000);
BENCHMARK(ground_circle)->ArgName("edges")->Arg(12)->Arg(1000);
BENCHMARK(ground_fits)->ArgName("edges")->Arg(12)->Arg(1000);
BENCHMARK(ground_solid)->ArgName("edges")->Arg(12)->Arg(1000);

}  // namespace
