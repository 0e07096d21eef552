#pragma once

#include "battle/rules/combatant_state.h"
#include "battle/setup/rules/match_setup.h"

BySeat<SeatPlan> plan_seats(const MatchSetup&);

// This device's player. If that seat has no place in so small a match, it's the last one of the team that
// has.
std::optional<Seat> playing_local_seat(const MatchSetup&);
