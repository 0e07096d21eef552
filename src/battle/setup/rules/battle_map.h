#pragma once

#include "world/rules/map_loader.h"

// The map of a match. RANDOM_MAP is drawn by the seed, so all players of a room get the same. A plain island
// takes the place of one that can't be read, or the others in the room would play without this player.
MapData load_battle_map(MapLoader&, const std::string& map, int64_t seed);
const std::string& random_battle_map(const std::vector<std::string>& all, int64_t seed);  // of at least one
MapData create_fallback_map();
