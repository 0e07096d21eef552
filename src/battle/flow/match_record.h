#pragma once

#include "battle/flow/match.h"

// Sums a match up in a line. Its hash covers the exact state at every turn's end and at the match's end: two
// matches with the same hash were the same, shot for shot.
class MatchRecord : public Living {
 public:
  explicit MatchRecord(const Match&);  // before it starts

  void end();                             // once the match is over, or given up
  bool was_won_in_peace() const;          // by the rules alone, and nothing hung
  std::string line(double cpu_ms) const;  // JSON

 private:
  void add_state();
  void add(uint64_t);
  void add(double);

  const Match& _match;
  uint64_t _hash = 0xcbf29ce484222325;
  size_t _craters = 0;
};
