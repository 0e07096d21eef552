/*
 * Plays a bot's turn as a task: it faces its target, may use an item, walks, plans a shot, aims
 * and fires. Planning is spread out: the turn puts a plan in _thinking and waits, while think()
 * must be called until it returns true; it then wakes the turn by _thought. A turn that runs to
 * its end either fires or forfeits, unless another device's shot is open. play() and stop() both
 * drop a plan that is still in the making.
 */
#include "battle/flow/bot_driver.h"

#include "ai/bot_movement.h"
#include "ai/bot_targets.h"

namespace {

constexpr double SHORTEST_WALK = 24, LONGEST_WALK = 115, NO_WALK = 16;
constexpr double WALK_SPEED = 95;
constexpr int LONGEST_SLIDE = ticks(1.5);  // down a slope, before it aims all the same
constexpr Seconds SHORTEST_WALK_TIME = 0.32, LONGEST_WALK_TIME = 0.85;
constexpr double MARGIN = 44, LEFT = PLAYABLE_ARENA_MIN_X + MARGIN, RIGHT = PLAYABLE_ARENA_MAX_X - MARGIN;

constexpr double LOOKS_AHEAD = 46, HIGHEST_STEP = 28, DEEPEST_STEP = 70;

}  // namespace

BotDriver::BotDriver(Schedule& schedule, MatchField& field, ShotFlow& flow, Arsenal& arsenal, BotMinds minds)
    : Living(schedule), _field(field), _flow(flow), _arsenal(arsenal), _minds(std::move(minds)) {}

void BotDriver::play(Seat seat) {
  // A plan left from the last turn goes first, or think() could finish it and wake the new turn
  // with it.
  _thinking.reset();
  _turn = play_turn(seat);
}
void BotDriver::stop() {
  _turn.stop();
  _thinking.reset();
}

bool BotDriver::think(const Pace& pace) {
  // With no plan in the making there's nothing to wait for, so the caller hears that it's done.
  if (!_thinking) return true;
  if (!_thinking->go_on(pace)) return false;
  // The woken turn may clear _thinking, so it mustn't be touched after this.
  _thought();
  return true;
}

Task BotDriver::play_turn(Seat seat) {
  co_await next_frame();  // all listeners must have heard of the turn first
  BotMind& mind = *_minds[seat];
  VehicleBase& bot = *_field.mobile(seat);
  // Reset before the first view(), which passes the flag on to the bot's mind.
  _used_instant_item = false;
  if (const auto target = view(seat).target) {
    const Vec there = _field.mobile(*target)->place();
    bot.set_facing(there.x >= bot.place().x);
    use_instant_item(seat);
    // The view is taken anew after the item, which may have changed the wind, the bot's health or
    // its deck.
    const BotMovePlan move = mind.decide_tactical_movement(
        view(seat), BotAI::has_clean_line(_field.columns(), bot.place(), there));
    if (move.should_move && bot.fuel() > BotAI::LEAST_FUEL) co_await walk(seat, move.dir, move.distance);
    // Waits until the bot has stopped sliding, since the shot is planned from where it stands. The
    // limit keeps a bot that doesn't come to rest from holding up the match.
    for (int tick = 0; tick < LONGEST_SLIDE && !bot.at_rest(_field.island()); ++tick) co_await next_frame();
  }
  // Runs twice at most. If the first plan no longer holds after aiming, a second is made, and that
  // one is fired without another check, so the turn can't go on replanning.
  for (bool is_second_plan = false;; is_second_plan = true) {
    _thinking = mind.plan_bot_shot_turn_async(view(seat));
    co_await _thought;
    const BotShotPlan plan = _thinking->plan();
    // The plan was taken out above. With _thinking empty, think() has nothing to do during the
    // aiming.
    _thinking.reset();
    if (!plan.valid) {
      _field.rules.forfeit_turn();
      co_return;
    }
    co_await aim(seat, plan);
    if (!is_second_plan && !mind.still_holds(plan, view(seat))) continue;
    fire(seat, plan);
    co_return;
  }
}

