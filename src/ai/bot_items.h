#pragma once

#include "ai/bot_mind.h"

namespace BotAI {

// Four different items. What is missing is filled up in the order that suits a bot with or without allies.
BattleDeck sanitize_unique_4_items(const BattleDeck&, bool prefer_team_loadout);

}  // namespace BotAI
