/*
 * Runs tasks as coroutines along a timeline. A Run's `waits_for` and `place` say where it waits:
 * in a heap of timers, in the list for the next frame, or among the turns of the current step.
 * advance() moves those that are due into the turns and resumes them in order. After each run,
 * resume() goes on with an inner task that hasn't begun, or with the outer one that waited. stop()
 * marks a task and its inner ones, and unwind() destroys their frames.
 */
#include <exception>

#include "engine/core/runtime.h"

// Tasks and the time in which they wait.
namespace engine::inside {

void Timers::set(size_t place, const Timer& timer) {
  _heap[place] = timer;
  timer.run->place = place;
}
// Carries a gap towards the root: above place 5 is (5 - 1) / 2 = 2, and above that 0. What comes
// later than the timer moves down into the gap.
void Timers::rise(size_t place, const Timer& timer) {
  for (size_t above; place && timer.before(_heap[above = (place - 1) / 2]); place = above)
    set(place, _heap[above]);
  set(place, timer);
}
void Timers::sink(size_t place, const Timer& timer) {
  for (size_t below; (below = 2 * place + 1) < _heap.size(); place = below) {
    if (below + 1 < _heap.size() && _heap[below + 1].before(_heap[below])) ++below;
    if (!_heap[below].before(timer)) break;
    set(place, _heap[below]);
  }
  set(place, timer);
}
void Timers::add(Seconds due, Run& run) {
  _heap.emplace_back();
  rise(_heap.size() - 1, {due, ++here.count, &run});
}
void Timers::remove(size_t place) {
  const Timer last = _heap.back();
  _heap.pop_back();
  if (place == _heap.size()) return;
  // The last timer may come from another branch, so it can belong above this place as well as
  // below.
  if (place && last.before(_heap[(place - 1) / 2]))
    rise(place, last);
  else
    sink(place, last);
}

static void wait_in(std::vector<Run*>& list, Run& run, decltype(Run::waits_for) what) {
  run.waits_for = what;
  run.place = list.size();
  list.push_back(&run);
}
static void wait_for_frame(Run& run) {
  wait_in(run.owner->timeline->frames, run, Run::FRAME);
}
static void wait_no_more(Run& run) {
  if (run.waits_for == Run::NOTHING) return;
  Timeline& timeline = *run.owner->timeline;
  if (run.waits_for == Run::TIMER) timeline.timers[run.clock].remove(run.place);
  // Set to null, not erased, so that the places of the others still hold. `turns` also keeps its
  // length, by which advance() notices a call from within.
  if (run.waits_for == Run::TURN) timeline.turns[run.place] = nullptr;
  if (run.waits_for == Run::FRAME) {
    timeline.frames[run.place] = nullptr;
    while (!timeline.frames.empty() && !timeline.frames.back()) timeline.frames.pop_back();
  }
  run.waits_for = Run::NOTHING;
}

// A wait ends with the step that is nearest, since 27 times 1/60, added up, falls short of 0.45. But long
// steps don't end it much too early.
static Seconds close_enough(Seconds step) {
  // With steps of 1/60 this is about 0.0083: a wait due at 0.455 ends at 0.45, not at 0.467. Steps
  // of 0.1 get no more than that.
  return 0.499 * std::min(step, 1 / 60.0);
}

void advance(Timeline& timeline, Seconds game, Seconds real) {
  if (!timeline.turns.empty()) return;  // somebody moves time on from within
  timeline.step[GAME] = game, timeline.step[REAL] = real;
  for (const Clock clock : {GAME, REAL}) {
    timeline.now[clock] += timeline.step[clock];
    while (Run* run = timeline.timers[clock].due(timeline.now[clock] + close_enough(timeline.step[clock]))) {
      wait_no_more(*run);
      wait_in(timeline.turns, *run, Run::TURN);
    }
  }
  // Without wait_no_more(), which would shorten the list while it's being walked.
  for (Run* run : timeline.frames)
    if (run) wait_in(timeline.turns, *run, Run::TURN);
  timeline.frames.clear();
  if (timeline.turns.empty()) return;
  const auto kept = timeline.shared_from_this();
  // Whoever waits again meanwhile goes into `timers` or `frames`, and so has no second turn in
  // this step.
  for (size_t i = 0; i < timeline.turns.size(); ++i)
    if (Run* run = timeline.turns[i]) resume(*run);
  timeline.turns.clear();
}

static void leave_owner(Run& run) {
  if (!run.owner) return;
  wait_no_more(run);
  (run.newer ? run.newer->older : run.owner->runs) = run.older;
  if (run.older) run.older->newer = run.newer;
  run.owner = nullptr;
}

static std::shared_ptr<Run> shared(Run* run) {
  return run ? run->shared_from_this() : nullptr;
}

static void finish(Run& run) {
  leave_owner(run);
  run.over = true;
  if (run.outer) run.outer->inner = nullptr;
  run.outer = nullptr;
  // Comes last: the frame's promise holds a share of the Run, which may be gone afterwards. The
  // links are cut before, as destructors of the task's locals run here and may ask about it.
  std::exchange(run.coroutine, nullptr).destroy();
}

// Ends those that were stopped, from the innermost outwards. A task that only waited for them goes on with
// the next frame.
static void unwind(std::shared_ptr<Run> run) {
  // If A waits for B and B for C, stopping B destroys C, then B, and A is put down for the next
  // frame.
  while (run && run->stopped && !run->over) {
    const auto outer = shared(run->outer);
    finish(*run);
    run = outer;
  }
  if (run && run->owner && run->waits_for == Run::NOTHING) wait_for_frame(*run);
}

static void stop(Run& run) {
  if (run.over || run.stopped) return;
  const Call call;
  Run* innermost = &run;
  for (Run* it = &run; it; it = it->inner) {
    it->stopped = true;
    leave_owner(*it);
    innermost = it;
  }
  // A frame can't be destroyed while its code runs. In that case run_to_next_wait() unwinds it
  // when it comes to rest.
  if (!innermost->active) unwind(innermost->shared_from_this());
}
void stop_all(Life& life) {
  while (life.runs) stop(*life.runs);
}
bool stopped(const Run& run) {
  return run.stopped;
}

// Or to its end. Gives the task that goes on after that.
static std::shared_ptr<Run> run_to_next_wait(Run& run) {
  if (run.over || run.stopped) return nullptr;
  if (run.active) {
    run.woken = true;  // before it had quite come to rest
    return nullptr;
  }
  if (!run.owner || !run.owner->living) {
    stop(run);
    return nullptr;
  }
  wait_no_more(run);
  run.begun = run.active = true;
  // A wake-up that comes while the task is still suspending, as when a Later has its value at
  // once, only sets `woken`, and the loop goes round again.
  do {
    run.woken = false;
    ++run.waits, ++here.happened;
    run.coroutine.resume();
  } while (run.woken && !run.stopped && !run.coroutine.done());
  run.active = false;

  if (run.coroutine.done()) {
    const auto outer = shared(run.outer);
    finish(run);
    if (!outer || !outer->stopped) return outer;
    unwind(outer);
    return nullptr;
  }
  if (run.stopped) {
    unwind(run.shared_from_this());
    return nullptr;
  }
  return run.inner && !run.inner->begun ? shared(run.inner) : nullptr;
}
void resume(Run& run) {
  const Call call;
  for (std::shared_ptr<Run> next = run_to_next_wait(run); next;) next = run_to_next_wait(*next);
}
static void begin(Run* run) {
  if (run && !run->begun) resume(*run);
}

Promise::Promise(const std::shared_ptr<Life>& owner) : run(std::make_shared<Run>()) {
  // Such a run has no owner, so the first attempt to resume it destroys it before its body begins.
  if (!owner->living) return;
  run->owner = owner.get();
  run->older = std::exchange(owner->runs, run.get());
  if (run->older) run->older->newer = run.get();
  wait_for_frame(*run);
}
Task Promise::get_return_object() {
  run->coroutine = std::coroutine_handle<Promise>::from_promise(*this);
  return Runtime::task(run);
}
void Promise::unhandled_exception() {
  try {
    throw;
  } catch (const std::exception& trouble) {
    log_line(std::string("A task has broken off: ") + trouble.what());
  } catch (...) {
    log_line("A task has broken off.");
  }
}

std::function<void()> wake_up(Run& run) {
  // Remembers which wait it's for: each resume raises `waits`, so a second or late call does
  // nothing.
  return [weak = run.weak_from_this(), waits = run.waits] {
    if (const auto run = weak.lock(); run && run->waits == waits) resume(*run);
  };
}

void Pause::start() {
  if (run->stopped) return;
  const Timeline& timeline = *run->owner->timeline;
  since = timeline.now[clock];
  if (frame) return wait_for_frame(*run);
  run->waits_for = Run::TIMER;
  run->clock = clock;
  run->owner->timeline->timers[clock].add(since + time, *run);
}
Seconds Pause::await_resume() const {
  const Timeline& timeline = *run->owner->timeline;
  return frame ? timeline.step[clock] : timeline.now[clock] - since;
}

Join::~Join() {
  if (inner) stop(*inner);
}
bool Join::await_ready() const {
  return !inner || inner->over;
}
void Join::start(Run& outer) {
  if (outer.stopped) return;
  outer.inner = inner.get();
  inner->outer = &outer;
}

}  // namespace engine::inside

