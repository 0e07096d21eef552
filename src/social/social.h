/*
 * Builds and holds what chat, blocking, reports, ranking and bots need, on surroundings that it
 * only borrows.
 */
#pragma once

#include "social/npc_social_ai.h"
#include "social/ranking.h"
#include "social/reports.h"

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
      : random(uint64_t(it.device.wall_clock() * 1000)),
        blocks(it.schedule, it.device, it.player_files, it.api),
        chat(it.schedule, it.room, it.game, *blocks),
        reports(it.schedule, it.api),
        ranking(it.schedule, it.api, it.game, random),
        bots(random) {}

  // Members are built in the order in which they stand here: `random` must precede `ranking` and
  // `bots`, and `blocks` must precede `chat`.
  Random random;
  Own<BlockList> blocks;
  Own<Chat> chat;
  Own<Reports> reports;
  Own<Ranking> ranking;
  NPCSocialAI bots;
};
