#pragma once

#include "battle/flow/combat_bonuses.h"
#include "battle/online/aim_relay.h"
#include "battle/online/online_match.h"
#include "battle/online/reconnect_pause.h"

// Keeps this phone's match as the player's room has it: in which air it begins, who is there, for whom all
// wait, and whether the room still answers. If it doesn't for long, the match goes on without it until it
// does.
class RoomMatch : public Living {
 public:
  RoomMatch(const Schedule&, Match&, RoomLink&, Seat me);  // before the match starts

  void pay(CombatBonuses&, GlobalGame&);  // when all know of the shot

  void step();  // before each tick of the match
  // A later turn waits already. Then the match plays two ticks for one, or all would wait for a slow phone.
  bool is_behind() const { return _room.row().is_behind(); }
  bool has_joined_late() const { return _joined_in > 1; }  // he returns into it
  bool is_alone() const { return _online->is_alone(); }
  std::optional<ConnectionNews> news() const { return _pause->news(); }

 private:
  void follow_room();

  Match& _match;
  RoomLink& _room;
  Seconds _alone_since = 0, _gives_up_at = 0;
  const int _joined_in;  // which turn
  Own<OnlineMatch> _online;
  Own<AimRelay> _aims;
  Own<ReconnectPause> _pause;

 public:
  const OnlineMatch& online = *_online;
  const AimRelay& aims = *_aims;
};
