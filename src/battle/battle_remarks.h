#pragma once

#include "battle/flow/match.h"
#include "social/bot_chatter.h"

// Tells the bots that talk what happens in a match and is worth a remark.
class BattleRemarks : public Living {
 public:
  BattleRemarks(const Schedule&, const Match&, BotChatter&);

 private:
  void book(const Ledger::Damage&);
  void judge_shot(Seat shooter);
  void tell(MatchEventType, Seat actor, std::optional<Seat> victim = {});

  const Match& _match;
  BotChatter& _bots;
  double _damage = 0;  // of the current shot, to opponents
  SeatSet _hurt;       // by it
  bool _has_killed = false;
};
