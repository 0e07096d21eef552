#include "options.h"

#include <charconv>
#include <cstdio>

#include "catalogue/ranks.h"

static std::optional<int64_t> number(const std::string& text, int64_t low, int64_t high) {
  int64_t value = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc() || end != text.data() + text.size() || value < low || value > high) return {};
  return value;
}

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

std::optional<Options> read_options(std::span<char* const> arguments, MapLoader& loader) {
  Options options;
  const auto read = [&](const std::string& name, const std::string& value) {
    const bool all = value == "all";
    if (name == "--map") {
      const auto& maps = loader.get_available_map_files();
      if (maps.empty()) return false;
      const auto map = number(value, 1, int64_t(maps.size()));
      if (all) options.maps = maps;
      if (map) options.maps = {maps[size_t(*map - 1)]};
      return all || map;
    }
    if (name == "--mode") {
      const auto mode = find_rule_mode(value);
      if (all) options.modes = {MatchRuleMode::SCORE, MatchRuleMode::SOLO, MatchRuleMode::TAG};
      if (mode) options.modes = {*mode};
      return all || mode;
    }
    if (name == "--team-size") {
      const auto size = number(value, 1, TEAM_SEATS);
      if (all) options.team_sizes = {1, 2, 3, 4};
      if (size) options.team_sizes = {int(*size)};
      return all || size;
    }
    if (name == "--levels") {
      const size_t comma = std::min(value.find(','), value.size() - 1);
      const auto one = number(value.substr(0, comma), Ranks::MIN_LEVEL, Ranks::MAX_LEVEL);
      const auto other = number(value.substr(comma + 1), Ranks::MIN_LEVEL, Ranks::MAX_LEVEL);
      if (one && other) options.levels = {int(*one), int(*other)};
      return one && other;
    }
    if (name == "--tell") return options.tells_turns = value == "turns";
    const auto count = number(value, 1, 1'000'000'000);
    if (name == "--seed" && count) options.seed = *count;
    if (name == "--matches" && count) options.matches = int(*count);
    return (name == "--seed" || name == "--matches") && count;
  };
  for (size_t i = 0; i < arguments.size(); i += 2) {
    if (i + 1 < arguments.size() && read(arguments[i], arguments[i + 1])) continue;
    std::fprintf(
        stderr,
        "I don't understand %s %s.\n"
        "--map N|all --mode SCORE|SOLO|TAG|all --team-size 1..4|all --seed S --matches N --levels A,B "
        "--tell turns\n",
        arguments[i],
        i + 1 < arguments.size() ? arguments[i + 1] : "");
    return {};
  }
  return options;
}
