#pragma once

#include "kit/ornaments.h"
#include "kit/pictures.h"
#include "profile/levels.h"

// What a player has, along the top of every menu.

// With a plus if more can be had.
Part coins_pill(int coins, Reaction<> get_more = nullptr);
Part gems_pill(int gems, Reaction<> get_more = nullptr);

Part level_pill(const Progress&);
