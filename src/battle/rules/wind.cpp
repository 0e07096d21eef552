/*
 * Draws a wind as an angle and a strength in steps, holds it for a drawn number of turns and
 * replaces it when a round closes. Each turn is counted either by advance_turn_wind(), which may
 * draw, or by count_remote_turn(), when winds arrive through set_wind_authoritative(). Every draw
 * advances the one generator, so devices with the same seed agree only while they make the same
 * calls in the same order.
 */
#include "battle/rules/wind.h"

#include "vehicles/rules/battle_log.h"

namespace {

constexpr int LEAST_TURNS = 6;
constexpr double SAME_DIRECTION = 0.35, TURNED_ASIDE = 0.65 * PI;  // a wind too much like the last is turned
constexpr double NOTICED = 1.2;  // a smaller difference to a peer's wind isn't a change

double angle_between(double one, double other) {
  const double gap = std::abs(one - other);
  // Goes the short way round the circle: 0.1 and 6.2 are about 0.18 apart, not 6.1.
  return std::min(gap, 2 * PI - gap);
}

}  // namespace

Wind::Wind(int64_t seed, double max_wind, int combatants)
    : _random(uint64_t(seed)), _max_wind(max_wind), _combatants(combatants) {
  draw_target();
}

int Wind::get_classic_wind_display_value() const {
  // With a maximum of 115, a wind of 57.5 shows as 13. The floor of 1 keeps a map without wind
  // from dividing by zero.
  return std::clamp(int(std::round(_current.length() / std::max(1.0, _max_wind) * STEPS)), 0, STEPS);
}

int Wind::largest_target() const {
  // Up to four combatants get a target of 6 to 10 turns, five or six get 6, and eight get 6 to 8.
  return _combatants <= 4 ? 10 : std::clamp(_combatants, LEAST_TURNS, 8);
}
void Wind::draw_target() {
  _target_turns = LEAST_TURNS + _random.pick(largest_target() - LEAST_TURNS + 1);
}
void Wind::keep_target_in_range() {
  if (_target_turns > largest_target()) draw_target();
}

void Wind::roll_wind() {
  const double last_angle = _angle;
  const int last_strength = _strength;
  _angle = _random.between(0, 2 * PI);
  _strength = _random.pick(STEPS + 1);
  if (_turn_counter > 0 && _strength == last_strength) {
    if (_strength == 0) {  // never two calms in a row
      _strength = 1 + _random.pick(STEPS);
    } else if (angle_between(_angle, last_angle) < SAME_DIRECTION) {
      _angle = std::fmod(_angle + TURNED_ASIDE, 2 * PI);
      // Moves one step up and wraps from 26 to 1, so it never becomes a calm.
      _strength = _strength % STEPS + 1;
    }
  }
  _current = at_angle(_angle, double(_strength) / STEPS * _max_wind);
  _turns_since_change = 0;
  wind_changed(_current);
}

void Wind::randomize_wind() {
  roll_wind();
  _turn_counter = std::max(_turn_counter, 1);
  keep_target_in_range();
}

void Wind::set_wind_authoritative(Vec wind) {
  if (!std::isfinite(wind.x) || !std::isfinite(wind.y)) return;
  // A smaller correction is still stored, but it isn't announced and doesn't restart the count of
  // turns.
  const bool is_change = _turn_counter == 0 || (wind - _current).length() >= NOTICED;
  _current = wind;
  _angle = wind.length() > 0.01 ? std::fmod(wind.angle() + 2 * PI, 2 * PI) : 0;
  _strength = get_classic_wind_display_value();
  _turn_counter = std::max(_turn_counter, 1);
  keep_target_in_range();
  if (!is_change) return;
  _turns_since_change = 0;
  wind_changed(_current);
}

bool Wind::advance_turn_wind(SeatSet alive, Seat acted) {
  if (_turn_counter == 0) {
    _acted = {};
    keep_target_in_range();
    roll_wind();
    _turn_counter = 1;
    return true;
  }
  _combatants = alive.count();
  // Shortens the target without a draw, so the generator stays in step.
  _target_turns = std::min(_target_turns, largest_target());
  _acted.add(acted);
  ++_turns_since_change;
  // The second condition closes a round by count, even if some seat hasn't acted.
  const bool is_closed = alive.without(_acted).empty() || _turns_since_change % std::max(1, _combatants) == 0;
  if (is_closed) _acted = {};
  // With four players and a target of 7, the rounds close at 4 and 8, so the wind changes after 8
  // turns.
  const bool is_due = is_closed && _turns_since_change >= _target_turns;
  if (is_due) {
    // Kept for the log, since roll_wind() sets the count to 0.
    const int turns = _turns_since_change;
    roll_wind();
    draw_target();
    BattleLog::tell(
        "GameManager: Rodada fechada após {} turnos -> Novo vento sorteado! Próxima mudança alvo: {} turnos.",
        turns,
        _target_turns);
  }
  ++_turn_counter;
  return is_due;
}

void Wind::count_remote_turn() {
  _turn_counter = std::max(_turn_counter, 1) + 1;
}
