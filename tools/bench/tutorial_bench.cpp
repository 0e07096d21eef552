/*
 * Times the search for the force with which seat 0 hits the mobile of seat 4, in a match whose
 * places are fixed.
 */
#include <benchmark/benchmark.h>

#include "ai/bot_tactical_brain.h"
#include "battle/flow/match.h"
#include "battle/setup/rules/battle_map.h"
#include "battle/tutorial/ideal_force.h"

namespace {

// While a beginner's cannon turns, this is asked in each frame.
void ideal_force(benchmark::State& state) {
  // Argument 0 measures SHOT1 at an angle of -55, argument 1 measures SHOT2 at 35.
  const WeaponType weapon = state.range(0) ? WeaponType::SHOT2 : WeaponType::SHOT1;
  MatchSetup setup = draw_match_setup("", MatchRuleMode::SOLO, 1, 1);
  // Written over the drawn setup, so that these values do not depend on the draw.
  setup.spawn_x_list = {920, 1480};
  setup.seats[Seat{0}].character_id = "toy_engineer";
  const Own<Match> match{setup, create_fallback_map(), initialize_all_match_bots};
  const double angle = state.range(0) ? 35 : -55;
  double force = 0;
  for (auto _ : state)
    benchmark::DoNotOptimize(
        force = find_ideal_force(match->bots.view(Seat{0}), weapon, angle, match->mobiles[Seat{4}]->place()));
  // Reports the last force found beside the time, so a changed result shows as well as a changed
  // speed.
  state.counters["force"] = force;
}
BENCHMARK(ideal_force)->ArgName("burrows")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

}  // namespace