void BotDriver::use_instant_item(Seat seat) {
  const auto item = _minds[seat]->decide_instant_item_before_shot(view(seat));
  // No refusal means that the item was used, hence the negation. A refused item leaves the flag
  // false.
  _used_instant_item = item && (*item)->is_instant() && !_arsenal.use_item(seat, *item);
}

// It takes as long as planned, even if something blocks the way.
Task BotDriver::walk(Seat seat, int dir, double distance) {
  VehicleBase& bot = *_field.mobile(seat);
  const double from = bot.place().x;
  // The planned distance is brought to between 24 and 115, then cut at the arena's margins. What
  // is left near an edge can be under NO_WALK, and the bot stays put.
  const double to = std::clamp(from + dir * std::clamp(distance, SHORTEST_WALK, LONGEST_WALK), LEFT, RIGHT);
  const double whole = std::abs(to - from);
  if (whole < NO_WALK) co_return;
  // Taken again from the goal: a bot that stands beyond the margin is sent back inside, which can
  // be against the planned direction.
  dir = to > from ? 1 : -1;
  bot.set_facing(dir > 0);
  // A way of 57 takes 57 / 95 = 0.6 s. The shortest, 24, is stretched from 0.25 to 0.32 s, and 115
  // is pressed from 1.21 into 0.85 s, so long walks are faster than WALK_SPEED.
  const int duration = ticks(std::clamp(whole / WALK_SPEED, SHORTEST_WALK_TIME, LONGEST_WALK_TIME));
  double walked = 0;
  bool is_blocked = false;
  for (int tick = 1; tick <= duration; ++tick) {
    co_await next_frame();
    // Each step is the difference between two points of the eased way, so the steps add up to the
    // whole and don't gather rounding errors.
    const double until_now = whole * sine_both(double(tick) / duration);
    const double step = until_now - std::exchange(walked, until_now);
    // Once blocked, the bot makes no further attempts, and the remaining ticks just pass.
    if (!is_blocked) is_blocked = !take_step(bot, dir, step);
  }
}

bool BotDriver::take_step(VehicleBase& bot, int dir, double length) {
  constexpr double A_TICK = Chassis::DRIVE_SPEED * TICK;
  // The easing makes the first and last steps tiny. They count as taken, or the walk would be
  // blocked at its start.
  if (length < 0.05) return true;
  const ColumnTable& columns = _field.columns();
  const Vec place = bot.place();
  const double ahead = place.x + dir * LOOKS_AHEAD, next = place.x + dir * std::max(2.0, length);
  if (ahead < LEFT - 20 || ahead > RIGHT + 20 || next < LEFT || next > RIGHT || bot.fuel() <= 0) return false;
  // Heights grow downwards. If the bot stands at 300 and the ground 46 ahead is lower than 370, it
  // stops before the edge.
  if (columns.get_surface_y_at(ahead, place.y - 30) > place.y + DEEPEST_STEP) return false;
  const double here = columns.get_surface_y_at(place.x, place.y - 36);
  const double there = columns.get_surface_y_at(next, place.y - 36);
  // The same test for the step itself: the ground may rise by 28 at most and drop by 70.
  if (here - there > HIGHEST_STEP || there - here > DEEPEST_STEP) return false;
  // The length is given in ticks of normal driving, held between half a tick's way and three.
  const Chassis::Moved moved = bot.move_vehicle(
      _field.island(), dir * std::clamp(length / A_TICK, 0.5, 3.0), _field.effective_gravity());
  // A step counts if the bot got a little way, or if nothing blocked it.
  return moved.driven >= 0.15 || !moved.is_blocked;
}

