#include <benchmark/benchmark.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>

namespace {

// Signed in, on a server that never answers.
std::string sign_in(const std::filesystem::path& folder) {
  std::filesystem::create_directories(folder / "Orvalis");
  std::ofstream(folder / "Orvalis/cloud_auth.cfg")
      << "[auth]\ndisplay_name=\"Ana\"\nemail=\"ana@x.com\"\nauth_token=\"secret\"\nremember_me_30d=true\n"
         "session_expires_unix=99999999999\nhas_registered_account=true\n";
  return "ORVALIS_API_URL=http://10.255.255.1:1/api/v1 ";
}

// From the program's start to the picture on the glass, with a player who has a save.
void first_frame(benchmark::State& state) {
  const bool has_session = state.range(0);
  const auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "orvalis";
  const auto folder =
      std::filesystem::temp_directory_path() / (has_session ? "orvalis_bench_session" : "orvalis_bench");
  const std::string start = (has_session ? sign_in(folder) : "") +
                            "SDL_VIDEODRIVER=offscreen XDG_DATA_HOME=" + folder.string() + " " +
                            program.string() + " --first-picture >/dev/null 2>&1";
  for (auto _ : state)
    if (std::system(start.c_str()) != 0) return state.SkipWithError("The game doesn't start.");
}
BENCHMARK(first_frame)->ArgName("session")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
