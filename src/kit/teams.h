/*
 * Keeps team colours in a table, whose entries must follow Team's order.
 */
#pragma once

#include "engine/core/values.h"

inline constexpr Colour TEAM_COLOURS[] = {0x38bdf8, 0xff6b6b};  // by Team
