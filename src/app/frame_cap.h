#pragma once

#include "kit/services.h"

// How many frames a second are drawn. A battle, a film and a player's hands get all that the glass shows; a
// main menu that nobody touches for a while needs fewer, and so does whoever saves his battery. In the
// background the engine itself rests.
class FrameCap : public Living {
 public:
  explicit FrameCap(const Services&);

  static int get_native_screen_fps_cap(int refresh_rate);
  static int get_fps_cap(int native, bool in_combat, bool is_idle, bool saves_battery);

 private:
  void wake();
  Task fall_idle();
  void apply_adaptive_fps_policy();

  const Services _services;
  Task _falls_idle;
  bool _is_idle = false;
};
