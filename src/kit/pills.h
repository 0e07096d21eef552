#pragma once

#include "kit/captions.h"
#include "profile/levels.h"

// What a player has, along the top of every menu.

inline const Picture COIN = {"src/assets/ui/currency_store/icon_coin_gold.png"},
                     GEM = {"src/assets/ui/currency_store/icon_gem_blue.png"};

// With a plus if more can be had.
Part coins_pill(int coins, std::function<void()> get_more = nullptr);
Part gems_pill(int gems, std::function<void()> get_more = nullptr);

Part level_pill(const Progress&);

struct Gauge {  // a thin bar that fills up
  double part = 0;
  Colour colour = 0x4ade80;
  void paint(Painter p) const;
};
