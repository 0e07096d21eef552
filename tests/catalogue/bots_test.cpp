/*
 * Checks that bots get nicknames that differ from each other and from those already taken, with
 * numbered ones after the plain ones run out.
 */
#include "catalogue/bots.h"

#include <gtest/gtest.h>

#include <set>

using namespace Bots;

namespace {

TEST(Bots, get_names_that_nobody_else_has) {
  Random random(1);
  for (int round = 0; round < 50; ++round) {
    // There are 28 plain names, and one is taken in spite of its spaces and capitals, so 27 uses
    // up the rest.
    const auto names = pick_unique_nicknames(27, {"Você", " TARKO_SNIPER "}, random);
    const std::set<std::string> different(names.begin(), names.end());
    EXPECT_EQ(different.size(), 27u);
    EXPECT_FALSE(different.contains("Tarko_Sniper"));
  }
  EXPECT_NE(pick_unique_nicknames(8, {}, random), pick_unique_nicknames(8, {}, random));
  EXPECT_TRUE(pick_unique_nicknames(-1, {}, random).empty());
}

TEST(Bots, get_numbered_names_once_all_others_are_given) {
  Random random(1);
  const auto names = pick_unique_nicknames(30, {}, random);
  EXPECT_EQ(names[28], "Tarko_Sniper_1");
  EXPECT_TRUE(names[29].ends_with("_2"));
  // The first number is taken, so the 29th name is the one that was 30th before.
  EXPECT_EQ(pick_unique_nicknames(29, {"tarko_sniper_1"}, random)[28], names[29]);
}

}  // namespace
