#pragma once

#include "engine/core/values.h"

// Who the bots pretend to be.

enum class BotPersonality : uint8_t { TACTICAL, COMPETITIVE, JOKING };

namespace Bots {

// All different, and none of the excluded ones, however those are capitalised.
std::vector<std::string> pick_unique_nicknames(
    int count, const std::vector<std::string>& exclude, Random& random);
BotPersonality pick_random_personality(Random& random);

}  // namespace Bots
