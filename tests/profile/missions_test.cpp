/*
 * Checks the calendar under the daily missions, then when a game day begins, then the chests of
 * one whole week. Dates reach Missions by hand through update_day(). Progress recorded on a day
 * makes that day's chest claimable, and the next day wipes it, so the order of recording, claiming
 * and moving on matters in each test.
 */
#include "profile/missions.h"

#include <gtest/gtest.h>

namespace {

// The key must be a valid date, because the result of Date::read() is dereferenced unchecked.
Date day(const char* key) {
  return *Date::read(key);
}

TEST(Date, reads_only_dates_and_knows_their_week) {
  // A week is named by its Monday: this Thursday's key holds the date three days before. Sunday is
  // weekday 6, so Monday is 0.
  EXPECT_EQ(day(" 2026-01-08 ").week_key(), "WEEK_2026-01-05");
  EXPECT_EQ(day("2026-01-04").weekday(), 6);
  EXPECT_EQ(day("2024-02-28") + 1, day("2024-02-29"));
  for (const char* wrong :
       {"", "2026-1-8", "2026-02-30", "2026-13-01", "2026-01-08x", "-026-01-08", "0000-01-01"})
    EXPECT_FALSE(Date::read(wrong)) << wrong;
}

TEST(GameDay, begins_anew_only_when_a_day_has_really_passed) {
  Missions missions;
  const auto begins_anew = [&](const char* device) {
    // Something has to be recorded first, or a progress of 0 would not show that update_day() has
    // wiped it.
    missions.record_mission_progress("mission_skill_shots");
    missions.update_day(day(device));
    return missions["mission_skill_shots"].progress == 0;
  };
  EXPECT_FALSE(begins_anew("2026-01-08"));  // the first day of all
  EXPECT_FALSE(begins_anew("2026-01-07"));  // flown to the west
  EXPECT_TRUE(begins_anew("2026-01-09"));
  missions.day.correct(day("2026-01-10"), day("2026-01-09"));  // a server in the east
  EXPECT_FALSE(begins_anew("2026-01-09"));
  missions.day.correct(day("2026-01-12"), day("2026-01-09"));  // the phone's clock is wrong
  // The phone still says the same day, but a server three days ahead is more than a time zone
  // explains, so the game day moves to the server's.
  EXPECT_TRUE(begins_anew("2026-01-09"));
  EXPECT_EQ(missions.day.today, day("2026-01-12"));
  // One step of the phone's date is enough for a new day, although that date is still behind the
  // game's.
  EXPECT_TRUE(begins_anew("2026-01-10"));
}

TEST(Missions, open_each_chest_on_its_own_day_after_a_mission) {
  using enum RewardClaimResult::Reason;
  Missions missions;
  for (int i = 0; i < 7; ++i) {
    missions.update_day(day("2026-01-05") + i);
    EXPECT_EQ(missions.claim_weekly_login_day(i).reason, MISSION_INCOMPLETE);
    // On the last round six chests are open already, and six are not enough.
    EXPECT_EQ(missions.claim_weekly_extra_reward().reason, INCOMPLETE_WEEK);
    EXPECT_TRUE(missions.record_mission_progress("mission_win_match", 5));
    EXPECT_FALSE(missions.record_mission_progress("mission_win_match"));
    // The last day has no next one in its week, so index 7 is not asked for.
    if (i < 6) EXPECT_EQ(missions.claim_weekly_login_day(i + 1).reason, FUTURE_DAY);
    EXPECT_EQ(missions.get_weekly_login_days_config()[i].status, WeeklyDayRow::TODAY_CLAIMABLE);
    EXPECT_TRUE(missions.claim_weekly_login_day(i).ok());
    EXPECT_EQ(missions.claim_weekly_login_day(i).reason, ALREADY_CLAIMED);
  }
  const RewardClaimResult last = missions.claim_weekly_extra_reward();
  EXPECT_EQ(last.gold, 350);
  EXPECT_EQ(last.gems, 10);
  EXPECT_EQ(missions.claim_weekly_extra_reward().reason, ALREADY_CLAIMED);

  missions.update_day(day("2026-01-13"));  // a Tuesday
  // Index 0 is Monday, which is over by Tuesday even though the week is new.
  EXPECT_EQ(missions.claim_weekly_login_day(0).reason, DAY_EXPIRED);
  EXPECT_EQ(missions.claim_weekly_extra_reward().reason, MISSED_WEEK);
}

}  // namespace
