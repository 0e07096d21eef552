#pragma once

#include <benchmark/benchmark.h>

#include "engine/stage.h"

// Measures what a frame of this stage costs the graphics processor. The counters tell how many times it
// paints as many pixels as the glass has, all in all and with boxes. The time is that of the threads that
// draw in software.
void report_overdraw(benchmark::State&, engine::Stage&);
