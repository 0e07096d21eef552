#pragma once

#include "battle/flow/combat_bonuses.h"
#include "battle/online/online_match.h"
#include "vehicles/combat_text.h"

// Shows in the world what happens in a match: damage, healing, and short texts beside the mobiles.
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
  BySeat<Seconds> _hurt_at;  // when a hit was last shown
};
