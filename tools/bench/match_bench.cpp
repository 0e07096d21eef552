#include <ctime>

#include <benchmark/benchmark.h>

#include "ai/bot_tactical_brain.h"
#include "battle/flow/match.h"

namespace {

const MapData& map() {
  static const std::unique_ptr<Files> resources = resources_of_the_game();
  static MapLoader loader(*resources);
  return *loader.load_map("mapa_02");
}
MatchSetup four_a_side(int64_t seed) {
  return draw_match_setup("mapa_02", MatchRuleMode::SCORE, 4, seed);
}

// Whole matches, set-up included. What counts is how many seconds of play the machine computes in a second.
void match_4v4(benchmark::State& state) {
  Seconds played = 0;
  int64_t seed = 0;
  const std::clock_t begin = std::clock();
  for (auto _ : state) {
    const Own<Match> match{four_a_side(++seed), map(), initialize_all_match_bots};
    match->start();
    while (!match->is_over()) match->step();
    played += match->now();
  }
  state.counters["times_play_speed"] = played / (double(std::clock() - begin) / CLOCKS_PER_SEC);
}
BENCHMARK(match_4v4)->Unit(benchmark::kMillisecond)->Iterations(100);

// The usual state of a match: a player aims, and eight mobiles stand still.
void match_tick_at_rest(benchmark::State& state) {
  MatchSetup setup = four_a_side(1);
  setup.local_seat = Seat{0};
  const Own<Match> match{setup, map(), initialize_all_match_bots};
  match->start();
  match->wait_for(Seat{1}, true);  // the clock stands still
  for (int tick = 0; tick < 600; ++tick) match->step();
  if (match->field.is_anything_moving() || !match->rules.is_turn_of(Seat{0}))
    state.SkipWithError("it's not at rest");
  for (auto _ : state) match->step();
}
BENCHMARK(match_tick_at_rest)->Unit(benchmark::kMicrosecond);

void match_setup(benchmark::State& state) {
  map();
  int64_t seed = 0;
  for (auto _ : state) {
    const Own<Match> match{four_a_side(++seed), map(), initialize_all_match_bots};
    match->start();
    benchmark::DoNotOptimize(match->rules.turns_started());
  }
}
BENCHMARK(match_setup)->Unit(benchmark::kMillisecond);

// Another player's result, late in a match: as it was seen here, and with a hole that lies elsewhere.
void result_taken(benchmark::State& state) {
  const Own<Match> match{four_a_side(1), map(), initialize_all_match_bots};
  match->start();
  while (match->rules.turns_started() < 40 || match->flow.is_shot_open() || match->field.is_anything_moving())
    match->step();
  const ShotResolution result = match->flow.resolution(Seat{0});
  std::vector<CraterEntry> craters = match->terrain.export_craters_snapshot();
  for (auto _ : state) {
    if (state.range(0)) craters.back().x += craters.back().x < 1000 ? 1 : -1;
    benchmark::DoNotOptimize(apply_resolution(match->overrule(), result, craters));
  }
}
BENCHMARK(result_taken)->ArgName("other_ground")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

}  // namespace
