/*
 * Has pictures made on other threads before a screen needs them, by calling the same getters and
 * letting the cache keep the results. Both prepare operations turn their wishes into jobs, and
 * do_aside runs each job behind a shared door. The destructor shuts that door and waits for those
 * inside, so that no job works on a composer that is gone.
 */
#include "avatar/pilot_avatar_composer.h"

struct PilotAvatarComposer::Door {
  std::atomic<bool> open = true;
  std::shared_mutex busy;  // shared by all who work inside
};

PilotAvatarComposer::PilotAvatarComposer(const Files& resources)
    : AvatarWorkshop(resources),
      PilotComposer(pictures, items, faces),
      VehicleComposer(pictures, items, *this),
      ItemIcons(pictures, items, *this),
      _door(std::make_shared<Door>()) {}

PilotAvatarComposer::~PilotAvatarComposer() {
  // Closing comes before the wait: a worker that gets the lock afterwards finds the door shut and
  // skips its job.
  _door->open = false;
  const std::lock_guard all_have_left(_door->busy);
}

inside::Later<bool> PilotAvatarComposer::do_aside(std::vector<std::function<void()>> jobs) {
  // Without a job nothing would count down to zero, and whoever waits would never be answered.
  if (jobs.empty()) jobs.push_back([] {});
  return inside::Later<bool>([door = _door, jobs = std::move(jobs)](std::function<void(bool)> bring) {
    const auto left = std::make_shared<size_t>(jobs.size());
    for (const std::function<void()>& job : jobs)
      aside<bool>([door, job] {
        // Taken before looking at the flag and held through the job, or the composer could go
        // between the two. A skipped job reports true as well, so the count still reaches zero.
        const std::shared_lock inside(door->busy);
        if (door->open) job();
        return true;
      }).start([left, bring](bool) {
        if (--*left == 0) bring(true);
      });
  });
}

inside::Later<bool> PilotAvatarComposer::prepare(std::vector<Seat> seats) {
  std::vector<std::function<void()>> jobs;
  for (Seat& seat : seats) jobs.push_back([this, seat = std::move(seat)] { make(seat); });
  return do_aside(std::move(jobs));
}

inside::Later<bool> PilotAvatarComposer::prepare_icons(std::vector<AvatarItemId> items) {
  std::vector<std::function<void()>> jobs;
  for (const AvatarItemId item : items) jobs.push_back([this, item] { get_item_icon_texture(item); });
  return do_aside(std::move(jobs));
}

void PilotAvatarComposer::make(const Seat& seat) {
  const auto& [mobile, worn, use, faces] = seat;
  switch (use) {
    case PORTRAIT:
      for (const Face face : faces) get_composed_pilot_preview_texture(worn, face);
      break;
    case SHOP_STAGE: {
      // Without a picture of the back item there is nothing to move apart, so the whole pilot is
      // made instead.
      const bool has_back = get_pilot_back_only_texture(worn) != nullptr;
      for (const Face face : faces)
        has_back ? get_pilot_foreground_without_back_texture(worn, face)
                 : get_composed_pilot_preview_texture(worn, face);
      break;
    }
    case MENU:
      get_normalized_vehicle_back_ui_texture(mobile, worn);
      get_normalized_vehicle_chassis_ui_texture(mobile, worn);
      for (const Face face : faces) get_normalized_vehicle_pilot_fg_ui_texture(mobile, worn, face);
      break;
    case BATTLE: {
      get_articulable_chassis_canvas_texture(mobile);
      get_articulable_barrel_spec(mobile);
      get_pilot_mounted_back_layer_texture(mobile, worn);
      get_cockpit_foreground_layer_texture(mobile);
      for (const Face face : ALL_EXPRESSIONS) get_pilot_mounted_fg_layer_texture(mobile, worn, face);
      AvatarLoadout soul = worn;
      soul.back = "back_none";
      get_composed_pilot_preview_texture(soul);
    }
  }
}
