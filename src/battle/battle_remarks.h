#pragma once

#include "battle/flow/match.h"
#include "social/bot_chatter.h"

// Hears what is worth a word in a match, and tells the bots that talk.
class BattleRemarks : public Living {
 public:
  BattleRemarks(const Schedule&, const Match&, BotChatter&);

 private:
  void book(const Ledger::Damage&);
  void judge_shot(Seat shooter);
  void tell(MatchEventType, Seat actor, std::optional<Seat> victim = {});

  const Match& _match;
  BotChatter& _bots;
  double _taken = 0;  // from opponents, by the shot
  SeatSet _hurt;      // by it
  bool _has_killed = false;
};
