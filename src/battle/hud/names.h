#pragma once

#include "battle/rules/combatant_state.h"

// Bots' names come with a mark that players shouldn't read.
std::string sanitize_no_bot_text(const std::string& name);

// As the boards show him: in one line, whatever he calls himself.
std::string shown_name(const SeatPlan&);
