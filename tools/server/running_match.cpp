#include "server/running_match.h"

#include "ballistics/flight.h"

namespace {

constexpr int WINDOW = ticks(45), PAUSES_A_TEAM = 2;
constexpr int SHOOTS_WITHIN = ticks(60), RESOLVES_WITHIN = ticks(30), FORCED_DELAY = 400;
constexpr int MOST_CRATERS = 10000;

std::optional<Seat> seat_in(const Record& record) {
  return find_seat(
      int(record.number(record.has("shooter_slot") ? "shooter_slot" : "slot_idx", -1, -1, SEATS)));
}

}  // namespace

RunningMatch::RunningMatch(const Setup& setup, Sockets sockets)
    : _setup(setup),
      _sockets(std::move(sockets)),
      _referee(setup.team_size),
      _wind(setup.seed, setup.max_wind, 2 * setup.team_size) {
  choose_host();
}

void RunningMatch::step() {
  for (const Seat seat : ALL_SEATS)
    if (_attendance.missing.has(seat) && --_window[seat] <= 0) leave(seat);
  if (_is_over || !_attendance.awaited.empty()) return;
  if (_result) return begin_turn();
  const SeatSet here = _setup.people.without(_attendance.gone).without(_attendance.missing);
  if (!here.empty() && ++_turn_ticks > (_has_shot ? RESOLVES_WITHIN : SHOOTS_WITHIN)) force_turn();
}

void RunningMatch::begin_turn() {
  if (const std::optional<std::string> winner = _referee.winner()) return finish(*winner);
  if (_result) settle(*std::exchange(_result, {}));
  const Seat acted = _active.value_or(*_referee.next());
  _active = _referee.next();
  ++_turn;
  _turn_ticks = 0;
  _has_shot = false;
  forget_turn();
  _wind.advance_turn_wind(_referee.alive(), acted);
  _weather.advance_turn();
  say(RoomEvent::TURN_CHANGED,
      Record()
          .set("next_slot_idx", int(*_active))
          .set("wind_x", double(_wind.current_wind().x))
          .set("wind_y", double(_wind.current_wind().y))
          .set("wind_is_physical", true)
          .set("lunar_phase", _weather.get_phase_id()));
}

// What a snapshot tells until the turn that now begins has ended, too.
void RunningMatch::settle(const Record& result) {
  for (const Record& it : result.list("craters", MOST_CRATERS)) _craters.push_back(it);
  _snapshot = result;
  _snapshot.set("craters", _craters);
}

// Whoever had it has told no result, so all go back to how it began.
void RunningMatch::force_turn() {
  ++figures.forced;
  _referee.charge(*_active, FORCED_DELAY);
  std::vector<Record> players = _snapshot.list("players", SEATS);
  const auto his = std::ranges::find_if(players, [&](const Record& it) { return seat_in(it) == _active; });
  Record& charged = his != players.end() ? *his : players.emplace_back();
  charged.set("slot_idx", int(*_active)).set("delay", _referee.delay(*_active));
  _snapshot.set("players", players);
  forget_turn();
  for (const Seat seat : ALL_SEATS)
    if (_setup.people.has(seat)) answer(seat, true);
  begin_turn();
}

void RunningMatch::forget_turn() {
  std::erase_if(_said, [](const MatchEvent& it) { return it.event != RoomEvent::PARTICIPANT_LEFT; });
}

void RunningMatch::finish(const std::string& winner) {
  if (_is_over) return;
  say(RoomEvent::MATCH_OVER, Record().set("winner_team", winner));
  _is_over = true;
}

// A player speaks for himself as long as somebody waits for him, and the host for all others.
Seat RunningMatch::owner(Seat seat) const {
  const bool is_here = !_attendance.missing.has(seat) || _attendance.awaited.has(seat);
  return _setup.people.has(seat) && !_attendance.gone.has(seat) && is_here ? seat : _attendance.host;
}

