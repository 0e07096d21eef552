/*
 * Times three moments of the sound manager: its construction, the start of a map's music, and an
 * explosion. Every benchmark sets up its own player first, off the clock.
 */
#include <benchmark/benchmark.h>

#include "engine/rehearsal.h"
#include "sound/sound_manager.h"

namespace {

// Members are built in the order they stand in, and both later ones read from those above them, so
// the order must stay.
struct Player {
  Rehearsal rehearsal;
  App app = rehearsal.app();
  Own<GlobalGame> game{GlobalGame::Surroundings{app.stage, app.player_files, app.device, app.random}};
};

void begin_sound_manager(benchmark::State& state) {  // what the game's start waits for
  Player player;
  for (auto _ : state) {
    auto manager = std::make_unique<Own<SoundManager>>(player.app, *player.game);
    // Destruction happens with the clock stopped, which leaves construction alone in the result.
    state.PauseTiming();
    manager.reset();
    state.ResumeTiming();
  }
}
BENCHMARK(begin_sound_manager)->Unit(benchmark::kMicrosecond);

void begin_track(benchmark::State& state) {
  Player player;
  Own<SoundManager> manager(player.app, *player.game);
  for (auto _ : state) manager->play_map_bgm("mapa_01");
}
BENCHMARK(begin_track)->Unit(benchmark::kMicrosecond);

void play_explosion(benchmark::State& state) {
  Player player;
  Own<SoundManager> manager(player.app, *player.game);
  // One explosion goes ahead of the loop, so work that only a first call needs stays out of the
  // timing.
  manager->play_explosion();
  for (auto _ : state) manager->play_explosion();
}
BENCHMARK(play_explosion)->Unit(benchmark::kMicrosecond);

}  // namespace
