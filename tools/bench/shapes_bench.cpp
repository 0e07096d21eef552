/*
 * Measures how fast shapes become triangles, and how fast a swarm of particles moves on by a
 * frame. The three shape benchmarks refill one mesh in each iteration and report its triangles at
 * the end, three indices to each. The swarm lives on through the loop, so its sparks age as they
 * would on the screen.
 */
#include <benchmark/benchmark.h>

#include "engine/canvas/shapes.h"
#include "engine/canvas/swarm.h"

namespace {

using namespace engine::inside;

// The size of a pixel in the units of the shapes: a disc of radius 6 is 12 units wide, thus 24
// pixels.
constexpr float PIXEL = 0.5f;

// The two sines move the radius by up to 12 percent. A negative way runs round in the other
// direction, as the holes do.
Outline pebble(Vec centre, double radius, int corners, double way) {
  Outline outline;
  for (int i = 0; i < corners; ++i) {
    const double angle = way * 2 * PI * i / corners;
    const double wide = radius * (1 + 0.08 * std::sin(7 * angle) + 0.04 * std::sin(23 * angle));
    outline.push_back(centre + at_angle(angle, wide) * Vec{2, 0.6});
  }
  return outline;
}

void polygon_1000(benchmark::State& state) {  // an island with ten holes
  std::vector<Outline> island = {pebble({1000, 400}, 400, 800, 1)};
  // Ten holes of 20 corners and a coast of 800 make the thousand.
  for (int i = 0; i < 10; ++i) island.push_back(pebble({500 + i * 100, 340 + i % 3 * 60}, 18, 20, -1));
  Mesh mesh;
  // Without the clearing, the triangles of all iterations would add up.
  for (auto _ : state) mesh.clear(), fill_outlines(mesh, island, {0x34d399, 0x047857}, PIXEL);
  state.counters["triangles"] = double(mesh.triangles.size()) / 3;
}
BENCHMARK(polygon_1000)->Unit(benchmark::kMicrosecond);

void line_1000(benchmark::State& state) {
  std::vector<Vec> points;
  for (int i = 0; i < 1000; ++i) points.emplace_back(i * 3, 50 * std::sin(i * 0.1));
  Mesh mesh;
  for (auto _ : state) mesh.clear(), stroke_line(mesh, points, {.width = 4, .round = true}, PIXEL);
  state.counters["triangles"] = double(mesh.triangles.size()) / 3;
}
BENCHMARK(line_1000)->Unit(benchmark::kMicrosecond);

void disc_of_24_pixels(benchmark::State& state) {
  Mesh mesh;
  for (auto _ : state) mesh.clear(), fill_disc(mesh, 0, 6, WHITE, PIXEL);
  state.counters["triangles"] = double(mesh.triangles.size()) / 3;
}
BENCHMARK(disc_of_24_pixels)->Unit(benchmark::kNanosecond);

void sparks_5000(benchmark::State& state) {  // one frame of them
  const Particles like = {
      .amount = 5000,
      .spread = PI,
      .spin = 3,
      .speed = {10, 90},
      .colours = {WHITE, 0xfde047, {0xb91c1c, 0.0}}};
  Swarm swarm;
  // Turns without scaling, since 0.8² + 0.6² is 1.
  const Affine part = {{0.8, 0.6}, {-0.6, 0.8}, {300, 200}};
  for (auto _ : state) {
    swarm.follow(like);
    swarm.advance(1 / 60.0, part, {});
    benchmark::DoNotOptimize(swarm.sparks(part));
  }
}
BENCHMARK(sparks_5000)->Unit(benchmark::kMicrosecond);

}  // namespace
