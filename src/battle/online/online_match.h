#pragma once

#include "battle/flow/match.h"
#include "network/match_row.h"

// Keeps one device's match as its room has it. What waits in the row happens here as soon as the match rests;
// what is decided on this device is told to the others. All play every shot by themselves, but only the
// result of whoever fired it counts: it also takes back what went otherwise here.
class OnlineMatch : public Living {
 public:
  OnlineMatch(Match&, MatchRow&, Seat me);  // before the match starts

  Signal<bool> result_taken;                    // whether anything was otherwise here
  Signal<Seat> turn_told;                       // whose has ended here
  Signal<Seat, double> harmed;                  // whom a shot has hurt more than was seen here
  Signal<const Arsenal::UsedItem&> item_shown;  // somebody far away has used it

  void step();  // before each tick of the match
  void hear(const Attendance&);
  void play_alone();  // the room doesn't answer; its next snapshot ends that
  bool is_alone() const { return _is_alone; }
  bool decides(Seat seat) const { return _decides.has(seat); }  // what that one does

 private:
  void say(RoomEvent, Record);
  void tell_item(const Arsenal::UsedItem&);
  void take(const MatchEvent&);
  void remember_settled();
  void begin_turn(std::optional<Seat>, const Record& air);
  void take_command(const Record&);  // an item, or the other mobile
  void repeat_shot(const Record&);
  void go_on_alike(const ResolvedTankState&);
  void take_result(const Record&);
  void take_snapshot(const Record&);
  SeatSet decided_here() const;

  Match& _match;
  MatchRow& _row;
  const Seat _me;
  Attendance _attendance;
  // As this turn began, with all craters: a snapshot may lack some of it, and the first one does.
  std::optional<ShotResolution> _settled;
  std::optional<Seat> _turn;  // whose result is still to come
  SeatSet _decides;
  bool _has_told = false;  // it, and the server may have refused it
  bool _is_alone = false, _repeats = false;
};
