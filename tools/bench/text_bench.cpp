/*
 * Measures the typesetter on a hundred texts that change, on a hundred that stay the same, and on
 * the drawing of a single glyph. All of them use one typesetter, so whatever it keeps from one
 * benchmark is still there for the next.
 */
#include <benchmark/benchmark.h>

#include "engine/core/files.h"
#include "engine/text/typesetter.h"

namespace {

// Built on the first call and kept until the program ends. RESOURCES stands first because the
// typesetter is made from it, and statics are destroyed in reverse order.
inside::Typesetter& type() {
  static const auto RESOURCES = resources_of_the_game();
  static inside::Typesetter type(*RESOURCES);
  return type;
}

std::string twenty_letters(Random& random) {
  std::string text;
  // Places 6 and 13 are spaces, which gives three words of six letters.
  for (int i = 0; i < 20; ++i) text += i % 7 == 6 ? ' ' : char('a' + random.pick(26));
  return text;
}

// A hundred texts that differ in each frame are shaped, wrapped and placed.
void texts_changing(benchmark::State& state) {
  Random random(1);
  std::vector<Text> texts(100, Text{.lines = 3});
  for (auto _ : state) {
    state.PauseTiming();
    // The new letters are written off the clock.
    for (Text& text : texts) text.text = twenty_letters(random);
    state.ResumeTiming();
    for (const Text& text : texts) benchmark::DoNotOptimize(type().set(text, 80));
  }
}
BENCHMARK(texts_changing)->Unit(benchmark::kMillisecond);

void texts_asked_again(benchmark::State& state) {
  Random random(1);
  std::vector<Text> texts(100, Text{.lines = 3});
  for (Text& text : texts) text.text = twenty_letters(random);
  for (auto _ : state)
    for (const Text& text : texts) benchmark::DoNotOptimize(type().set(text, 80));
}
BENCHMARK(texts_asked_again)->Unit(benchmark::kMillisecond);

void glyph_drawn(benchmark::State& state, const char* letter, float pixels, float outline) {
  const inside::Glyph glyph = type().set(Text{.text = letter}, 0)->glyphs[0];
  for (auto _ : state) benchmark::DoNotOptimize(type().draw(glyph, pixels, 0.5, outline, 0.25));
}
BENCHMARK_CAPTURE(glyph_drawn, small, "a", 16, 0)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(glyph_drawn, large_outlined, "a", 42, 5)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(glyph_drawn, emoji, "🔥", 20, 0)->Unit(benchmark::kMicrosecond);

}  // namespace
