#pragma once

#include "avatar/pilot_avatar_composer.h"
#include "engine/app.h"
#include "kit/screens.h"
#include "sound/sound_manager.h"

// What every screen is given: the engine's services and the game's own. All of them outlive it; copy this as
// you like.
struct Services : App {
  GlobalGame& game;
  SoundManager& sound;
  PilotAvatarComposer& avatars;
  Screens& screens;
};
