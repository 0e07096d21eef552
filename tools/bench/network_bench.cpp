/*
 * Measures the way of one aim message from the scripted connection to a listener of the room's
 * events. The player first logs in, then enters a room, then has its connection opened, and the
 * schedule runs after each of these steps so that its answers arrive before the next. Only then
 * does the loop say the same frame again and again.
 */
#include <benchmark/benchmark.h>

#include "engine/core/runtime.h"
#include "engine/net/scripted_net.h"
#include "social/online_player.h"

namespace {

// The device's setting and the scripted answers both build on this, so they have to agree.
constexpr const char* SERVER = "http://localhost:1/api/v1";

// Makes listen() callable from the benchmark, which is a plain function.
struct Listener : Living {
  explicit Listener(Schedule& schedule) : Living(schedule) {}
  using Living::listen;
};

// From the text of another player's aim to what the battle hears of it.
void aim_heard(benchmark::State& state) {
  const auto files = files_on(std::make_shared<MemoryDisk>()),
             resources = files_on(std::make_shared<MemoryDisk>());
  ScriptedDevice device;
  device.settings = {{"ORVALIS_API_URL", SERVER}};
  Random random(1);
  Schedule schedule;
  ScriptedNet net(schedule);
  net.answer(
      std::string(SERVER) + "/auth", {Reply::ARRIVED, 200, R"({"auth_token": "a", "player_id": "7"})"});
  net.answer(
      std::string(SERVER) + "/rooms",
      {Reply::ARRIVED, 200, R"({"room": {"room_id": "room_7", "participants": [
      {"slot_idx": 0, "device_id": "7", "is_bot": false}, {"slot_idx": 4, "device_id": "8", "is_bot": false}]}})"});
  OnlinePlayer player(schedule, *files, *resources, device, random, net);
  // Twenty frames are a third of a second. Waiting for the workers after each keeps the outcome
  // independent of their speed.
  const auto play = [&] {
    for (int frame = 0; frame < 20; ++frame) schedule.advance(1 / 60.0), engine::inside::wait_for_workers();
  };
  player.account->login_account({.identifier = "Ana", .password = "123456"}).start([](AccountAnswer) {});
  play();
  player.room->enter({}).start([](RoomAnswer) {});
  play();
  if (net.peers.empty()) return state.SkipWithError("The player got no seat.");
  net.peers.back()->open();
  play();

  int heard = 0;
  const Own<Listener> listener(schedule);
  listener->listen(player.room->heard, [&heard](RoomEvent, const Record&) { ++heard; });
  // Slot 4 belongs to device 8, while the login made this player number 7.
  const std::string frame =
      R"({"event": "aim_update", "room_id": "room_7", "timestamp_ms": 123456, "payload": {
      "slot_idx": 4, "angle_deg": 41.52, "power_ratio": 0.25, "weapon_type": 2, "weapon_id": 2,
      "is_charging": true}})";
  for (auto _ : state) net.peers.back()->say(frame);
  // The schedule doesn't advance in the loop, so a frame counts only if say() itself brings it to
  // the listener.
  if (heard != int(state.iterations())) state.SkipWithError("Not every frame was heard.");
}
BENCHMARK(aim_heard)->Unit(benchmark::kMicrosecond);

}  // namespace
