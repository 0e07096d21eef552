/*
 * Measures the lobby room: opening it, a frame of it once all have come, how much it paints over
 * itself, and getting a pilot ready in each mobile. OpenLobby holds the game, with its roster
 * filled at once; open() then puts the screen on the stage, and wait_for() steps that stage until
 * the given pilots are prepared.
 */
#include <benchmark/benchmark.h>

#include "app/orvalis.h"
#include "engine/rehearsal.h"
#include "lobby/lobby_room_screen.h"
#include "overdraw.h"

namespace {

// A full room of strangers.
struct OpenLobby {
  Rehearsal rehearsal;
  const App app = rehearsal.app();
  MapLoader maps{app.resources};
  Own<Orvalis> game{app};
  std::optional<Own<LobbyRoomScreen>> screen;

  OpenLobby() { game->services().game.setup_lobby_roster(TEAM_SEATS, true); }
  // The stage outlives the screen, so it has to let go of it first.
  ~OpenLobby() { app.stage.shows({}); }
  void open() {
    screen.emplace(game->services(), maps);
    app.stage.shows([this] { return Part(*screen); });
  }
  void wait_for(std::vector<PilotAvatarComposer::Seat> pilots) {
    // Shared with the callback, which thus holds a flag that stays valid however late it is
    // called.
    const auto done = std::make_shared<bool>(false);
    game->services().avatars.prepare(std::move(pilots)).start([done](bool) { *done = true; });
    while (!*done) app.stage.advance(1 / 60.0);
  }
};

// Until all eight sit in their mobiles.
void lobby_opened(benchmark::State& state) {
  for (auto _ : state) {
    state.PauseTiming();
    const auto lobby = std::make_unique<OpenLobby>();
    std::vector<PilotAvatarComposer::Seat> pilots;
    // Gathered outside the timing, from the roster that the screen shows too.
    for (const RosterEntry& it : lobby->game->services().game.next_match.seats)
      pilots.push_back({it.character_id, it.avatar_loadout});
    state.ResumeTiming();
    lobby->open();
    lobby->wait_for(pilots);
  }
}
BENCHMARK(lobby_opened)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(5);

// A frame, without drawing it.
void lobby_alive(benchmark::State& state) {
  OpenLobby lobby;
  lobby.open();
  // These are 30 seconds of lobby.
  for (int frame = 0; frame < 1800; ++frame) lobby.app.stage.advance(1 / 60.0);  // until all have come
  for (auto _ : state) lobby.app.stage.advance(1 / 60.0);
}
BENCHMARK(lobby_alive)->Unit(benchmark::kMicrosecond);

void lobby_painted(benchmark::State& state) {
  OpenLobby lobby;
  lobby.open();
  lobby.rehearsal.play(30);
  report_overdraw(state, lobby.app.stage);
}
BENCHMARK(lobby_painted)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(50);

// Until all ten mobiles hold the pilot.
void picker_opened(benchmark::State& state) {
  for (auto _ : state) {
    state.PauseTiming();
    const auto lobby = std::make_unique<OpenLobby>();
    std::vector<PilotAvatarComposer::Seat> pilots;
    // Each mobile with an empty loadout. No screen is opened here: the time is that of the
    // preparing alone.
    for (const MobileId it : MobileId::all()) pilots.push_back({it, {}});
    state.ResumeTiming();
    lobby->wait_for(pilots);
  }
}
BENCHMARK(picker_opened)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(5);

}  // namespace
