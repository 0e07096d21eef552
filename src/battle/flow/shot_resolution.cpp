#include "battle/flow/shot_resolution.h"

std::vector<ResolvedTankState> resolved_states(const MatchField& field) {
  std::vector<ResolvedTankState> states;
  for (const Seat seat : ALL_SEATS) {
    const CombatantState& its = field.its(seat);
    if (!its.plays) continue;
    const VehicleBase& mobile = *field.mobile(seat);
    states.push_back(
        {.slot_idx = seat,
         .x = mobile.place().x,
         .y = mobile.place().y,
         .rot = mobile.chassis().tilt(),
         .facing_right = mobile.aim().faces_right(),
         .hp = mobile.hull().health(),
         .max_hp = mobile.hull().max_health(),
         .shield_hp = mobile.hull().shield_hp(),
         .delay = mobile.delay(),
         .ss_cooldown = its.ss_cooldown,
         .alive = field.lives(seat),
         .eliminated_by_abyss = its.ended == EliminationReason::QUEDA_ABISMO,
         .vehicle_id = mobile.mobile(),
         .tag_secondary_alive = mobile.tag_partner() && mobile.tag_partner()->is_alive});
  }
  return states;
}
