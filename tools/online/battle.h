#pragma once

#include "battle/online/room_match.h"
#include "online/phone.h"
#include "social/online_player.h"

// The match of a guest's room, at whose thumb a bot plays.
class Battle : public Living {
 public:
  Battle(Schedule&, OnlinePlayer&, Random&, MapLoader&);
  ~Battle() override;

  const Match& match() const { return *_match; }
  int turn_number() const { return _player.room->row().turn_number(); }
  bool is_alone() const { return _room->is_alone(); }
  Signal<> over;

 private:
  Task play();

  OnlinePlayer& _player;
  const MatchSetup _setup;
  Own<Match> _match;
  Own<RoomMatch> _room;
  Own<Thumb> _thumb;
};
