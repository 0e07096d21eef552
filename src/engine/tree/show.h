#pragma once

#include "engine/canvas/canvas.h"
#include "engine/stage.h"

namespace engine::inside {

// A frame for the window's loop. Unlike Stage::advance, which tests use, it takes all the time in one step,
// and at most a second of it. And while nothing at all has happened since the frame before, it asks no
// picture, and the frame keeps its number: in a game fields change only in code that the stage, a task or a
// signal calls.
const Frame& show(Stage&, Seconds real);

// After a frame that was the same as the one before it: how long no other is needed, unless something comes
// from outside. 0 if somebody listens to the steps, a task waits for the next frame, or a finger is down.
Seconds idle_time(Stage&);

// Lets such a time pass by itself. If it came with the next frame, it would also move on what the player has
// just begun.
void pass_idle_time(Stage&, Seconds real);

// What the stage shows now, whoever has changed it: for pictures that a test or the gallery takes.
const Frame& show_now(Stage&);

Palette& palette_of(Stage&);

Rect typed_at(Stage&);     // the field in which one types, on the glass; empty: none is seen
void stop_typing(Stage&);  // the player has closed the on-screen keyboard
void propose(Stage&, std::string_view text);  // which a desktop's input method may type next

}  // namespace engine::inside
