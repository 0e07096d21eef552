#pragma once

#include "kit/services.h"
#include "network/live_settings.h"
#include "social/social.h"

// What screens need that have to do with accounts, the server or other players.
struct OnlineServices : Services {
  Account& account;
  RoomLink& room;
  Social& social;
  LiveSettings& live_settings;
  const NetworkSettings& network;  // for the links that players are shown

 private:
  using App::net;  // screens reach servers only through the members above
};
