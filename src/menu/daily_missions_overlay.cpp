/*
 * Shows the week's seven day chests, the chest for the whole week and the missions, and lets the
 * player collect from them. Progress is read from the game's Missions whenever picture() is built,
 * so no copy of it is held here. A tap makes the claim on the game and hands the answer to tell(),
 * which turns it into a toast and, if it was paid, a sound. Looks and emblems are picked from
 * tables by status and mission index, so the order of those tables matters.
 */
#include "menu/daily_missions_overlay.h"

#include "kit/ornaments.h"
#include "kit/pills.h"

namespace {

const Picture CLOSED_CHEST = {"src/assets/ui/missions/chest_day_closed.png"},
              OPEN_CHEST = {"src/assets/ui/missions/chest_day_open_glow.png"},
              BIG_CHEST = {"src/assets/ui/missions/chest_weekly_7_7.png"};
const Picture EMBLEMS[] = {  // by mission
    {"src/assets/ui/missions/emblem_cannon_win.png"},
    {"src/assets/ui/missions/emblem_rocket_special.png"},
    {"src/assets/ui/missions/emblem_shield_arena.png"}};
// Catches a mission added without its emblem, since mission() indexes the table by id.index(). It
// can't catch a wrong order.
static_assert(std::size(EMBLEMS) == MissionId::COUNT);

// A day's card, by its status.
struct DayLook {
  Card card;
  const char* tag = "";  // below it
  Colour tag_colour = WHITE;
  double chest_alpha = 1;
  bool is_chest_open = false;
};
// day() uses row.status as the index here, so the looks must stand in the order of the
// WeeklyDayRow statuses; the count checked below would still pass with two of them swapped. The
// last, for LOCKED_FUTURE, gives just its card and takes the defaults: no tag, full alpha, closed
// chest.
const DayLook DAY_LOOKS[] = {
    {{.border = 0x60a5fa, .top = 0x1d4ed8, .bottom = 0x12235c, .light = 0x1e3a8a}, "", WHITE, 0.45},
    {{.border = 0x94a3b8, .top = 0x334155, .bottom = 0x131a28, .light = 0x1e293b}, "", WHITE, 0.4},
    {{.border = 0x4ade80, .top = 0xf59e0b, .bottom = 0x92400e, .light = 0xfff3a0},
     "[HOJE • COLETAR!]",
     0x4ade80,
     1,
     true},
    {{.border = 0xfff7d6, .top = 0xf59e0b, .bottom = 0x92400e, .light = 0xfff3a0},
     "[HOJE]",
     0xfde047,
     1,
     true},
    {{.border = 0x7cc4ff, .top = 0x2563eb, .bottom = 0x162c74, .light = 0x60a5fa}}};
static_assert(std::size(DAY_LOOKS) == WeeklyDayRow::LOCKED_FUTURE + 1);

struct Rail {  // that joins the days to the big chest
  void paint(Painter p) const {
    // It begins 20 in and keeps the full width, so it runs 20 past its own right edge: at a width
    // of 700 it goes from 20 to 720.
    const Rect rail = {20, 0, p.size().x, p.size().y};  // on into the big chest
    // The ink goes first and reaches 2 further on each side, so what stays visible of it is an
    // outline around the gold.
    p.draw(Box{.fill = INK}, rail.grown(2));
    p.draw(Box{.fill = {0xfff3a0, 0xb45309}, .fold = 0.4}, rail);
  }
};

Part reward(const Picture& of, int amount, Colour colour) {
  return part(
      Slot{},
      {.least = {78, 66}, .down = CENTRE, .lay = COLUMN, .inside = {6, 5, 6, 5}, .pack = CENTRE},
      part(of, {.least = 32}),
      caption(format_text("+{}", amount), 16, colour));
}

Part amounts(int gold, int gems) {
  return part(
      {.least = {0, 20}, .lay = ROW, .gap = 2, .pack = CENTRE},
      part(COIN, {.least = 18}),
      caption(std::to_string(gold), 14, 0xffdb47),
      gems > 0 ? part(GEM, {.least = 18}) : Part(),
      gems > 0 ? Part(caption(std::to_string(gems), 14, 0x9be3ff)) : Part());
}

Part tick(double size) {
  return part(Icon{Icon::CHECK, 0x4ade80}, {.least = size, .across = CENTRE, .down = CENTRE});
}

std::string title_of(MissionId mission) {  // without what stands in brackets
  // Without a bracket find() gives npos and substr() takes the whole title. With one, "Win 3 (any
  // mode)" is cut to "Win 3 " and trimmed() drops the last space.
  const std::string title = mission->title;
  return trimmed(title.substr(0, title.find('(')));
}

}  // namespace

std::vector<std::string> DailyMissionsOverlay::pictures() {
  std::vector<std::string> all = {CLOSED_CHEST.path, OPEN_CHEST.path, BIG_CHEST.path};
  for (const Picture& emblem : EMBLEMS) all.push_back(emblem.path);
  return all;
}

