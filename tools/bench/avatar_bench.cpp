#include <benchmark/benchmark.h>

#include <chrono>
#include <thread>

#include "avatar/pilot_avatar_composer.h"
#include "engine/stage.h"

namespace {

// A player enters the room in an outfit that this phone hasn't shown yet.
struct Stranger {
  // Large pictures come and go in the game, and after the first the C library keeps freed memory.
  Stranger() { benchmark::DoNotOptimize(Image(2048, 2048).bytes().data()); }

  const std::unique_ptr<Files> resources = resources_of_the_game();
  PilotAvatarComposer avatars{*resources};
  AvatarLoadout worn = {.head = "head_valkyrie_gold", .face = "face_ninja_mask", .back = "back_jetpack"};

  void dress() { avatars.get_composed_pilot_preview_texture(worn, PilotExpressionState::VICTORY); }
  void seat() {  // in a mobile, as battles show it
    avatars.get_pilot_mounted_back_layer_texture("sky_diver", worn);
    avatars.get_pilot_mounted_fg_layer_texture("sky_diver", worn, PilotExpressionState::VICTORY);
  }
};

void pilot_dressed(benchmark::State& state) {
  Stranger stranger;
  stranger.dress();
  for (auto _ : state) {
    stranger.avatars.clear_static_caches();
    stranger.dress();
  }
}
BENCHMARK(pilot_dressed)->Unit(benchmark::kMillisecond);

void pilot_seated(benchmark::State& state) {  // what this takes after dressing
  Stranger stranger;
  stranger.dress(), stranger.seat();
  for (auto _ : state) {
    state.PauseTiming();
    stranger.avatars.clear_static_caches();
    stranger.dress();
    state.ResumeTiming();
    stranger.seat();
  }
}
BENCHMARK(pilot_seated)->Unit(benchmark::kMillisecond);

// Eight such players enter the room at once. Counts by how much they delay one of its frames at worst.
void eight_dressed_meanwhile(benchmark::State& state) {
  struct Loader : Living {
    Loader(Stage& stage, PilotAvatarComposer& avatars) : Living(stage), avatars(avatars) {}
    Task load() {
      std::vector<PilotAvatarComposer::Seat> seats;
      for (int i = 0; i < 8; ++i)
        seats.push_back({MobileId::all()[size_t(i)], Cosmetics::get_bot_loadout_for_slot(i + 1, 20)});
      co_await avatars.prepare(seats);
      is_done = true;
    }
    PilotAvatarComposer& avatars;
    bool is_done = false;
  };
  using Clock = std::chrono::steady_clock;
  double worst = 0;
  for (auto _ : state) {
    Stranger stranger;
    Stage stage;
    stage.advance(1);
    Own<Loader> loader(stage, stranger.avatars);
    const auto frame = [&](auto&& work) {
      const auto begin = Clock::now();
      work();
      worst = std::max(worst, std::chrono::duration<double, std::milli>(Clock::now() - begin).count());
    };
    frame([&] { loader->load(); });
    while (!loader->is_done) {
      std::this_thread::sleep_for(std::chrono::milliseconds(16));
      frame([&] { stage.advance(1 / 60.0); });
    }
  }
  state.counters["worst_frame_ms"] = worst;
}
BENCHMARK(eight_dressed_meanwhile)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(10);

}  // namespace