bool RunningMatch::may_say(Seat from, const MatchEvent& event) const {
  const std::optional<Seat> seat = seat_in(event.payload);
  if (!seat || seat != _active || owner(*seat) != from || _result) return false;
  return event.event != RoomEvent::SHOT_FIRED || !_has_shot;
}

void RunningMatch::hear(Seat from, const MatchEvent& event) {
  if (_is_over || event.turn_number < _turn || _heard.contains(event.stamp())) return;
  if (!may_say(from, event)) {
    ++figures.refused;
    if (event.event != RoomEvent::SHOT_RESOLUTION) answer(from, true);
    return;
  }
  _heard.insert(event.stamp());
  _stamp = std::max(_stamp, event.timestamp_ms);
  _said.push_back(event);
  for (const Seat seat : ALL_SEATS)
    if (_setup.people.has(seat) && (_setup.keeps_row || seat != from)) _sockets.tell(seat, event);
  if (event.event == RoomEvent::ITEM_USED)
    _wind.set_wind_authoritative(
        {event.payload.number("wind_x", 0, -1e4, 1e4), event.payload.number("wind_y", 0, -1e4, 1e4)});
  if (event.event == RoomEvent::SHOT_FIRED) {
    _has_shot = true;
    _turn_ticks = 0;
  }
  if (event.event != RoomEvent::SHOT_RESOLUTION) return;
  _result = event.payload;
  _referee.hear(event.payload);
}

// Who is there.

void RunningMatch::join(Seat seat) {
  if (!_attendance.gone.has(seat)) {
    _attendance.missing.take(seat);
    _attendance.awaited.take(seat);
    choose_host();
  }
  tell_attendance();
  if (!_attendance.gone.has(seat)) answer(seat, false);
}

void RunningMatch::lose(Seat seat) {
  if (_attendance.gone.has(seat) || _attendance.missing.has(seat)) return;
  _attendance.missing.add(seat);
  _window[seat] = WINDOW;
  if (++_times_missing[size_t(team_of(seat))] <= PAUSES_A_TEAM) _attendance.awaited.add(seat);
  choose_host();
  tell_attendance();
}

void RunningMatch::leave(Seat seat) {
  if (_attendance.gone.has(seat)) return;
  _attendance.gone.add(seat);
  _attendance.missing.take(seat);
  _attendance.awaited.take(seat);
  choose_host();
  tell_attendance();
  _referee.remove(seat);
  if (_is_over) return;
  say(RoomEvent::PARTICIPANT_LEFT, Record().set("slot_idx", int(seat)));
  if (!_result)
    if (const std::optional<std::string> winner = _referee.winner()) finish(*winner);
}

// He stays host until he's missing; then it's the lowest seat with somebody there.
void RunningMatch::choose_host() {
  const SeatSet here = _setup.people.without(_attendance.gone).without(_attendance.missing);
  if (here.has(_attendance.host)) return;
  for (const Seat seat : ALL_SEATS)
    if (here.has(seat)) {
      _attendance.host = seat;
      return;
    }
}

// What is told.

void RunningMatch::say(RoomEvent event, Record payload) {
  _said.push_back(
      {.event = event, .payload = std::move(payload), .turn_number = _turn, .timestamp_ms = ++_stamp});
  tell_all(_said.back());
}

void RunningMatch::tell_all(const MatchEvent& event) {
  for (const Seat seat : ALL_SEATS)
    if (_setup.people.has(seat)) _sockets.tell(seat, event);
}

void RunningMatch::tell_attendance() {
  for (const Seat seat : ALL_SEATS)
    if (_setup.people.has(seat)) _sockets.tell_attendance(seat, _attendance);
}

void RunningMatch::answer(Seat seat, bool was_refused) {
  ++figures.snapshots;
  _sockets.tell(
      seat,
      {.event = RoomEvent::MATCH_SNAPSHOT,
       .payload = _snapshot,
       .turn_number = _turn,
       .timestamp_ms = _stamp,
       .force_local = was_refused});
  for (const MatchEvent& event : _said) _sockets.tell(seat, event);
}
