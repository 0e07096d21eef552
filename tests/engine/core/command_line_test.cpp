/*
 * Feeds made-up command lines to the reader and checks the values it stores, the words it hands
 * back and how it ends the program. Good lines go through tell() in this process. Mistakes and the
 * call for help end the process, so they run in a child, whose exit code and error output are
 * compared.
 */
#include "engine/core/command_line.h"

#include <gtest/gtest.h>

namespace {

struct Told {
  int port = 8484;
  double share = 0;
  bool is_loud = false;
  std::vector<std::string> others;
};

// Takes the words by value because the reader wants writable pointers into them. The first is the
// program's name and must be there. The last argument allows one word that isn't an option.
Told tell(std::vector<std::string> words) {
  std::vector<char*> all = {words[0].data()};
  for (std::string& word : words | std::views::drop(1)) all.push_back(word.data());
  Told told;
  told.others = read_command_line(
      int(all.size()),
      all.data(),
      "program [NAME] does it.",
      {{"--port", "where", into(told.port, 1, 65535)},
       {"--share", "how much", into(told.share, 0, 1)},
       {"--loud", "for all to hear", into(told.is_loud)}},
      1);
  return told;
}

TEST(CommandLine, reads_options_and_other_words_in_any_order) {
  const Told told = tell({"program", "--share", "0.25", "name", "--loud", "--port", "65535"});
  EXPECT_EQ(told.port, 65535);
  EXPECT_EQ(told.share, 0.25);
  EXPECT_TRUE(told.is_loud);
  EXPECT_EQ(told.others, std::vector<std::string>{"name"});
}

TEST(CommandLineDeathTest, ends_at_a_mistake_and_says_what_was_expected) {
  const std::pair<std::vector<std::string>, const char*> MISTAKES[] = {
      {{"--port", "65536"}, "--port wants 1..65535, not 65536"},
      {{"--port", "abc"}, "--port wants"},
      {{"--port", "80x"}, "--port wants"},
      {{"--port"}, "--port wants 1..65535\\."},
      {{"--share", "nan"}, "--share wants 0..1"},
      {{"--prot", "80"}, "I don't understand --prot"},
      {{"one", "another"}, "I don't understand another"}};
  for (auto [words, why] : MISTAKES) {
    words.insert(words.begin(), "program");
    EXPECT_EXIT(tell(words), testing::ExitedWithCode(1), why);
  }
}

TEST(CommandLineDeathTest, ends_well_after_help) {
  EXPECT_EXIT(tell({"program", "--help"}), testing::ExitedWithCode(0), "");
}

}  // namespace
