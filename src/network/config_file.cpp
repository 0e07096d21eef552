/*
 * Reads settings from plain lines or from one named section of a text. Both readers run each line
 * through `each_line` and `add`, differ in how a value is unwrapped, and end with `filled`.
 */
#include "network/config_file.h"

#include <sstream>

#include "engine/core/values.h"

template <class Read>
static void each_line(const std::string& text, const Read& read) {
  std::istringstream lines(text);
  for (std::string line; std::getline(lines, line);)
    if (line = trimmed(line); !line.empty() && line[0] != '#') read(line);
}

// Splits at the first '=', so "A=b=c" gives A the value "b=c". A line without a sign or a key is
// skipped, and a repeated key takes its last value.
static void add(
    Settings& all, const std::string& line, const std::function<std::string(std::string)>& value) {
  const size_t sign = line.find('=');
  if (sign == line.npos) return;
  if (const std::string key = trimmed(line.substr(0, sign)); !key.empty())
    all[key] = value(trimmed(line.substr(sign + 1)));
}

// Empty values go only at the end, so that a later "A=" cancels an earlier "A=1".
static Settings filled(Settings all) {
  std::erase_if(all, [](const auto& it) { return it.second.empty(); });
  return all;
}

// Takes off one pair of equal quotes. A lone quote is its own front and back, and gives an empty
// text.
static std::string without_quotes(const std::string& value) {
  const bool is_quoted =
      !value.empty() && value.front() == value.back() && (value[0] == '"' || value[0] == '\'');
  if (!is_quoted) return value;
  return value.size() > 1 ? value.substr(1, value.size() - 2) : "";
}

Settings read_lines(const std::string& text) {
  Settings all;
  each_line(text, [&](const std::string& line) { add(all, line, without_quotes); });
  return filled(all);
}

// A text in quotes, a number or a flag; the latter two stand for themselves.
static std::string read_value(const std::string& value) {
  if (!value.starts_with('"')) return value;
  std::string text;
  // Ends at the first quote without a backslash before it; what follows is ignored. A backslash
  // only lets the next character through as it is: \" gives a quote, \n the letter n.
  for (size_t i = 1; i < value.size() && value[i] != '"'; ++i) {
    if (value[i] == '\\' && i + 1 < value.size()) ++i;
    text += value[i];
  }
  return trimmed(text);
}

Settings read_section(const std::string& text, const std::string& name) {
  Settings all;
  bool is_inside = false;
  each_line(text, [&](const std::string& line) {
    // Any other heading ends the section, and one that comes again goes on filling it. Comments
    // with ';' are known only here, not in `read_lines`.
    if (line[0] == '[')
      is_inside = line == "[" + name + "]";
    else if (is_inside && line[0] != ';')
      add(all, line, read_value);
  });
  return filled(all);
}
