#pragma once

#include <functional>
#include <map>
#include <memory>

#include "engine/core/values.h"

// Some of the work is done at once. The rest waits, and whoever has wanted least of late goes first.
class Queue {
 public:
  struct Work {
    std::weak_ptr<const void> asker;      // expired: he waits no more
    std::function<void()> begin, refuse;  // the one or the other
  };
  Queue(size_t at_once, size_t most_waiting);
  void add(Seconds before, Work);  // how long all that he has wanted before keeps him behind others
  void end();                      // of some work that has begun

 private:
  void go_on();
  const size_t _at_once, _most_waiting;
  size_t _begun = 0;
  std::multimap<Seconds, Work> _waiting;
};
