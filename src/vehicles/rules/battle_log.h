#pragma once

#include "vehicles/rules/vehicle_base.h"

// What happens to mobiles and shots, line by line, for whoever sets BATTLE_LOG in the environment. Nothing is
// worded otherwise: bots play thousands of matches that nobody follows.
namespace BattleLog {

extern const bool IS_READ;
const char* name_of(DamageType);  // "LASER"

template <class... Values>
void tell(Pattern<sizeof...(Values)> pattern, const Values&... values) {
  if (IS_READ) log_line(format_text(pattern, values...));
}

void tell_pilot(const VehicleBase&, const LoadoutStats&);
void tell_hit(const VehicleBase&, double amount, const Hit&);
void tell_healing(const VehicleBase&, double amount, double health_before);
void tell_regained(const VehicleBase&, const Hull::Regained&, const Hull& before);

}  // namespace BattleLog
