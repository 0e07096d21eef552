#pragma once

#include "battle/rules/combatant_state.h"
#include "battle/setup/rules/match_setup.h"

BySeat<SeatPlan> plan_seats(const MatchSetup&);

// This device's player. If that seat doesn't play in so small a match, it's the last of the team that does.
std::optional<Seat> playing_local_seat(const MatchSetup&);
