#pragma once

#include <deque>
#include <set>

#include "catalogue/seats.h"
#include "engine/core/record.h"

// What a match says to all of its players. They hear it in the same order, each when his own match has come
// to rest.
enum class RoomEvent : uint8_t {
  ITEM_USED,
  TAG_SWAP,
  SHOT_FIRED,
  SHOT_RESOLUTION,
  TURN_CHANGED,
  MATCH_SNAPSHOT,
  PARTICIPANT_LEFT,
  MATCH_OVER
};

struct MatchEvent {
  RoomEvent event = RoomEvent::TURN_CHANGED;
  Record payload;
  int turn_number = 0;    // in which it was said
  std::string player_id;  // whose words these are; empty: the server's
  int64_t timestamp_ms = 0;
  bool force_local = false;

  auto stamp() const { return std::pair(player_id, timestamp_ms); }  // nobody uses one twice
};

// Who is there, by the server's word. It doesn't wait for anything.
struct Attendance {
  Seat host{0};
  SeatSet gone;     // for good
  SeatSet missing;  // cut off, and still expected
  SeatSet awaited;  // of those, for whom the match stands still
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
  int turn_number() const { return _turn; }                // which the match has reached
  bool is_behind() const { return _newest_turn > _turn; }  // a later one waits

  void come_back();   // the line stands again, and a snapshot will come
  void play_alone();  // until one does

 private:
  void hear_snapshot(const MatchEvent&);

  const std::string _player_id;
  const Send _send;
  const bool _server_keeps_row;
  std::deque<MatchEvent> _waiting;
  std::set<std::pair<std::string, int64_t>> _known;
  std::vector<MatchEvent> _said;  // in the newest turn
  int _turn = 0, _newest_turn = 0;
  int64_t _latest_ms = 0;  // of all that was said or heard
  bool _says_again = false, _is_alone = false;
};
