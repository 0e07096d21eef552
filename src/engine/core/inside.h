#pragma once

// The insides of life.h, which the compiler must see. Nothing here is for use.

#include <coroutine>
#include <functional>
#include <memory>
#include <optional>

#include "engine/core/values.h"

// clang-format off
namespace engine { class Living; class Task; }
namespace engine::inside {
struct Life;     // what a living thing shares with those who watch it
struct Run;      // one task under way
struct Runtime;  // the layer's own source
struct Lives; struct Places;

struct Call { Call(); ~Call(); };            // while one exists, nothing that was dropped is destroyed
Living* living(const std::weak_ptr<Life>&);  // null when it has ended
std::shared_ptr<Life> life_of(const Living&);
void end(Living&);
template <class T>
struct Kept final : T {
  using T::T;
  ~Kept() { end(*this); }  // while all its fields are still there
  void is_kept_in_an_Own_or_a_Maybe() final {}
};
class Keeper {
 protected:
  Keeper();
  Keeper(Keeper&&) noexcept = default; Keeper& operator=(Keeper&&) noexcept;
  ~Keeper() { keep(nullptr); }
  void keep(Living*);  // instead of the one before
  Living* kept() const;
 private:
  friend struct Runtime;
  std::shared_ptr<Places> _places;
};
template <class T>
concept Lasting = !std::is_reference_v<T> && !std::is_pointer_v<T> && !std::is_same_v<T, std::string_view>;
struct Course {  // a task's promise
  std::shared_ptr<Run> run;
  explicit Course(std::shared_ptr<Life> owner);
  Task get_return_object();
  std::suspend_always initial_suspend() noexcept { return {}; }
  std::suspend_always final_suspend() noexcept { return {}; }
  void return_void() {} void unhandled_exception();
};
std::weak_ptr<Life> owner_of(Run*);
std::function<void()> wake_up(Run*);  // resumes it, once, unless it has ended
struct Pause {                        // what a task can wait for
  std::function<void(Run*)> start;
  Run* run = nullptr;
  bool await_ready() const { return false; }
  void await_suspend(auto task) { start(run = task.promise().run.get()); }
  Seconds await_resume() const;  // the time that went by
};
template <class T>
struct Later : Pause {  // a value that comes when it's ready
  std::shared_ptr<std::optional<T>> value = std::make_shared<std::optional<T>>();
  explicit Later(std::function<void(std::function<void(T)>)> bring) {
    start = [bring, value = value](Run* run) {
      bring([value, wake = wake_up(run)](T it) { *value = std::move(it), wake(); });
    };
  }
  T await_resume() const { return std::move(**value); }
};


// Calls what it's given on this thread, at the start of its next frame. It may itself be called on any thread.
std::function<void(std::function<void()>)> way_back();
// Does the job on another thread. What the job returns is called back here.
void work(std::function<std::function<void()>()> job);
}  // namespace engine::inside