// Nothing is said about a reward that was collected before.
void DailyMissionsOverlay::tell(Claim claim, const RewardClaimResult& result, const char* day_name) {
  using enum RewardClaimResult::Reason;
  // Both claim and reason have to match, so a text written for a day isn't shown for the big
  // chest. A refusal that isn't in the table passes without a toast.
  const struct {
    Claim claim;
    RewardClaimResult::Reason reason;
    Tone tone;
    const char* text;
  } REFUSALS[] = {
      {DAY, DAY_EXPIRED, Tone::FAILED, "❌ Dia anterior expirado."},
      {DAY, MISSION_INCOMPLETE, Tone::MIND_THIS, "⏳ Conclua 1 Missão hoje para liberar este baú!"},
      {DAY, FUTURE_DAY, Tone::UNDER_WAY, "🔒 Disponível apenas no respectivo dia da semana."},
      {WHOLE_WEEK, MISSED_WEEK, Tone::FAILED, "❌ Baú 7/7 indisponível nesta semana (dia anterior perdido)."},
      {WHOLE_WEEK,
       INCOMPLETE_WEEK,
       Tone::MIND_THIS,
       "🔒 Complete os 7 dias da semana para abrir o Baú 7/7!"}};
  for (const auto& it : REFUSALS)
    if (it.claim == claim && it.reason == result.reason) _toast->say(it.tone, it.text);
  if (!result.ok()) return;

  _services.sound.play_heal();
  const int gold = result.gold, gems = result.gems;
  // The kind of claim decides first, and gems change the text just for a day. day_name is read for
  // DAY alone, so the other callers can leave it at its empty default.
  const std::string paid =
      claim == WHOLE_WEEK ? format_text("🎁 BAÚ SEMANAL 7/7 RESGATADO! +{} Gold e +{} Gemas!", gold, gems)
      : claim == MISSION  ? format_text("🎉 Missão concluída! +{} Gold e +{} Gemas adicionados!", gold, gems)
      : gems > 0 ? format_text("✅ Bônus de {} coletado! +{} Gold e +{} Gemas!", day_name, gold, gems)
                 : format_text("✅ Bônus de {} coletado! +{} Gold!", day_name, gold);
  _toast->say(Tone::DONE, paid);
}

Part DailyMissionsOverlay::picture() {
  return part(
      {},
      full_screen(part(
          {.lay = COLUMN, .gap = 8},
          header(),
          part(
              Panel{0},
              {.share = 1, .lay = COLUMN, .gap = 12, .inside = {22, 18, 22, 20}},
              week(),
              each(MissionId::all(), [this](MissionId id) { return mission(id); })))),
      part({.at = {0, -2}, .across = CENTRE, .down = END, .layer = 1}, _toast));
}

Part DailyMissionsOverlay::header() {
  GlobalGame& game = _services.game;
  // Counts the claimed days wherever they stand in the week: days 0, 1 and 4 give 3/7.
  const auto opened = std::ranges::count(game.missions().weekly_login_claimed_days, true);
  return part(
      {.least = {0, 64}, .lay = ROW, .gap = 12},
      part(
          Slab{.surface = BLUE, .precious = true},
          {.least = {0, 60}, .down = CENTRE, .lay = ROW, .gap = 12, .inside = {16, 4, 20, 8}},
          part(Icon{Icon::TARGET}, {.least = 40}),
          caption("MISSÕES SEMANAIS", 23)),
      part({.share = 1}),
      part(
          Plate{.rim = 0xffc94a, .body = 0x4a2408, .border = 0xb4720e},
          {.least = {0, 48}, .down = CENTRE, .lay = ROW, .gap = 8, .inside = {12, 5, 18, 7}},
          part(Icon{Icon::FLAME}, {.least = 30}),
          caption(format_text("Sequência: {}/7 Dias", opened), 18, 0xfef08a)),
      part({.share = 1}),
      part({.down = CENTRE}, _balances),
      part({.least = {150, 0}, .down = CENTRE}, back_button("VOLTAR", [this] { closed(); })));
}

Part DailyMissionsOverlay::week() {
  // Indexed by day number 0 to 6, so it has to hold seven rows in the order of WEEK_DAYS, which
  // day() reads with the same number.
  const auto rows = _services.game.missions().get_weekly_login_days_config();
  return part(
      {.lay = ROW, .gap = 16},
      part(
          {.share = 2.72},
          part(Rail{}, {.at = {0, 62}, .least = {0, 18}, .across = WHOLE, .down = BEGIN}),
          part(
              {.lay = ROW, .gap = 10},
              each(7, [&](int number) { return day(number, rows[size_t(number)]); }))),
      big_chest());
}

