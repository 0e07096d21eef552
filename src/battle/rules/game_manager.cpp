/*
 * Drives the cycle of turns. hand_turn_to() opens a turn, count_down() runs its clock, and
 * end_current_turn() closes it and plans an Advance, which step() counts down and end_step()
 * carries out through next_turn(). While a room decides, no Advance is planned, and
 * apply_authoritative_remote_turn() opens the turns instead. If neither happens in time,
 * watch_resolving() forces the match on. Whoever has the least delay is next, so all penalties and
 * shot costs work through the mobiles' delays.
 */
#include "battle/rules/game_manager.h"

#include "vehicles/rules/battle_log.h"

namespace {

// The first look comes 0.8 s after a turn, then one every 0.2 s until 4 s have passed.
// RESOLVING_AT_MOST must stay above that, or the watchdog would cut in before the planned advance
// has used its time.
constexpr int NEXT_TURN_AFTER = ticks(0.8), LOOKS_AGAIN_AFTER = ticks(0.2), WAITS_AT_MOST = ticks(4);
constexpr int RESOLVING_AT_MOST = ticks(6.5);
// 60 + 30 + 15 = 105 s: longer than the room itself may take for a shot and its result.
constexpr int ROOM_DECIDES_WITHIN =
    ticks(GameManager::ROOM_AWAITS_SHOT + GameManager::ROOM_AWAITS_RESULT + 15);
constexpr int CHARGING_GRACE = ticks(7.5), MOST_OVERTIME = ticks(15);

constexpr double DELAY_A_BONUS_POINT = 0.015;  // so much less, as a part of the delay

// A bonus of 20 gives 1 - 0.3 = 0.7. From 34 points on it stays at 0.5, and a negative bonus never
// makes the delay longer.
double delay_multiplier(const VehicleBase& mobile) {
  return std::clamp(1 - mobile.pilot().delay_bonus * DELAY_A_BONUS_POINT, 0.5, 1.0);
}

}  // namespace

GameManager::GameManager(
    const Setup& setup,
    BattleHost& host,
    const DestructibleTerrain& terrain,
    Mobiles& mobiles,
    Combatants& combatants)
    : _host(host),
      _terrain(terrain),
      _mobiles(mobiles),
      _combatants(combatants),
      _mode(setup.mode == MatchRuleMode::SCORE ? MatchRuleMode::SCORE : MatchRuleMode::SOLO),
      _is_lesson(setup.is_lesson),
      _turn_ticks(setup.is_lesson ? LESSON_TICKS : TURN_TICKS),
      _lives{1, 1},
      _wind(setup.wind_seed, setup.max_wind, setup.combatants) {
  // By score, a team has at least two lives, even if the setup asks for fewer.
  if (_mode == MatchRuleMode::SCORE) _lives.fill(std::max(2, setup.score_lives));
}

void GameManager::step() {
  if (!_match_begun || _is_game_over) return;
  look_for_falls();
  if (_advance && !_host.is_paused()) --_advance->ticks_left;
  watch_resolving();
  count_down();
}

void GameManager::end_step() {
  if (!_match_begun || _is_game_over) return;
  // Takes the list and leaves an empty one, so a death noted during the settling waits for the
  // next tick's end.
  Deaths deaths = std::exchange(_deaths, {});
  bool has_any = false;
  for (const Seat seat : ALL_SEATS) {
    // It doesn't count if the second mobile has come in since, or the player is out for another reason.
    if (deaths[seat].life == 0) continue;
    if (!combatant(seat).is_in_play() || deaths[seat].life != mobile(seat).life()) deaths[seat] = {};
    has_any |= deaths[seat].life > 0;
  }
  // Before the advance, so that the next turn is chosen after this tick's deaths have counted.
  if (has_any) settle(deaths);
  advance_when_due();
}

// Turns

void GameManager::setup_match() {
  ++_transition_seq;
  std::vector<Seat> seats;
  for (int place = 0; place < TEAM_SEATS; ++place)  // the teams take turns
    for (const Seat seat : {Seat(place), Seat(place + TEAM_SEATS)})
      if (combatant(seat).plays) seats.push_back(seat);
  for (int i = 0; i < int(seats.size()); ++i) {
    combatant(seats[size_t(i)]).order_priority = i;
    // Four players start with 0, 10, 20 and 30, which fixes the first round's order. Two both
    // start with 0, and order_priority decides.
    mobile(seats[size_t(i)]).set_delay_authoritative(seats.size() > 2 ? 10 * i : 0);
  }
  BattleLog::tell(
      "GameManager: Limite de abismo definido em Y = {:.1f} | Modo: {} | Vidas: {}x{}",
      ABYSS_Y,
      name_of(_mode),
      _lives[0],
      _lives[1]);
}

