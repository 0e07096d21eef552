#pragma once

#include "battle/rules/combatant_state.h"

// Without the "BOT" in a bot's name, which players shouldn't read.
std::string sanitize_no_bot_text(const std::string& name);

// The name on the boards: on one line, and never empty.
std::string shown_name(const SeatPlan&);
