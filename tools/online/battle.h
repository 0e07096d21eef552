#pragma once

#include "battle/flow/match_rewards.h"
#include "battle/online/battle_room.h"
#include "battle/online/room_match.h"
#include "online/phone.h"
#include "social/online_player.h"

// The match of a guest's room, at whose thumb a bot plays. It pays him as the battle on a glass would.
class Battle : public Living {
 public:
  struct Setup {
    Habits habits = {.shows_aim = true};
    double pace = 1;  // of the match on a slow phone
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
  Own<Thumb> _thumb;

 public:
  const Own<CombatBonuses> bonuses;
  const Own<MatchRewards> rewards;
  const Own<BattleRoom> room;
  const OnlineMatch& online = _room->online;
};
