/*
 * Runs names through sanitize_combat_name and compares each with the text expected back. Where no
 * readable letter is left, the second argument, here Rival, takes its place.
 */
#include <gtest/gtest.h>

#include "battle/rules/combatant_state.h"

TEST(CombatNames, keep_what_can_be_read) {
  const std::pair<const char*, const char*> CASES[] = {
      {"  Zé_Trovão ", "Zé_Trovão"},
      {"Ana🔥Lu\n", "AnaLu"},
      {"{} {0} %s", "{} {0} %s"},
      {"1P • Ana", "1P  Ana"},
      {"Пётр", "Rival"},
      {"🔥", "Rival"},
      {"", "Rival"},
      {"a\xe9", "a"},  // no whole letters
      {"\xc3", "Rival"},
      {"\xe2\x80", "Rival"}};
  for (const auto& [name, clean] : CASES) EXPECT_EQ(sanitize_combat_name(name, "Rival"), clean);
}
