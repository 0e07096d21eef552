/*
 * Measures a battle at several depths, from the show of a frame through its finished triangles to
 * a picture with pixels. Battle sets up bots on a map, loads what they need and then lets a case
 * show, draw or merely pass frames, all on the one stage of its rehearsal. PlayersBattle puts the
 * whole screen of a human player on the stage instead. The last case holds just the HUD, the
 * camera and the aim line.
 */
#include <cstdlib>

#include <benchmark/benchmark.h>

#include "ai/bot_tactical_brain.h"
#include "app/orvalis.h"
#include "battle/battle_screen.h"
#include "battle/setup/rules/battle_map.h"
#include "engine/canvas/composer.h"
#include "engine/core/system/system.h"
#include "engine/rehearsal.h"
#include "engine/tree/show.h"
#include "overdraw.h"
#include "own_time.h"

namespace {

// Runs both loads in one task, the pictures before the pilots. is_done turns true only after the
// second, and the task moves on with the stage, so the caller has to advance the stage until then.
struct Loader : Living {
  App app;
  PilotAvatarComposer& avatars;
  bool is_done = false;
  Loader(App app, PilotAvatarComposer& avatars) : Living(app.stage), app(app), avatars(avatars) {}
  Task load(std::vector<std::string> pictures, std::vector<PilotAvatarComposer::Seat> pilots = {}) {
    co_await app.load(pictures);
    co_await avatars.prepare(pilots);
    is_done = true;
  }
};

struct RunningClock : ScriptedDevice {  // bots think for as long in a frame as on a phone
  Seconds stopwatch() const override { return system::stopwatch(); }
};

// A battle of eight bots as a screen shows it.
class Battle {
 public:
  explicit Battle(const char* map_id, MobileId first = "toy_soldier") {
    MapLoader maps(_app.resources);
    MatchSetup setup = draw_match_setup(map_id, MatchRuleMode::SCORE, 4, 3);
    setup.seats[Seat{0}].character_id = first;
    const MapData& map = *maps.load_map(map_id);
    const Own<Loader> loader(_app, _avatars);
    loader->load(BattleArena::pictures(setup, map), BattleArena::pilots(setup));
    while (!loader->is_done) _app.stage.advance(1 / 60.0);
    // Made only now, when the loader has fetched the pictures and pilots of this same setup;
    // otherwise the first frames would measure loading too.
    _arena.make(
        Services{_app, *_game, *_sound, _avatars, *_screens},
        setup,
        map,
        MakeBotMinds(initialize_all_match_bots));
    _app.stage.shows([this] { return part({}, _arena); });
    _arena.get()->start();
    // One second of battle passes without being composed.
    for (int i = 0; i < 60; ++i) pass();
  }

  Match& match() { return _arena.get()->match(); }
  void show() {  // a frame, up to its finished triangles
    _composer.compose(inside::show(_app.stage, 1 / 60.0), 1280, 720);
    // No canvas takes over the sheets here, so what they note as fresh is dropped by hand and
    // doesn't pile up from frame to frame.
    for (inside::Sheet& sheet : _composer.sheets.all()) sheet.fresh.clear();
    benchmark::DoNotOptimize(_composer.corners.data());
  }
  void pass() { _app.stage.advance(1 / 60.0); }
  void draw() {
    // _app borrows its stage from the rehearsal, so the picture below shows the very stage that is
    // advanced here.
    pass();
    benchmark::DoNotOptimize(_rehearsal.picture());
  }
  void fire_special() {  // from the first seat, steeply
    const VehicleBase& shooter = *match().mobiles[Seat{0}];
    // The shot is spawned directly, without choosing a weapon or charging. Y grows downwards, so
    // the muzzle lies 60 above the mobile.
    match().overrule().shots.spawn_single_projectile(
        {.mobile = shooter.mobile(),
         .weapon = WeaponType::SS,
         .muzzle = shooter.place() + Vec(0, -60),
         .angle = -80,
         .force = 500});
  }