void GameManager::start_match() {
  BattleLog::tell("GameManager: Iniciando combate!");
  _match_begun = true;
  // In a room, the first turn comes from there too.
  if (!_obeys_room) next_turn();
}

std::vector<Seat> GameManager::in_turn_order(bool only_alive) const {
  std::vector<Seat> seats;
  for (const Seat seat : ALL_SEATS)
    if (combatant(seat).is_in_play() && (!only_alive || mobile(seat).is_alive())) seats.push_back(seat);
  // The least delay first. Equal delays go by order_priority, then by seat, so that the order is
  // the same on every device with the same delays.
  std::ranges::sort(seats, {}, [&](Seat seat) {
    return std::tuple(mobile(seat).delay(), combatant(seat).order_priority, seat);
  });
  return seats;
}

std::vector<DelayRankingEntry> GameManager::get_delay_ranking() const {
  std::vector<DelayRankingEntry> ranking;
  for (const Seat seat : in_turn_order(false)) ranking.push_back({seat, mobile(seat).delay()});
  return ranking;
}
std::optional<Seat> GameManager::get_next_participant() const {
  const std::vector<Seat> seats = in_turn_order(true);
  return seats.empty() ? std::nullopt : std::optional(seats.front());
}

void GameManager::next_turn() {
  ++_transition_seq;
  _advance.reset();
  if (check_victory_conditions() || _obeys_room) return;
  const std::optional<Seat> next = get_next_participant();
  if (!next) return log_line("GameManager Erro: Nenhum jogador valido encontrado para o proximo turno.");
  // Read before hand_turn_to() overwrites _current. In the first turn nobody has acted yet, so the
  // beginner stands in.
  const Seat acted = _current.value_or(*next);
  hand_turn_to(*next);
  SeatSet alive;
  for (const Seat seat : in_turn_order(true)) alive.add(seat);
  if (!_is_lesson) _wind.advance_turn_wind(alive, acted);
  tell_turn_start();
}

void GameManager::apply_authoritative_remote_turn(Seat next_player) {
  _resolving_ticks = 0;  // also for a seat that can't play: the room has answered
  if (_is_game_over || !combatant(next_player).is_in_play()) return;
  ++_transition_seq;
  // A turn still running here is closed without a penalty and without planning an advance, since
  // its successor begins right below.
  if (_is_turn_active && _current) turn_ended(*_current);
  hand_turn_to(next_player);
  _wind.count_remote_turn();
  tell_turn_start();
}

void GameManager::end_remote_turn() {
  if (_is_turn_active) time_out();
}

void GameManager::obey_room(bool on) {
  // The flag changes first, because plan_next_turn() refuses while the room is obeyed. Leaving the
  // room between two turns plans the next one at once, as soon as all is at rest; a running turn
  // simply goes on.
  if (std::exchange(_obeys_room, on) == on) return;
  _resolving_ticks = 0;
  if (on)
    _advance.reset();
  else if (_match_begun && !_is_turn_active)
    plan_next_turn({.waits_for_rest = true});
}

// In a room, that's for the server.
void GameManager::plan_next_turn(Advance how) {
  if (!_is_game_over && !_obeys_room) _advance = how;
}

// The next player's delay becomes 0, and all others keep their distance to it.
void GameManager::hand_turn_to(Seat seat) {
  ++_turns_started;
  _advance.reset();
  _verdict.reset();
  // Kept apart, since the loop changes this seat's delay as well. With 300 for the next player,
  // 450 and 700 become 150 and 400. A dead player still in the match may have had less than 300,
  // and stops at 0.
  const int delay = std::max(0, mobile(seat).delay());
  for (const Seat other : ALL_SEATS)
    if (combatant(other).is_in_play())
      mobile(other).set_delay_authoritative(std::max(0, mobile(other).delay() - delay));

  _current = seat;
  ++combatant(seat).turns;
  _is_turn_active = true;
  _ticks_left = _turn_ticks;
  _is_charging = false;
  _resolving_ticks = _overtime_ticks = _grace_ticks = 0;
  mobile(seat).reset_turn_fuel();
  mobile(seat).regenerate_turn_passives();
}

void GameManager::tell_turn_start() {
  BattleLog::tell(
      "GameManager: INÍCIO DE TURNO -> {} (Delay Atual: {})",
      combatant(*_current).label,
      mobile(*_current).delay());
  // Tells the full 25 s. count_down() tells the rest, from 24 to 0.
  turn_timer_tick(_turn_ticks / PHYSICS_FIXED_HZ);
  turn_started(*_current);
}

void GameManager::end_current_turn() {
  // A second call for the same turn does nothing, so its end is told only once.
  if (!_is_turn_active) return;
  ++_transition_seq;
  _is_turn_active = _is_charging = false;
  _resolving_ticks = _grace_ticks = 0;
  // The first 0.8 s already count as waited. _current stays as it is, because next_turn() still
  // needs to know who acted.
  plan_next_turn({.ticks_left = NEXT_TURN_AFTER, .waited = NEXT_TURN_AFTER, .waits_for_rest = true});
  BattleLog::tell(
      "GameManager: FIM DE TURNO -> {} (Delay Acumulado: {})",
      combatant(*_current).label,
      mobile(*_current).delay());
  turn_ended(*_current);
}

