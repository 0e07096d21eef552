#include <benchmark/benchmark.h>

#include <chrono>

#include "app/orvalis.h"
#include "engine/canvas/composer.h"
#include "engine/rehearsal.h"
#include "engine/tree/show.h"

namespace {

// The film, or the game from its start. A frame is all but its pixels.
struct Cinema {
  Rehearsal rehearsal;
  const App app = rehearsal.app();
  Own<Orvalis> orvalis{app};
  MapLoader maps{app.resources};
  Maybe<IntroFilm> film;
  inside::Composer composer{inside::palette_of(app.stage)};

  void load() {
    film.make(orvalis->services(), maps);
    app.stage.shows([this] { return Part(film); });
    while (!film.get()->is_loaded()) app.stage.advance(1e-3);
  }
  double frame() {  // in ms
    const auto began = std::chrono::steady_clock::now();
    composer.compose(inside::show(app.stage, TICK), 1280, 720);
    const std::chrono::duration<double, std::milli> took = std::chrono::steady_clock::now() - began;
    for (inside::Sheet& sheet : composer.sheets.all()) sheet.fresh.clear();
    return took.count();
  }
};

void film_loaded(benchmark::State& state) {
  for (auto _ : state) {
    state.PauseTiming();
    auto cinema = std::make_unique<Cinema>();
    state.ResumeTiming();
    cinema->load();
    state.PauseTiming();
    cinema.reset();
    state.ResumeTiming();
  }
}
BENCHMARK(film_loaded)->Unit(benchmark::kMillisecond)->UseRealTime();

void film(benchmark::State& state) {
  double longest = 0;
  for (auto _ : state) {
    state.PauseTiming();
    auto cinema = std::make_unique<Cinema>();
    cinema->load();
    cinema->film.get()->start();
    state.ResumeTiming();
    for (Seconds at = 0; at < IntroFilm::LENGTH; at += TICK) longest = std::max(longest, cinema->frame());
    state.PauseTiming();
    cinema.reset();
    state.ResumeTiming();
  }
  const double frames = IntroFilm::LENGTH / TICK * double(state.iterations());
  state.counters["frame"] =
      benchmark::Counter(frames, benchmark::Counter::kIsRate | benchmark::Counter::kInvert);
  state.counters["longest_ms"] = longest;
}
BENCHMARK(film)->Unit(benchmark::kMillisecond)->Iterations(3);

// From "AVANÇAR" until all of the menu is there.
void film_skipped(benchmark::State& state) {
  for (auto _ : state) {
    state.PauseTiming();
    auto cinema = std::make_unique<Cinema>();
    Stage& stage = cinema->app.stage;
    cinema->orvalis->begin();
    stage.shows([&] { return Part(cinema->orvalis); });
    while (!stage.sees("AVANÇAR")) cinema->rehearsal.play(TICK);
    for (int i = 0; i < 60; ++i) cinema->frame();
    state.ResumeTiming();
    stage.press("AVANÇAR"), stage.release();
    for (int frames = 0; frames < 2; ++frames) cinema->frame();
    if (!stage.sees("JOGAR")) state.SkipWithError("The menu isn't there.");
    state.PauseTiming();
    cinema.reset();
    state.ResumeTiming();
  }
}
BENCHMARK(film_skipped)->Unit(benchmark::kMillisecond)->Iterations(3);

}  // namespace
