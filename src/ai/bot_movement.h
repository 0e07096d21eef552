#pragma once

#include "ai/bot_mind.h"

namespace BotAI {

inline constexpr double LEAST_FUEL = 12;  // with less it stays where it is

// A few steps out of trouble; now and then one towards the target, as people do.
BotMovePlan decide_tactical_movement(const BotView&, bool clean_line, Random&);

// How far it can go to where it can stand, without climbing a wall, stepping into a hole or leaving the
// arena.
double compute_safe_walkable_distance(const BotView&, int dir, double wanted);

bool has_clean_line(const ColumnTable&, Vec from, Vec target);  // no wall right before the cannon
bool has_high_terrain_obstacle_between(
    const ColumnTable&, Vec bot, Vec target);  // only a high lob gets over it

Seconds compute_human_thinking_duration(Vec bot, Vec target, Vec wind, bool used_last_calibration);

}  // namespace BotAI
