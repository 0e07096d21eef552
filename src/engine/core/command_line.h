#pragma once

#include <charconv>
#include <functional>

#include "engine/core/values.h"

namespace engine {

// One of the words that a program may be started with, and what stands behind it.
struct Option {
  struct Value {
    std::string looks;  // "0..1"; empty: nothing stands there
    std::function<bool(const std::string&)> read;
  };
  const char* name;
  const char* meaning;
  Value value;
};

Option::Value into(bool&), into(std::string&, const char* looks);
template <Number N>
Option::Value into(N& target, std::type_identity_t<N> low, std::type_identity_t<N> high) {
  return {format_text("{}..{}", low, high), [&target, low, high](const std::string& text) {
            N number = {};
            const char* const end = text.data() + text.size();
            const auto [stopped, failed] = std::from_chars(text.data(), end, number);
            const bool fits = failed == std::errc() && stopped == end && number >= low && number <= high;
            if (fits) target = number;
            return fits;
          }};
}

// Gives the other words, which `about` names in its first line. --help tells all that there is, and a mistake
// what was expected; both end the program, with 0 and 1.
std::vector<std::string> read_command_line(
    int count, char** words, const char* about, const std::vector<Option>&, size_t most_others = 0);

// "2340x1080", the size of a picture to draw. Without such a word it's 1280x720.
Vec read_size(const std::vector<std::string>& words, size_t at);

// What main() returns when it can't go on.
int refuse(const std::string& why);

}  // namespace engine
