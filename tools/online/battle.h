#pragma once

#include "battle/flow/match_rewards.h"
#include "battle/online/battle_room.h"
#include "battle/online/room_match.h"
#include "online/phone.h"
#include "social/online_player.h"

// The online match of a player without a screen, played by a SimulatedPlayer. It pays the same rewards as the
// game's own battles.
class Battle : public Living {
 public:
  struct Setup {
    Habits habits = {.shows_aim = true};
    double pace = 1;  // below 1 on a slow phone
  };
  Battle(Schedule&, OnlinePlayer&, Random&, MapLoader&, const Setup&);
  ~Battle() override;

  const Match& match() const { return *_match; }
  int turn_number() const { return _player.room->row().turn_number(); }
  bool is_alone() const { return _room->is_alone(); }
  Signal<> over;

 private:
  Task play();

  OnlinePlayer& _player;
  const double _pace;
  const MatchSetup _setup;
  Own<Match> _match;
  Own<RoomMatch> _room;
  Own<SimulatedPlayer> _simulated_player;

 public:
  const Own<CombatBonuses> bonuses;
  const Own<MatchRewards> rewards;
  const Own<BattleRoom> room;
  const OnlineMatch& online = _room->online;
};
