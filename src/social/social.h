#pragma once

#include "social/chat.h"

// What people have to do with each other.
struct Social {
  struct Surroundings {  // which outlive it
    Schedule& schedule;
    const Device& device;
    Files& player_files;
    Api& api;
    RoomLink& room;
    GlobalGame& game;
  };
  explicit Social(const Surroundings& it)
      : blocks(it.schedule, it.device, it.player_files, it.api),
        chat(it.schedule, it.room, it.game, *blocks) {}

  Own<BlockList> blocks;
  Own<Chat> chat;
};
