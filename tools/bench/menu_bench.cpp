/*
 * Measures single frames of the main menu and of a scrolled list of rooms, with a rehearsal in
 * place of a real device and network. Each benchmark first plays a few seconds, so that the start
 * of the game stays out of the numbers. Two of them then time show() for a sixtieth of a second
 * per iteration, while the painted one leaves its loop to report_overdraw().
 */
#include <benchmark/benchmark.h>

#include "app/orvalis.h"
#include "engine/net/scripted_net.h"
#include "engine/rehearsal.h"
#include "engine/tree/show.h"
#include "menu/rooms_browser.h"
#include "overdraw.h"

// What a frame costs in the menu, up to what is handed to the canvas.
namespace {

void menu_alive(benchmark::State& state) {
  Rehearsal rehearsal;
  Stage& stage = rehearsal.app().stage;
  // The stage's function shares the ownership, so the game lives for as long as the stage can
  // still ask for it.
  const auto game = std::make_shared<Own<Orvalis>>(rehearsal.app());
  stage.shows([game] { return Part(*game); });
  rehearsal.play(2);
  for (auto _ : state) inside::show(stage, 1 / 60.0);
}
BENCHMARK(menu_alive)->Unit(benchmark::kMillisecond);

void menu_painted(benchmark::State& state) {
  Rehearsal rehearsal;
  Stage& stage = rehearsal.app().stage;
  const auto game = std::make_shared<Own<Orvalis>>(rehearsal.app());
  stage.shows([game] { return Part(*game); });
  rehearsal.play(4);
  report_overdraw(state, stage);
}
// Manual time, because report_overdraw() sets the time of each iteration itself.
BENCHMARK(menu_painted)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(50);

// A finger moves a list of fifty rooms up and down.
void rooms_scrolled(benchmark::State& state) {
  Rehearsal rehearsal;
  const App app = rehearsal.app();
  // The address and the answer are both in place before the game is made.
  static_cast<ScriptedDevice&>(app.device).settings = {{"ORVALIS_API_URL", "https://salas.example/api/v1"}};
  std::vector<Record> rooms;
  for (int i = 1; i <= 50; ++i)
    rooms.push_back(Record().set("room_number", i).set("name", format_text("Duelo {}", i)));
  static_cast<ScriptedNet&>(app.net).answer(
      "https://salas.example", {Reply::ARRIVED, 200, Record().set("rooms", rooms).written()});

  const auto game = std::make_shared<Own<Orvalis>>(app);
  const auto maps = std::make_shared<MapLoader>(app.resources);
  const auto entry = std::make_shared<Own<RoomEntry>>((*game)->services(), *maps);
  const auto browser = std::make_shared<Own<RoomsBrowser>>((*game)->services(), **entry);
  // The browser was built on the entry, and the entry on the maps, so the function keeps them all.
  app.stage.shows([game, maps, entry, browser] { return Part(*browser); });
  rehearsal.play(3);
  app.stage.press(Vec(400, 400));
  int frames = 0;
  for (auto _ : state) {
    // The finger stays down. Frames 1 to 99 drag by -8, 100 to 199 by 8, 200 to 299 by -8 again.
    app.stage.drag({0, ++frames / 100 % 2 ? 8 : -8});
    inside::show(app.stage, 1 / 60.0);
  }
}
BENCHMARK(rooms_scrolled)->Unit(benchmark::kMillisecond);

}  // namespace
