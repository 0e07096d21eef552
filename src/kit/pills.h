#pragma once

#include "kit/ornaments.h"
#include "kit/pictures.h"
#include "profile/global_game.h"
#include "profile/levels.h"

// What a player has, along the top of every menu.

// With a plus if more can be had.
Part coins_pill(int coins, Reaction<> get_more = nullptr);
Part gems_pill(int gems, Reaction<> get_more = nullptr);

// Both. What is earned or spent while they're seen is counted, and swells.
class Balances : public Widget {
 public:
  explicit Balances(GlobalGame&, std::function<void(Currency)> get_more = nullptr);

 private:
  using Purse = std::array<int, 2>;  // by Currency
  int shown(Currency) const;
  Part picture() override;

  const std::function<void(Currency)> _get_more;
  Purse _owned, _before;
  double _counted = 1;  // of the difference, 0 to 1
  Task _counting;
};

Part level_pill(const Progress&);
