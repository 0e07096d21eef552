#pragma once

#include "network/installation.h"
#include "network/live_settings.h"
#include "social/services.h"

// A player with all that leads to others, in the order in which the pieces need each other. He needs no
// display, so tests let several of them meet.
struct OnlinePlayer {
  OnlinePlayer(
      Schedule&,
      Files& player_files,
      const Files& resources,
      Device&,
      Random&,
      Net&,
      bool has_display = true,
      const PushPlugin* push = nullptr);

  NetworkSettings settings;
  NetworkLog log;
  PhoneIdentity phone;
  Session session;
  Api api;
  Own<ProfileLink> profile_link;
  Own<LiveSettings> live_settings;
  Own<GlobalGame> game;
  Own<Account> account;
  Own<Installation> installation;
  Own<RoomLink> room;
  Social social;

  OnlineServices services(const Services& others) {
    return {others, *account, *room, social, *live_settings, settings};
  }
};
