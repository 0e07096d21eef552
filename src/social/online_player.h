#pragma once

#include "network/online_game.h"
#include "social/services.h"

// An online game with chat, ranking and all else that has to do with other people.
struct OnlinePlayer : OnlineGame {
  OnlinePlayer(
      Schedule&,
      Files& player_files,
      const Files& resources,
      Device&,
      Random&,
      Net&,
      bool has_display = true,
      const PushPlugin* push = nullptr);

  Social social;

  OnlineServices services(const Services& others) {
    return {others, *account, *room, social, *live_settings, settings};
  }
};
