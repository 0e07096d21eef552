#pragma once

#include "ai/bot_mind.h"

// `co_await breath` asks the pace whether there's time. If not, the whole thought is suspended there, until
// go_on is called again.
class Breath {
 public:
  bool await_ready() const { return (*_pace)(); }
  void await_suspend(std::coroutine_handle<> here) { _resting = here; }
  void await_resume() const {}

  void go_on(const Pace& pace) {
    _pace = &pace;
    if (await_ready()) _resting.resume();
  }
  void begin(std::coroutine_handle<> thought, const Pace& pace) {
    _pace = &pace;
    thought.resume();
  }

 private:
  const Pace* _pace = nullptr;
  std::coroutine_handle<> _resting;
};

// A part of a thought, which another part waits for:
//
//   co_await breath;  // before each flight
//   const BallisticSolution solution = co_await find_optimal_ballistic_solution(breath, …);
//
// Dropping one ends it, and with it the parts that it waits for.
template <class T>
class [[nodiscard]] Thought {
 public:
  struct promise_type;
  using Handle = std::coroutine_handle<promise_type>;
  struct Back {
    bool await_ready() noexcept { return false; }
    std::coroutine_handle<> await_suspend(Handle it) noexcept { return it.promise().waiting; }
    void await_resume() noexcept {}
  };
  struct promise_type {
    T result = {};
    std::coroutine_handle<> waiting = std::noop_coroutine();
    Thought get_return_object() { return Thought(Handle::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    Back final_suspend() noexcept { return {}; }
    void return_value(T value) { result = std::move(value); }
    void unhandled_exception() { std::abort(); }
  };

  Thought(Thought&& other) : _handle(std::exchange(other._handle, nullptr)) {}
  ~Thought() {
    if (_handle) _handle.destroy();
  }

  bool await_ready() const { return false; }
  std::coroutine_handle<> await_suspend(std::coroutine_handle<> waiting) {
    _handle.promise().waiting = waiting;
    return _handle;
  }
  T await_resume() { return std::move(_handle.promise().result); }

  std::coroutine_handle<> handle() const { return _handle; }
  bool is_done() const { return _handle.done(); }
  const T& result() const { return _handle.promise().result; }

 private:
  explicit Thought(Handle handle) : _handle(handle) {}
  Handle _handle;
};
struct Done {};  // the result of a part that only changes its owner