namespace engine {

using namespace inside;

Task::Task(Task&& other) noexcept : _run(std::move(other._run)) {}
Task& Task::operator=(Task&& other) noexcept {
  if (this == &other) return *this;
  const auto old = std::exchange(_run, std::move(other._run)), now = _run;
  if (old) inside::stop(*old);
  begin(now.get());  // this may be gone already
  return *this;
}
// Letting go of a Task doesn't stop it, but begins it if need be: a bare after(1, call); runs up
// to its wait at once.
Task::~Task() {
  begin(_run.get());
}
void Task::stop() {
  if (const auto run = _run) inside::stop(*run);
}
bool Task::running() const {
  return _run && !_run->over && !_run->stopped;
}
Join Task::operator co_await() && {
  return Join(std::move(_run));
}

Pause next_frame(Clock clock) {
  return {.clock = clock, .frame = true};
}
Pause seconds(Seconds time, Clock clock) {
  return {.clock = clock, .frame = false, .time = time};
}

Task Living::after(Seconds wait, std::function<void()> call, Clock clock) {
  co_await seconds(wait, clock);
  call();
}
Task Living::over(Seconds time, std::function<void(double)> change, Clock clock) {
  Seconds passed = 0, step = 0;
  // With a time of 0.05 and steps of 1/60, `change` gets 0, 1/3, 2/3 and 1. With a time of 0 the
  // loop is skipped, so nothing is divided by it.
  while (passed + close_enough(step) < time) {
    change(passed / time);
    passed += step = co_await next_frame(clock);
  }
  change(1);
}

}  // namespace engine
