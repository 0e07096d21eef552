#pragma once

#include "battle/flow/match.h"

// Tells each turn in a line: where a bot stood, what it did, and what came of it. Whatever bots do that looks
// stupid is found there.
class TurnLog : public Living {
 public:
  explicit TurnLog(Match&);

 private:
  void begin(int seat);
  void aim(const BotShotPlan&);
  void end();

  double left(int seat) const;  // of health and shield
  template <class... Values>
  void add(Pattern<sizeof...(Values)> pattern, const Values&... values) {
    _line += format_text(pattern, values...);
  }

  const Match& _match;
  int _seat = 0;
  Vec _start;
  std::array<double, SEATS> _left_before = {};
  std::string _line;
};
