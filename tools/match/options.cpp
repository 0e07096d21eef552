#include "options.h"

#include "catalogue/ranks.h"

MatchSetup Options::setup(int match) const {
  if (levels) return duel(match);
  const size_t i = size_t(match);
  return draw_match_setup(
      maps[i % maps.size()],
      modes[i / maps.size() % modes.size()],
      team_sizes[i / maps.size() / modes.size() % team_sizes.size()],
      seed + match);
}

// Only the levels differ. Each seed is played twice, the second time with the sides swapped.
MatchSetup Options::duel(int match) const {
  const size_t i = size_t(match / 2);
  MatchSetup setup =
      draw_match_setup(maps[i % maps.size()], MatchRuleMode::SOLO, team_sizes[0], seed + match / 2);
  for (size_t seat = 0; seat < setup.seats.size(); ++seat) {
    RosterEntry& entry = setup.seats[Seat(seat)];
    entry.level = (*levels)[(seat / TEAM_SEATS + size_t(match)) % 2];
    entry.character_id = MobileId::all()[i / maps.size() % MobileId::COUNT];
    entry.battle_items = {};
    entry.avatar_loadout = {};
  }
  return setup;
}

static bool read_levels(const std::string& text, std::optional<std::array<int, 2>>& levels) {
  std::array<int, 2> both;
  const size_t comma = std::min(text.find(','), text.size());
  const std::string texts[] = {text.substr(0, comma), text.substr(std::min(comma + 1, text.size()))};
  for (int team = 0; team < 2; ++team)
    if (!into(both[team], Ranks::MIN_LEVEL, Ranks::MAX_LEVEL).read(texts[team])) return false;
  levels = both;
  return true;
}

std::vector<Option> Options::all(const std::vector<std::string>& islands) {
  const auto read_map = [this, islands](const std::string& text) {
    int number = 1;
    if (text == "all")
      maps = islands;
    else if (into(number, 1, int(islands.size())).read(text))
      maps = {islands[size_t(number - 1)]};
    else
      return false;
    return !maps.empty();
  };
  const auto read_mode = [this](const std::string& text) {
    const auto mode = find_rule_mode(text);
    if (mode) modes = {*mode};
    if (text == "all") modes = {MatchRuleMode::SCORE, MatchRuleMode::SOLO, MatchRuleMode::TAG};
    return mode || text == "all";
  };
  const auto read_team_size = [this](const std::string& text) {
    int size = 0;
    const bool is_one = into(size, 1, TEAM_SEATS).read(text);
    if (is_one) team_sizes = {size};
    if (text == "all") team_sizes = {1, 2, 3, 4};
    return is_one || text == "all";
  };
  return {
      {"--map", "the island", {format_text("1..{}|all", islands.size()), read_map}},
      {"--mode", "the rules", {"SCORE|SOLO|TAG|all", read_mode}},
      {"--team-size", "players a side", {format_text("1..{}|all", TEAM_SEATS), read_team_size}},
      {"--seed", "the first match's", into(seed, 1, 1'000'000'000)},
      {"--matches", "how many", into(matches, 1, 1'000'000'000)},
      {"--levels",
       "of the two sides, which are alike otherwise",
       {"A,B", [this](const std::string& text) { return read_levels(text, levels); }}},
      {"--tell",
       "a line for each turn, too",
       {"turns", [this](const std::string& text) { return tells_turns = text == "turns"; }}}};
}
