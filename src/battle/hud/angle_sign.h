#pragma once

#include "engine/widget.h"

// The cannon's elevation, now and at the last shot. All of it is the key that brings the view home, and is
// lit while that is elsewhere.
Part angle_sign(Rect room, int angle, std::optional<int> last, bool is_away, Reaction<> touched);
