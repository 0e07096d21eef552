#pragma once

#include "battle/flow/match_rewards.h"
#include "engine/widget.h"

// A match's rewards on three cards: coins, trophies and experience. They need 1280×720. With `fanned` from 0
// to 1 they come out of one stack until they lie beside each other.
Part reward_cards(const PostMatchConfig&, double fanned);
std::vector<std::string> pictures_of_rewards(const PostMatchConfig&);
