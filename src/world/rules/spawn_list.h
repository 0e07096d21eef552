#pragma once

#include <cstdint>
#include <vector>

// Where the mobiles of a match stand at first: team A's by seat, then team B's. The host of a room makes the
// list and tells it to all, so a seed gives the same one only here.
std::vector<double> generate_spawn_x_list(int combatants, int64_t match_seed);  // the seed isn't 0

// Whole pixels, halves away from 0, held within the limits.
double whole_within(double x, double low, double high);
