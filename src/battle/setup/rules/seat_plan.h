#pragma once

#include "battle/rules/combatant_state.h"
#include "battle/setup/rules/match_setup.h"

BySeat<SeatPlan> plan_seats(const MatchSetup&);

// A player who isn't in the match after all sits in the last seat of his team that is.
std::optional<Seat> playing_local_seat(const MatchSetup&);
