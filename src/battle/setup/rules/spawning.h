#pragma once

#include "battle/rules/combatant_state.h"
#include "battle/setup/rules/match_setup.h"

// Puts the mobiles of a match on its island.
namespace Spawning {

// By the room's list, or else searched: on firm ground, apart from each other, and the teams mixed.
std::vector<double> choose_places(const MatchSetup&, const ColumnTable&);
std::vector<double> generate_random_mixed_spawn_positions(int combatants, int64_t seed, const ColumnTable&);

Combatants seat_combatants(const MatchSetup&);
Mobiles spawn_mobiles(const MatchSetup&, const Island&);

// In a TAG match everybody brings two different mobiles.
MobileId pick_distinct_secondary_vehicle_id(
    MobileId first, std::optional<MobileId> preferred, Seat seat, int64_t room_seed);

}  // namespace Spawning
