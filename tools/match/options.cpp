#include "options.h"

#include <charconv>
#include <cstdio>

static std::optional<int64_t> number(const std::string& text, int64_t low, int64_t high) {
  int64_t value = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc() || end != text.data() + text.size() || value < low || value > high) return {};
  return value;
}

MatchSetup Options::setup(int match) const {
  const size_t i = size_t(match);
  return draw_match_setup(
      maps[i % maps.size()],
      modes[i / maps.size() % modes.size()],
      team_sizes[i / maps.size() / modes.size() % team_sizes.size()],
      seed + match);
}

std::optional<Options> read_options(std::span<char* const> arguments, MapLoader& loader) {
  Options options;
  const auto read = [&](const std::string& name, const std::string& value) {
    const bool all = value == "all";
    if (name == "--map") {
      const auto& maps = loader.get_available_map_files();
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
      const auto size = number(value, 1, NextMatch::TEAM_SEATS);
      if (all) options.team_sizes = {1, 2, 3, 4};
      if (size) options.team_sizes = {int(*size)};
      return all || size;
    }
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
        "--map N|all --mode SCORE|SOLO|TAG|all --team-size 1..4|all --seed S --matches N\n",
        arguments[i],
        i + 1 < arguments.size() ? arguments[i + 1] : "");
    return {};
  }
  return options;
}
