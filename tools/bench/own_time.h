#pragma once

#include <benchmark/benchmark.h>

#include <algorithm>
#include <ctime>
#include <vector>

// The processor time that this thread needs for the work. Other programs don't change it.
double milliseconds(auto work) {
  const auto now = [] {
    timespec it = {};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &it);
    return 1e3 * double(it.tv_sec) + 1e-6 * double(it.tv_nsec);
  };
  const double begin = now();
  work();
  return now() - begin;
}

// Adds counters for frames that took so many milliseconds.
inline void report_frame_times(benchmark::State& state, std::vector<double> times) {
  std::ranges::sort(times);
  state.counters["half_ms"] = times[times.size() / 2];
  state.counters["99%_ms"] = times[times.size() * 99 / 100];
  state.counters["worst_ms"] = times.back();
}
