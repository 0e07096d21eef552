#pragma once

// The insides of life.h, which the compiler must see. Nothing here is for use.

#include <coroutine>
#include <functional>
#include <memory>
#include <optional>
#include <utility>

#include "engine/core/values.h"

// clang-format off
namespace engine { class Living; class Task; }
namespace engine::inside {
struct Life;      // what a living thing shares with those who watch it
struct Run;       // one task under way
struct Timeline;  // both clocks, and the tasks that wait by them: a schedule's, or a widget's own
struct Runtime;   // the layer's own sources

struct Remains { virtual ~Remains() = default; Remains* next_left = nullptr; };
struct Here {                  // what a thread knows
  int calls = 0;               // how many callbacks are running, one within the other
  bool litter = false;         // something waits to be destroyed
  uint64_t happened = 0;       // tasks that went on, signals that were heard, answers that came
  uint64_t times_asked = 0;    // how often somebody wanted to know the time
  uint64_t count = 0;          // numbers listeners, living things and waits in the order in which they came
};
inline constinit thread_local Here here;

void clear_away();
struct Call {  // while one exists, nothing that was dropped is destroyed: somebody may be in the middle of it
  Call() { ++here.calls; }
  ~Call() { if (here.calls == 1 && here.litter) clear_away(); --here.calls; }
  Call(const Call&) = delete;
};
void bury(Remains*);  // destroys it as soon as no callback runs

struct Watched { Living* living = nullptr; };  // null when it has ended
std::shared_ptr<const Watched> watch(const Living&);
const std::shared_ptr<Life>& life_of(const Living&);
void end(Living&);

void* allocate(size_t size);  // for something living. By this memory, each Keeper knows whose field it is
template <class T>
struct Kept final : T {
  using T::T;
  ~Kept() { end(*this); }  // while all its fields are still there
  void is_kept_in_an_Own_or_a_Maybe() final {}
  static void* operator new(size_t size) {
    static_assert(alignof(T) <= __STDCPP_DEFAULT_NEW_ALIGNMENT__);
    return allocate(size);
  }
  static void operator delete(void* it) { ::operator delete(it); }
};
class Keeper {
 protected:
  Keeper(); ~Keeper();
  Keeper(Keeper&&) noexcept; Keeper& operator=(Keeper&&) noexcept;
  void keep(Living*);  // instead of the one before
  Living* kept() const { return _kept; }
 private:
  friend struct Runtime;
  Living* _kept = nullptr;
  Life* _holder = nullptr;  // whose field this is, if anybody's
  Keeper* _next = nullptr;  // the holder's next field of this kind
};

struct Listener; struct Telling;
struct Listeners {  // of one signal
  Listener *first = nullptr, *last = nullptr;
  Telling* telling = nullptr;  // which is under way, the innermost first
  Listeners() = default; ~Listeners();
  Listeners(const Listeners&) = delete;
  void add(Listener&);
};
struct Listener : Remains {
  Listeners* of = nullptr; Listener *before = nullptr, *after = nullptr;
  Life* owner = nullptr; Listener *before_own = nullptr, *after_own = nullptr;
  uint64_t number = 0;
  ~Listener() override { leave(); }
  void leave();
};
void listen(Listeners&, std::unique_ptr<Listener>, const std::shared_ptr<Life>& owner);
struct Telling {  // goes from listener to listener, while any of them may come or go, and the signal too
  Call call;
  Listeners* from; Listener* next; Telling* outer;
  uint64_t newest = here.count;
  explicit Telling(Listeners& all) : from(&all), next(all.first), outer(all.telling) { all.telling = this; ++here.happened; }
  ~Telling() { if (from) from->telling = outer; }
  Listener* step() {
    Listener* const it = next;
    if (!it || it->number > newest) return nullptr;
    next = it->after;
    return it;
  }
};
template <class... Values>
struct Hears : Listener { virtual void hear(const Values&...) = 0; };
template <class... Values>
struct Calls final : Hears<Values...> {
  const std::function<void(Values...)> call;
  explicit Calls(std::function<void(Values...)> call) : call(std::move(call)) {}
  void hear(const Values&... values) override { call(values...); }
};

template <class T>
concept Lasting = !std::is_reference_v<T> && !std::is_pointer_v<T> && !std::is_same_v<T, std::string_view>;
struct Promise {  // of a task's coroutine
  std::shared_ptr<Run> run;
  explicit Promise(const std::shared_ptr<Life>& owner);
  Task get_return_object();
  std::suspend_always initial_suspend() noexcept { return {}; }
  std::suspend_always final_suspend() noexcept { return {}; }
  void return_void() {} void unhandled_exception();
};
void resume(Run&);                    // to its next wait. When it ends, the task that waits for it goes on, too
bool stopped(const Run&);             // it begins nothing new
std::function<void()> wake_up(Run&);  // makes it go on, once, unless it has ended. It may be kept on any thread

struct Pause {  // until the next frame, or for a time
  int clock; bool frame; Seconds time = 0;
  Run* run = nullptr; Seconds since = 0;
  bool await_ready() const { return false; }
  void await_suspend(auto task) { run = task.promise().run.get(), start(); }
  void start();
  Seconds await_resume() const;  // the time that went by
};
template <class... Values>
struct Hearing final : Hears<Values...> {  // until a signal
  Listeners& signal; Run* run = nullptr;
  explicit Hearing(Listeners& signal) : signal(signal) {}
  bool await_ready() const { return false; }
  void await_suspend(auto task) { run = task.promise().run.get(); if (!stopped(*run)) signal.add(*this); }
  void await_resume() const {}
  void hear(const Values&...) override { this->leave(), resume(*run); }
};
struct Join {  // until another task ends. If the one that waits is stopped, so is the other
  const std::shared_ptr<Run> inner;
  explicit Join(std::shared_ptr<Run> inner) : inner(std::move(inner)) {}
  Join(const Join&) = delete; ~Join();
  bool await_ready() const;
  void await_suspend(auto task) { start(*task.promise().run); }
  void start(Run& outer);
  void await_resume() const {}
};
template <class T>
struct Later {  // a value that comes when it's ready
  using Bring = std::function<void(T)>;
  std::function<void(Bring)> start;  // kept until the task goes on or ends, so that it can hold what ends with that
  std::shared_ptr<std::optional<T>> value = std::make_shared<std::optional<T>>();
  explicit Later(std::function<void(Bring)> start) : start(std::move(start)) {}
  bool await_ready() const { return false; }
  void await_suspend(auto task) {
    Run& run = *task.promise().run;
    if (!stopped(run)) start([value = value, wake = wake_up(run)](T it) { *value = std::move(it), wake(); });
  }
  T await_resume() const { return std::move(**value); }
};

// Calls what it's given on this thread, at the start of its next frame. It may itself be called on any thread.
std::function<void(std::function<void()>)> way_back();
using Job = std::function<std::function<void()>()>;  // for another thread. What it returns is called on this one
void work(Job);
template <class Result>
Later<Result> later(std::function<Result()> work, void (*give)(Job)) {
  return Later<Result>([work = std::move(work), give](Later<Result>::Bring bring) {
    give([work, bring] {
      return [result = std::make_shared<Result>(work()), bring] { bring(std::move(*result)); };
    });
  });
}
}  // namespace engine::inside
