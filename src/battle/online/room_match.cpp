#include "battle/online/room_match.h"

#include "battle/online/battle_records.h"

constexpr Seconds PLAYS_ALONE_AFTER = 15;
constexpr int PAUSES_A_TEAM = 2;

RoomMatch::RoomMatch(Match& match, RoomLink& room, const GlobalGame& game, Seat me)
    : Living(match.time()), _room(room), _game(game), _online(match, room.row(), me) {
  listen(room.heard, [this](RoomEvent event, const Record& its) { hear(event, its); });
  listen(room.changed, [this] { _online->hear(attendance()); });
  _online->hear(attendance());
}

void RoomMatch::step() {
  if (_room.cut_off_for() > PLAYS_ALONE_AFTER && !_online->is_alone()) _online->play_alone();
  _online->step();
}

// Another server leaves it to the phones when the match waits.
void RoomMatch::hear(RoomEvent event, const Record& its) {
  const std::optional<Seat> seat = read_seat(its, "slot_idx");
  if (!seat) return;
  if (event == RoomEvent::PLAYER_DISCONNECTED) {
    const bool is_early = ++_disconnects[size_t(team_of(*seat))] <= PAUSES_A_TEAM;
    if (its.flag("paused_match", is_early)) _awaited.add(*seat);
  } else if (row_of(event).message == Message::DEPARTURE) {  // he's back, or has left for good
    _awaited.take(*seat);
  }
  _online->hear(attendance());
}

Attendance RoomMatch::attendance() const {
  const NextMatch& room = _game.next_match;
  Attendance now = {.host = room.room_host_slot_idx};
  for (const Seat seat : ALL_SEATS) {
    const RosterEntry& entry = room.seats[seat];
    if (entry.abandoned)
      now.gone.add(seat);
    else if (!entry.is_bot && !entry.is_connected)
      now.missing.add(seat);
  }
  now.awaited = _awaited.within(now.missing);
  return now;
}