Part DailyMissionsOverlay::day(int number, const WeeklyDayRow& row) {
  const WeekDay& week_day = WEEK_DAYS[size_t(number)];
  const DayLook& look = DAY_LOOKS[row.status];
  const bool is_claimed = row.status == WeeklyDayRow::CLAIMED;
  // A claimed and a missed day both get the grey name, but the claimed one alone gets the tick and
  // loses its tap.
  const bool is_over = is_claimed || row.status == WeeklyDayRow::MISSED;
  return part(
      {.share = 1, .lay = COLUMN, .gap = 2, .solid = true},
      on_tap(when(
          !is_claimed,
          [this, number, &week_day] {
            // week_day refers into WEEK_DAYS and not to a local of day(), so its name can still be
            // read when the tap comes, after day() has returned.
            tell(DAY, _services.game.claim_weekly_login_day(number), week_day.name);
          })),
      part(
          look.card,
          {.least = {0, 150}, .lay = COLUMN, .inside = {6, 9, 6, 10}},
          part(
              {.share = 1},
              part(
                  look.is_chest_open ? OPEN_CHEST : CLOSED_CHEST,
                  {.least = 78, .across = CENTRE, .alpha = look.chest_alpha}),
              is_claimed ? tick(52) : Part()),
          caption(week_day.short_name, 17, is_over ? Colour(0x94a3b8) : WHITE),
          amounts(week_day.gold, week_day.gems)),
      part(caption(look.tag, 13, look.tag_colour), {.least = {0, 18}}));
}

Part DailyMissionsOverlay::big_chest() {
  const Missions& missions = _services.game.missions();
  const bool is_claimed = missions.weekly_extra_reward_claimed;
  // The claim's own rules decide here, so the condition isn't written a second time, and the copy
  // keeps drawing from changing the player's missions. The real claim is made in the tap below,
  // which stays open while the chest isn't due, so that tell() can give the reason.
  const bool opens = Missions(missions).claim_weekly_extra_reward().ok();  // tried on a copy
  const std::string rewards = format_text("+{} Gold e +{} Gemas", WEEKLY_GOLD, WEEKLY_GEMS);
  return part(
      Card{.border = opens ? 0x4ade80 : 0xfef9c3, .top = 0x7c4a12, .bottom = 0x321604, .light = 0xffc94a},
      {.share = 1, .lay = COLUMN, .inside = {10, 8, 10, 12}, .solid = true},
      on_tap(when(!is_claimed, [this] { tell(WHOLE_WEEK, _services.game.claim_weekly_extra_reward()); })),
      part(
          {.share = 1},
          part(BIG_CHEST, {.least = {150, 100}, .alpha = is_claimed ? 0.55 : 1}),
          is_claimed ? tick(70) : Part()),
      caption("BAÚ SEMANAL 7/7", 18, 0xfef08a),
      is_claimed ? caption("COLETADO ✓", 15, 0x86efac)
      : opens    ? caption("TOQUE PARA RESGATAR!", 15, 0x4ade80)
                 : caption(rewards, 15));
}

Part DailyMissionsOverlay::mission(MissionId id) {
  // Progress past the target is cut: 5 of 3 is shown as 3/3 with a full gauge. The target has to
  // be above zero, as the gauge divides by it.
  const int done = std::clamp(_services.game.missions()[id].progress, 0, id->target);
  const bool is_done = done == id->target;
  return part(
      Slab{.surface = NAVY, .radius = 14},
      {.least = {0, 92}, .share = 1, .lay = ROW, .gap = 14, .inside = {14, 8, 14, 12}},
      part({.least = {24, 0}}, caption(std::to_string(id.index() + 1), 23, 0xfde047)),
      part(Slot{}, {.least = 76, .down = CENTRE, .inside = 5}, part(EMBLEMS[id.index()], {.least = 66})),
      part(
          {.share = 1, .lay = COLUMN, .gap = 8, .pack = CENTRE},
          yielding(caption_from_left(title_of(id), 20)),
          part(
              Gauge{double(done) / id->target, is_done ? 0x22c55e : 0x06b6d4, is_done ? 1 : 8},
              {.least = {180, 26}, .across = WHOLE},
              caption(format_text("{}/{}", done, id->target), 16))),
      reward(COIN, id->reward_gold, 0xfacc15),
      reward(GEM, id->reward_gems, 0x67e8f9),
      part({.least = {190, 0}, .down = CENTRE}, key_of(id)));
}

Part DailyMissionsOverlay::key_of(MissionId id) {
  const Missions::Done& status = _services.game.missions()[id];
  // This check must come before the one on progress: a claimed mission that has reached its target
  // would otherwise get the COLETAR! key again.
  if (status.claimed)
    return part(Slab{DONE}, {.least = {0, 48}, .solid = true}, caption("COLETADO ✓", 18, 0x86efac));
  // Progress needs no clamping here, since below the target means the same with or without it. So
  // this key appears just when is_done in mission() is false.
  if (status.progress < id->target) return button(BLUE, {SWORDS, "IR BATALHAR"}, [this] { wants_battle(); });
  return button(GREEN, "COLETAR!", [this, id] { tell(MISSION, _services.game.claim_mission_reward(id)); });
}
