/*
 * Measures a tick of the projectile rules in two cases: shots in flight over a worn island, and a
 * shot that explodes among eight mobiles. Field builds the same battlefield for both, with
 * terrain, weather, cannon and mobiles in place before the projectiles that work on them. Both
 * benchmarks check the number of shots in flight and report an error if the case wasn't the
 * intended one.
 */
#include <chrono>

#include <benchmark/benchmark.h>

#include "projectiles/rules/projectiles.h"

namespace {

// Eight mobiles on an island that a match has left with about a thousand edges.
struct Field {
  DestructibleTerrain terrain{MapData()};
  SatelliteSystem weather;
  OrbitalCannon cannon;
  Mobiles mobiles;
  Projectiles shots{Battlefield{terrain, weather, cannon, mobiles}};

  Field(MobileId mobile, double from_x, double apart) {
    weather.set_phase(int(WeatherPhase::DARK_FOG));
    // A fixed seed, so that every field gets the same craters.
    Random random(7);
    // The craters come before the mobiles, whose height is read from the surface that is left.
    for (int i = 0; i < 45; ++i)
      terrain.destroy_area({random.between(60, 2780), random.between(540, 820)}, random.between(15, 40));
    for (const Seat seat : ALL_SEATS) {
      // With 200 and 330, the seats stand from 200 to 2510.
      const double x = from_x + apart * int(seat);
      mobiles.add(
          {.seat = seat,
           .team = Team(int(seat) % 2),
           .mobile = mobile,
           .place = {x, terrain.columns().get_surface_y_at(x)}});
    }
  }
};

void shots_flying(benchmark::State& state) {
  Field field("energy_monk", 200, 330);
  const Volley volley = {
      .mobile = "energy_monk", .weapon = WeaponType::SS, .muzzle = {300, 300}, .angle = -60, .force = 900};
  int tick = 0;
  for (auto _ : state) {
    // A new volley every 150 ticks, the first at tick 0, with the timer stopped.
    if (tick++ % 150 == 0) {
      state.PauseTiming();
      field.shots.clear_flying();
      field.shots.spawn_single_projectile(volley);
      state.ResumeTiming();
    }
    field.shots.step();
  }
  for (const Outline& outline : field.terrain.island().active_polygons())
    state.counters["edges"] += double(outline.size());
  if (field.shots.in_flight() != 5) state.SkipWithError("they have landed");
}
BENCHMARK(shots_flying)->Unit(benchmark::kMicrosecond);

// A tick in which a shot explodes in the middle of them all. They are in the sky, where its crater costs next
// to nothing.
void impact(benchmark::State& state) {
  using Clock = std::chrono::steady_clock;
  constexpr Vec MIDDLE = {1420, 100};
  std::unique_ptr<Field> field;
  int shot = 0;
  for (auto _ : state) {
    // A new field every 64 shots, so the traces of 6400 impacts don't pile up in one.
    if (shot++ % 64 == 0) field = std::make_unique<Field>(MobileId("shadow_hunter"), 0, 0);
    for (VehicleBase& mobile : field->mobiles) {
      // Full health before each shot, or the damage would add up from one to the next.
      mobile.set_health_authoritative(1e6, 1e6);
      // Seats 0 to 7 lie 12 apart, from 42 left of the middle to 42 right of it.
      mobile.set_place_authoritative(MIDDLE + Vec(12 * int(mobile.seat()) - 42, 0), 0, true);
    }
    field->shots.spawn_single_projectile(
        {.mobile = "shadow_hunter", .weapon = WeaponType::SHOT2, .muzzle = MIDDLE - Vec(0, 70), .angle = 90});
    // Only the step is timed. Setting up the mobiles and the shot stays outside.
    const Clock::time_point begin = Clock::now();
    field->shots.step();
    state.SetIterationTime(std::chrono::duration<double>(Clock::now() - begin).count());
    if (field->shots.in_flight() > 0) state.SkipWithError("it hasn't exploded");
  }
}
BENCHMARK(impact)->Unit(benchmark::kMicrosecond)->UseManualTime()->Iterations(6400);

}  // namespace
