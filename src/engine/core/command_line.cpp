/*
 * Reads the words a program is started with into variables. into() ties a variable to a function
 * that checks and stores a word, read_command_line() finds the option by its name and calls that
 * function, and read_size() can then read a size from the words left over. The variables are held
 * by reference, so they must outlive the options.
 */
#include "engine/core/command_line.h"

#include <cstdio>
#include <cstdlib>

namespace engine {

// Empty looks tell read_command_line() to take no further word. The assignment gives true, so this
// is never refused.
Option::Value into(bool& target) {
  return {"", [&target](const std::string&) { return target = true; }};
}

Option::Value into(std::string& target, const char* looks) {
  return {looks, [&target](const std::string& text) { return !(target = text).empty(); }};
}

int refuse(const std::string& why) {
  std::fprintf(stderr, "%s\n", why.c_str());
  return 1;
}

[[noreturn]] static void help(const char* about, const std::vector<Option>& options) {
  std::printf("%s\n", about);
  for (const auto& [name, meaning, value] : options)
    std::printf("  %-30s %s\n", format_text("{} {}", name, value.looks).c_str(), meaning);
  std::exit(0);
}

std::vector<std::string> read_command_line(
    int count, char** words, const char* about, const std::vector<Option>& options, size_t most_others) {
  std::vector<std::string> others;
  for (int i = 1; i < count; ++i) {
    const std::string word = words[i];
    if (word == "--help" || word == "-h") help(about, options);
    const auto option = std::ranges::find(options, word, &Option::name);
    if (option != options.end()) {
      const auto& [looks, read] = option->value;
      // An option at the very end gets an empty value, which the readers that want a word refuse.
      // The message then ends after what was expected, without "not".
      const std::string value = looks.empty() || i + 1 == count ? "" : words[++i];
      const std::string mistake = value.empty() ? "." : ", not " + value + ".";
      if (!read(value)) std::exit(refuse(word + " wants " + looks + mistake));
    } else if (word.starts_with('-') || others.size() == most_others) {
      std::exit(refuse(format_text("I don't understand {}. --help tells what there is.", word)));
    } else {
      others.push_back(word);
    }
  }
  return others;
}

Vec read_size(const std::vector<std::string>& words, size_t at) {
  int width = 1280, height = 720;
  // Both numbers must be read before they are compared: "640" alone gives 1 and is refused, as is
  // 50x900, whose smaller side is below 64.
  if (at < words.size() && (std::sscanf(words[at].c_str(), "%dx%d", &width, &height) != 2 ||
                            std::min(width, height) < 64 || std::max(width, height) > 8192))
    std::exit(refuse("A size looks like 2340x1080, with 64 to 8192 pixels each way."));
  return {width, height};
}

}  // namespace engine
