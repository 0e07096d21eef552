/*
 * Runs one bot's turn from the item before the shot to the memory after it. Planning settles the
 * level, notes what the bot sees and hands a copy of the view to a thinking object that can pause.
 * Later the plan is checked against that note, and a remembered shot goes into the next plan for
 * the same brain. So a check is about the latest planning.
 */
#include "ai/bot_tactical_brain.h"

#include "ai/bot_movement.h"
#include "ai/turn_planner.h"

namespace {

constexpr double STILL_THERE = 4;

// Works on its own copy of the view, so the match may go on without changing what it finds.
class TurnThinking : public BotThinking {
 public:
  TurnThinking(const BotView& view, const BotKnowledge& knowledge)
      : _view(view), _planner(_view, knowledge), _thought(_planner.plan(_breath)) {}

  bool go_on(const Pace& pace) override {
    if (_thought.is_done()) return true;
    // The first call starts the coroutine, later ones resume it where it paused.
    std::exchange(_has_begun, true) ? _breath.go_on(pace) : _breath.begin(_thought.handle(), pace);
    return _thought.is_done();
  }
  const BotShotPlan& plan() const override { return _thought.result(); }

 private:
  // The order of these fields matters: the planner is built on the copied view, and the thought on
  // the planner and the breath.
  const BotView _view;
  Breath _breath;
  TurnPlanner _planner;
  Thought<BotShotPlan> _thought;
  bool _has_begun = false;
};

}  // namespace

BotTacticalBrain::BotTacticalBrain(const BotSeat& seat, int rival_level, uint64_t seed)
    : _level(seat.level, rival_level), _seed(seed) {}

Random BotTacticalBrain::chance(const BotView& view, Purpose purpose) const {
  // With three purposes, turn 5 takes seed + 15 to 17 and turn 6 goes on at 18, so no two share a
  // stream. Asking again for the same turn and purpose gives the same numbers.
  return Random(_seed + uint64_t(view.turn * PURPOSES + purpose));
}

std::optional<BattleItemId> BotTacticalBrain::decide_instant_item_before_shot(const BotView& view) {
  // The level must be resolved from the people in the match before it is read.
  _level.resolve(view.human_levels);
  return BotAI::decide_instant_item_before_shot(view, _level.now(), view.deck);
}

BotMovePlan BotTacticalBrain::decide_tactical_movement(const BotView& view, bool clean_line) {
  if (!view.already_used_instant_item && BattleItems::holds(view.deck, "teleport") &&
      BotAI::analyze_terrain_situation(view).calls_for_teleport())
    return {};  // it will be somewhere else in a moment
  Random random = chance(view, WALKING);
  return BotAI::decide_tactical_movement(view, clean_line, random);
}

std::unique_ptr<BotThinking> BotTacticalBrain::plan_bot_shot_turn_async(const BotView& view) {
  _level.resolve(view.human_levels);
  _seen = see(view);
  return std::make_unique<TurnThinking>(
      view,
      BotKnowledge{
          .level = _level.now(),
          .deck = view.deck,
          .memory = _memory,
          .weapon_rolls = chance(view, WEAPON_ROLLS),
          .aiming_errors = chance(view, AIMING_ERRORS)});
}

BotShotPlan BotTacticalBrain::plan_bot_shot_turn(const BotView& view) {
  const std::unique_ptr<BotThinking> thinking = plan_bot_shot_turn_async(view);
  thinking->go_on(AT_ONCE);
  return thinking->plan();
}

BotTacticalBrain::Seen BotTacticalBrain::see(const BotView& view) {
  Seen seen = {.revision = view.columns.revision, .phase = view.phase, .wind = view.wind};
  for (const BotView::Mobile& it : view.mobiles) seen.places[it.seat] = it.place;
  return seen;
}

// Anybody appearing or vanishing voids the plan. Moving by more than 4 does so just for the bot
// itself and its target; others may walk about.
bool BotTacticalBrain::still_holds(const BotShotPlan& plan, const BotView& view) const {
  const Seen now = see(view);
  const auto stayed = [&](Seat seat) {
    const auto &before = _seen.places[seat], &after = now.places[seat];
    return before && after && (*before - *after).length() <= STILL_THERE;
  };
  for (const Seat seat : ALL_SEATS)
    if (now.places[seat].has_value() != _seen.places[seat].has_value()) return false;
  return now.revision == _seen.revision && now.phase == _seen.phase && now.wind == _seen.wind &&
         stayed(view.seat) && (!plan.target || stayed(*plan.target));
}

void BotTacticalBrain::remember(const BotShotPlan& plan) {
  if (plan.aimed && plan.target) _memory[*plan.target] = plan.aimed;
}

BotMinds initialize_all_match_bots(const std::vector<BotSeat>& seats, int rival_level, uint64_t seed) {
  BotMinds minds;
  // Seeds are drawn through Random, not just counted up: chance() adds small numbers to them, so
  // with bare neighbours seat 1's walking would repeat seat 0's weapon rolls.
  for (const BotSeat& seat : seats)
    minds[seat.seat] =
        std::make_unique<BotTacticalBrain>(seat, rival_level, Random(seed + uint64_t(seat.seat)).bits());
  return minds;
}
