#include <benchmark/benchmark.h>

#include "vehicles/rules/vehicle_base.h"

namespace {

struct Mobiles8 {
  Island island{{}};
  Mobiles mobiles;

  Mobiles8() {
    for (int seat = 0; seat < SEATS; ++seat) {
      const double x = 200 + 340 * seat;
      island.destroy_area({x + 80, 500}, 60);
      mobiles[size_t(seat)] = std::make_unique<VehicleBase>(VehicleBase::Setup{
          .seat = seat, .team = Team(seat % 2), .place = {x, island.columns().get_surface_y_at(x)}});
    }
    for (int tick = 0; tick < 200; ++tick) step();
  }
  void step() {
    for (const auto& mobile : mobiles) mobile->step(island, 400);
  }
};

void mobiles_at_rest(benchmark::State& state) {
  Mobiles8 eight;
  for (auto _ : state) eight.step();
  for (const auto& mobile : eight.mobiles)
    if (!mobile->at_rest(eight.island)) state.SkipWithError("one still moves");
}
BENCHMARK(mobiles_at_rest);

// Through craters, to and fro.
void mobile_drives(benchmark::State& state) {
  Mobiles8 eight;
  VehicleBase& mobile = *eight.mobiles[3];
  int tick = 0;
  for (auto _ : state) {
    if (tick % 240 == 0) mobile.reset_turn_fuel();
    mobile.move_vehicle(eight.island, tick++ / 240 % 2 ? -1 : 1, 400);
    mobile.step(eight.island, 400);
  }
}
BENCHMARK(mobile_drives);

}  // namespace
