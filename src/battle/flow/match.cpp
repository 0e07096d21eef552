/*
 * Runs a match in fixed ticks and joins its parts: the rules start and end turns, and the match
 * answers by starting the shot flow, the weather and the bots. Commands act on the field between
 * ticks, mostly after asking may_act(). Deaths are collected during a tick and settled near its
 * end, where a second mobile may step in before the rules hear of them. Pauses and changes of who
 * decides stop a bot's turn or play it afresh.
 */
#include "battle/flow/match.h"

#include "battle/flow/respawn.h"
#include "battle/setup/rules/spawning.h"
#include "catalogue/ranks.h"

static BotMinds make_minds(const MatchSetup& setup, const Combatants& combatants, const MakeBotMinds& make) {
  std::vector<BotSeat> bots;
  for (const Seat seat : ALL_SEATS)
    if (combatants[seat].plays && combatants[seat].is_bot)
      bots.push_back({.seat = seat, .level = Ranks::clamp_level(setup.seats[seat].level)});
  // Widened before 1 is added, so the sum is made in 64 bits.
  return make(bots, setup.rival_level, uint64_t(setup.private_seed) + 1);
}

Match::Match(const MatchSetup& match_setup, const MapData& match_map, const MakeBotMinds& make)
    : Living(schedule),
      setup(match_setup),
      map(match_map),
      _field(setup, map, *this),
      _flow(schedule, _field, setup, _arsenal),
      _ledger(schedule, _field, *_flow),
      _bots(schedule, _field, *_flow, _arsenal, make_minds(setup, _field.combatants, make)) {
  // Runs before the listeners below exist, so they hear nothing of what it signals.
  _field.rules.setup_match();

  for (VehicleBase& mobile : _field.mobiles)
    listen(mobile.died, [this](VehicleBase& it) { _died.add(it.seat()); });
  listen(_field.rules.turn_started, [this](Seat) { begin_turn(); });
  listen(_field.rules.turn_ended, [this](Seat seat) {
    _bots->stop();
    _flow->end_turn(seat);
  });
  // Adds 1 for a bot and 0 for a person, whose timeout is nothing unusual.
  listen(_field.rules.turn_timed_out, [this](Seat seat) { _bot_timeouts += combatants[seat].is_bot; });
  listen(_field.rules.game_won, [this](std::optional<Team>) { _bots->stop(); });
  listen(_field.rules.participant_eliminated, [this](Seat seat, EliminationReason why) {
    // Whoever leaves or is out by score wasn't killed, so nobody gets a kill for it.
    if (!has_left(why) && why != EliminationReason::SCORE_ZERADO)
      _ledger->record_participant_kill(seat, _field.mobiles[seat]->life(), true);
  });
}

void Match::start() {
  _field.rules.start_match();
}

bool Match::think(const Pace& pace) {
  return _bots->think(pace);
}

void Match::step() {
  // Finishes the bot's thought before anything moves, so the tick's result doesn't depend on how
  // much thinking was done between ticks.
  while (!think(AT_ONCE)) {
  }
  _field.rules.step();
  drive_on();
  const double gravity = field.effective_gravity();
  for (VehicleBase& mobile : _field.mobiles) mobile.step(_field.terrain.island(), gravity);
  _field.shots.step();
  _flow->step();
  schedule.advance(TICK);
  // After movement, shots and the waiting tasks, so that deaths from all of them are settled in
  // the same tick, and before the rules close it.
  settle_deaths();
  _field.rules.end_step();
  _field.terrain.end_step();
}

int Match::safety_nets() const {
  return _field.rules.safety_nets() + _flow->safety_nets() + _bot_timeouts;
}

void Match::begin_turn() {
  _flow->begin_turn();
  advance_weather();
  // The old task is stopped before a new one starts, and the bot comes last so that it plays with
  // this turn's weather.
  _bots->stop();
  play_for_bot();
}

void Match::play_for_bot() {
  const std::optional<Seat> seat = _field.rules.current_player();
  // It's called from several places, also in the middle of a turn, so it checks everything itself
  // and does nothing if no bot can play now.
  if (is_paused() || is_shot_open() || !seat || !_field.rules.is_turn_of(*seat)) return;
  if (combatants[*seat].is_bot && decides_for(*seat)) _bots->play(*seat);
}

// A room sets it before it begins the turn. In a lesson it never changes.
void Match::advance_weather() {
  if (!_field.rules.obeys_room() && !setup.is_lesson) _field.weather.advance_turn();
}

void Match::wait_for(Seat seat, bool missing) {
  // Only the change between paused and running matters. If seats 1 and 2 are missing and 1
  // returns, the match still waits; when 2 returns, the bot starts its turn again.
  const bool was_paused = is_paused();
  missing ? _missing.add(seat) : _missing.remove(seat);
  if (is_paused() && !was_paused) _bots->stop();
  if (!is_paused() && was_paused) play_for_bot();
}

void Match::decide_for(SeatSet seats) {
  const SeatSet before = std::exchange(_decided_here, seats);
  const std::optional<Seat> seat = _field.rules.current_player();
  // Nothing changes for the current seat, so a bot's running turn isn't begun again.
  if (!seat || before.has(*seat) == seats.has(*seat)) return;
  seats.has(*seat) ? play_for_bot() : _bots->stop();
}

