#pragma once

#include "battle/flow/match.h"
#include "network/match_row.h"

// Keeps one device's match the same as its room's. Events that wait in the row are applied as soon as the
// match has come to rest; what is decided on this device is sent to the others. All devices play every shot,
// but only the result from the one that decided it counts: it also corrects what came out differently here.
class OnlineMatch : public Living {
 public:
  OnlineMatch(Match&, MatchRow&, Seat me);  // before the match starts

  Signal<bool> result_applied;  // whether it changed anything here
  Signal<Seat> result_sent;     // of whose turn
  Signal<Seat, double> harmed;  // a result took this much more health than was seen here
  Signal<const Arsenal::UsedItem&> item_used_elsewhere;  // by another device's player

  void step();  // before each tick of the match
  void hear(const Attendance&);
  void play_alone();  // while the room doesn't answer. Its next snapshot ends that
  bool is_alone() const { return _is_alone; }
  bool decides(Seat seat) const { return _decides.has(seat); }  // true: that seat's turns end on this device

 private:
  void say(RoomEvent, Record);
  void send_item(const Arsenal::UsedItem&);
  void apply(const MatchEvent&);
  void remember_turn_start();
  void begin_turn(std::optional<Seat>, const Record& air);
  void apply_command(const Record&);  // an item was used, or the second mobile came in
  void repeat_shot(const Record&);
  void restart_movement(const ResolvedTankState&);
  void apply_result(const Record&);
  void apply_snapshot(const Record&);
  SeatSet decided_here() const;

  Match& _match;
  MatchRow& _row;
  const Seat _me;
  Attendance _attendance;
  // The match as this turn began, with all craters. It fills in what a snapshot lacks, as the first one does.
  std::optional<ShotResolution> _turn_start;
  std::optional<Seat> _turn;  // whose turn has begun, and has no result yet
  SeatSet _decides;
  bool _has_sent_result = false;
  bool _is_alone = false, _is_repeating_shot = false;
};
