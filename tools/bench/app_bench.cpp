#include <benchmark/benchmark.h>

#include <cstdlib>
#include <filesystem>

namespace {

// From the program's start to the picture on the glass, with a player who has a save.
void first_frame(benchmark::State& state) {
  const auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "orvalis";
  const auto folder = std::filesystem::temp_directory_path() / "orvalis_bench";
  const std::string start = "SDL_VIDEODRIVER=offscreen XDG_DATA_HOME=" + folder.string() + " " +
                            program.string() + " --first-picture >/dev/null 2>&1";
  for (auto _ : state)
    if (std::system(start.c_str()) != 0) return state.SkipWithError("The game doesn't start.");
}
BENCHMARK(first_frame)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
