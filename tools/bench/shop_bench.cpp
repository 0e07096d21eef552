/*
 * Measures the shop and the garage: the wait until avatars and icons are prepared, and the cost of
 * single frames while scrolling, painting or revealing an item. Opened holds a game with one
 * window on its stage. Its wait_for() starts a piece of work and shows frames until that reports
 * back, so the waiting benchmarks count real time, while the others time a frame or leave that to
 * report_overdraw().
 */
#include <benchmark/benchmark.h>

#include "app/orvalis.h"
#include "engine/rehearsal.h"
#include "engine/tree/show.h"
#include "overdraw.h"
#include "shop/avatar_shop_modal.h"
#include "shop/garage_modal.h"

namespace {

template <class Window>
struct Opened {
  // Each member needs those above it: the app comes from the rehearsal, the game from the app, the
  // window from the game's services.
  Rehearsal rehearsal;
  const App app = rehearsal.app();
  Own<Orvalis> game{app};
  std::optional<Own<Window>> window;

  // The stage's function points to this object, so it goes before the window does.
  ~Opened() { app.stage.shows({}); }
  void open(auto... more) {
    // The window has to exist first, since the stage's function dereferences it.
    window.emplace(game->services(), more...);
    app.stage.shows([this] { return Part(*window); });
  }
  void wait_for(inside::Later<bool> work) {
    // The callback shares the flag and sets it whatever the answer was: what counts is that the
    // work has ended.
    const auto done = std::make_shared<bool>(false);
    work.start([done](bool) { *done = true; });
    while (!*done) inside::show(app.stage, 1 / 60.0);
  }
};

// From the tap until an outfit that was never seen before stands on the stage.
void try_on(benchmark::State& state) {
  Opened<AvatarShopModal> shop;
  shop.open("main_menu");
  shop.rehearsal.play(1);
  PilotAvatarComposer& avatars = shop.game->services().avatars;
  const auto items = Cosmetics::get_items_by_slot(AvatarSlot::BACK);
  size_t next = 0;
  for (auto _ : state) {
    AvatarLoadout outfit;
    // Leaves out the first item and goes round the rest: of four items it takes 1, 2, 3, then 1
    // again. It needs at least two.
    outfit.wear(items[1 + next++ % (items.size() - 1)]);
    shop.wait_for(avatars.prepare(
        {{"toy_soldier", outfit, PilotAvatarComposer::SHOP_STAGE},
         {"toy_soldier", outfit, PilotAvatarComposer::MENU}}));
  }
}
BENCHMARK(try_on)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(20);

// Until all cards of the first tab have their pictures.
void shop_opened(benchmark::State& state) {
  for (auto _ : state) {
    state.PauseTiming();
    // Each iteration gets its own game, made while the timer stands still.
    const auto shop = std::make_unique<Opened<AvatarShopModal>>();
    const auto items = Cosmetics::get_items_by_slot(AvatarSlot::HEAD);
    state.ResumeTiming();
    shop->open("main_menu");
    shop->wait_for(shop->game->services().avatars.prepare_icons({items.begin(), items.end()}));
  }
}
BENCHMARK(shop_opened)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(5);

// Until all ten mobiles stand in the dock.
void garage_opened(benchmark::State& state) {
  for (auto _ : state) {
    state.PauseTiming();
    const auto garage = std::make_unique<Opened<GarageModal>>();
    std::vector<PilotAvatarComposer::Seat> all;
    for (const MobileId it : MobileId::all()) all.push_back({it, {}});
    state.ResumeTiming();
    garage->open();
    garage->wait_for(garage->game->services().avatars.prepare(all));
  }
}
BENCHMARK(garage_opened)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(5);

// A finger moves the cards up and down: a frame, up to what is handed to the canvas.
void shop_scrolled(benchmark::State& state) {
  Opened<AvatarShopModal> shop;
  shop.open("main_menu");
  shop.rehearsal.play(2);
  shop.app.stage.press(Vec(900, 500));
  int frames = 0;
  for (auto _ : state) {
    // The finger pressed above is never lifted, so each drag carries on from the last. The
    // direction changes every hundred frames.
    shop.app.stage.drag({0, ++frames / 100 % 2 ? 8 : -8});
    inside::show(shop.app.stage, 1 / 60.0);
  }
}
BENCHMARK(shop_scrolled)->Unit(benchmark::kMillisecond);

void shop_painted(benchmark::State& state) {
  Rehearsal rehearsal;
  const App app = rehearsal.app();
  const Own<Orvalis> game(app);
  app.stage.shows([&] { return Part(game); });
  rehearsal.play(4);
  // Goes through the menu's own button, so the frame that is painted has the shop as a player
  // reaches it.
  app.stage.press("LOJA DE SKINS"), app.stage.release();
  rehearsal.play(2);
  report_overdraw(state, app.stage);
  // The function holds the local game by reference, so the stage must drop it before the game is
  // destroyed.
  app.stage.shows({});
}
BENCHMARK(shop_painted)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(50);

void reveal_legendary(benchmark::State& state) {  // a frame, up to what is handed to the canvas
  Opened<SkinPurchaseSpotlightStage> reveal;
  reveal.open(AvatarItemId("back_phoenix_fire"));
  // The loop goes on from half a second into the reveal, and each iteration moves it by a
  // sixtieth.
  reveal.rehearsal.play(0.5);
  for (auto _ : state) inside::show(reveal.app.stage, 1 / 60.0);
}
BENCHMARK(reveal_legendary)->Unit(benchmark::kMillisecond);

}  // namespace
