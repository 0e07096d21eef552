/*
 * Times the engine's small building blocks one by one: signals, tasks, the life of an actor,
 * trigonometry and the resizing of a picture. In the signal and task cases an Actor lives on a
 * bare Schedule, with no stage around it. Its listeners or tasks are mostly set up before the
 * loop, so that the loop holds just the signal or the step that wakes them.
 */
#include <benchmark/benchmark.h>

#include "engine/core/image.h"
#include "engine/core/life.h"

namespace {

struct Actor : Living {
  explicit Actor(Schedule& schedule) : Living(schedule) {}
  Signal<int> said;
  int heard = 0;
  void hears(const Signal<int>& signal) {
    listen(signal, [this](int what) { heard += what; });
  }
  Task counts_frames() {
    for (;;) co_await next_frame(), ++heard;
  }
  Task rests(Seconds time) { co_await seconds(time); }
  // The pointer is taken by value, so the coroutine keeps its own share and the signal lives as
  // long as the task that waits for it.
  Task counts(const std::shared_ptr<Signal<>> signal) {
    for (;;) co_await *signal, ++heard;
  }
};

void signal_heard_by(benchmark::State& state) {
  Schedule schedule;
  Own<Actor> actor(schedule);
  // One actor listens many times over, so a single call runs that many handlers. With 0 it shows
  // what a signal costs that nobody hears.
  for (int i = 0; i < state.range(0); ++i) actor->hears(actor->said);
  for (auto _ : state) actor->said(1);
  benchmark::DoNotOptimize(actor->heard);
}
BENCHMARK(signal_heard_by)->Arg(0)->Arg(1)->Arg(10);

void task_woken_by_signal(benchmark::State& state) {
  Schedule schedule;
  Own<Actor> actor(schedule);
  const auto signal = std::make_shared<Signal<>>();
  actor->counts(signal);
  for (auto _ : state) (*signal)();
}
BENCHMARK(task_woken_by_signal);

void step_of_tasks_that_rest(benchmark::State& state) {
  Schedule schedule;
  Own<Actor> actor(schedule);
  // About thirty years away, each at another time, so none wakes while the steps are timed.
  for (int i = 0; i < state.range(0); ++i) actor->rests(1e9 + i);
  for (auto _ : state) schedule.advance(1 / 60.0);
}
BENCHMARK(step_of_tasks_that_rest)->Arg(10'000);

void step_of_tasks_each_frame(benchmark::State& state) {
  Schedule schedule;
  Own<Actor> actor(schedule);
  for (int i = 0; i < state.range(0); ++i) actor->counts_frames();
  for (auto _ : state) schedule.advance(1 / 60.0);
}
BENCHMARK(step_of_tasks_each_frame)->Arg(1000);

void task_from_begin_to_end(benchmark::State& state) {
  Schedule schedule;
  Own<Actor> actor(schedule);
  for (auto _ : state) {
    // One iteration holds a step of the schedule as well as the start of the task.
    actor->rests(0);
    schedule.advance(1 / 60.0);
  }
}
BENCHMARK(task_from_begin_to_end);

void living_made_and_dropped(benchmark::State& state) {
  Schedule schedule;
  for (auto _ : state) Own<Actor> actor(schedule);
}
BENCHMARK(living_made_and_dropped);

// The function is a template argument, so the compiler knows it and can inline it. All are called
// with (y, x); the sines take y and ignore the second value.
template <double (*FUNCTION)(double, double)>
void trigonometry(benchmark::State& state) {
  Random random(1);
  std::vector<Vec> points(1000);
  // Reaches beyond a full turn either way, so the sines have to reduce their argument too.
  for (Vec& it : points) it = {random.between(-9, 9), random.between(-9, 9)};
  double sum = 0;
  for (auto _ : state)
    for (const Vec it : points) sum += FUNCTION(it.y, it.x);
  benchmark::DoNotOptimize(sum);
}
double exact_sin(double x, double) {
  return exact::sin(x);
}
double usual_sin(double x, double) {
  return std::sin(x);
}
double usual_atan2(double y, double x) {
  return std::atan2(y, x);
}
BENCHMARK(trigonometry<exact_sin>)->Name("sin_1000_exact");
BENCHMARK(trigonometry<usual_sin>)->Name("sin_1000_usual");
BENCHMARK(trigonometry<exact::atan2>)->Name("atan2_1000_exact");
BENCHMARK(trigonometry<usual_atan2>)->Name("atan2_1000_usual");

void image_resized(benchmark::State& state) {
  Image image(460, 340);
  Random random(1);
  for (uint8_t& byte : image.bytes()) byte = uint8_t(random.bits());
  for (auto _ : state) benchmark::DoNotOptimize(image.resized(128, 94));
}
BENCHMARK(image_resized)->Unit(benchmark::kMillisecond);

}  // namespace
