/*
 * Turns the options into one Trouble, plays a row of numbered matches with it, and reports where
 * phones saw different things. Everything that differs between matches comes from the number:
 * island, mode, team size and how many people play. Each gets a FlakyRoom of its own, which is
 * played to its end before its figures and its fault are read. Figures add up over all matches.
 */
#include <CLI/CLI.hpp>
#include <cstdio>

#include "online/flaky_room.h"

int main(int count, char** words) {
  Trouble trouble;
  int seed = 1, matches = 24;
  CLI::App program(
      "Plays matches on lines that break, and compares what the phones see as each turn begins.\n"
      "A hard night: --matches 1000 --cuts 0.02 --kills 0.4 --leaves 0.0005 --sleeps 0.05 --falls 0.02");
  program.add_option("--matches", matches, "how many")->check(CLI::Range(1, 1'000'000));
  program.add_option("--seed", seed, "the first one's, by which each can be played alone")
      ->check(CLI::Range(1, 1'000'000'000));
  const CLI::Range share(0.0, 1.0);
  program.add_option("--cuts", trouble.cuts, "how often a second a line breaks")->check(share);
  program.add_option("--kills", trouble.kills, "in which share of the longer cuts the game ends, too")
      ->check(share);
  program.add_option("--leaves", trouble.leaves, "how often a second a player leaves")->check(share);
  program
      .add_option(
          "--altered-replays",
          trouble.altered_replays,
          "in which share of the shots another phone is told a wrong angle and force")
      ->check(share);
  // Zero isn't taken: Phone::step would never have a whole tick due, and that phone's match would
  // stand still.
  program.add_option("--pace", trouble.slow_pace, "how fast every second phone is, against the others")
      ->check(CLI::Range(0.01, 1.0));
  program.add_option("--sleeps", trouble.habits.sleeps, "in which share of his turns a player does nothing")
      ->check(share);
  program.add_option("--falls", trouble.habits.falls, "in which share he drives off the island")
      ->check(share);
  program
      .add_option(
          "--fires-driving", trouble.habits.fires_driving, "in which share he fires while he still drives")
      ->check(share);
  program.add_flag(
      "--foreign-server",
      trouble.is_foreign_server,
      "the server keeps no row of events, and drops what only ours knows. "
      "With cuts or altered replays, phones then see different matches");
  // Returns from main on a wrong option or a call for help. Trouble, seed and matches have their
  // final values only after this.
  CLI11_PARSE(program, count, words);

  const std::unique_ptr<Files> resources = resources_of_the_game();
  MapLoader maps(*resources);
  const std::vector<std::string>& islands = maps.get_available_map_files();
  if (islands.empty()) {
    log_line("There are no maps: MAPAS lies neither beside this program nor above it.");
    return 1;
  }
  Figures all;
  int alike = 0;
  for (int i = 0; i < matches; ++i) {
    const int number = seed + i;
    // people lies between 1 and team_size, as it's a remainder by team_size plus 1. If TEAM_SEATS
    // were 4, number 7 would give team_size 1 + 3 = 4, people 1 + 1 % 4 = 2 and mode 1 % 3 = 1.
    const int team_size = 1 + number % TEAM_SEATS, people = 1 + number / TEAM_SEATS % team_size;
    const MatchSetup setup = draw_match_setup(
        islands[size_t(number) % islands.size()], MatchRuleMode(number / TEAM_SEATS % 3), team_size, number);
    FlakyRoom room(setup, *maps.load_map(setup.map), people, trouble);
    room.play();
    for (const auto& [what, times] : room.figures()) all[what] += times;
    const std::optional<std::string> fault = room.fault();
    alike += !fault;
    if (fault)
      std::printf(
          "seed %d, %s %dv%d: %s\n", number, name_of(setup.mode), team_size, team_size, fault->c_str());
    // Shows a difference at once, also where the output goes to a file and would wait in a buffer.
    std::fflush(stdout);
  }
  std::printf("%d of %d matches alike", alike, matches);
  for (const auto& [what, times] : all) std::printf(", %s %d", what.c_str(), times);
  std::puts("");
  // A script can tell by the exit code: a single match with a fault makes it 1.
  return alike == matches ? 0 : 1;
}
