#pragma once

#include "battle/flow/match.h"

// Tells each turn in a line: where a bot stood, what it did, and what came of it. Whatever bots do that looks
// stupid is found there.
class TurnLog : public Living {
 public:
  explicit TurnLog(const Match&);

 private:
  void begin(Seat seat);
  void aim(const BotShotPlan&);
  void end();

  double left(Seat seat) const;  // of health and shield
  template <class... Values>
  void add(Pattern<sizeof...(Values)> pattern, const Values&... values) {
    _line += format_text(pattern, values...);
  }

  const Match& _match;
  Seat _seat{0};
  Vec _start;
  BySeat<double> _left_before = {};
  std::string _line;
};
