#pragma once

#include "world/rules/column_table.h"

// Questions about the ground under mobiles. Heights are NO_GROUND_Y where there's none, and mean the floor
// near a reference height if one is given (see ColumnTable).
namespace GroundQueries {

inline constexpr double MAX_CHASSIS_SLOPE_DEG = 32;

double get_actual_terrain_height_at(
    const ColumnTable&, double x, double reference_y = ColumnTable::NO_REFERENCE);
double get_actual_terrain_angle_at(const ColumnTable&, double x);  // of the topmost ground, in radians

// Enough for a mobile to be set down there.
bool is_level(const ColumnTable&, double x);
// Also to both sides: a mobile that is set down beside a hole soon slides into it.
bool is_even(const ColumnTable&, double x);

// The tilt of a body across two points of the ground, in radians and at most as steep as a chassis goes. Over
// a ledge it stays flatter: the wheels don't hang down a cliff. `part` is how much of the ground's slope the
// body takes.
double tilt_between(Vec left, Vec right, double part = 1);

}  // namespace GroundQueries
