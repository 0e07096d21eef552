#pragma once

#include "engine/core/device.h"
#include "engine/core/files.h"
#include "engine/core/record.h"
#include "engine/net.h"
#include "engine/sounds.h"
#include "engine/stage.h"

namespace engine {

// Put together once and handed down; copy it as you like. Services outlive every screen. There are no
// globals. A screen is a widget, and the game keeps it in a Maybe.
struct App {
  Stage& stage;
  Random& random;
  Files &player_files, &resources;
  Sounds& sounds;
  Net& net;
  Device& device;
  // Decodes on other threads what a screen will show, while the one before is still seen. False: something
  // is missing or unreadable. Shaders too take a phone long when they're first needed.
  //   co_await _app.load({"src/assets/ui/menu.png", "src/shaders/hex_shield.glsl"});
  inside::Later<bool> load(std::vector<std::string> pictures_and_shaders) const;
  // Frees the memory of all other pictures, since another screen comes. What is shown stays, since
  // textures have a copy.
  void forget_all_but(const std::vector<std::string>& pictures) const;
  // The system ends the largest programs first, and counts what is free in them. It takes milliseconds, so do
  // it behind a curtain.
  void give_back_memory() const;
};

// Opens the window, and goes on until the player leaves; main() returns what it gives. `begin` is called
// once. Let the stage's picture hold the screens: then they end before the services.
int run_in_window(const std::string& title, std::function<void(App)> begin);

}  // namespace engine
