#include <SDL.h>

#include <random>

#include "engine/app.h"
#include "engine/core/runtime.h"
#include "engine/core/system/system.h"
#include "engine/net/wired_net.h"
#include "engine/sound/speaker.h"
#include "engine/window/desktop.h"
#include "engine/window/window.h"

namespace engine {

// The game begins before its window opens: a graphics driver takes long to start, and meanwhile other threads
// load what the first picture shows.
int run_in_window(const std::string& title, std::function<void(App)> begin) {
  system::prepare_memory();
  SDL_SetHint(SDL_HINT_ORIENTATIONS, "LandscapeLeft LandscapeRight");
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
    log_line(std::string("No display: ") + SDL_GetError());
    return 1;
  }
  if (SDL_GetCurrentVideoDriver() == std::string("offscreen"))
    log_line("There is no display: this runs unseen until it's stopped.");
  const auto resources = resources_of_the_game();
  const auto player_files = files_in(system::player_folder(title));
  const auto net = make_net();
  const auto sounds = make_sounds(*resources);
  std::random_device chance;
  Random random(uint64_t(chance()) << 32 | chance());
  inside::Desktop device;
  Stage stage({1280, 720}, *resources);
  begin({stage, random, *player_files, *resources, *sounds, *net, device});

  auto context = inside::GlContext::in_window(title, 1280, 720);
  const bool can_draw = context != nullptr;
  if (can_draw) {
    inside::Window window(std::move(context), stage, device);
    device.attach(window);
    while (window.open()) window.frame();
    device.closing();
  }
  stage.shows({});             // the screens end before the services that they use
  inside::wait_for_workers();  // and so does what they have begun on other threads
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
  return can_draw ? 0 : 1;
}

}  // namespace engine
