#pragma once

#include "battle/flow/match.h"
#include "network/room_link.h"
#include "profile/global_game.h"

// What a battle's player has to settle with his room beside the match itself: he gives up, leaves it, or
// meets the others again. If there's no room, nobody is told.
class BattleRoom : public Living {
 public:
  BattleRoom(const Schedule&, const Match&, RoomLink&, GlobalGame&);

  Signal<> lost;                               // he has no place in it any more
  Signal<> ready;                              // for the next match. It may come twice, and
  bool is_ready() const { return _is_ready; }  // before anybody can hear it

  void abandon();  // a match that goes on, which has its price
  void leave();    // when it's over
  void play_again();

 private:
  bool is_there() const { return _link.where() == RoomLink::IN_ROOM || _link.where() == RoomLink::CUT_OFF; }
  void tell_end(std::optional<Team> winner);

  const Match& _match;
  RoomLink& _link;
  GlobalGame& _game;
  bool _is_ready = false;
};
