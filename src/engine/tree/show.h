#pragma once

#include "engine/canvas/canvas.h"
#include "engine/stage.h"

namespace engine::inside {

// A frame for the window's loop. Other than Stage::advance, which tests use, it takes all the time in one
// step, and at most a second of it. And while nothing at all has happened since the frame before, it asks no
// picture, and the frame keeps its number: a window's fields change only in code that the stage, a task or a
// signal has called. `next_frame` hasn't to be followed by drawing.
const Frame& show(Stage&, Seconds real);
Palette& palette_of(Stage&);

Rect typed_at(Stage&);     // the field in which one types, on the glass; empty: none is seen
void stop_typing(Stage&);  // the player has closed the on-screen keyboard

}  // namespace engine::inside
