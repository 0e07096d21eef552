#pragma once

#include "kit/ornaments.h"
#include "kit/pictures.h"
#include "profile/global_game.h"
#include "profile/levels.h"

// What a player has, along the top of every menu.

// With a plus if more can be had.
Part coins_pill(int coins, Reaction<> get_more = nullptr);
Part gems_pill(int gems, Reaction<> get_more = nullptr);

// Both, where they're earned: what comes in is counted, and swells.
class Balances : public Widget {
 public:
  explicit Balances(GlobalGame&);

 private:
  struct Purse {
    int coins, gems;
    bool operator==(const Purse&) const = default;
  };
  Part picture() override;

  Purse _owned, _before, _shown;
  double _swell = 0;
  Task _counting;
};

Part level_pill(const Progress&);
