#pragma once

#include <deque>

#include "engine/core/values.h"

// How often somebody may do something in a certain time.
class Limit {
 public:
  Limit(size_t times, Seconds within) : _times(times), _within(within) {}

  bool is_reached(Seconds now) {
    while (!_when.empty() && now - _when.front() >= _within) _when.pop_front();
    return _when.size() >= _times;
  }
  void count(Seconds now) { _when.push_back(now); }
  bool allows(Seconds now) {  // once more, which is counted
    if (is_reached(now)) return false;
    count(now);
    return true;
  }

 private:
  const size_t _times;
  const Seconds _within;
  std::deque<Seconds> _when;
};