// The cannon reaches its angle before the force is all there.
Task BotDriver::aim(Seat seat, BotShotPlan plan) {
  VehicleBase& bot = *_field.mobile(seat);
  bot.set_facing(plan.faces_right);  // not always towards its target
  _arsenal.aim_with(seat, plan.weapon, plan.item);
  if (plan.item) bot.trigger_item_fire_state();
  aiming(seat, plan);

  const double from = bot.aim().current_angle(), to = bot.aim().to_local(plan.angle, bot.chassis().tilt());
  // Even a weak plan shows at least 15% of the force. This is only for the display: fire() uses
  // the plan's own force.
  const double force = std::clamp(plan.force / MAX_SHOOT_FORCE, 0.15, 1.0);
  // One tick at least, so the loop runs and the cannon reaches its angle even when the plan has no
  // thinking time.
  const int duration = std::max(1, ticks(plan.think_duration));
  const Finally stop_charging{[&bot] { bot.set_charging_power(false); }};  // also if a pause ends the task
  for (int tick = 1; tick <= duration; ++tick) {
    co_await next_frame();
    const double done = sine_both(double(tick) / duration);
    // The angle is reached at 0.72 of the eased time, and the force grows from 0.3 to the end. At
    // 0.65 the cannon has about 90% of its turn, and the force half of its rise.
    bot.set_current_angle(mix(from, to, std::min(1.0, done / 0.72)));
    bot.set_charging_power(true, mix(0.18, force, std::clamp((done - 0.3) / 0.7, 0.0, 1.0)));
  }
}

// The shot has the planned angle, even if the cannon can't turn that far.
void BotDriver::fire(Seat seat, BotShotPlan plan) {
  // The item goes first, so that the shot finds it armed. It isn't spent if the seat may no longer
  // act.
  if (plan.item && _flow.may_act(seat)) _arsenal.use_item(seat, *plan.item);
  const bool fired = _flow.fire({.seat = seat, .angle = plan.angle, .force = plan.force});
  // Only a shot that went out is remembered, so the bot's mind doesn't build on one that never
  // flew.
  if (fired)
    _minds[seat]->remember(plan);
  else if (!_flow.is_shot_open())  // an open one is another device's, and will end the turn
    _field.rules.forfeit_turn();
}

BotView BotDriver::view(Seat seat) const {
  BotView view = {
      .seat = seat,
      .wind = _field.effective_wind(),
      .gravity = _field.effective_gravity(),
      .max_wind = _field.rules.wind().max_wind(),
      .phase = _field.weather.get_current_phase(),
      .thor_level = _field.cannon.thor_level(),
      .columns = _field.columns(),
      .turn = _field.rules.turns_started(),
      .fuel = _field.mobile(seat)->fuel(),
      .ss_cooldown = _field.combatant(seat).ss_cooldown,
      .deck = _field.combatant(seat).deck,
      .attack_multiplier = _field.mobile(seat)->pilot().attack_multiplier,
      .already_used_instant_item = _used_instant_item};
  for (const Seat other : ALL_SEATS) {
    // The bot is in its own view even if it has just died: the rules settle that only when the tick ends.
    const bool is_own = other == seat;
    if (!is_own && !_field.combatant(other).is_in_play()) continue;
    // Levels are noted before the test for life, so a human who is still in play counts even when
    // the mobile has just died.
    if (!_field.combatant(other).is_bot) view.human_levels.push_back(_field.combatant(other).level);
    const VehicleBase& it = *_field.mobile(other);
    if (!is_own && !it.is_alive()) continue;
    view.mobiles.push_back(
        {.seat = other,
         .team = it.team(),
         .mobile = it.mobile(),
         .place = it.place(),
         .tilt = it.chassis().tilt(),
         .health = it.hull().health(),
         .max_health = it.hull().max_health(),
         .shield_hp = it.hull().shield_hp(),
         .delay = it.delay(),
         .is_bungee_guarded = it.is_bungee_guarded(),
         .has_had_turn = _field.combatant(other).turns > 0,
         .defense_multiplier = it.pilot().defense_multiplier});
  }
  // Chosen last, because the choice is made from the view and needs its list of mobiles complete.
  view.target = BotAI::select_target_for_bot(view);
  return view;
}
