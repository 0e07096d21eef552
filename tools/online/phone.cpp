/*
 * Runs one phone's match together with a player who acts in it by himself. As a turn of his seat
 * begins, a coroutine starts that waits, lets a bot plan and gives the match its commands; the
 * beginning or end of any turn stops it. Meanwhile the phone keeps a Moment of each turn's
 * beginning while it isn't alone, for comparison with other phones. Phone::step drives it all, at
 * the phone's own pace.
 */
#include "online/phone.h"

SimulatedPlayer::SimulatedPlayer(Match& match, Seat me, const MakeBotMinds& make, const Habits& habits)
    : Living(match.time()),
      _match(match),
      _me(me),
      _habits(habits),
      _minds(
          make({{.seat = me, .level = match.combatants[me].level}}, 0, uint64_t(match.setup.private_seed))),
      _random(uint64_t(match.setup.private_seed)) {
  listen(match.rules.turn_started, [this](Seat seat) {
    _turn.stop();
    if (seat == _me) _turn = play();
  });
  // Ends the waits in play(), too: its loops on may_act have no limit of their own.
  listen(match.rules.turn_ended, [this](Seat) { _turn.stop(); });
}

Task SimulatedPlayer::play() {
  if (_random.chance(_habits.sleeps)) co_return;
  co_await seconds(_random.between(0.5, 3));
  while (!_match.may_act(_me)) co_await seconds(0.5);
  if (_random.chance(_habits.falls)) {
    _match.overrule().mobile(_me)->set_place_authoritative({20, 1000}, 0, false);
    co_return;
  }
  if (_random.chance(_habits.swaps)) _match.swap_tag(_me);
  if (_habits.shows_aim) co_await drive_about();
  // Planned only now, since swapping and driving change the view from which the bot aims.
  const std::unique_ptr<BotThinking> thinking = _minds[_me]->plan_bot_shot_turn_async(_match.bots.view(_me));
  while (!thinking->go_on(AT_ONCE)) {
  }
  const BotShotPlan plan = thinking->plan();
  if (!plan.valid) co_return;
  // The planning itself took no time in the match, so its duration is waited for here. Much may
  // happen meanwhile, hence the second look at may_act.
  co_await seconds(plan.think_duration);
  while (!_match.may_act(_me)) co_await seconds(0.5);
  _match.choose_weapon(_me, plan.weapon);
  if (plan.item) _match.use_item(_me, *plan.item);
  if (_habits.shows_aim) co_await aim(plan);
  if (_random.chance(_habits.fires_driving)) {
    _match.drive(_me, _random.chance(0.5) ? 1 : -1);
    co_await seconds(0.5);
  }
  // The shot takes angle and force from the plan, not from where aim() left the cannon. Only a
  // shot that the match accepts is remembered.
  if (_match.fire({.seat = _me, .angle = plan.angle, .force = plan.force})) _minds[_me]->remember(plan);
}

Task SimulatedPlayer::drive_about() {
  _match.drive(_me, _random.chance(0.5) ? 1 : -1);
  co_await seconds(_random.between(0.1, 0.8));
  _match.drive(_me, 0);
  while (_match.field.is_anything_moving()) co_await next_frame();
}

Task SimulatedPlayer::aim(BotShotPlan plan) {
  constexpr double TURNS = 0.6, CHARGES = 9;  // degrees and force a tick
  const VehicleBase& own = *_match.mobiles[_me];
  // Turns the vehicle round by driving for single frames. This comes first, as the local angle
  // below is measured on the side it faces.
  while (_match.may_act(_me) && own.aim().faces_right() != plan.faces_right) {
    _match.drive(_me, plan.faces_right ? 1 : -1);
    co_await next_frame();
    _match.drive(_me, 0);
  }
  // The huge first value lets the first step pass. If each step turns fully, 1.5 degrees become
  // 0.9, then 0.3, which is below TURNS and ends it. At the cannon's limit the way doesn't shrink,
  // and that ends it as well.
  for (double before = 1e9, way; _match.may_act(_me); before = way) {
    way = own.aim().to_local(plan.angle, own.chassis().tilt()) - own.aim().current_angle();
    if (std::abs(way) < TURNS || std::abs(way) >= std::abs(before)) break;  // the cannon goes no further
    _match.turn_cannon(_me, std::clamp(way, -TURNS, TURNS));
    co_await next_frame();
  }
  // Stays below the planned force: for 30 it shows 0, 9, 18 and 27.
  for (double force = 0; force < plan.force && _match.may_act(_me); force += CHARGES) {
    _match.charge(_me, force);
    co_await next_frame();
  }
  _match.end_charge(_me);
}

Moment moment_of(const Match& match) {
  Moment moment = {
      .players = resolved_states(match.field),
      .craters = match.terrain.export_craters_snapshot(),
      .heal_pots = match.shots.heal_pots(),
      .wind = match.rules.wind().current_wind(),
      .phase = match.weather.get_current_phase(),
      .lives = {match.rules.score_lives(Team::A), match.rules.score_lives(Team::B)},
      .thor_energy = match.cannon.thor_accumulated_energy()};
  // Moments are compared field by field, so whatever a dead player still carries would count as a
  // difference.
  for (ResolvedTankState& player : moment.players)
    if (!player.alive) player = {.slot_idx = player.slot_idx};
  return moment;
}

Phone::Phone(const Schedule& world, const Setup& setup, const MapData& map, const MakeBotMinds& minds)
    : Living(world),
      row(std::to_string(int(*setup.match.local_seat)), setup.send, setup.server_keeps_row),
      _match(setup.match, map, minds),
      _online(*_match, row, *setup.match.local_seat),
      _player(*_match, *setup.match.local_seat, minds, setup.habits),
      _pace(setup.pace) {
  // A turn number that begins again replaces its earlier moment.
  listen(_match->rules.turn_started, [this](Seat) {
    if (!_online->is_alone()) turns[row.turn_number()] = moment_of(*_match);
  });
  listen(_online->result_applied, [this](bool changed) {
    ++results;
    corrected += changed;
  });
  // Comes last, so that a turn beginning in here already finds the player and both listeners.
  _match->start();
}

// Twice as fast while later turns wait in the row, or everybody would wait for a slow phone.
void Phone::step() {
  // The remainder is kept for the next call: at pace 0.4 the sums are 0.4, 0.8 and 1.2, so the
  // third call runs one tick and 0.2 stays.
  for (_ticks_due += row.is_behind() ? 2 * _pace : _pace; _ticks_due >= 1; --_ticks_due) {
    _online->step();
    _match->step();
  }
}
