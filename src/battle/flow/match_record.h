#pragma once

#include "battle/flow/match.h"

// Sums a match up in one line of JSON. Its hash covers the exact state at the end of each turn and of the
// match: two matches with the same hash were the same, shot for shot.
class MatchRecord : public Living {
 public:
  explicit MatchRecord(const Match&);  // before it starts

  void end();                  // once the match is over, or given up
  bool ended_cleanly() const;  // by the rules, without a safety net
  std::string line(double cpu_ms) const;

 private:
  void add_state();
  void add(uint64_t);
  void add(double);

  const Match& _match;
  uint64_t _hash = 0xcbf29ce484222325;
  size_t _craters = 0;  // that the hash covers already
};
