#pragma once

#include "battle/flow/match_rewards.h"
#include "engine/widget.h"

// What a match brought its player, on three cards: coins, trophies and experience. On a stage of 1280×720
// they come out of one stack, and lie beside each other once they're `fanned` out.
Part reward_cards(const PostMatchConfig&, double fanned);
std::vector<std::string> pictures_of_rewards(const PostMatchConfig&);
