#pragma once

#include "battle/flow/match_field.h"

// Why a command changed nothing, for the player to read; empty if there's nothing to say. Nothing: it's done.
using Refusal = std::optional<std::string>;

// What each seat carries into its next shot: the weapon, an armed item, and what is left of its deck. Nobody
// else changes these, so people, bots and players far away use them alike.
class Arsenal {
 public:
  explicit Arsenal(MatchField& field) : _field(field) {}

  struct UsedItem {
    Seat seat;
    BattleItemId item;
    std::string message() const;  // for all to read
  };
  Signal<const UsedItem&> item_used;

  Refusal choose_weapon(Seat, WeaponType);
  Refusal why_not(Seat, WeaponType) const;  // it can't be had now
  Refusal use_item(Seat, BattleItemId);     // at once, or with the next shot

  // What a shot that leaves now takes along. The chosen weapon stays; the item's limits end with the shot.
  WeaponType loaded(Seat, WeaponType chosen) const;  // a special shot that still recharges is shot 1
  std::optional<BattleItemId> armed(Seat, WeaponType) const;
  static std::optional<BattleItemId> allowed(std::optional<BattleItemId>, WeaponType);  // with that weapon
  std::optional<BattleItemId> take_armed(Seat, WeaponType);

  // Whoever aims for an item that he'll use only as he fires needs its limits already.
  void aim_with(Seat, WeaponType, std::optional<BattleItemId> = {});

 private:
  void take_effect(VehicleBase&, BattleItemId);
  MatchField& _field;
};
