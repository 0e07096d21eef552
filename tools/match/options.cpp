/*
 * Turns the command line into lists of maps, modes and team sizes, and a match number into a
 * setup. offer() only registers the options; its callbacks fill the lists during parsing, so
 * setup() is of use after that. The same options and number choose the same map, mode, team size
 * and seed.
 */
#include "options.h"

#include <CLI/CLI.hpp>

#include "catalogue/ranks.h"

MatchSetup Options::setup(int match) const {
  if (levels) return setup_to_compare_levels(match);
  // The number is read like digits, the map changing fastest. With 2 maps and 3 modes, match 5
  // gets map 5 % 2 = 1, mode 5 / 2 % 3 = 2 and the first team size; match 6 is the first with the
  // second size, if there is one.
  const size_t i = size_t(match);
  return draw_match_setup(
      maps[i % maps.size()],
      modes[i / maps.size() % modes.size()],
      team_sizes[i / maps.size() / modes.size() % team_sizes.size()],
      seed + match);
}

// Only the levels differ. Each seed is played twice, the second time with the sides swapped.
MatchSetup Options::setup_to_compare_levels(int match) const {
  // Matches 6 and 7 both get i = 3, and so the same map, seed and character.
  const size_t i = size_t(match / 2);
  MatchSetup setup =
      draw_match_setup(maps[i % maps.size()], MatchRuleMode::SOLO, team_sizes[0], seed + match / 2);
  for (size_t seat = 0; seat < setup.seats.size(); ++seat) {
    RosterEntry& entry = setup.seats[Seat(seat)];
    // With levels 5,9 the first TEAM_SEATS seats get 5 in even matches and 9 in odd ones, and the
    // other side gets the opposite.
    entry.level = (*levels)[(seat / TEAM_SEATS + size_t(match)) % 2];
    entry.character_id = MobileId::all()[i / maps.size() % MobileId::COUNT];
    entry.battle_items = {};
    entry.avatar_loadout = {};
  }
  return setup;
}

void Options::offer(CLI::App& program, const std::vector<std::string>& islands) {
  const CLI::IsMember all({"all"});
  // Holds a copy of islands, because the callback runs during parsing, when offer() has returned
  // and the caller's list may be gone. Islands are numbered from 1 on the command line, hence the
  // - 1.
  const auto read_map = [this, islands](const std::string& text) {
    if (text != "all")
      maps = {islands[std::stoul(text, nullptr, 0) - 1]};
    else if (!islands.empty())
      maps = islands;
  };
  const auto read_mode = [this](const std::string& text) {
    modes = {MatchRuleMode::SCORE, MatchRuleMode::SOLO, MatchRuleMode::TAG};
    if (text != "all") modes = {*find_rule_mode(text)};
  };
  const auto read_team_size = [this](const std::string& text) {
    team_sizes = text == "all" ? std::vector{1, 2, 3, 4} : std::vector{std::stoi(text, nullptr, 0)};
  };
  program.add_option_function<std::string>("--map", read_map, "the island")
      ->check(CLI::Range(1, int(islands.size())) | all);
  program.add_option_function<std::string>("--mode", read_mode, "the rules")
      ->check(CLI::IsMember({"SCORE", "SOLO", "TAG", "all"}));
  program.add_option_function<std::string>("--team-size", read_team_size, "players a side")
      ->check(CLI::Range(1, TEAM_SEATS) | all);
  program.add_option("--seed", seed, "the first match's")->check(CLI::Range(1, 1'000'000'000));
  program.add_option("--matches", matches, "how many")->check(CLI::Range(1, 1'000'000'000));
  program.add_option("--levels", levels, "of the two sides' bots, which are alike otherwise: 5,9")
      ->delimiter(',')
      ->check(CLI::Range(Ranks::MIN_LEVEL, Ranks::MAX_LEVEL));
  program.add_flag("--tell-turns", tells_turns, "prints a line for each turn, too");
}
