#pragma once

#include "battle/flow/match.h"

// Sums a match up in a line. Its hash covers the exact state at every turn's end and at the match's end: two
// matches with the same hash were the same, shot for shot.
class MatchRecord : public Living {
 public:
  MatchRecord(Schedule&, const Match&);  // before the match starts

  void count_tick() { ++_ticks; }
  bool was_won_in_peace() const;
  std::string hash() const;
  std::string line(double cpu_ms) const;  // JSON

 private:
  void add_state();
  void add(const auto& value);

  const Match& _match;
  uint64_t _hash = 0xcbf29ce484222325;
  int _ticks = 0;
};
