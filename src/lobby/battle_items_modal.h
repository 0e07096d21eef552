#pragma once

#include "kit/modals.h"
#include "kit/services.h"

// Where the player chooses the four items that he takes into battle: first a place, then what shall lie
// there. Each pick counts at once.
class BattleItemsModal : public Modal {
 public:
  explicit BattleItemsModal(const Services&);

  static std::vector<std::string> pictures();

 private:
  const BattleDeck& deck() const { return _services.game.profile().equipped_battle_items; }
  void pick(BattleItemId);
  void reset();

  Part picture() override;
  Part slot(int);
  Part item(BattleItemId);

  const Services _services;
  int _selected = 0;
};
