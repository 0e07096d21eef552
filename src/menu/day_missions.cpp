/*
 * Puts the missions, the seven day chests and the week's chest in one window and claims what is
 * tapped. picture() lays them out from the game's Missions whenever it is built; a claim goes to
 * the game and its result to tell(), which answers with a sound alone. Whether something pays is
 * worked out before the tap, so what isn't due can't be pressed.
 */
#include "menu/day_missions.h"

#include "kit/pills.h"

static Part reward(int gold, int gems) {
  return part(
      {.lay = ROW, .gap = 4, .pack = CENTRE},
      part(COIN, {.least = 22}),
      caption(with_dots(gold), 16, 0xffdb47),
      gems > 0 ? part(GEM, {.least = 22}) : Part(),
      gems > 0 ? Part(caption(with_dots(gems), 16, 0x9be3ff)) : Part());
}

void DayMissions::tell(const RewardClaimResult& result) {
  _services.sound.play_sfx(result.ok() ? "reward" : "error");
}

Part DayMissions::picture() {
  const Missions& missions = _services.game.missions();
  const auto rows = missions.get_weekly_login_days_config();
  // True when no day is left unclaimed: with six of seven flags set, count() gives 1 and the week
  // isn't whole.
  const bool whole_week = !std::ranges::count(missions.weekly_login_claimed_days, false);
  const bool opens = whole_week && !missions.weekly_extra_reward_claimed;
  return window(
      {.title = "MISSÕES DE HOJE", .least = {640, 640}},
      part(
          {.lay = COLUMN, .gap = 10},
          each(MissionId::all(), [this](MissionId id) { return mission(id); }),
          part({.share = 1}),
          caption("Cumpra uma missão e abra o baú do dia", 16, 0xc7e6ff),
          part(
              {.lay = ROW, .gap = 6},
              each(7, [this, rows](int day) { return chest(day, rows[size_t(day)]); })),
          button(
              GOLD,
              "BAÚ DOS SETE DIAS",
              when(opens, [this] { tell(_services.game.claim_weekly_extra_reward()); })),
          back_button("VOLTAR", [this] { closed(); })));
}

Part DayMissions::mission(MissionId id) {
  Text title = caption_from_left(id->title, 16);
  title.lines = 2;
  const Missions::Done& done = _services.game.missions()[id];
  // pays both lights the border and gives the key its handler, so a claimed mission shows PAGO on
  // a key that does nothing.
  const bool is_done = done.progress >= id->target, pays = is_done && !done.claimed;
  return part(
      Slot{.border = pays ? 0xfacc15 : 0x60a5fa},
      {.least = {0, 78}, .lay = ROW, .gap = 14, .inside = {14, 8, 12, 8}},
      part(
          {.lay = COLUMN, .share = 1, .gap = 5, .pack = CENTRE},
          title,
          part(
              {.lay = ROW, .gap = 10},
              part(
                  Gauge{double(done.progress) / id->target, is_done ? 0xfacc15 : 0x4ade80},
                  {.least = {0, 14}, .share = 1, .down = CENTRE}),
              caption(format_text("{}/{}", done.progress, id->target), 15))),
      part({.least = {104, 0}}, reward(id->reward_gold, id->reward_gems)),
      part(
          {.least = {116, 0}, .down = CENTRE},
          button(GREEN, done.claimed ? "PAGO" : "RESGATAR", when(pays, [this, id] {
                   tell(_services.game.claim_mission_reward(id));
                 }))));
}

// The tap handler is set for each day; .enabled, true for TODAY_CLAIMABLE alone, holds it back on
// the rest. A claimed day shows the open chest, while one that can be claimed is still closed and
// glows.
Part DayMissions::chest(int day, const WeeklyDayRow& row) {
  const bool opens = row.status == WeeklyDayRow::TODAY_CLAIMABLE;
  const bool is_open = row.status == WeeklyDayRow::CLAIMED;
  const WeekDay& its = WEEK_DAYS[size_t(day)];
  return part(
      Plate{
          .rim = row.is_today ? 0xffc94a : 0xadc7e6,
          .body = row.is_today ? 0x1c2c6c : 0x14213d,
          .glow = opens ? Colour(0xffe45a) : CLEAR},
      {.least = {0, 112},
       .share = 1,
       .lay = COLUMN,
       .inside = {3, 9, 3, 8},
       .pack = CENTRE,
       .enabled = opens,
       .alpha = row.status == WeeklyDayRow::MISSED ? 0.5 : 1},
      on_tap([this, day] { tell(_services.game.claim_weekly_login_day(day)); }),
      part(is_open ? OPEN_CHEST : CLOSED_CHEST, {.least = 50}),
      caption(its.short_name, 15, row.is_today ? 0xffdb47 : 0xc7d6f2),
      caption(its.gems > 0 ? format_text("{} + {}", its.gold, its.gems) : with_dots(its.gold), 14));
}
