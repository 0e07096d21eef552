#pragma once

#include "kit/services.h"
#include "network/live_settings.h"
#include "social/social.h"

// What screens are given that have to do with other people.
struct OnlineServices : Services {
  Account& account;
  RoomLink& room;
  Social& social;
  LiveSettings& live_settings;
  const NetworkSettings& network;  // for the links that players are shown

 private:
  using App::net;  // screens reach servers only through the members above
};