Refusal Match::use_item(Seat seat, BattleItemId item) {
  return may_act(seat) ? _arsenal.use_item(seat, item) : Refusal("");
}

Refusal Match::swap_tag(Seat seat) {
  constexpr int DELAY = 150;
  VehicleBase& mobile = *_field.mobile(seat);
  if (!may_act(seat) || rules.turn_state() == TurnState::CHARGING) return "";
  if (!mobile.tag_partner() || !mobile.tag_partner()->is_alive) return "2º Mobile indisponível!";
  if (mobile.tag_swapped_this_turn()) return "TAG já usado neste turno!";
  mobile.perform_tag_swap();
  mobile.add_delay(DELAY);
  // Done after the swap, so that the weapon is read from the mobile as it now is; the item that
  // the seat had armed is passed on with it.
  _arsenal.aim_with(seat, mobile.aim().weapon(), _field.combatant(seat).armed_item);
  _tag_swapped(seat);
  return {};
}

void Match::turn_cannon(Seat seat, double degrees) {
  VehicleBase& mobile = *_field.mobile(seat);
  if (may_act(seat)) mobile.set_current_angle(mobile.aim().current_angle() + degrees);
}

void Match::drive(Seat seat, int way) {
  // Stopping needs no right to act, so it also works during a pause, but only the seat that is
  // driving can do it.
  if (way == 0 ? _drive.seat == seat : may_act(seat)) _drive = {seat, way};
}

// During a pause the mobile stands still, but drives on afterwards.
void Match::drive_on() {
  if (_drive.way == 0) return;
  // The order is forgotten, or the mobile would drive off by itself in the seat's next turn.
  if (is_shot_open() || !rules.is_turn_of(_drive.seat))
    _drive = {};
  else if (may_act(_drive.seat))
    _field.mobile(_drive.seat)->move_vehicle(_field.terrain.island(), _drive.way, field.effective_gravity());
}

void Match::charge(Seat seat, double force) {
  if (!may_act(seat)) return;
  // Repeated calls only change the force; charging is begun by the first.
  if (rules.turn_state() != TurnState::CHARGING) _field.rules.set_charging(true);
  _field.mobile(seat)->set_charging_power(true, force / MAX_SHOOT_FORCE);
}

void Match::end_charge(Seat seat) {
  // Asks only for the turn and not for may_act(), so that a charge can also be ended during a
  // pause.
  if (!rules.is_turn_of(seat)) return;
  _field.rules.set_charging(false);
  _field.mobile(seat)->set_charging_power(false);
}

void Match::settle_deaths() {
  // Emptied first, so a death that is caused while settling waits for the next tick. Seats are
  // settled in their fixed order, not in the order of dying.
  const SeatSet died = std::exchange(_died, {});
  for (const Seat seat : ALL_SEATS)
    if (died.has(seat) && !try_handle_tag_emergency_swap(*_field.mobiles[seat]))
      _field.rules.note_death(seat);
}

// A fall takes both mobiles.
bool Match::try_handle_tag_emergency_swap(VehicleBase& mobile) {
  const bool has_partner = mobile.tag_partner() && mobile.tag_partner()->is_alive;
  if (_field.rules.is_game_over() || !has_partner || mobile.place().y >= ABYSS_Y) return false;
  // The lost mobile and its kill are noted before the swap, which replaces the mobile and could
  // change the life that is read.
  const MobileId outgoing = mobile.mobile();
  _ledger->record_participant_kill(mobile.seat(), mobile.life(), false);
  mobile.perform_tag_swap(false);
  _tag_emergency(mobile.seat(), outgoing);
  return true;
}

void Match::respawn_vehicle_from_sky(Seat seat, int lives_left) {
  VehicleBase& mobile = *_field.mobiles[seat];
  // The life counter already stands at the new life, so the lost one is 1 less. Recorded before
  // the drop, so that the kill has the old place.
  _ledger->record_participant_kill(seat, mobile.life() - 1, false);
  std::vector<double> others;
  for (const Seat other : ALL_SEATS)
    if (other != seat && field.lives(other)) others.push_back(_field.mobiles[other]->place().x);
  const Vec landing = find_respawn_place(
      _field.terrain.columns(), others, setup.seed_of_room_or(OFFLINE_RESPAWN_SEED), seat, lives_left);
  // Keeps its sign, as that gives the direction. Landing at 500 with opponents at 300 and 620
  // gives -200, then 120, which is nearer, so it faces the one at 620. With no living opponent it
  // stays infinite and counts as above 0.
  double way = std::numeric_limits<double>::infinity();  // to the nearest opponent, who is faced
  for (const Seat other : ALL_SEATS) {
    if (!field.lives(other) || !field.are_opponents(seat, other)) continue;
    const double there = _field.mobiles[other]->place().x - landing.x;
    if (std::abs(there) < std::abs(way)) way = there;
  }
  mobile.set_facing(way > 0);
  mobile.drop_from_sky(landing);
  _dropped_from_sky(seat, landing);
}
