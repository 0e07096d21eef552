/*
 * Plays the matches that the options describe, one after the other, and prints a record line for
 * each. For each match the recorders are attached before start(), so they hear the first turn, and
 * being declared after the match they are destroyed before it. The levels' figures live outside
 * the loop and add up over all matches.
 */
#include <CLI/CLI.hpp>
#include <cstdio>
#include <ctime>

#include "level_record.h"
#include "options.h"
#include "turn_log.h"

int main(int count, char** words) {
  const std::unique_ptr<Files> resources = resources_of_the_game();
  MapLoader maps(*resources);
  Options options;
  CLI::App program("Plays matches of bots as fast as the machine can, and prints a line for each.");
  options.offer(program, maps.get_available_map_files());
  CLI11_PARSE(program, count, words);

  bool all_well = true;
  std::map<int, LevelFigures> levels;
  for (int i = 0; i < options.matches; ++i) {
    // Processor time, not time on the clock: waiting for other programs doesn't count.
    const std::clock_t begin = std::clock();
    const MatchSetup setup = options.setup(i);
    const MapData* map = maps.load_map(setup.map);
    if (!map) {
      log_line(setup.map + " can't be read.");
      return 1;
    }
    const Own<Match> match{setup, *map, initialize_all_match_bots};
    const Own<MatchRecord> record{*match};
    const Own<LevelRecord> level_record{*match, levels};
    Maybe<TurnLog> turn_log;
    if (options.tells_turns) turn_log.make(*match);
    match->start();
    while (!match->is_over() && match->rules.turns_started() <= TURNS_AT_MOST) match->step();
    record->end();
    std::puts(record->line(1000.0 * double(std::clock() - begin) / CLOCKS_PER_SEC).c_str());
    std::fflush(stdout);
    // One match that didn't end cleanly makes the exit status 1, but the remaining ones are still
    // played.
    all_well &= record->ended_cleanly();
  }
  if (options.levels) print(levels);
  return all_well ? 0 : 1;
}
