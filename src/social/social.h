#pragma once

#include "social/chat.h"

// What people have to do with each other.
struct Social {
  Social(Schedule& schedule, RoomLink& room, GlobalGame& game) : chat(schedule, room, game) {}

  Own<Chat> chat;
};
