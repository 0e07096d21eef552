/*
 * Measures how long bots take for one simulated flight, for a whole plan and for the longest slice
 * of a plan that is spread over frames. The views come from battered maps made with a fixed seed,
 * so runs can be compared. The two planning benchmarks go through all views in each iteration,
 * keep the least time for each view and report the worst as a counter; the library's own time is
 * for all views together.
 */
#include <benchmark/benchmark.h>

#include <chrono>

#include "ai/bot_items.h"
#include "ai/bot_tactical_brain.h"
#include "ai/shot_simulator.h"
#include "world/rules/island.h"
#include "world/rules/themes.h"

namespace {

using Clock = std::chrono::steady_clock;

// All ten maps, each with a hundred craters, where bots and people of all mobiles stand.
std::vector<BotView> battered_maps() {
  const std::unique_ptr<Files> resources = resources_of_the_game();
  MapLoader loader(*resources);
  std::vector<BotView> views;
  Random random(7);
  for (const std::string& file : loader.get_available_map_files()) {
    const MapData& map = *loader.load_map(file);
    Island island(design_island(map).shape);
    for (int i = 0; i < 100; ++i) {
      const double x = random.between(100, 2700);
      // The surface is asked for anew each time, so a crater near an earlier one digs deeper
      // instead of hitting air.
      island.destroy_area({x, island.columns().get_surface_y_at(x)}, random.between(25, 60));
    }
    // Each map gives one view for each mobile, in which all seats have that same mobile.
    for (const MobileId mobile : MobileId::all()) {
      BotView view = {
          .wind = {random.between(-70, 70), random.between(-30, 30)},
          .gravity = map.gravity,
          .phase = WeatherPhase::FORCE,
          .columns = island.columns(),
          .deck = BotAI::sanitize_unique_4_items({}, true)};
      for (const Seat seat : ALL_SEATS) {
        Vec place = {random.between(100, 2700), 0};
        place.y = float(island.columns().get_surface_y_at(place.x));
        view.mobiles.push_back(
            {.seat = seat,
             .team = team_of(seat),
             .mobile = mobile,
             .place = place,
             .health = random.between(100, 1200),
             .max_health = 1200});
      }
      views.push_back(view);
    }
  }
  return views;
}
const std::vector<BotView>& views() {
  // Built at the first call and kept. Each benchmark calls views() before its timed loop, so
  // building the maps isn't measured.
  static const std::vector<BotView> all = battered_maps();
  return all;
}

void bot_flight(benchmark::State& state) {  // about 100 ticks, looking around at each
  const BotView& view = views()[0];
  const BotSimEnvironment environment(view);
  const ShotSimulator simulator(
      environment, BotAI::get_weapon_ballistic_profile("toy_soldier", WeaponType::SHOT1));
  std::vector<SimulatedShot> shots;
  Random random(3);
  // Shots are drawn until 256 of them fly for 91 to 109 ticks, so that each timed flight costs
  // about the same.
  while (shots.size() < 256) {
    const SimulatedShot shot = {
        .real_angle = random.between(-150, -30),
        .force = random.between(200, 900),
        .target = view.mobiles[6].place,
        .safe = {150, 150}};
    if (const int ticks = simulator.fly(shot).ticks; ticks > 90 && ticks < 110) shots.push_back(shot);
  }
  size_t next = 0;
  for (auto _ : state) benchmark::DoNotOptimize(simulator.fly(shots[next++ % shots.size()]));
}
BENCHMARK(bot_flight)->Unit(benchmark::kMicrosecond);

// The shortest of ten runs counts for each plan, since other programs may slow some of them down.
void bot_plan(benchmark::State& state) {
  std::vector<double> least(views().size(), 1e9);
  for (auto _ : state)
    for (size_t i = 0; i < views().size(); ++i) {
      // A new bot for each plan can't gain from what an earlier one worked out. The levels go from
      // 1 to 24 and begin again.
      BotTacticalBrain bot({.level = int(1 + i % 24)}, 0, i);
      const Clock::time_point begin = Clock::now();
      benchmark::DoNotOptimize(bot.plan_bot_shot_turn(views()[i]));
      const double time = std::chrono::duration<double, std::milli>(Clock::now() - begin).count();
      least[i] = std::min(least[i], time);
    }
  state.counters["worst_ms"] = std::ranges::max(least);
  double sum = 0;
  for (const double time : least) sum += time;
  state.counters["mean_ms"] = sum / double(least.size());
}
BENCHMARK(bot_plan)->Unit(benchmark::kMillisecond)->Iterations(10);

// How long a bot really holds up a frame in which it may think for BUDGET, on a phone ten times slower than
// this computer. More than 2.4 ms would be too long.
void bot_slice(benchmark::State& state) {
  constexpr double SLOWER = 10, BUDGET = 1.728;  // in ms
  std::vector<double> least(views().size(), 1e9);
  for (auto _ : state)
    for (size_t i = 0; i < views().size(); ++i) {
      BotTacticalBrain bot({.level = int(1 + i % 24)}, 0, i);
      const std::unique_ptr<BotThinking> thinking = bot.plan_bot_shot_turn_async(views()[i]);
      double longest = 0;
      for (bool is_done = false; !is_done;) {
        const Clock::time_point begin = Clock::now();
        // Time counts tenfold here, so the budget of 1.728 ms is used up after about 0.17 ms on
        // this computer.
        const auto passed = [&] {
          return SLOWER * std::chrono::duration<double, std::milli>(Clock::now() - begin).count();
        };
        is_done = thinking->go_on([&] { return passed() < BUDGET; });
        // Measured after go_on returns, so it includes what the bot still does between its last
        // look at the budget and its return.
        longest = std::max(longest, passed());
      }
      least[i] = std::min(least[i], longest);
    }
  state.counters["worst_ms"] = std::ranges::max(least);
}
BENCHMARK(bot_slice)->Unit(benchmark::kMillisecond)->Iterations(10);

}  // namespace
