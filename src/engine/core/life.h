#pragma once

#include "engine/core/inside.h"

// Who lives how long, who listens to whom, and what takes time.
namespace engine {

enum Clock { GAME, REAL };  // slow motion slows the first

// Tells its listeners at once, in the order in which they came. Any of them may end any other, and the
// signal's owner too. One listens with `listen(signal, …)`, or waits in a task: co_await signal.
template <class... Values>
class Signal {
 public:
  void operator()(Values... values) {
    if (!_listeners.first) return;
    inside::Telling telling(_listeners);
    while (inside::Listener* it = telling.step()) static_cast<inside::Hears<Values...>*>(it)->hear(values...);
  }
  inside::Hearing<Values...> operator co_await() const { return inside::Hearing<Values...>(_listeners); }

 private:
  friend class Living;
  friend class Stage;
  friend struct inside::Runtime;
  void add(const std::shared_ptr<inside::Life>& owner, std::function<void(Values...)> call) const {
    inside::listen(_listeners, std::make_unique<inside::Calls<Values...>>(std::move(call)), owner);
  }
  mutable inside::Listeners _listeners;
};

// A course of events, written as a member function of something living. Calling it is enough: it goes on by
// itself and ends with its owner. Put it into a field to stop it, to ask about it, or to have one at a time:
//   _charge = charge(hold);    stops the charge before, and only then begins the new one
// One that is only stored, as a field's first value or in a list, begins with the next frame. If a task that
// it waits for is stopped, it goes on with the next frame, too.
class Task {
 public:
  Task() = default;
  Task(Task&&) noexcept;
  Task& operator=(Task&&) noexcept;
  ~Task();
  void stop();  // where it waits; its locals are destroyed. From within: at its next wait
  bool running() const;
  inside::Join operator co_await() &&;  // a task can wait for another, which becomes a part of it

 private:
  friend struct inside::Runtime;
  std::shared_ptr<inside::Run> _run;
};
inside::Pause next_frame(Clock = GAME);  // gives the time that has passed
inside::Pause seconds(Seconds, Clock = GAME);
template <class Result>  // on another thread: give it values only
inside::Later<Result> aside(std::function<Result()> work) {
  return inside::later(std::move(work), inside::work);
}

struct [[nodiscard]] Finally {  // runs when the block is left, also when the task around it is stopped
  const std::function<void()> call;
  ~Finally() { call(); }
};

class Schedule {  // moves living things on: the stage is one; a match without a display has another
 public:
  Schedule();
  ~Schedule();
  void advance(Seconds);

 private:
  friend struct inside::Runtime;
  std::shared_ptr<inside::Timeline> _timeline;
};

// Whatever has tasks or listens. Both end with it, so they may use `this`.
class Living {
 public:
  Living(const Living&) = delete;
  Seconds now(Clock = GAME) const;  // its own time

 protected:
  explicit Living(const Schedule&);  // which its owner moves on
  virtual ~Living();
  template <class... Values>
  void listen(const Signal<Values...>& to, std::type_identity_t<std::function<void(Values...)>> listener) {
    to.add(_life, std::move(listener));
  }
  Task after(Seconds wait, std::function<void()> call, Clock = GAME);
  Task over(Seconds time, std::function<void(double part)> change, Clock = GAME);  // from 0 to exactly 1

 private:
  friend class Widget;
  friend struct inside::Runtime;
  explicit Living(std::shared_ptr<inside::Timeline>);
  Living();
  virtual void is_kept_in_an_Own_or_a_Maybe() = 0;
  std::shared_ptr<inside::Life> _life;
};

// Makes something living, which lives as long as this field: Own<FireControl> _fire{…};
// When something living is dropped, what its fields of type Own and Maybe keep ends at once, too. What lies
// in a list of them ends when the list is destroyed.
template <class T>
class Own : public inside::Keeper {
 public:
  template <class... Values>
    requires std::constructible_from<inside::Kept<T>, Values...>
  explicit(sizeof...(Values) == 1) Own(Values&&... values) {
    keep(new inside::Kept<T>(std::forward<Values>(values)...));
  }
  T* operator->() const { return static_cast<T*>(kept()); }
  T& operator*() const { return *operator->(); }
};

// Keeps something that comes and goes. It can't be used without the question whether it's there:
//   if (Picker* picker = _picker.get()) picker->turn(1);
// It may be dropped anywhere, also in its own signals.
template <class T>
class Maybe : public inside::Keeper {
 public:
  Maybe() = default;
  template <class... Values>
    requires std::constructible_from<inside::Kept<T>, Values...>
  T& make(Values&&... values) {  // instead of the one before
    keep(nullptr);
    T* const it = new inside::Kept<T>(std::forward<Values>(values)...);
    keep(it);
    return *it;
  }
  void drop() { keep(nullptr); }
  T* get() const { return static_cast<T*>(kept()); }
  explicit operator bool() const { return kept(); }
};

// Refers to something living that others keep: get() is null when it has ended.
template <class T>
class Handle {
 public:
  Handle() = default;
  Handle(T& thing) : _life(inside::watch(thing)) {}
  T* get() const { return _life ? static_cast<T*>(_life->living) : nullptr; }

 private:
  std::shared_ptr<const inside::Watched> _life;
};

}  // namespace engine

template <class Owner, class... Values>
struct std::coroutine_traits<engine::Task, Owner&, Values...> {
  static_assert(std::derived_from<Owner, engine::Living>, "A task is a member function of something living.");
  static_assert(
      (engine::inside::Lasting<Values> && ...), "A task outlives its call: give it values and handles.");
  struct promise_type : engine::inside::Promise {
    promise_type(Owner& owner, const Values&...) : Promise(engine::inside::life_of(owner)) {}
  };
};
