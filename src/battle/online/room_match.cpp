#include "battle/online/room_match.h"

#include "battle/online/battle_records.h"

constexpr Seconds MISSES_ROOM_AFTER = 3.5;  // who is alone though his line holds

// Another server may tell the phases that will come, of which the first is now.
static Record with_phase(Record start) {
  const std::vector<Record> queue = start.list("weather_queue", 1);
  return start.has("lunar_phase") || queue.empty() ? start : start.set("lunar_phase", queue[0]);
}

RoomMatch::RoomMatch(const Schedule& schedule, Match& match, RoomLink& room, Seat me)
    : Living(schedule),
      _match(match),
      _room(room),
      _joined_in(int(room.match_start().number("turn_number", 1, 1, 1'000'000))),
      _online(match, room.row(), me),
      _aims(schedule, match, room, *_online),
      _pause(schedule, room) {
  room.join_match();
  take_air(match.overrule(), with_phase(room.match_start()));
  match.overrule().rules.wind().set_turn_counter(_joined_in);
  listen(room.changed, [this] { follow_room(); });
  listen(_online->turn_told, [this, &rules = match.rules](Seat seat) {
    const std::optional<Seat> next = rules.get_next_participant();
    if (!rules.verdict())
      _room.send(
          RoomEvent::TURN_END,
          Record()
              .set("slot_idx", int(seat))
              .set("turn_index", rules.wind().wind_turn_counter())
              .set("next_slot_idx", next ? int(*next) : -1));
  });
  listen(_pause->timed_out, [this](Seat seat) {  // in the row, so that he doesn't go out of a running shot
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
  listen(_online->result_taken, [this, &bonuses, &game](bool) {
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
  if (!_room.row().is_kept_by_server()) _pause->step();  // or it says itself who is out
  GameManager& rules = _match.overrule().rules;
  if (_room.cut_off_for() > ReconnectPause::LOCAL_WS_DISCONNECT_SAFETY_TIMEOUT_SEC && !is_alone()) {
    _pause->force_unfreeze();
    rules.await_end(true);  // the room may still tell that he has won, and what that pays
    _online->play_alone();
    _gives_up_at = now(REAL) + SEAT_IS_KEPT - ReconnectPause::LOCAL_WS_DISCONNECT_SAFETY_TIMEOUT_SEC;
  }
  if (is_alone() && now(REAL) >= _gives_up_at) rules.await_end(false), rules.obey_room(false);
  if (!is_alone() || !_room.row().is_empty() || _room.where() != RoomLink::IN_ROOM)
    _alone_since = now(REAL);
  else if (now(REAL) - _alone_since > MISSES_ROOM_AFTER)
    _room.renew_connection();
  _online->step();
  _aims->step();
}
