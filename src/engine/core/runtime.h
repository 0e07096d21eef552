#pragma once

#include <limits>

#include "engine/core/life.h"

// How living things, tasks and time fit together, for the layer's own sources.
namespace engine {
class Widget;
}
namespace engine::inside {

struct Life : Watched {
  std::shared_ptr<Timeline> timeline;  // whose time it has
  Seconds born[2] = {0, 0};
  Run* runs = nullptr;            // its tasks, the newest first
  Listener* listening = nullptr;  // what it listens with, the newest first
  Keeper* fields = nullptr;       // which keep others that end with it

  // For widgets: told before it ends, while everything in it is still alive.
  void (*leaves)(Widget&) = nullptr;
  Widget* widget = nullptr;

  Living* body = nullptr;  // like `living`, but still set when it has ended
  const char *begin = nullptr, *end = nullptr;
  Life* outer = nullptr;      // which is being constructed around it
  Life* next_dead = nullptr;  // waits to be destroyed
  uint64_t number = 0;
};

struct Run : std::enable_shared_from_this<Run> {
  std::coroutine_handle<> coroutine;
  Life* owner = nullptr;                   // null: it has ended, or this was stopped
  Run *newer = nullptr, *older = nullptr;  // of the same owner
  Run *outer = nullptr, *inner = nullptr;  // an outer task waits until its inner one ends
  enum { NOTHING, FRAME, TURN, TIMER } waits_for = NOTHING;
  int clock = 0;
  size_t place = 0;    // in the list of those who wait
  unsigned waits = 0;  // how many it has had: a wake-up for an earlier one is ignored
  bool begun = false, active = false, woken = false, stopped = false, over = false;
};

// The waits that end next come first. Each run knows its place, so that one which is stopped leaves at once.
class Timers {
 public:
  void add(Seconds due, Run&);
  void remove(size_t place);
  Seconds next() const { return _heap.empty() ? std::numeric_limits<Seconds>::infinity() : _heap[0].due; }
  Run* due(Seconds now) const { return _heap.empty() || _heap[0].due > now ? nullptr : _heap[0].run; }

 private:
  struct Timer {
    Seconds due = 0;
    uint64_t number = 0;
    Run* run = nullptr;
    bool before(const Timer& other) const {
      return due < other.due || (due == other.due && number < other.number);
    }
  };
  void set(size_t place, const Timer&);
  void rise(size_t place, const Timer&);
  void sink(size_t place, const Timer&);
  std::vector<Timer> _heap;
};

struct Timeline : std::enable_shared_from_this<Timeline> {
  Seconds now[2] = {0, 0}, step[2] = {0, 0};
  Timers timers[2];
  std::vector<Run*> frames;  // tasks that wait for the next frame. Null: one that waits no more
  std::vector<Run*> turns;   // those that go on in this frame. Null: likewise
};

struct Runtime {
  static const std::shared_ptr<Life>& life(const Living& living) { return living._life; }
  static Living* kept(const Keeper& keeper) { return keeper.kept(); }
  static Timeline& timeline(const Schedule& schedule) { return *schedule._timeline; }
  static Task task(std::shared_ptr<Run> run) {
    Task task;
    task._run = std::move(run);
    return task;
  }
  template <class... Values>
  static bool is_heard(const Signal<Values...>& signal) {
    return signal._listeners.first;
  }
  static void destroy(Living* living) { delete living; }
  static Keeper* next(const Keeper& field) { return field._next; }
};

// Calls back what other threads have answered. A frame begins with it.
void receive();
// Until all that this thread has given to others is done, and its results lie ready for the next frame.
void wait_for_workers();
// Called on any thread as soon as something waits for receive(), for a thread that sleeps until then.
void ring_when_answered(std::function<void()> bell);
// Moves a timeline on, and the tasks that wait by it. Hold no Call around it: then what one task drops is
// destroyed before the next one runs.
void advance(Timeline&, Seconds game, Seconds real);

// Destroys something as soon as no callback runs.
template <class T>
void bury(std::shared_ptr<T> it) {
  struct Coffin : Remains {
    std::shared_ptr<T> it;
  };
  auto coffin = std::make_unique<Coffin>();
  coffin->it = std::move(it);
  bury(coffin.release());
}

}  // namespace engine::inside
