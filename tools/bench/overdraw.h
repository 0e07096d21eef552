#pragma once

#include <benchmark/benchmark.h>

#include "engine/stage.h"

// What a frame of this stage costs the graphics processor: how often it paints the glass over, all in all and
// with boxes, and as time the work of the threads that draw in software.
void tell_painted(benchmark::State&, engine::Stage&);
