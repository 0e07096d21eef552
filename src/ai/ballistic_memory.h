#pragma once

#include "ai/shot_search.h"

using BotBallisticMemory = BySeat<std::optional<BallisticMemoryEntry>>;  // by the target's seat

struct BotLockedShot {
  bool approved = false;  // it doesn't hurt the bot
  AimedShot shot;
  BallisticMemoryEntry entry;
};

// Makes a person's shot of the best one. The first at a target misses by as much as the bot's level says. As
// long as nothing has moved much, the next ones keep a part of that error, so that they close in.
namespace BotAI {

double compute_human_first_shot_sigma_px(int level, double distance, double wind);

struct LastMemoryConfig {  // within what an old calibration still helps
  double max_target_move_px, max_bot_move_px, max_wind_delta;
  double conv_factor;  // the part of the error that stays
};
LastMemoryConfig compute_last_memory_config(int level, Random&);

Thought<BotLockedShot> apply_ballistic_memory_and_safety_lock(
    Breath&,
    const ShotSimulator&,
    int level,
    AimedShot best,
    std::optional<BallisticMemoryEntry> previous,
    Random);

}  // namespace BotAI
