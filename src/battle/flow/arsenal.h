#pragma once

#include "battle/flow/match_field.h"

// Why a command was refused, in words for the player; empty if there's nothing to say. Nothing: it's done.
using Refusal = std::optional<std::string>;

// What each seat takes into its next shot: the weapon, an armed item, and the rest of its deck. The same
// rules hold for this device's player, for bots and for other devices' players.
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
  Refusal why_not(Seat, WeaponType) const;  // what choose_weapon() would return
  Refusal use_item(Seat, BattleItemId);     // it takes effect at once, or is armed for the next shot

  // What a shot that is fired now takes along.
  WeaponType loaded(Seat, WeaponType chosen) const;  // a special shot that still recharges is shot 1
  std::optional<BattleItemId> armed(Seat, WeaponType) const;
  static std::optional<BattleItemId> allowed(std::optional<BattleItemId>, WeaponType);  // with that weapon
  std::optional<BattleItemId> take_armed(Seat, WeaponType);

  // Sets how far the cannon can turn. A teleport, for example, can't be fired into the ground.
  void aim_with(Seat, WeaponType, std::optional<BattleItemId> = {});

 private:
  void take_effect(VehicleBase&, BattleItemId);
  MatchField& _field;
};
