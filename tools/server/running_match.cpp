#include "server/running_match.h"

#include "ballistics/flight.h"
#include "battle/online/reconnect_pause.h"
#include "battle/rules/combatant_state.h"
#include "battle/rules/game_manager.h"
#include "catalogue/battle_items.h"
#include "profile/room.h"

namespace {

constexpr int WINDOW = ticks(ReconnectPause::RECONNECT_TIMEOUT_SEC);
constexpr int SHOOTS_WITHIN = ticks(GameManager::ROOM_AWAITS_SHOT),
              RESOLVES_WITHIN = ticks(GameManager::ROOM_AWAITS_RESULT);
constexpr int FORCED_DELAY = 400;       // of a turn that brings no result
constexpr int MOST_IDLE = ticks(70);    // in his own turns: three that his phone has ended for him
constexpr int IDLE_AFTER = ticks(10);   // until then he may just have fallen
constexpr int LEAST_TAKEN = ticks(10);  // each turn counts for as much, or the quickest would have them all
// Whoever has taken more time than so many times somebody else's, and this beside it, has to wait for him.
constexpr int TIMES_AS_MUCH = 3, MOST_AHEAD = ticks(30);
constexpr int ANSWERS_EVERY = ticks(1);  // those who said what they may not. Later in a turn, more rarely
constexpr size_t MOST_EVENTS = 24;       // of a turn
constexpr size_t MOST_BYTES = 1500;      // of an event, as told
constexpr int MOST_VALUES = 100;         // of one: each takes more memory than its words
constexpr size_t MOST_OF_A_RESULT = 10 << 10;        // beside its craters
constexpr int64_t LATEST_STAMP = 4'000'000'000'000;  // milliseconds since 1970, until the year 2096
constexpr int64_t STAMPS_A_TURN = 1'000'000;         // beyond it, or a liar could use them all up

// Of a result, beside its craters and players.
constexpr const char* KEPT_KEYS[] = {
    "heal_pots", "team_a_score_lives", "team_b_score_lives", "thor_energy", "thor_level"};

// Phones look for it by either name, so both have to say the same.
std::optional<Seat> seat_in(const Record& record) {
  const std::optional<Seat> seat = read_seat(record, "slot_idx"), shooter = read_seat(record, "shooter_slot");
  return seat && shooter && seat != shooter ? std::nullopt : seat ? seat : shooter;
}

// What no phone would know.
bool names_something_unknown(const Record& payload) {
  for (const char* key : {"item_id", "modifier"})
    if (const std::string item = payload.text(key); !item.empty() && !BattleItems::find_item(item))
      return true;
  for (const char* key : {"vehicle_id", "active_vehicle_id", "secondary_vehicle_id"})
    if (const std::string mobile = payload.text(key);
        !mobile.empty() && !VehicleDefinitions::find_vehicle(mobile))
      return true;
  return false;
}

bool is_too_large(const MatchEvent& event) {
  if (event.event == RoomEvent::SHOT_RESOLUTION)
    return Record(event.payload).set("craters", 0).written().size() > MOST_OF_A_RESULT;
  const std::string words = written(event, "");
  const auto begins_one = [](char c) { return c == ',' || c == '[' || c == '{'; };
  return words.size() > MOST_BYTES || std::ranges::count_if(words, begins_one) > MOST_VALUES;
}

// Its own copy: what is read from a frame keeps all of it in memory. In the next one it lies one level deeper
// than it may have come.
std::optional<Record> copy_of(const Record& record) {
  const std::string words = record.written();
  return Record::read("[" + words + "]") ? Record::read(words) : std::nullopt;
}

bool is_departure(RoomEvent event) {
  return event == RoomEvent::PLAYER_ABANDONED;
}

SeatSet only(Seat seat) {
  SeatSet seats;
  seats.add(seat);
  return seats;
}

}  // namespace

RunningMatch::RunningMatch(const Setup& setup, Sockets sockets)
    : _setup(setup),
      _sockets(std::move(sockets)),
      _ticks_apart(int(setup.seed % ticks(5))),
      _referee(setup.team_size),
      _wind(setup.seed, setup.max_wind, 2 * setup.team_size) {
  _weather.apply_live_weather_config(setup.weather);
  _attendance.host = setup.host;
  choose_host();
}

