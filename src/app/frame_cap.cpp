/*
 * Sets the device's frame limit anew whenever the stage is used, the scene changes, the profile's
 * stats change or the menu falls idle. Waking clears the idle flag and starts the countdown over.
 */
#include "app/frame_cap.h"

constexpr Seconds UNTIL_IDLE = 12;

FrameCap::FrameCap(const Services& services) : Living(services.stage), _services(services) {
  listen(services.stage.used, [this] { wake(); });
  listen(services.screens.changed, [this](Scene) { wake(); });
  listen(services.game.profile_stats_changed, [this](int, int, int, int) { apply_adaptive_fps_policy(); });
  wake();
}

void FrameCap::wake() {
  _is_idle = false;
  apply_adaptive_fps_policy();
  _falls_idle = fall_idle();
}

// The menu has its scene already while film and sign-in hide it.
Task FrameCap::fall_idle() {
  // The scene is looked at only after a full wait; if it isn't a visible menu, another 12 seconds
  // pass.
  do co_await seconds(UNTIL_IDLE, REAL);
  while (_services.screens.scene() != Scene::MAIN_MENU || !_services.screens.seen());
  _is_idle = true;
  apply_adaptive_fps_policy();
}

void FrameCap::apply_adaptive_fps_policy() {
  _services.device.limit_frames(get_fps_cap(
      get_native_screen_fps_cap(_services.device.refresh_rate()),
      _services.screens.scene() == Scene::BATTLE_ARENA,
      _is_idle,
      _services.game.profile().battery_saver_mode));
}

int FrameCap::get_native_screen_fps_cap(int refresh_rate) {
  constexpr int LEAST_BELIEVED = 24;
  // A rate below 24, such as 0, isn't believed. Others fall into steps: 100 gives 90, 75 gives 60.
  if (refresh_rate < LEAST_BELIEVED) return 60;
  return refresh_rate >= 115 ? 120 : refresh_rate >= 85 ? 90 : refresh_rate <= 35 ? 30 : 60;
}

int FrameCap::get_fps_cap(int native, bool in_combat, bool is_idle, bool saves_battery) {
  if (in_combat) return saves_battery ? 45 : native;
  if (is_idle) return saves_battery ? 15 : 30;
  return saves_battery ? 30 : native;
}
