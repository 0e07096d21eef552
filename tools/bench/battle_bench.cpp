#include <benchmark/benchmark.h>

#include "ai/bot_tactical_brain.h"
#include "battle/battle_screen.h"
#include "battle/setup/rules/battle_map.h"
#include "engine/canvas/composer.h"
#include "engine/rehearsal.h"
#include "engine/tree/show.h"

namespace {

struct Loader : Living {
  App app;
  bool is_done = false;
  explicit Loader(App app) : Living(app.stage), app(app) {}
  Task load(std::vector<std::string> pictures) {
    co_await app.load(pictures);
    is_done = true;
  }
};

// All of a frame of a battle of eight, rules and finished triangles included, over its first turns.
void battle_frame(benchmark::State& state) {
  Rehearsal rehearsal;
  const App app = rehearsal.app();
  MapLoader maps(app.resources);
  Own<GlobalGame> game(GlobalGame::Surroundings{app.stage, app.player_files, app.device, app.random});
  Own<SoundManager> sound(app, *game);
  PilotAvatarComposer avatars(app.resources);
  Own<Screens> screens(nullptr, nullptr);
  const MatchSetup setup = draw_match_setup("mapa_02", MatchRuleMode::SCORE, 4, 3);
  for (const auto& seat : BattleArena::pilots(setup))  // as a screen does before it shows them
    for (const PilotExpressionState face : ALL_EXPRESSIONS)
      avatars.get_pilot_mounted_fg_layer_texture(seat.mobile, seat.loadout, face);
  const Own<BattleArena> arena(
      Services{app, *game, *sound, avatars, *screens},
      setup,
      *maps.load_map("mapa_02"),
      MakeBotMinds(initialize_all_match_bots));
  app.stage.shows([&] { return Part(arena); });
  const Own<Loader> loader(app);
  loader->load(BattleArena::pictures(setup, *maps.load_map("mapa_02")));
  while (!loader->is_done) app.stage.advance(1 / 60.0);
  inside::Composer composer(inside::palette_of(app.stage));
  const auto show = [&] {
    composer.compose(inside::show(app.stage, 1 / 60.0), 1280, 720);
    for (inside::Sheet& sheet : composer.sheets.all()) sheet.fresh.clear();
    benchmark::DoNotOptimize(composer.corners.data());
  };
  arena->start();
  for (int i = 0; i < 60; ++i) show();
  std::vector<double> times;
  for (auto _ : state) {
    const auto begin = std::chrono::steady_clock::now();
    show();
    times.push_back(
        std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin).count());
  }
  std::ranges::sort(times);
  state.counters["99%_ms"] = times[times.size() * 99 / 100];
  state.counters["worst_ms"] = times.back();
}
BENCHMARK(battle_frame)->Unit(benchmark::kMicrosecond)->Iterations(3000);

// The glass alone, and what lies around the player's mobile: eight seats, and a weapon that burrows, whose
// angle and force change with each frame.
void hud_aiming(benchmark::State& state) {
  constexpr Seat OWN{0};
  Rehearsal rehearsal;
  const App app = rehearsal.app();
  MatchSetup setup = draw_match_setup("", MatchRuleMode::SCORE, 4, 3);
  setup.local_seat = OWN;
  setup.seats[OWN].is_bot = false;
  setup.seats[OWN].character_id = "toy_engineer";
  const Own<Match> match(setup, create_fallback_map(), initialize_all_match_bots);
  match->start();
  match->choose_weapon(OWN, WeaponType::SHOT2);
  const Own<BattleCamera> camera(app.stage, app.random, [] { return CameraTarget(); });
  const Own<BattleHud> hud(
      app.stage,
      *match,
      *camera,
      BattleHud::Around{.satellite = [] { return ""; }, .below_banners = [] { return 104; }});
  const Own<AimSight> sight(
      *match, hud->fire(), *camera, [&](Seat seat) { return std::optional(match->mobiles[seat]->place()); });
  app.stage.shows([&] { return part({}, camera, part(camera->world(), sight), hud); });
  const Own<Loader> loader(app);
  loader->load(BattleHud::pictures(setup));
  while (!loader->is_done) app.stage.advance(1 / 60.0);
  hud->toggle_fire_mode();
  app.stage.press(hud->places().fire.centre());
  app.stage.drag({140, 0});
  double way = 1;
  for (auto _ : state) {
    way = -way;
    app.stage.drag({3 * way, 0});
    match->turn_cannon(OWN, way);
    inside::show(app.stage, 1 / 60.0);
  }
}
BENCHMARK(hud_aiming)->Unit(benchmark::kMicrosecond);

}  // namespace
