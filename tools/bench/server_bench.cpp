#include <benchmark/benchmark.h>

#include "ballistics/flight.h"
#include "server/full_room.h"

namespace {

// What a busy server does most of the time: a player aims, and it tells the seven others.
void aim_relayed(benchmark::State& state) {
  FullRoom room;
  room.start_match();
  size_t heard = 0;
  for (auto _ : state) {
    room.play(TICK);  // faster than sixty a second nobody may speak
    const Record aim = Record()
                           .set("slot_idx", int(room.active()))
                           .set("angle_deg", -47.25)
                           .set("power_ratio", 0.5)
                           .set("weapon_type", 1)
                           .set("is_charging", true);
    room.say(room.active(), RoomEvent::AIM_UPDATE, aim);
    for (const Seat seat : ALL_SEATS) {
      heard += room.lines[seat]->frames.size();
      room.lines[seat]->frames.clear();
    }
  }
  state.counters["heard_each"] = double(heard) / double(state.iterations());
}
BENCHMARK(aim_relayed)->Unit(benchmark::kMicrosecond);

}  // namespace
