#pragma once

#include "catalogue/seats.h"
#include "world/rules/column_table.h"

// Where a mobile comes back from the sky, if possible apart from the others, whose x are given. All devices
// of a room find the same place, and another one for each life.
Vec find_respawn_place(
    const ColumnTable&, const std::vector<double>& others, int64_t room_seed, Seat seat, int lives_left);
inline constexpr int64_t OFFLINE_RESPAWN_SEED = 77889911;
