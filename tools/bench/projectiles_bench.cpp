#include <chrono>

#include <benchmark/benchmark.h>

#include "projectiles/rules/projectiles.h"

namespace {

// Eight mobiles on an island that a match has left with some thousand edges.
struct Field {
  DestructibleTerrain terrain{MapData()};
  SatelliteSystem weather;
  OrbitalCannon cannon;
  Mobiles mobiles;
  Projectiles shots{Battlefield{terrain, weather, cannon, mobiles}};

  Field(MobileId shooter, double from_x, double apart, LoadoutStats pilot = {}) {
    weather.set_phase(int(WeatherPhase::DARK_FOG));
    Random random(7);
    for (int i = 0; i < 40; ++i)
      terrain.destroy_area({random.between(60, 2780), random.between(600, 820)}, random.between(25, 66));
    for (int seat = 0; seat < SEATS; ++seat) {
      const double x = from_x + apart * seat;
      mobiles[size_t(seat)] = std::make_unique<VehicleBase>(VehicleBase::Setup{
          .seat = seat,
          .team = Team(seat % 2),
          .mobile = shooter,
          .pilot = pilot,
          .place = {x, terrain.columns().get_surface_y_at(x)}});
    }
  }
};

void shots_flying(benchmark::State& state) {
  Field field("energy_monk", 200, 330);
  const Volley volley = {
      .mobile = "energy_monk", .weapon = WeaponType::SS, .muzzle = {300, 300}, .angle = -60, .force = 900};
  size_t edges = 0;
  for (const Outline& outline : field.terrain.island().active_polygons()) edges += outline.size();
  int tick = 0;
  for (auto _ : state) {
    if (tick++ % 150 == 0) {
      state.PauseTiming();
      field.shots.clear_flying();
      field.shots.spawn_single_projectile(volley);
      state.ResumeTiming();
    }
    field.shots.step();
  }
  if (field.shots.in_flight() != 5) state.SkipWithError("they have landed");
  state.counters["edges"] = double(edges);
}
BENCHMARK(shots_flying)->Unit(benchmark::kMicrosecond);

// A tick in which a shot lands, less the time for cutting the same crater out of an equal island.
void impact(benchmark::State& state) {
  using Clock = std::chrono::steady_clock;
  const auto make = [] {
    return std::make_unique<Field>("toy_soldier", 1380, 12, LoadoutStats{.dig_pct = 30});
  };
  std::unique_ptr<Field> field = make(), equal = make();
  Random random(11);
  int shot = 0;
  for (auto _ : state) {
    if (++shot % 16 == 0) field = make(), equal = make();
    const double x = random.between(600, 2200);
    for (auto& mobile : field->mobiles) {
      const double near = x + 12 * mobile->seat() - 42;
      mobile->set_health_authoritative(1e6, 1e6);
      mobile->set_down({near, field->terrain.columns().get_surface_y_at(near)}, field->terrain.island());
    }
    const double y = field->terrain.columns().get_surface_y_at(x);
    Volley volley = {.muzzle = {x, y - 26}, .angle = 90, .force = 1000};
    volley.item = BattleItemId("dual");
    field->shots.spawn_single_projectile(volley);

    const Clock::time_point begin = Clock::now();
    field->shots.step();
    const Clock::time_point landed = Clock::now();
    if (field->shots.in_flight() > 0) state.SkipWithError("it hasn't landed");
    const auto& history = field->terrain.island().carved_craters_history();
    const CraterEntry crater = history.back();
    const Clock::time_point cutting = Clock::now();
    equal->terrain.destroy_area({crater.x, crater.y}, crater.radius);
    const Clock::time_point cut = Clock::now();
    state.SetIterationTime(std::chrono::duration<double>((landed - begin) - (cut - cutting)).count());
  }
}
BENCHMARK(impact)->Unit(benchmark::kMicrosecond)->UseManualTime()->Iterations(3000);

}  // namespace
