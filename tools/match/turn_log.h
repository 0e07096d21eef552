#pragma once

#include "battle/flow/match.h"

// Prints a line for each turn: where a bot stood, what it did, and what came of it. This shows why a bot did
// something that looks stupid.
class TurnLog : public Living {
 public:
  explicit TurnLog(const Match&);

 private:
  void begin(Seat seat);
  void aim(const BotShotPlan&);
  void end();

  double health(Seat seat) const;  // with the shield
  template <class... Values>
  void add(Pattern<sizeof...(Values)> pattern, const Values&... values) {
    _line += format_text(pattern, values...);
  }

  const Match& _match;
  Seat _seat{0};
  Vec _start;
  BySeat<double> _health_before = {};
  std::string _line;
};
