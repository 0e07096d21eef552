#pragma once

#include "battle/flow/combat_bonuses.h"
#include "battle/online/online_match.h"
#include "vehicles/combat_text.h"

// Puts into words and numbers, where it happens, what a match tells.
class BattlePopups : public Living {
 public:
  BattlePopups(Schedule&, const Match&, CombatText&);
  void watch(const CombatBonuses&);  // of this device's player
  void watch(const OnlineMatch&);    // what other phones tell
  void tell_return(Seat seat);       // from the sky
  void tell(const std::string& text, Seat seat, double above, Colour);

 private:
  void watch(const VehicleBase&);
  void announce(const std::string& text, Vec at, Colour);
  void tell_beside(const std::string& text, Vec mobile, Colour);
  void tell_item(const Arsenal::UsedItem&);
  void tell_shot(const Volley&);
  void tell_bonus(const ShotBonus&);

  const Match& _match;
  const Handle<CombatText> _texts;
  BySeat<Seconds> _hurt_at;  // when that was last seen
};
