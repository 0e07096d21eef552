#include <random>

#include "engine/app.h"
#include "engine/core/system/system.h"
#include "engine/net/wired_net.h"
#include "engine/sound/speaker.h"
#include "engine/window/desktop.h"
#include "engine/window/window.h"

namespace engine {

int run_in_window(const std::string& title, std::function<void(App)> begin) {
  auto context = inside::GlContext::in_window(title, 1280, 720);
  if (!context) return 1;

  const auto resources = resources_of_the_game();
  const auto player_files = files_in(system::player_folder(title));
  const auto net = make_net();
  const auto sounds = make_sounds(*resources);
  std::random_device chance;
  Random random(uint64_t(chance()) << 32 | chance());
  inside::Desktop device;
  Stage stage({1280, 720}, *resources);
  inside::Window window(std::move(context), stage, device);
  device.window = &window;

  begin({stage, random, *player_files, *resources, *sounds, *net, device});
  while (window.open()) window.frame();
  device.closing();
  return 0;
}

}  // namespace engine
