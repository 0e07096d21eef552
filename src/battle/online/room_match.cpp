#include "battle/online/room_match.h"

#include "battle/online/battle_records.h"

constexpr Seconds RECONNECTS_AFTER = 3.5;  // without an answer from the room, though the connection stands

// Foreign servers may send the coming phases of the weather instead, beginning with the current one.
static Record with_phase(Record start) {
  const std::vector<Record> queue = start.list("weather_queue", 1);
  return start.has("lunar_phase") || queue.empty() ? start : start.set("lunar_phase", queue[0]);
}

RoomMatch::RoomMatch(const Schedule& schedule, Match& match, RoomLink& room, Seat me)
    : Living(schedule),
      _match(match),
      _room(room),
      _joined_in_turn(int(room.match_start().number("turn_number", 1, 1, 1'000'000))),
      _online(match, room.row(), me),
      _aims(schedule, match, room, *_online),
      _pause(schedule, room) {
  room.join_match();
  apply_air(match.overrule(), with_phase(room.match_start()));
  match.overrule().rules.wind().set_turn_counter(_joined_in_turn);
  listen(room.changed, [this] { follow_room(); });
  listen(_online->result_sent, [this, &rules = match.rules](Seat seat) {
    const std::optional<Seat> next = rules.get_next_participant();
    if (!rules.verdict())
      _room.send(
          RoomEvent::TURN_END,
          Record()
              .set("slot_idx", int(seat))
              .set("turn_index", rules.wind().wind_turn_counter())
              .set("next_slot_idx", next ? int(*next) : -1));
  });
  // Through the row, so that the mobile isn't taken out of a running shot.
  listen(_pause->timed_out, [this](Seat seat) {
    _room.row().hear(
        {.event = RoomEvent::PLAYER_ABANDONED,
         .payload = Record().set("slot_idx", int(seat)),
         .turn_number = _room.row().turn_number(),
         .timestamp_ms = int64_t(now(REAL) * 1000)});
    follow_room();
  });
  follow_room();
}

void RoomMatch::pay(CombatBonuses& bonuses, GlobalGame& game) {
  listen(_online->result_applied, [this, &bonuses, &game](bool) {
    bonuses.book(_room.row().turn_number());
    game.flush_pending_save_now();
  });
}

void RoomMatch::follow_room() {
  Attendance now = _room.attendance();
  now.awaited = _pause->awaited().within(now.missing);
  _online->hear(now);
}

void RoomMatch::step() {
  if (!_room.row().is_kept_by_server()) _pause->step();  // a server that keeps it says who is out
  GameManager& rules = _match.overrule().rules;
  if (_room.cut_off_for() > ReconnectPause::LOCAL_WS_DISCONNECT_SAFETY_TIMEOUT_SEC && !is_alone()) {
    _pause->force_unfreeze();
    // As long as the seat is kept: only a match that the room has ended is paid.
    rules.leave_end_to_room(true);
    _online->play_alone();
    _seat_is_lost_at = now(REAL) + SEAT_IS_KEPT - ReconnectPause::LOCAL_WS_DISCONNECT_SAFETY_TIMEOUT_SEC;
  }
  if (is_alone() && now(REAL) >= _seat_is_lost_at) rules.leave_end_to_room(false), rules.obey_room(false);
  if (!is_alone() || !_room.row().is_empty() || _room.where() != RoomLink::IN_ROOM)
    _unanswered_since = now(REAL);
  else if (now(REAL) - _unanswered_since > RECONNECTS_AFTER)
    _room.renew_connection();
  _online->step();
  _aims->step();
}
