#pragma once

#include "engine/tree/theatre.h"

namespace engine::inside {

// A finger, a mouse button or a key, from its press to its end.
struct Touch {
  int finger = 0;
  int key = -1;  // when a key pressed the part
  PressedBy by = FINGER;

  std::weak_ptr<Node> part;
  bool taken = false;  // by that part
  std::function<void()> tap;
  bool on = true, released = false, passed_on = false;
  bool scrolls = false;  // a list has taken it over
  Vec start, now;        // on the glass
  Vec in_part, share;
};

void cancel_lost_touches(Theatre&);  // whose part has gone or was disabled

}  // namespace engine::inside
