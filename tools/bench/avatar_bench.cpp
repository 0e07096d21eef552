#include <benchmark/benchmark.h>

#include "avatar/pilot_avatar_composer.h"

namespace {

// What a stranger costs who enters the room: his art is decoded, and nothing else is ready.
struct Stranger {
  // Large pictures come and go in the game, and after the first the C library keeps freed memory.
  Stranger() { benchmark::DoNotOptimize(Image(2048, 2048).bytes().data()); }

  const std::unique_ptr<Files> resources = resources_of_the_game();
  PilotAvatarComposer avatars{*resources};
  AvatarLoadout worn = {.head = "head_valkyrie_gold", .face = "face_ninja_mask", .back = "back_jetpack"};

  void dress() { avatars.get_composed_pilot_preview_texture(worn, PilotExpressionState::VICTORY); }
  void seat() {  // as a battle shows him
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

void pilot_seated(benchmark::State& state) {  // on top of it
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

}  // namespace
