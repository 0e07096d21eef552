// Plays whole matches of bots as fast as the machine can, and prints a line for each.
#include <cstdio>
#include <ctime>

#include "level_record.h"
#include "options.h"
#include "turn_log.h"

int main(int count, char** arguments) {
  const std::unique_ptr<Files> resources = resources_of_the_game();
  MapLoader maps(*resources);
  const std::optional<Options> options = read_options({arguments + 1, size_t(count - 1)}, maps);
  if (!options) return 2;

  bool all_well = true;
  std::map<int, LevelFigures> levels;
  for (int i = 0; i < options->matches; ++i) {
    const std::clock_t begin = std::clock();
    const MatchSetup setup = options->setup(i);
    const MapData* map = maps.load_map(setup.map);
    if (!map) {
      std::fprintf(stderr, "%s can't be read.\n", setup.map.c_str());
      return 1;
    }
    const Own<Match> match{setup, *map, initialize_all_match_bots};
    const Own<MatchRecord> record{*match};
    const Own<LevelRecord> level_record{*match, levels};
    Maybe<TurnLog> turn_log;
    if (options->tells_turns) turn_log.make(*match);
    match->start();
    while (!match->is_over() && match->rules.turns_started() <= TURNS_AT_MOST) match->step();
    record->end();
    std::puts(record->line(1000.0 * double(std::clock() - begin) / CLOCKS_PER_SEC).c_str());
    std::fflush(stdout);
    all_well &= record->was_won_in_peace();
  }
  if (options->levels) print(levels);
  return all_well ? 0 : 1;
}
