/*
 * Pins with tables of exact results how a gain or loss of XP moves a pilot through levels 1 to 24,
 * and how much XP a duel brings or costs by the levels of both players.
 */
#include "profile/levels.h"

#include <gtest/gtest.h>

namespace {

TEST(Levels, rise_and_fall_with_xp) {
  struct Case {
    Progress before;
    int delta;
    Progress after;
  };
  // Level 1 takes 100 XP, so 10 in level 2 less 80 is 30 in level 1. The ends hold: level 1 stops
  // at 0, level 24 at 7299, and losing 200 from 100 in level 24 leaves level 24 with 0.
  for (const Case& it : {
           Case{{1, 0}, 840, {4, 44}},
           Case{{2, 10}, -80, {1, 30}},
           Case{{3, 0}, -200, {2, 55}},
           Case{{1, 10}, -80, {1, 0}},
           Case{{24, 7250}, 120, {24, 7299}},
           Case{{24, 7000}, 120, {24, 7120}},
           Case{{23, 6800}, 840, {24, 748}},
           Case{{24, 100}, -200, {24, 0}},
       }) {
    const Progress after = Levels::after(it.before, it.delta);
    EXPECT_EQ(after, it.after) << it.before.level << " " << after.level << " " << after.xp;
  }
  // The XP of the 23 levels below, added up.
  EXPECT_EQ((Progress{24, 0}).climbed(), 70926);
}

TEST(Levels, pay_more_for_stronger_opponents) {
  struct Case {
    int player, opponent, win, loss;
  };
  // Levels 30 and 0 lie outside the usual range and must still give a bounded result.
  for (const Case& it : {
           Case{7, 7, 120, -80},
           Case{10, 11, 151, -77},
           Case{10, 9, 116, -85},
           Case{5, 10, 277, -65},
           Case{10, 5, 98, -106},
           Case{1, 24, 840, -12},
           Case{30, 0, 18, -200},
       }) {
    EXPECT_EQ(Levels::calculate_duel_xp_delta(it.player, it.opponent, true), it.win);
    EXPECT_EQ(Levels::calculate_duel_xp_delta(it.player, it.opponent, false), it.loss);
  }
}

}  // namespace
