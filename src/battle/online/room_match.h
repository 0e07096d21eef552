#pragma once

#include "battle/online/online_match.h"
#include "network/room_link.h"

// Keeps this phone's match as the player's room has it: who is there, for whom all wait, and whether the room
// still answers. If it doesn't for long, the match goes on without it until it does.
class RoomMatch : public Living {
 public:
  RoomMatch(Match&, RoomLink&, const GlobalGame&, Seat me);  // before the match starts

  void step();  // before each tick of the match
  // A later turn waits already. Then the match plays two ticks for one, or all would wait for a slow phone.
  bool is_behind() const { return _room.row().is_behind(); }
  OnlineMatch& online() { return *_online; }

 private:
  void hear(RoomEvent, const Record&);
  Attendance attendance() const;

  RoomLink& _room;
  const GlobalGame& _game;
  SeatSet _awaited;
  std::array<int, 2> _disconnects = {};  // by team
  Own<OnlineMatch> _online;
};
