/*
 * Times the step of a group of mobiles standing still, and that of one mobile driving over broken
 * ground.
 */
#include <benchmark/benchmark.h>

#include "vehicles/rules/vehicle_base.h"

namespace {

struct Mobiles8 {
  Island island{{}};
  Mobiles mobiles;

  Mobiles8() {
    for (const Seat seat : ALL_SEATS) {
      // Seat 3 stands at 1220 and its crater reaches from 1240 to 1360: beside the mobile, not
      // under it.
      const double x = 200 + 340 * int(seat);
      island.destroy_area({x + 80, 500}, 60);
      mobiles.add(
          {.seat = seat, .team = Team(int(seat) % 2), .place = {x, island.columns().get_surface_y_at(x)}});
    }
    // Lets them settle before a benchmark starts its clock.
    for (int tick = 0; tick < 200; ++tick) step();
  }
  void step() {
    for (VehicleBase& mobile : mobiles) mobile.step(island, 400);
  }
};

void mobiles_at_rest(benchmark::State& state) {
  Mobiles8 eight;
  for (auto _ : state) eight.step();
  // A mobile that still moves would make the figure meaningless, so it turns the run into an
  // error.
  for (const VehicleBase& mobile : eight.mobiles)
    if (!mobile.at_rest(eight.island)) state.SkipWithError("one still moves");
}
BENCHMARK(mobiles_at_rest);

// Through craters, to and fro.
void mobile_drives(benchmark::State& state) {
  Mobiles8 eight;
  VehicleBase& mobile = *eight.mobiles[Seat{3}];
  int tick = 0;
  for (auto _ : state) {
    // Ticks 0 to 239 drive right and 240 to 479 left, each stretch with fresh fuel.
    if (tick % 240 == 0) mobile.reset_turn_fuel();
    mobile.move_vehicle(eight.island, tick++ / 240 % 2 ? -1 : 1, 400);
    mobile.step(eight.island, 400);
  }
}
BENCHMARK(mobile_drives);

}  // namespace
