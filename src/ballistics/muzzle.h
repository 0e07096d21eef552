#pragma once

#include "world/rules/column_table.h"

// Where a mobile's shots start. This is a rule, and not where the drawn barrel ends.
Vec muzzle(Vec mobile, double tilt);

// Where one projectile starts, a little further on. One that goes up is moved out of a wall, towards its
// mobile; for the aim line too.
Vec start_of_shot(const ColumnTable&, Vec muzzle, Vec mobile, double angle, bool is_subterranean);
