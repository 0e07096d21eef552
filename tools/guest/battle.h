#pragma once

#include "online/phone.h"
#include "social/online_player.h"

// The match of a guest's room, at whose thumb a bot plays.
class Battle : public Living {
 public:
  Battle(Schedule&, OnlinePlayer&, Random&, MapLoader&);
  ~Battle() override;

  const Match& match() const { return *_match; }
  Signal<> over;

 private:
  Task play();
  Attendance attendance() const;

  OnlinePlayer& _player;
  const MatchSetup _setup;
  SeatSet _awaited;
  Own<Match> _match;
  Own<OnlineMatch> _online;
  Own<Thumb> _thumb;
};