 private:
  // The order of these members matters: each is built from ones above it, and they go in reverse,
  // so the rehearsal with its stage outlives all that uses it.
  Rehearsal _rehearsal;
  RunningClock _device;
  const App _base = _rehearsal.app();
  // The rehearsal's app with one part exchanged: the device, whose stopwatch really runs.
  const App _app = {
      _base.stage, _base.random, _base.player_files, _base.resources, _base.sounds, _base.net, _device};
  Own<GlobalGame> _game{GlobalGame::Surroundings{_app.stage, _app.player_files, _app.device, _app.random}};
  Own<SoundManager> _sound{_app, *_game};
  PilotAvatarComposer _avatars{_app.resources};
  Own<Screens> _screens{nullptr, nullptr};
  Maybe<BattleArena> _arena;
  inside::Composer _composer{inside::palette_of(_app.stage)};
};

// All of a frame, rules and finished triangles included, over the first turns.
void battle_frame(benchmark::State& state) {
  Battle battle("mapa_02");
  battle.show();  // all is painted for the first time
  std::vector<double> times;
  for (auto _ : state) times.push_back(milliseconds([&] { battle.show(); }));
  report_frame_times(state, std::move(times));
}
// The fixed count makes each run cover the same span of battle: 3,000 frames of 1/60 s are 50
// seconds.
BENCHMARK(battle_frame)->Unit(benchmark::kMicrosecond)->Iterations(3000);

// The same while the five shots of "Palma Celestial" fly and burst.
void salvo(benchmark::State& state) {
  constexpr int EVERY = 180;  // frames
  Battle battle("mapa_02", "energy_monk");
  battle.show();
  std::vector<double> times;
  int frame = 0;
  for (auto _ : state) {
    // Fires at frames 0, 180, 360 and so on to 2,880, which makes 17 salvos, one every three
    // seconds. It stands outside the measured call, so the frame times hold the flight and the
    // bursts but not the spawning.
    if (frame++ % EVERY == 0) battle.fire_special();
    times.push_back(milliseconds([&] { battle.show(); }));
  }
  report_frame_times(state, std::move(times));
}
BENCHMARK(salvo)->Unit(benchmark::kMicrosecond)->Iterations(3000);

// With its pixels, in software and on one thread. What counts is how much longer the half second after a
// special shot's blast takes than the quiet before it.
void battle_drawn(benchmark::State& state) {
  // Mesa's software renderer reads this when it starts, and 0 means no worker threads. So it has
  // to be set before the battle begins to draw.
  setenv("LP_NUM_THREADS", "0", 1);
  Battle battle("mapa_02", "light_dancer");
  for (int i = 0; i < 5; ++i) battle.draw();
  double quiet = 0, blast = 0;
  for (auto _ : state) {
    for (int i = 0; i < 30; ++i) quiet += milliseconds([&] { battle.draw(); });
    battle.fire_special();
    // Lets the shot fly undrawn until it has burst, for 600 frames or ten seconds at most, so that
    // a shot that stays in the air can't hang the run.
    for (int i = 0; i < 600 && battle.match().shots.in_flight() > 0; ++i) battle.pass();
    for (int i = 0; i < 30; ++i) blast += milliseconds([&] { battle.draw(); });
    // Two seconds for the blast to settle, or its remains would count as the next round's quiet.
    for (int i = 0; i < 120; ++i) battle.pass();
  }
  // Per frame: each iteration adds 30 drawn frames to either sum.
  state.counters["quiet_ms"] = quiet / 30 / double(state.iterations());
  state.counters["blast_ms"] = blast / 30 / double(state.iterations());
  state.counters["blast_by_quiet"] = blast / quiet;
}
BENCHMARK(battle_drawn)->Unit(benchmark::kMillisecond)->Iterations(4);

// The same battle with all that its player sees and touches.
struct PlayersBattle {
  Rehearsal rehearsal;
  const App app = rehearsal.app();
  const Own<Orvalis> game{app};
  MapLoader maps{app.resources};
  // setup() is static because it is called here, while the object is still being built.
  const Own<BattleScreen> screen{game->services(), setup(), *maps.load_map("mapa_02")};

  PlayersBattle() {
    app.stage.shows([this] { return part({}, screen); });
    rehearsal.play(4);
  }
  // The stage belongs to the rehearsal and outlives the screen, so it has to let go of the screen
  // first.
  ~PlayersBattle() { app.stage.shows({}); }
  static MatchSetup setup() {
    MatchSetup setup = draw_match_setup("mapa_02", MatchRuleMode::SCORE, TEAM_SEATS, 3);
    setup.local_seat = Seat{0};
    setup.seats[Seat{0}].is_bot = false;
    return setup;
  }
};

// Stops at what the stage shows: unlike battle_frame, it doesn't compose triangles.
void battle_screen_frame(benchmark::State& state) {
  PlayersBattle battle;
  std::vector<double> times;
  for (auto _ : state)
    times.push_back(
        milliseconds([&] { benchmark::DoNotOptimize(inside::show(battle.app.stage, 1 / 60.0)); }));
  report_frame_times(state, std::move(times));
}
BENCHMARK(battle_screen_frame)->Unit(benchmark::kMicrosecond)->Iterations(600);

void battle_painted(benchmark::State& state) {
  const PlayersBattle battle;
  report_overdraw(state, battle.app.stage);
}
BENCHMARK(battle_painted)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(50);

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
  // Takes the fire control from the HUD, so the HUD has to be made first.
  const Own<AimSight> sight(
      *match, hud->fire(), *camera, [&](Seat seat) { return std::optional(match->mobiles[seat]->place()); });
  app.stage.shows([&] { return part({}, camera, part(camera->world(), sight), hud); });
  PilotAvatarComposer avatars(app.resources);
  const Own<Loader> loader(app, avatars);
  loader->load(BattleHud::pictures(setup));
  while (!loader->is_done) app.stage.advance(1 / 60.0);
  hud->toggle_fire_mode();
  // The finger goes down here and is never lifted, so each drag in the loop continues the same
  // touch.
  app.stage.press(hud->places().fire.centre());
  app.stage.drag({140, 0});
  double way = 1;
  for (auto _ : state) {
    // The direction flips each frame: the finger moves 3 to the left, then 3 to the right, and the
    // cannon turns along. Each frame thus differs from the last, yet the aim doesn't wander off
    // however many iterations run.
    way = -way;
    app.stage.drag({3 * way, 0});
    match->turn_cannon(OWN, way);
    inside::show(app.stage, 1 / 60.0);
  }
}
BENCHMARK(hud_aiming)->Unit(benchmark::kMicrosecond);

}  // namespace
