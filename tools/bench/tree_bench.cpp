/*
 * Builds a board of 300 rows and times one frame of it in three states: at rest, redrawn without
 * new words, and redrawn with a hundred new texts. The benchmark sets the board's fields before
 * the first frame and raises its frame count before each timed one.
 */
#include <benchmark/benchmark.h>

#include "engine/tree/show.h"

// What a frame costs with 1,500 parts, of which 300 are texts, up to what is handed to the canvas.
namespace {

class Board : public Widget {
 public:
  int changing = 0;  // so many texts say something new in each frame
  bool moving = false;
  int frames = 0;

 private:
  Part picture() override {
    // The time itself is thrown away; this call is all that sets the busy board apart from the
    // still one.
    if (moving) now();
    return part({.lay = COLUMN}, each(300, [this](int i) { return row(i); }));
  }
  Part row(int i) {
    // With changing at 100, row 3 says 8 in frame 5, while row 200 says 200 in every frame.
    const int seen = i < changing ? frames : 0;
    return part(
        Box{.fill = {0x2563eb, 0x1e3a8a}, .corners = 6},
        {.least = {600, 20}, .lay = ROW, .gap = 4},
        on_tap([this, i] { changing = i; }),
        part(Box{.fill = 0xfcd34d, .corners = 10}, {.least = 20}),
        part(
            Text{.text = format_text("Piloto número {}", seen + i), .size = 12, .outline = 3},
            {.least = {200, 20}}),
        part(Box{.fill = BLACK}, {.least = {100, 18}, .share = 1}),
        part(Box{.fill = 0x34d399}, {.least = {60, 18}}));
  }
};

void measure(benchmark::State& state, bool moving, int changing) {
  Stage stage;
  Own<Board> board;
  stage.shows([&] { return part({}, board); });
  board->moving = moving;
  board->changing = changing;
  // Ten frames run first, so the cost of building the tree is not counted.
  for (int i = 0; i < 10; ++i) inside::show(stage, 1 / 60.0);
  for (auto _ : state) {
    ++board->frames;
    inside::show(stage, 1 / 60.0);
  }
}

BENCHMARK_CAPTURE(measure, screen_still, false, 0)->Name("screen_still")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(measure, screen_busy, true, 0)->Name("screen_busy")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(measure, screen_changing, true, 100)
    ->Name("screen_changing")
    ->Unit(benchmark::kMillisecond);

}  // namespace
