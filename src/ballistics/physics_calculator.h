#pragma once

#include "ballistics/burrow.h"

// Where a shot will go, for aim lines, hints and bots. Points are written into the caller's buffer, as many
// as it holds at most, and the part that was written is returned. The first one is the shot's start.
namespace PhysicsCalculator {

// Through the air, as if nothing were there.
std::span<Vec> get_trajectory_points(
    const Launch&, TrajStyle, std::span<Vec> buffer, int ticks_between_points = 3);

// The smooth curve, a few pixels above the way that shots really take. It decides no hit.
Vec calculate_point_at_time(const Launch&, Seconds);

// A burrowing shot must reach rock within 0.2 s, or it begins to tumble.
bool will_subterranean_shot_enter_ground_cleanly(const Launch&, const ColumnTable&);

// To where it comes out, and through the air if that is in a cliff; a short zig-zag if it won't get into the
// rock.
std::span<Vec> get_subterranean_trajectory_points(
    const Launch&, TrajStyle, const ColumnTable&, std::span<Vec> buffer, int ticks_between_points = 3);
std::span<Vec> get_unstable_aerial_warning_points(const Launch&, std::span<Vec> buffer);

}  // namespace PhysicsCalculator
