/*
 * Plays a signed-in session from the start of the game into a battle of eight and reports the
 * megabytes it holds, first in battle and then in the background. Evening owns the whole session,
 * and pass() is what moves it: each tick plays the rehearsal, composes what the stage shows and
 * drops the pixels. wait_for() and fight() call pass() until the state they need is reached, so
 * the benchmark has to go through menu, battle and hiding in that order.
 */
#include <malloc.h>

#include "app/orvalis.h"
#include "engine/canvas/composer.h"
#include "engine/rehearsal.h"
#include "engine/tree/show.h"
#include "own_time.h"

namespace {

constexpr double MB = 1e6;

// The game of a signed-in player, from its start. Textures are only counted, not made: a driver's own memory
// would mix with the game's.
class Evening {
 public:
  Evening() {
    // Written before the game is made, so the account is already there when the game starts.
    _app.player_files.write(
        "cloud_auth.cfg",
        "[auth]\ndisplay_name=\"Ana\"\nemail=\"ana@x.com\"\nauth_token=\"secret\"\nremember_me_30d=true\n"
        "session_expires_unix=99999999999\nhas_registered_account=true\n");
    _game.make(_app);
    _game.get()->begin();
    _app.stage.shows([this] { return Part(_game); });
  }
  // The stage's function holds this object's address, so it's taken away before the members go.
  ~Evening() { _app.stage.shows({}); }

  void pass(Seconds time) {
    for (; time > 0; time -= TICK) {
      _rehearsal.play(TICK);
      _composer.compose(inside::show_now(_app.stage), 1280, 720);
      // Width and height stay as they are, and textures() needs nothing else.
      for (inside::Sheet& sheet : _composer.sheets.all()) sheet.fresh.clear(), sheet.image = nullptr;
    }
  }
  void wait_for(const char* text) {
    while (!_app.stage.sees(text)) pass(0.5);
  }
  void fight() {  // among eight who all look different
    const ShopServices services = _game.get()->services();
    NextMatch& next = services.game.next_match;
    next.match_team_size = TEAM_SEATS;
    for (const Seat seat : ALL_SEATS) {
      next.seats[seat].character_id = MobileId::all()[size_t(seat)];
      next.seats[seat].avatar_loadout =
          Cosmetics::get_bot_loadout_for_slot(number_of(seat), Ranks::MAX_LEVEL);
    }
    services.screens.change_scene_smooth(Scene::BATTLE_ARENA);
    while (!_game.get()->battle()) pass(0.5);
  }
  void hide() {
    _app.device.background(true);
    inside::palette_of(_app.stage).pictures.forget_pixels();
  }

  static double heap() {
    const auto now = mallinfo2();
    return double(now.uordblks + now.hblkhd) / MB;
  }
  double textures() {
    double all = 4.0 * inside::Sheets::ACROSS * inside::Sheets::DOWN;
    // The shared sheets are counted above as one block. Each later one costs four bytes a pixel
    // and a third more: 1024 by 1024 gives 4.19 MB, then 5.59 MB.
    for (const inside::Sheet& sheet : std::span(_composer.sheets.all()).subspan(inside::SHARED_SHEETS))
      all += 4.0 * sheet.width * sheet.height * 4 / 3;  // with its smaller copies
    return all / MB;
  }

 private:
  // The order matters: the app comes from the rehearsal, and the game and the composer need the
  // app.
  Rehearsal _rehearsal;
  const App _app = _rehearsal.app();
  Maybe<Orvalis> _game;
  inside::Composer _composer{inside::palette_of(_app.stage)};
};

// What a battle of eight holds, after the film and the menu.
void battle_memory(benchmark::State& state) {
  for (auto _ : state) {
    Evening evening;
    evening.wait_for("JOGAR");
    evening.pass(5);
    evening.fight();
    evening.pass(10);
    state.counters["heap_MB"] = evening.heap();
    state.counters["textures_MB"] = evening.textures();
    evening.hide();
    state.counters["hidden_MB"] = evening.heap() + evening.textures();
  }
}
BENCHMARK(battle_memory)->Unit(benchmark::kSecond)->Iterations(1);

}  // namespace
