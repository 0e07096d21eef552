#pragma once

#include "network/installation.h"
#include "network/live_settings.h"
#include "network/room_link.h"

// The player's game with all that leads to its server, in the order in which the pieces need each other. It
// needs no display, so tests let several of them meet.
struct OnlineGame {
  struct Surroundings {  // which outlive it
    Schedule& schedule;
    Files& player_files;
    const Files& resources;
    Device& device;
    Random& random;
    Net& net;
    bool has_display = true;
    const PushPlugin* push = nullptr;
  };
  explicit OnlineGame(const Surroundings&);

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
};
