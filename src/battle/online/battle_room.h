#pragma once

#include "battle/flow/match.h"
#include "network/room_link.h"
#include "profile/global_game.h"

// What the player settles with the room besides the match itself: giving up, leaving, or playing again with
// the others. Without a room, nothing is sent.
class BattleRoom : public Living {
 public:
  BattleRoom(const Schedule&, const Match&, RoomLink&, GlobalGame&);

  Signal<> lost;   // the player has no seat in it any more
  Signal<> ready;  // for the next match. It may come twice, and before anybody listens: then ask is_ready()
  bool is_ready() const { return _is_ready; }

  void abandon();  // a running match, which costs the player a penalty
  void leave();    // after its end
  void play_again();

 private:
  bool is_there() const { return _link.where() == RoomLink::IN_ROOM || _link.where() == RoomLink::CUT_OFF; }
  void tell_end(std::optional<Team> winner);

  const Match& _match;
  RoomLink& _link;
  GlobalGame& _game;
  bool _is_ready = false;
};
