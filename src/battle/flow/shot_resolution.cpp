#include "battle/flow/shot_resolution.h"

ResolvedTankState resolved_state(const MatchField& field, Seat seat) {
  const CombatantState& combatant = field.combatant(seat);
  const VehicleBase& mobile = *field.mobile(seat);
  return {
      .slot_idx = seat,
      .x = mobile.place().x,
      .y = mobile.place().y,
      .rot = mobile.chassis().tilt(),
      .facing_right = mobile.aim().faces_right(),
      .hp = mobile.hull().health(),
      .max_hp = mobile.hull().max_health(),
      .shield_hp = mobile.hull().shield_hp(),
      .delay = mobile.delay(),
      .ss_cooldown = combatant.ss_cooldown,
      .alive = field.lives(seat),
      .eliminated_by_abyss = combatant.ended == EliminationReason::QUEDA_ABISMO,
      .is_bungee_guarded = mobile.is_bungee_guarded(),
      .vehicle_id = mobile.mobile(),
      .partner = mobile.tag_partner(),
      .deck = combatant.deck,
      .kills = combatant.kills,
      .damage_dealt = combatant.damage_dealt};
}

std::vector<ResolvedTankState> resolved_states(const MatchField& field) {
  std::vector<ResolvedTankState> states;
  for (const Seat seat : ALL_SEATS)
    if (field.combatant(seat).plays) states.push_back(resolved_state(field, seat));
  return states;
}

bool take_state(MatchField& field, const ResolvedTankState& his) {
  VehicleBase& mobile = *field.mobile(his.slot_idx);
  CombatantState& combatant = field.combatant(his.slot_idx);
  if (mobile.at_rest(field.island()) && his == resolved_state(field, his.slot_idx)) return false;
  if (mobile.mobile() != his.vehicle_id) {
    mobile.set_tag_partner(TagPartner{his.vehicle_id});
    mobile.perform_tag_swap();
  }
  mobile.set_tag_partner(his.partner);
  mobile.set_health_authoritative(his.hp, his.max_hp, his.shield_hp);
  mobile.set_delay_authoritative(his.delay);
  if (his.is_bungee_guarded != mobile.is_bungee_guarded())
    his.is_bungee_guarded ? mobile.activate_bungee_guard() : mobile.end_bungee_guard();
  mobile.rest_at({his.x, his.y}, his.rot, his.facing_right, field.island());
  combatant.ss_cooldown = his.ss_cooldown;
  combatant.deck = his.deck;
  combatant.kills = his.kills;
  combatant.damage_dealt = his.damage_dealt;
  return true;
}

static bool take_fate(MatchField& field, const ResolvedTankState& his) {
  const std::optional<EliminationReason> ended = field.combatant(his.slot_idx).ended;
  if (ended && (has_left(*ended) || !his.alive)) return false;
  if (his.alive) {
    field.rules.bring_back(his.slot_idx);
    return ended.has_value();
  }
  field.rules.eliminate_participant(
      his.slot_idx, his.eliminated_by_abyss ? EliminationReason::QUEDA_ABISMO : EliminationReason::VIDA_ZERO);
  return true;
}

bool take_result(MatchField& field, const ShotResolution& its, const std::vector<CraterEntry>& whole_list) {
  bool changed = whole_list != field.terrain.export_craters_snapshot();
  if (changed) field.terrain.apply_craters_snapshot(whole_list);
  field.shots.lay_heal_pots(its.heal_pots);
  field.cannon.set_authoritative(its.thor_energy, its.thor_level);
  for (const ResolvedTankState& his : its.players) changed |= take_fate(field, his);
  // Only now, since an elimination books a kill.
  for (const ResolvedTankState& his : its.players) {
    if (field.combatant(his.slot_idx).is_in_play()) changed |= take_state(field, his);
    field.combatant(his.slot_idx).kills = his.kills;
    field.combatant(his.slot_idx).damage_dealt = his.damage_dealt;
  }
  if (its.team_a_score_lives != field.rules.score_lives(Team::A) ||
      its.team_b_score_lives != field.rules.score_lives(Team::B))
    field.rules.set_score_lives(its.team_a_score_lives, its.team_b_score_lives);
  return changed;
}