void GameManager::forfeit_turn() {
  if (!_is_turn_active) return;
  // The same price as a time-out, but turn_timed_out isn't told.
  mobile(*_current).add_delay(TIMEOUT_DELAY);
  end_current_turn();
}

void GameManager::advance_when_due() {
  if (!_advance || _advance->ticks_left > 0 || _host.is_paused()) return;
  // Something still moves: look again later, up to the limit. After that the shots are cleared and
  // the turn begins regardless.
  if (_advance->waits_for_rest && is_in_flight()) {
    if (_advance->waited < WAITS_AT_MOST) {
      _advance->ticks_left = LOOKS_AGAIN_AFTER;
      _advance->waited += LOOKS_AGAIN_AFTER;
      return;
    }
    ++_safety_nets;
    log_line(format_text(
        "GameManager [Anti-Deadlock]: Forcando next_turn() apos {:.1f}s em RESOLVING (seq={}).",
        _advance->waited * TICK,
        _transition_seq));
    _host.clear_orphan_shots();
  }
  next_turn();
}

// A safety net for when nothing else begins the next turn.
void GameManager::watch_resolving() {
  // A running turn or an open shot starts the count afresh, while a pause only holds it.
  if (_is_turn_active || _host.is_shot_open())
    _resolving_ticks = 0;
  else if (!_host.is_paused())
    ++_resolving_ticks;
  if (_resolving_ticks < (_obeys_room ? ROOM_DECIDES_WITHIN : RESOLVING_AT_MOST)) return;
  ++_safety_nets;
  _obeys_room = false;  // its server counts as lost
  log_line(format_text(
      "GameManager [Anti-Deadlock Watchdog]: Estado RESOLVING retido por {:.2f}s sem turno ativo (seq={}). "
      "Forcando next_turn().",
      _resolving_ticks * TICK,
      _transition_seq));
  _resolving_ticks = 0;
  _host.clear_orphan_shots();
  // Set directly, with no ticks left and no wait for rest: the next turn is due at the end of this
  // same tick.
  _advance = Advance();
}

// The clock

// Only a shot stops the clock. If driving did, players could hold their turn for as long as they like.
void GameManager::count_down() {
  if (!_is_turn_active || _host.is_shot_open() || _host.is_paused() || _is_lesson) return;
  if (_ticks_left > 0 && --_ticks_left % PHYSICS_FIXED_HZ == 0)
    turn_timer_tick(_ticks_left / PHYSICS_FIXED_HZ);
  // If another device decides for this seat, the clock stays at 0 here until that device's word
  // comes.
  if (_ticks_left > 0 || !_host.decides_for(*_current)) return;

  // Grace is used up only after the turn's time. Each new charge renews its 7.5 s, but the
  // overtime adds up over the whole turn, so repeated charging gains 15 s at most.
  if (_grace_ticks > 0 && --_grace_ticks > 0 && ++_overtime_ticks < MOST_OVERTIME) return;
  time_out();
}

void GameManager::time_out() {
  const Seat late = *_current;
  BattleLog::tell(
      "GameManager: TEMPO ESGOTADO (25s) para {}! Aplicando penalidade de delay (+400).",
      combatant(late).label);
  mobile(late).add_delay(TIMEOUT_DELAY);
  // Told while the turn is still active, and before turn_ended.
  turn_timed_out(late);
  end_current_turn();
}

// A charge may be finished after the turn's time. One that is given up buys no time.
void GameManager::set_charging(bool charging) {
  if (!_is_turn_active) return;
  _is_charging = charging;
  _grace_ticks = charging ? CHARGING_GRACE : 0;
}

int GameManager::get_turn_thinking_delay(Seat shooter) const {
  // Multiplies before it divides, so parts of a second count: 10 s cost 80, half a second 4. With
  // a multiplier of 0.7, the 80 become 56.
  const int raw = (_turn_ticks - _ticks_left) * TIME_DELAY_PER_SECOND / PHYSICS_FIXED_HZ;
  return int(std::round(raw * delay_multiplier(mobile(shooter))));
}

int GameManager::get_shot_delay(Seat shooter, WeaponType weapon) const {
  const VehicleBase& vehicle = mobile(shooter);
  const int delay = vehicle.mobile()->weapon(weapon).delay;
  // The floor comes after the bonus: a weapon's delay of 200 at 0.7 would be 140, and is raised to
  // 180.
  return std::max(LEAST_SHOT_DELAY, int(std::round(delay * delay_multiplier(vehicle))));
}
