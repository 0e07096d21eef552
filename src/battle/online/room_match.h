#pragma once

#include "battle/flow/combat_bonuses.h"
#include "battle/online/aim_relay.h"
#include "battle/online/online_match.h"
#include "battle/online/reconnect_pause.h"

// Connects this device's match with the player's room: in which wind and weather it begins, who is there,
// whom the match waits for, and whether the room still answers. After 15 s without an answer the match goes
// on alone, until the room is back.
class RoomMatch : public Living {
 public:
  RoomMatch(const Schedule&, Match&, RoomLink&, Seat me);  // before the match starts

  void pay(CombatBonuses&, GlobalGame&);  // each turn's, from now on, as soon as its result has come

  void step();  // before each tick of the match
  // A later turn waits in the row: this device is slow, and plays two ticks at a time to catch up.
  bool is_behind() const { return _room.row().is_behind(); }
  bool has_joined_late() const { return _joined_in_turn > 1; }  // the player comes back to it
  bool is_alone() const { return _online->is_alone(); }
  std::optional<ConnectionNews> news() const { return _pause->news(); }

 private:
  void follow_room();

  Match& _match;
  RoomLink& _room;
  Seconds _unanswered_since = 0;  // this device plays alone, though it's connected
  Seconds _seat_is_lost_at = 0;
  const int _joined_in_turn;
  Own<OnlineMatch> _online;
  Own<AimRelay> _aims;
  Own<ReconnectPause> _pause;

 public:
  const OnlineMatch& online = *_online;
  const AimRelay& aims = *_aims;
};