void RunningMatch::step() {
  if (_is_over) return;
  --_ticks_until_answer;
  answer_refused();
  for (const Seat seat : ALL_SEATS)
    if (_attendance.missing.has(seat) && --_ticks_left[seat] <= 0) leave(seat);
  if (_is_over) return;
  for (const Seat seat : ALL_SEATS) _ticks_taken[seat] += _attendance.awaited.has(seat);
  if (_result) return go_on();
  if (!_attendance.awaited.empty() || present().empty()) return;
  ++_ticks_of_turn;
  if (const Seat speaker = speaker_for(*_active); speaker != *_active && _ticks_of_turn > LEAST_TAKEN)
    ++_ticks_taken[speaker];  // no bot needs longer than that
  if (--_ticks_until_forced < 0) force_turn();
}

// At once when a result comes, so that the work which that makes counts as its sender's.
void RunningMatch::go_on() {
  if (const std::optional<std::string> winner = _referee.winner()) return finish(*winner);
  if (_attendance.awaited.empty()) begin_turn();
}

void RunningMatch::begin_turn() {
  if (_result) keep_for_snapshot(*std::exchange(_result, {}));
  if (_active) let_others_play();
  const Seat acted = _active.value_or(*_referee.next());
  _active = _referee.next();
  _referee.begin_turn();
  ++_turn;
  _ticks_of_turn = 0;
  _ticks_until_forced = SHOOTS_WITHIN + _ticks_apart;
  _has_shot = false;
  _times_answered = 0;
  forget_turn();
  _wind.advance_turn_wind(_referee.alive(), acted);
  _weather.advance_turn();
  Record turn = Record().set("next_slot_idx", int(*_active));
  write_air(turn);
  say(RoomEvent::TURN_CHANGED, turn);
  _turn_stamp = _stamp;
}

// Whoever does nothing for long is as good as cut off: the others would shoot at him for minutes. Whom
// others' results have put where he falls ends his turns soon, and isn't idle.
void RunningMatch::drop_if_idle(Seat active) {
  if (speaker_for(active) != active) return;
  const int most = _result ? GameManager::TURN_TICKS : SHOOTS_WITHIN;  // slow phones tell late that it's over
  const int idle = std::min(_ticks_of_turn, most);
  if (_has_shot)
    _ticks_idle[active] = 0;
  else if (idle > IDLE_AFTER)
    _ticks_idle[active] += idle;
  if (_ticks_idle[active] > MOST_IDLE && !present().without(only(active)).empty()) leave(active);
}

void RunningMatch::write_air(Record& record) const {
  const Vec wind = _wind.current_wind();
  record.set("wind_x", double(wind.x)).set("wind_y", double(wind.y)).set("wind_is_physical", true);
  record.set("lunar_phase", _weather.get_phase_id());
}

// A snapshot tells how the last turn has ended. Whose turn it is now isn't in it: an event of its own says
// so.
void RunningMatch::keep_for_snapshot(const Record& result) {
  for (const char* key : KEPT_KEYS)
    if (result.has(key)) _snapshot.set(key, result.value(key));
  _snapshot.set("players", _referee.players());
  _whole_snapshot.reset();
  write_air(_snapshot);
  if (const auto craters = read_craters(result, "craters"))  // each of its own, or all results would be kept
    std::ranges::copy(written(*craters), std::back_inserter(_craters));
  _snapshot.set("rule_mode", name_of(_setup.mode));
}

// Whoever had it has told no result, or none that can be trusted, so all go back to how it began.
void RunningMatch::force_turn() {
  ++figures.forced;
  _referee.charge(*_active, FORCED_DELAY);
  _snapshot.set("players", _referee.players());
  _whole_snapshot.reset();
  forget_turn();
  answer(_setup.people, true);
  drop_if_idle(*_active);
  if (!_is_over) go_on();
}

// Players say themselves how long they're delayed, and how long others are. So some could be next again and
// again, and take all the time that there is. Whoever has taken far more than somebody else waits for him. If
// that is who speaks for the bots, another one does it from now on.
void RunningMatch::let_others_play() {
  if (present().empty()) return;
  _ticks_taken[*_active] += std::max(_ticks_of_turn, LEAST_TAKEN);
  std::optional<int> least;
  for (const Seat seat : ALL_SEATS)
    if (present().has(seat) && _referee.alive().has(seat))
      least = std::min(least.value_or(_ticks_taken[seat]), _ticks_taken[seat]);
  SeatSet ahead;
  for (const Seat seat : ALL_SEATS)
    if (least && _ticks_taken[seat] > MOST_AHEAD + TIMES_AS_MUCH * *least) ahead.add(seat);
  _referee.pass_over(ahead);
  if (speaker_for(*_active) != *_active && ahead.has(speaker_for(*_active))) pass_on_host();
}

