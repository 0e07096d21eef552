/*
 * Keeps the progress of the daily missions and of the week's login chests, and decides whether a
 * reward may be claimed. A claim marks itself as taken and returns the amounts, which the caller
 * pays. update_day() has to come first, as the claims judge by the stored day. One finished daily
 * mission opens that day's chest, and seven opened chests open the extra one.
 */
#include "profile/missions.h"

constexpr std::array<DailyMission, std::size(MISSION_IDS)> DAILY_MISSIONS = {{
    {"mission_win_match", "Vença 1 Batalha Tática", 1, 200, 1},
    {"mission_skill_shots", "Execute 2 Tiros Especiais (High Angle, Sniper ou SS)", 2, 250, 1},
    {"mission_play_matches", "Participe de 2 Combates na Arena", 2, 150, 1},
}};
static_assert(in_order(MISSION_IDS, DAILY_MISSIONS), "MISSION_IDS must name these rows, in this order");

constexpr std::array<WeekDay, 7> WEEK_DAYS = {{
    {"SEGUNDA", "SEG", 150, 0},
    {"TERÇA", "TER", 175, 0},
    {"QUARTA", "QUA", 200, 0},
    {"QUINTA", "QUI", 225, 0},
    {"SEXTA", "SEX", 250, 0},
    {"SÁBADO", "SÁB", 300, 0},
    {"DOMINGO", "DOM", 350, 5},
}};

void Missions::update_day(Date device) {
  // Copied because update() may replace it. A new day clears the daily missions; the week's chests
  // are cleared only if the week has changed too.
  const auto before = day.today;
  if (!day.update(device)) return;
  daily = {};
  if (before->week_key() == day.today->week_key()) return;
  weekly_login_claimed_days = {};
  weekly_extra_reward_claimed = false;
}

bool Missions::record_mission_progress(MissionId mission, int amount) {
  int& progress = daily[mission.index()].progress;
  const int before = progress;
  // The lower bound is the present value, so a negative amount can't undo progress. At 1 of 2,
  // adding 5 gives 2.
  progress = std::clamp(progress + amount, progress, mission->target);
  if (progress == before) return false;
  log_line(format_text(
      "GlobalGame [Missão Diária]: '{}' progresso {}/{}.", mission->id, progress, mission->target));
  return true;
}

RewardClaimResult Missions::claim_mission_reward(MissionId mission) {
  Done& done = daily[mission.index()];
  if (done.claimed) return {RewardClaimResult::ALREADY_CLAIMED};
  if (done.progress < mission->target) return {RewardClaimResult::INCOMPLETE};
  done.claimed = true;
  return {.gold = mission->reward_gold, .gems = mission->reward_gems};
}

RewardClaimResult Missions::claim_weekly_login_day(int day_idx) {
  bool& claimed = weekly_login_claimed_days[day_idx];
  if (claimed) return {RewardClaimResult::ALREADY_CLAIMED};
  // Only today's index gets past these two lines.
  if (day_idx < weekday()) return {RewardClaimResult::DAY_EXPIRED};
  if (day_idx > weekday()) return {RewardClaimResult::FUTURE_DAY};
  if (!is_today_mission_completed()) return {RewardClaimResult::MISSION_INCOMPLETE};
  claimed = true;
  return {.gold = WEEK_DAYS[day_idx].gold, .gems = WEEK_DAYS[day_idx].gems};
}

RewardClaimResult Missions::claim_weekly_extra_reward() {
  if (weekly_extra_reward_claimed) return {RewardClaimResult::ALREADY_CLAIMED};
  // Checked first, to tell a week that is lost from one that can still be filled. As each chest
  // opens on its own day alone, the extra one can be had on the last day at the earliest.
  if (has_missed_any_past_day_this_week()) return {RewardClaimResult::MISSED_WEEK};
  if (std::ranges::count(weekly_login_claimed_days, false)) return {RewardClaimResult::INCOMPLETE_WEEK};
  weekly_extra_reward_claimed = true;
  return {.gold = WEEKLY_GOLD, .gems = WEEKLY_GEMS};
}

int Missions::collectable() const {
  // The claims are tried on a copy, so nothing is really taken. Today's chest goes before the
  // extra one, as it may be the seventh: then both count.
  Missions tried = *this;
  int rewards = 0;
  for (const MissionId mission : MissionId::all()) rewards += tried.claim_mission_reward(mission).ok();
  rewards += tried.claim_weekly_login_day(weekday()).ok();
  return rewards + tried.claim_weekly_extra_reward().ok();
}

bool Missions::is_today_mission_completed() const {
  return std::ranges::any_of(MissionId::all(), [this](MissionId mission) {
    const Done& done = (*this)[mission];
    return done.claimed || done.progress >= mission->target;
  });
}

bool Missions::has_missed_any_past_day_this_week() const {
  // On the first day of the week the span is empty, so nothing is missed.
  return std::ranges::count(std::span(weekly_login_claimed_days).first(size_t(weekday())), false);
}

std::array<WeeklyDayRow, 7> Missions::get_weekly_login_days_config() const {
  std::array<WeeklyDayRow, 7> rows;
  const int today = weekday();
  for (int i = 0; i < 7; ++i) {
    using enum WeeklyDayRow::Status;
    // The order matters: a past day that was claimed shows as CLAIMED, not MISSED.
    const auto status = weekly_login_claimed_days[i]   ? CLAIMED
                        : i < today                    ? MISSED
                        : i > today                    ? LOCKED_FUTURE
                        : is_today_mission_completed() ? TODAY_CLAIMABLE
                                                       : TODAY_PENDING;
    rows[i] = {status, i == today};
  }
  return rows;
}
