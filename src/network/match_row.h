#pragma once

#include <deque>
#include <set>

#include "catalogue/seats.h"
#include "network/events.h"

// What a match says to all of its players. They hear it in the same order, each when his own match has come
// to rest. Only events that wait are said so; MATCH_STARTED comes before them, and the first turn with
// TURN_CHANGED, as all others do.
struct MatchEvent {
  RoomEvent event = RoomEvent::TURN_CHANGED;
  Record payload;
  int turn_number = 0;    // in which it was said
  std::string player_id;  // whose words these are; empty: the server's
  int64_t timestamp_ms = 0;
  bool force_local = false;  // also for whoever plays that seat: an echo, or the answer to what was refused

  auto stamp() const { return std::pair(player_id, timestamp_ms); }  // nobody uses one twice
};
// In a room's frame, the last four stand among the payload's keys, and the stamp beside it.
MatchEvent match_event(const RoomNews&);
std::string written(const MatchEvent&, const std::string& room_id);

// Who is there, by the server's word. It doesn't wait for anything.
struct Attendance {
  Seat host{0};
  SeatSet gone;     // for good
  SeatSet missing;  // cut off, and still expected
  SeatSet awaited;  // of those, for whom the match stands still. RoomLink leaves that to the match
};

// A device's end of its match's row. However often the line breaks, nothing is lost and nothing comes twice:
// who returns says again what the running turn may have missed, and skips what he knows.
class MatchRow {
 public:
  using Send = std::function<void(const MatchEvent&)>;  // does nothing while the line is down
  // A server that keeps no row returns nothing to whoever said it.
  MatchRow(std::string player_id, Send, bool server_keeps_row = true);

  void say(RoomEvent, const Record&, int64_t now_ms);
  void hear(const MatchEvent&);
  std::optional<MatchEvent> next_event();
  int turn_number() const { return _turn; }         // which the match has reached
  int newest_turn() const { return _newest_turn; }  // that has been told
  bool is_kept_by_server() const { return _server_keeps_row; }
  bool is_empty() const { return _waiting.empty(); }
  bool is_behind() const { return _newest_turn > _turn; }  // a later one waits
  // And one after that. Other servers' results may lack some of what the shots have brought.
  bool may_skip_shots() const { return _server_keeps_row && _newest_turn > _turn + 1; }

  void come_back();   // the line stands again, and a snapshot will come
  void play_alone();  // until one does

 private:
  void hear_snapshot(const MatchEvent&);

  std::string _player_id;
  Send _send;
  bool _server_keeps_row;
  std::deque<MatchEvent> _waiting;
  std::set<std::pair<std::string, int64_t>> _known;
  std::vector<MatchEvent> _said;  // in the newest turn
  int _turn = 0, _newest_turn = 0, _shot_in = 0;
  int _on_turn = -1;       // the seat, where the server counts no turns; -1: his result has come
  int64_t _latest_ms = 0;  // of all that was said or heard
  bool _says_again = false, _is_alone = false;
};