void RunningMatch::forget_turn() {
  std::erase_if(_said, [](const MatchEvent& it) { return !is_departure(it.event); });
  _heard.clear();
  _last_move.reset();
}

void RunningMatch::finish(const std::string& winner) {
  if (_is_over) return;
  Record end = Record().set("winner_team", winner);
  for (const Team team : {Team::A, Team::B})
    if (winner == name_of(team)) end.set("winner_team_id", int(team));
  say(RoomEvent::MATCH_OVER, end);
  _is_over = true;
}

void RunningMatch::end_for(Team winner) {
  if (!_has_shot || _result) finish(name_of(winner));
}

// A player speaks for himself as long as somebody waits for him, and the host for all others.
Seat RunningMatch::speaker_for(Seat seat) const {
  const bool is_here = !_attendance.missing.has(seat) || _attendance.awaited.has(seat);
  return _setup.people.has(seat) && !_attendance.gone.has(seat) && is_here ? seat : _attendance.host;
}

// Only whoever is on turn is heard, and after the shot only its result, which also tells what mobile follows
// one that has fallen. Phones would believe any event that told who sits in the room.
bool RunningMatch::admits(Seat from, const MatchEvent& event) const {
  const Record& payload = event.payload;
  const std::optional<Seat> seat = seat_in(payload);
  if (!seat || seat != _active || speaker_for(*seat) != from || _result) return false;
  if ((_has_shot && event.event != RoomEvent::SHOT_RESOLUTION) || payload.has("room")) return false;
  return !payload.flag("is_emergency", false) && !names_something_unknown(payload);
}

// Wind and weather are the server's word. Only an item can change them, and only the wind.
Record RunningMatch::with_true_air(Record payload) {
  for (const char* key : {"weather_config", "mirror_force_enabled"})
    if (payload.has(key)) payload.set(key, Record());
  const Record told = payload;
  write_air(payload);
  if (told.text("item_id") == "wind_change" && told.has("wind_x") && told.has("wind_y")) {
    // It travels on the scale that players see.
    const auto steps = [&](const char* key) { return told.number(key, 0, -Wind::STEPS, Wind::STEPS); };
    const double step = _setup.max_wind / Wind::STEPS, x = steps("wind_x"), y = steps("wind_y");
    _wind.set_wind_authoritative({step * x, step * y});
    payload.set("wind_x", x).set("wind_y", y).set("wind_is_physical", false);
  }
  return payload;
}

// The others see how a player aims and drives. Only where the mobile stands is kept, until it shoots. Phones
// stamp what they say later than all that they've heard, so no stamp from a far future may reach them.
void RunningMatch::relay(Seat from, MatchEvent event) {
  if (!admits(from, event)) return;
  event.timestamp_ms = _stamp;
  if (event.event == RoomEvent::MOVE_UPDATE) _last_move = event;
  _sockets.tell(_setup.people.without(only(from)), event);
}

void RunningMatch::hear(Seat from, const MatchEvent& said) {
  const int64_t latest = LATEST_STAMP + _turn * STAMPS_A_TURN;
  if (_is_over || said.turn_number < _turn) return;
  if (!row_of(said.event).waits) return relay(from, said);
  if (said.timestamp_ms <= _turn_stamp || said.timestamp_ms > latest) return;  // no honest phone's
  if (_heard.contains(said.stamp()) || _said.size() >= MOST_EVENTS) return;
  const bool is_result = said.event == RoomEvent::SHOT_RESOLUTION;
  std::optional<Record> admitted;  // what others hear of it
  if (admits(from, said) && !is_too_large(said))
    admitted = is_result ? result_of(said.payload, from) : copy_of(said.payload);
  if (!admitted) {
    ++figures.refused;
    if (!is_result) _refused.add(from);
    return answer_refused();  // at once, if it may be, so that it's his time
  }
  MatchEvent event = said;
  event.turn_number = _turn;
  event.payload = is_result ? *admitted : with_true_air(*admitted);
  _heard.insert(event.stamp());
  _stamp = std::max(_stamp, event.timestamp_ms);
  _said.push_back(event);
  _sockets.tell(_setup.people.without(only(from)), event);
  if (_setup.keeps_row) {
    MatchEvent echo = event;
    echo.force_local = true;
    _sockets.tell(only(from), echo);
  }
  if (event.event == RoomEvent::SHOT_FIRED) {
    _has_shot = true;
    _ticks_until_forced = RESOLVES_WITHIN + _ticks_apart;
    _last_move.reset();
  }
  if (!is_result) return;
  _result = event.payload;
  drop_if_idle(*_active);
  go_on();
}

