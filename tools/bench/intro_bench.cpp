/*
 * Measures the opening film: how long it loads, what its frames take, and how soon the sign-in
 * follows when a player skips it. Cinema holds a whole game on a rehearsal's stage and composes
 * frames by hand. Two cases put the film alone on that stage through load(), the third begins the
 * game itself.
 */
#include "app/orvalis.h"
#include "engine/canvas/composer.h"
#include "engine/rehearsal.h"
#include "engine/tree/show.h"
#include "own_time.h"

namespace {

// The film alone, or the game from its start. Frames are composed, but not drawn.
struct Cinema {
  Rehearsal rehearsal;
  const App app = rehearsal.app();
  Own<Orvalis> orvalis{app};
  MapLoader maps{app.resources};
  Maybe<IntroFilm> film;
  inside::Composer composer{inside::palette_of(app.stage)};

  ~Cinema() { app.stage.shows({}); }
  void load() {
    film.make(orvalis->services(), maps);
    // Shown before it is loaded, because the loading needs frames to pass.
    app.stage.shows([this] { return Part(film); });
    while (!film.get()->is_loaded()) frame();
  }
  void frame() {
    composer.compose(inside::show(app.stage, TICK), 1280, 720);
    for (inside::Sheet& sheet : composer.sheets.all()) sheet.fresh.clear();
  }
};

void film_loaded(benchmark::State& state) {
  for (auto _ : state) {
    state.PauseTiming();
    const auto cinema = std::make_unique<Cinema>();
    state.ResumeTiming();
    cinema->load();
  }
}
BENCHMARK(film_loaded)->Unit(benchmark::kMillisecond)->UseRealTime();

void film(benchmark::State& state) {
  Cinema cinema;
  cinema.load();
  cinema.film.get()->start();
  std::vector<double> times;
  for (auto _ : state) times.push_back(milliseconds([&] { cinema.frame(); }));
  report_frame_times(state, std::move(times));
}
// As many frames as the film is long, so that it runs through once.
BENCHMARK(film)->Unit(benchmark::kMicrosecond)->Iterations(int(IntroFilm::LENGTH / TICK));

// From "AVANÇAR" until all of the sign-in is there.
void film_skipped(benchmark::State& state) {
  Cinema cinema;
  Stage& stage = cinema.app.stage;
  cinema.orvalis->begin();
  stage.shows([&] { return Part(cinema.orvalis); });
  while (!stage.sees("AVANÇAR")) cinema.rehearsal.play(TICK);
  // Sixty more frames pass before the press, outside the timing.
  for (int i = 0; i < 60; ++i) cinema.frame();
  for (auto _ : state) {
    stage.press("AVANÇAR"), stage.release();
    while (!stage.sees("ENTRAR NO JOGO")) cinema.frame();
    cinema.frame();
  }
}
// Once only, since a game can skip its film a single time.
BENCHMARK(film_skipped)->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace
