#pragma once

#include <cstdint>

#include "engine/core/values.h"

// The stretch of the island on which mobiles begin, and how far apart from each other.
struct SpawnZone {
  double left, right, spacing;
};
inline constexpr SpawnZone SPAWN_ZONE = {140, 2700, 295}, DUEL_SPAWN_ZONE = {180, 2620, 580};

// Where the mobiles of a match stand at first: team A's by seat, then team B's. The host of a room makes the
// list and tells it to all, so that nobody depends on computing the same one.
std::vector<double> generate_spawn_x_list(int combatants, int64_t match_seed);  // the seed isn't 0

// For other lists of places, too.
double rounded_within(double x, double low, double high);  // halves away from 0
void mix_teams(std::vector<double>& places);               // so that neither stands wholly apart
// std::shuffle isn't the same on every phone.
void shuffle(auto& list, Random& random) {
  for (int i = int(std::size(list)) - 1; i > 0; --i)
    std::swap(list[size_t(i)], list[size_t(random.pick(i + 1))]);
}