// A team needs a shot for each of its rivals. Some would say with their first one that all are dead.
std::optional<Record> RunningMatch::result_of(const Record& told, Seat by) {
  Referee after = _referee;
  const Record result = after.hear(told, *_active, by, _has_shot);
  const bool is_too_soon = _turn < 2 * _setup.team_size - 1 && _attendance.gone.empty();
  if (is_too_soon && after.winner()) return {};
  _referee = after;
  return result;
}

// Who is there.

SeatSet RunningMatch::present() const {
  return _setup.people.without(_attendance.gone).without(_attendance.missing);
}

void RunningMatch::join(Seat seat) {
  if (_attendance.gone.has(seat) || !_attendance.missing.has(seat)) return;
  _attendance.missing.remove(seat);
  _attendance.awaited.remove(seat);
  choose_host();
  _sockets.tell_attendance(_attendance);
}

void RunningMatch::catch_up(Seat seat) {
  if (!_attendance.gone.has(seat)) answer(only(seat), false);
}

void RunningMatch::lose(Seat seat) {
  if (_is_over || _attendance.gone.has(seat) || _attendance.missing.has(seat)) return;
  _attendance.missing.add(seat);
  _ticks_left[seat] = WINDOW;
  _disconnect_number[seat] = ++_times_missing[size_t(team_of(seat))];
  if (_disconnect_number[seat] <= ReconnectPause::MAX_TEAM_PAUSED_DISCONNECTS) _attendance.awaited.add(seat);
  choose_host();
  _sockets.tell_attendance(_attendance);
}

RunningMatch::Window RunningMatch::window(Seat seat) const {
  return {_disconnect_number[seat], _attendance.awaited.has(seat), _ticks_left[seat] * TICK};
}

void RunningMatch::leave(Seat seat) {
  if (_attendance.gone.has(seat)) return;
  const bool flies_anothers_shot = _has_shot && speaker_for(*_active) != seat;
  _attendance.gone.add(seat);
  _attendance.missing.remove(seat);
  _attendance.awaited.remove(seat);
  choose_host();
  _sockets.tell_attendance(_attendance);
  _referee.remove(seat);
  if (_is_over) return;
  say(RoomEvent::PLAYER_ABANDONED, Record().set("slot_idx", int(seat)));
  if (_result || flies_anothers_shot) return;  // what that brings is still paid
  if (const std::optional<std::string> winner = _referee.winner()) finish(*winner);
}

// He stays host until he's missing; then it's the lowest seat with somebody there.
void RunningMatch::choose_host() {
  if (present().has(_attendance.host)) return;
  for (const Seat seat : ALL_SEATS)
    if (present().has(seat)) {
      _attendance.host = seat;
      return;
    }
}

// To the next one who is there, or two who do nothing could keep it between them.
void RunningMatch::pass_on_host() {
  int seat = int(_attendance.host);
  do seat = (seat + 1) % SEATS;
  while (!present().has(Seat(seat)));
  _attendance.host = Seat(seat);
  _sockets.tell_attendance(_attendance);
}

// What is told.

void RunningMatch::say(RoomEvent event, Record payload) {
  _said.push_back(
      {.event = event, .payload = std::move(payload), .turn_number = _turn, .timestamp_ms = ++_stamp});
  _sockets.tell(_setup.people, _said.back());
}

void RunningMatch::answer_refused() {
  if (_ticks_until_answer >= 0 || _refused.empty()) return;
  answer(std::exchange(_refused, {}), true);
  _ticks_until_answer = ANSWERS_EVERY << std::min(_times_answered++, 6);
}

void RunningMatch::answer(SeatSet seats, bool was_refused) {
  ++figures.snapshots;
  if (!_whole_snapshot) _whole_snapshot = Record(_snapshot).set("craters", _craters);
  _sockets.tell(
      seats,
      {.event = RoomEvent::MATCH_SNAPSHOT,
       .payload = *_whole_snapshot,
       .turn_number = _turn,
       .timestamp_ms = _stamp,
       .force_local = was_refused});
  for (const MatchEvent& event : _said) _sockets.tell(seats, event);
  if (_last_move) _sockets.tell(seats, *_last_move);
}
