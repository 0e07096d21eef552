#include <cstdio>

#include "engine/core/command_line.h"
#include "online/flaky_room.h"

int main(int count, char** words) {
  Trouble trouble;
  int seed = 1, matches = 24;
  read_command_line(
      count,
      words,
      "online plays matches on lines that break, and compares them as each turn begins.\n"
      "A hard night: --matches 1000 --cuts 0.02 --kills 0.4 --leaves 0.0005 --sleeps 0.05 --falls 0.02",
      {{"--matches", "how many", into(matches, 1, 1'000'000)},
       {"--seed", "the first one's, by which each can be played alone", into(seed, 1, 1'000'000'000)},
       {"--cuts", "how often a second a line breaks", into(trouble.cuts, 0, 1)},
       {"--kills", "how many of the longer cuts end the game, too", into(trouble.kills, 0, 1)},
       {"--leaves", "how often a second a player leaves", into(trouble.leaves, 0, 1)},
       {"--bends", "how many replays fly otherwise than the shot did", into(trouble.bends, 0, 1)},
       {"--pace", "how fast every second phone plays", into(trouble.slow_pace, 0.01, 1)},
       {"--sleeps", "in how many turns a player does nothing", into(trouble.habits.sleeps, 0, 1)},
       {"--falls", "in how many he drives off the island", into(trouble.habits.falls, 0, 1)},
       {"--hurries", "in how many he fires while he still drives", into(trouble.habits.hurries, 0, 1)},
       {"--stranger", "the server knows nothing of what is ours", into(trouble.is_stranger)}});

  const std::unique_ptr<Files> resources = resources_of_the_game();
  MapLoader maps(*resources);
  const std::vector<std::string>& islands = maps.get_available_map_files();
  if (islands.empty())
    return refuse("There are no maps: MAPAS lies neither beside this program nor above it.");
  Figures all;
  int alike = 0;
  for (int i = 0; i < matches; ++i) {
    const int number = seed + i;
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
    std::fflush(stdout);
  }
  std::printf("%d of %d matches alike", alike, matches);
  for (const auto& [what, times] : all) std::printf(", %s %d", what.c_str(), times);
  std::puts("");
  return alike == matches ? 0 : 1;
}
