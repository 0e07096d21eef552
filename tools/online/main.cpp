// Plays online matches on lines that break, and compares them as each turn begins.
//
//   online --matches 120                                     on lines that hold
//   online --matches 1000 --cuts 0.02 --kills 0.4 --leaves 0.0005 --sleeps 0.05 --falls 0.02 --pace 0.5
//   online --matches 120 --bends 0.1                         with replays that err
#include <cstdio>
#include <cstdlib>

#include "online/flaky_room.h"

int main(int count, char** arguments) {
  Trouble trouble;
  double seed = 1, matches = 24, stranger = 0;
  const std::map<std::string, double*> options = {
      {"--seed", &seed},
      {"--matches", &matches},
      {"--cuts", &trouble.cuts},
      {"--kills", &trouble.kills},
      {"--leaves", &trouble.leaves},
      {"--bends", &trouble.bends},
      {"--pace", &trouble.slow_pace},
      {"--sleeps", &trouble.habits.sleeps},
      {"--falls", &trouble.habits.falls},
      {"--hurries", &trouble.habits.hurries},
      {"--stranger", &stranger}};
  for (int i = 1; i < count; i += 2) {
    const auto option = options.find(arguments[i]);
    if (option == options.end() || i + 1 == count) {
      std::fprintf(stderr, "I don't understand %s. There are", arguments[i]);
      for (const auto& [name, value] : options) std::fprintf(stderr, " %s", name.c_str());
      std::fprintf(stderr, ", each with a number.\n");
      return 2;
    }
    *option->second = std::atof(arguments[i + 1]);
  }
  trouble.is_stranger = stranger > 0;

  const std::unique_ptr<Files> resources = resources_of_the_game();
  MapLoader maps(*resources);
  const std::vector<std::string>& islands = maps.get_available_map_files();
  if (islands.empty()) {
    std::fprintf(stderr, "There are no maps: MAPAS lies neither beside this program nor above it.\n");
    return 2;
  }
  Figures all;
  int alike = 0;
  for (int i = 0; i < int(matches); ++i) {
    const int number = int(seed) + i;  // by which each can be played alone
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
  std::printf("%d of %d matches alike", alike, int(matches));
  for (const auto& [what, times] : all) std::printf(", %s %d", what.c_str(), times);
  std::puts("");
  return alike == int(matches) ? 0 : 1;
}
