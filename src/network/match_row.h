#pragma once

#include <deque>
#include <set>

#include "catalogue/seats.h"
#include "network/events.h"

// A match's events stand in a row: all its players' phones apply them in the same order, each as soon as its
// match has come to rest. That goes for events whose EventRow says that they wait. MATCH_STARTED comes before
// them; then TURN_CHANGED begins each turn, also the first.
struct MatchEvent {
  RoomEvent event = RoomEvent::TURN_CHANGED;
  Record payload;
  int turn_number = 0;    // in which it was said
  std::string player_id;  // whose words these are; empty: the server's
  int64_t timestamp_ms = 0;
  // Counts also on the phone that has said it: as an echo, or as the answer to an event that was refused.
  bool force_local = false;

  auto stamp() const { return std::pair(player_id, timestamp_ms); }  // no two events have the same
};
// In a room's frame, `turn_number`, `player_id` and `force_local` are keys of the payload.
MatchEvent match_event(const RoomNews&);
std::string written(const MatchEvent&, const std::string& room_id);

// Which players are there, by the server's word. It holds at once, and doesn't stand in the row.
struct Attendance {
  Seat host{0};
  SeatSet gone;     // for good
  SeatSet missing;  // cut off, and still expected
  SeatSet awaited;  // of those, for whom the match stands still. RoomLink leaves that to the match
};

// A phone's end of the row. However often the connection breaks, no event is lost, and none comes twice: once
// it stands again, the phone repeats what it has said in the running turn, and skips what it knows.
class MatchRow {
 public:
  using Send = std::function<void(const MatchEvent&)>;  // does nothing while the connection is down
  // A server that keeps no row only passes events on to the other players.
  MatchRow(std::string player_id, Send, bool server_keeps_row = true);

  void say(RoomEvent, const Record&, int64_t now_ms);
  void hear(const MatchEvent&);
  std::optional<MatchEvent> next_event();
  int turn_number() const { return _turn; }         // which the match has reached
  int newest_turn() const { return _newest_turn; }  // that has been told
  bool is_kept_by_server() const { return _server_keeps_row; }
  bool is_empty() const { return _waiting.empty(); }
  bool is_behind() const { return _newest_turn > _turn; }  // a later turn waits
  // Two later turns wait, and the shots' results hold all that they have brought, as ours do.
  bool may_skip_shots() const { return _server_keeps_row && _newest_turn > _turn + 1; }

  void come_back();   // the connection stands again, and a snapshot will come
  void play_alone();  // until a snapshot comes

 private:
  void hear_snapshot(const MatchEvent&);

  std::string _player_id;
  Send _send;
  bool _server_keeps_row;
  std::deque<MatchEvent> _waiting;
  std::set<std::pair<std::string, int64_t>> _known;  // stamps of what was said or heard
  std::vector<MatchEvent> _said;                     // in the newest turn
  int _turn = 0, _newest_turn = 0, _last_shot_turn = 0;
  int _on_turn = -1;       // the seat, where the server counts no turns; -1: its result has come
  int64_t _latest_ms = 0;  // of all that was said or heard
  bool _must_resend = false, _is_alone = false;
};
