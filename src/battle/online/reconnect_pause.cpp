/*
 * Follows which players are cut off, and holds a window open for each until a return, a departure
 * or the clock closes it. hear() opens and closes windows by the room's events; step() closes
 * those whose end the server hasn't reported, and tells timed_out. awaited() and news() only read:
 * the first names the seats that pause the match, the second picks the one message for the banner.
 */
#include "battle/online/reconnect_pause.h"

#include "battle/online/battle_records.h"

namespace {

// The server's word that a seat is lost may come so much before or after its time.
constexpr Seconds SERVER_IS_LATE = 3;
constexpr Seconds OWN_SHOWN_AFTER = 3;  // most connections are back before anybody notices
constexpr Seconds STAYS = 3.5, LEAVING_STAYS = 4, ALONE_STAYS = 4.5;  // on the banner

}  // namespace

ReconnectPause::ReconnectPause(const Schedule& schedule, const RoomLink& room)
    : Living(schedule), _room(room) {
  listen(room.heard, [this](RoomEvent event, const Record& record) { hear(event, record); });
  listen(room.changed, [this] {  // after a reconnect, the server says again who is missing
    const bool is_cut_off = _room.where() == RoomLink::CUT_OFF;
    // Only the change from cut off to connected clears the windows, not every change of the room.
    if (std::exchange(_was_cut_off, is_cut_off) && !is_cut_off) _windows.clear();
  });
}

// The pointer leads into _windows, so it holds only until a window is added or erased.
ReconnectPause::Window* ReconnectPause::window(Seat seat) {
  const auto found = std::ranges::find(_windows, seat, &Window::seat);
  return found == _windows.end() ? nullptr : &*found;
}

SeatSet ReconnectPause::awaited() const {
  SeatSet seats;
  for (const Window& it : _windows)
    if (it.paused_match) seats.add(it.seat);
  return seats;
}

void ReconnectPause::hear(RoomEvent event, const Record& record) {
  const std::optional<Seat> seat = read_seat(record, "slot_idx");
  if (!seat || row_of(event).message != Message::DEPARTURE) return;
  std::string nick = trimmed(record.text("nickname"));
  if (nick.empty()) nick = format_text("Piloto_{}P", number_of(*seat));
  if (event == RoomEvent::PLAYER_DISCONNECTED) {
    int& count = _team_disconnect_counts[size_t(team_of(*seat))];
    // The server's number replaces the own count, and later guesses go on from it: after a 2 from
    // the server, a disconnect without a number is the 3rd, which by default doesn't pause the
    // match.
    count = int(record.number("disconnect_number", count + 1, 1, 1000));
    return register_player_disconnect(
        {.seat = *seat,
         .nick = nick,
         .disconnect_number = count,
         .paused_match = record.flag("paused_match", count <= MAX_TEAM_PAUSED_DISCONNECTS),
         .ends = now(REAL) + record.number("time_left", RECONNECT_TIMEOUT_SEC, 0, RECONNECT_TIMEOUT_SEC)});
  }
  // Once step() has given up a seat, the server's late word changes nothing, and the banner isn't
  // told twice.
  if (_permanently_disconnected.has(*seat)) return;
  const Window* const closing = window(*seat);
  // Worked out before the erase below, which invalidates the pointer. A departure with 2 s left,
  // or after the end, counts as out of time; with 10 s left, or without a window, the player has
  // left.
  const bool was_too_late = closing && closing->ends - now(REAL) < SERVER_IS_LATE;
  std::erase_if(_windows, [&](const Window& it) { return it.seat == *seat; });
  if (event == RoomEvent::PLAYER_RECONNECTED) return tell(ConnectionNews::IS_BACK, nick, STAYS);
  _permanently_disconnected.add(*seat);
  was_too_late ? tell(ConnectionNews::IS_OUT, nick, STAYS)
               : tell(ConnectionNews::HAS_LEFT, nick, LEAVING_STAYS);
}

void ReconnectPause::register_player_disconnect(Window opened) {
  // One window a seat. A renewed one keeps its old place in the list, so news() may go on showing
  // another seat's.
  if (Window* const existing = window(opened.seat))
    *existing = std::move(opened);
  else
    _windows.push_back(std::move(opened));
}

void ReconnectPause::tell(ConnectionNews::Kind kind, const std::string& nick, Seconds stays) {
  _last_news = {kind, nick};
  _last_news_until = now(REAL) + stays;
}

void ReconnectPause::step() {
  if (_room.where() != RoomLink::IN_ROOM) return;  // the server's word couldn't have arrived
  // Walks a copy, since windows are erased on the way. The window is gone before timed_out is
  // told, because RoomMatch's listener asks awaited() again.
  for (const Window& it : std::vector(_windows)) {
    if (it.ends + SERVER_IS_LATE > now(REAL)) continue;
    std::erase_if(_windows, [&](const Window& other) { return other.seat == it.seat; });
    _permanently_disconnected.add(it.seat);
    tell(ConnectionNews::IS_OUT, it.nick, STAYS);
    timed_out(it.seat);
  }
}

void ReconnectPause::force_unfreeze() {
  _windows.clear();
  tell(ConnectionNews::PLAYS_ALONE, "", ALONE_STAYS);
}

std::optional<ConnectionNews> ReconnectPause::news() const {
  // Rounds up: 0.2 s left reads 1, and a window past its end reads 0.
  const auto whole = [](Seconds left) { return int(std::ceil(std::max(0.0, left))); };
  const Seconds cut_off_for = _room.cut_off_for();
  const bool waits_for_server =
      _room.where() == RoomLink::CUT_OFF && cut_off_for < LOCAL_WS_DISCONNECT_SAFETY_TIMEOUT_SEC;
  // This device's own cut goes before other news. With a window open it shows at once, otherwise
  // after 3 s, when 12 are left to count down.
  if (waits_for_server && (!_windows.empty() || cut_off_for >= OWN_SHOWN_AFTER))
    return ConnectionNews{
        .kind = awaited().empty() ? ConnectionNews::LOST_OWN : ConnectionNews::LOST_OWN_IN_PAUSE,
        .seconds_left = whole(LOCAL_WS_DISCONNECT_SAFETY_TIMEOUT_SEC - cut_off_for)};
  if (!_windows.empty()) {
    const Window& last = _windows.back();
    return ConnectionNews{
        last.paused_match ? ConnectionNews::PAUSED : ConnectionNews::NOT_PAUSED,
        last.nick,
        last.disconnect_number,
        whole(last.ends - now(REAL))};
  }
  return now(REAL) < _last_news_until ? std::optional(_last_news) : std::nullopt;
}
