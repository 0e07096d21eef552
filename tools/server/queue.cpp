/*
 * Begins waiting work, lowest number first, while places are free.
 */
#include "server/queue.h"

Queue::Queue(size_t at_once, size_t most_waiting) : _at_once(at_once), _most_waiting(most_waiting) {}

void Queue::add(Seconds before, Work work) {
  _waiting.emplace(before, std::move(work));
  go_on();
  // Refuses the last in order, maybe the newcomer himself.
  if (_waiting.size() > _most_waiting) _waiting.extract(std::prev(_waiting.end())).mapped().refuse();
}

void Queue::end() {
  --_begun;
  go_on();
}

void Queue::go_on() {
  while (_begun < _at_once && !_waiting.empty()) {
    const Work next = std::move(_waiting.extract(_waiting.begin()).mapped());
    if (next.asker.expired()) continue;
    // Counted before it begins, as begin() may call end() at once.
    ++_begun;
    next.begin();
  }
}
