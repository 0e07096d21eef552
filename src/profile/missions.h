#pragma once

#include "catalogue/id.h"
#include "profile/game_day.h"

// Some missions each day, and a chest for each day of the week, which opens once one of that day's missions
// is done. One more chest is for those who have opened all seven.

struct DailyMission {
  const char* id;
  const char* title;
  int target, reward_gold, reward_gems;
};
inline constexpr std::string_view MISSION_IDS[] = {
    "mission_win_match", "mission_skill_shots", "mission_play_matches"};
extern const std::array<DailyMission, std::size(MISSION_IDS)> DAILY_MISSIONS;
using MissionId = Id<MISSION_IDS, DAILY_MISSIONS>;

struct WeekDay {
  const char* name;
  const char* short_name;
  int gold, gems;
};
extern const std::array<WeekDay, 7> WEEK_DAYS;             // from Monday on
inline constexpr int WEEKLY_GOLD = 350, WEEKLY_GEMS = 10;  // for all seven

struct RewardClaimResult {
  enum Reason : uint8_t {
    OK,
    ALREADY_CLAIMED,
    INCOMPLETE,  // the mission
    DAY_EXPIRED,
    FUTURE_DAY,
    MISSION_INCOMPLETE,  // none is done today
    MISSED_WEEK,
    INCOMPLETE_WEEK,
  } reason = OK;
  int gold = 0, gems = 0;  // paid
  bool ok() const { return reason == OK; }
};

struct WeeklyDayRow {
  enum Status : uint8_t { CLAIMED, MISSED, TODAY_CLAIMABLE, TODAY_PENDING, LOCKED_FUTURE } status;
  bool is_today;
};

// What was done and claimed. The caller pays the rewards.
struct Missions {
  struct Done {
    int progress = 0;
    bool claimed = false;
    bool operator==(const Done&) const = default;
  };
  std::array<Done, MissionId::COUNT> daily;  // by mission
  std::array<bool, 7> weekly_login_claimed_days = {};
  bool weekly_extra_reward_claimed = false;
  GameDay day;

  const Done& operator[](MissionId mission) const { return daily[mission.index()]; }
  void update_day(Date device);  // begins a new day, and a new week, where one is due

  bool record_mission_progress(MissionId, int amount = 1);  // whether it made a difference
  RewardClaimResult claim_mission_reward(MissionId);
  RewardClaimResult claim_weekly_login_day(int day_idx);
  RewardClaimResult claim_weekly_extra_reward();

  int collectable() const;  // how many rewards wait for the player
  int weekday() const { return day.today ? day.today->weekday() : 0; }
  bool is_today_mission_completed() const;
  bool has_missed_any_past_day_this_week() const;
  std::array<WeeklyDayRow, 7> get_weekly_login_days_config() const;
};
