/*
 * Copies what a turn has left of the match into plain structs, and writes such a copy back into a
 * match. Reading goes seat by seat through resolved_state(). Writing in apply_resolution() keeps a
 * strict order: first the ground, then who is in or out, then the mobiles, and the counts last.
 * Each step builds on the one before, since mobiles are laid to rest on the new ground and
 * eliminations change counts that the sent ones must overrule.
 */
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

bool apply_state(MatchField& field, const ResolvedTankState& state) {
  VehicleBase& mobile = *field.mobile(state.slot_idx);
  CombatantState& combatant = field.combatant(state.slot_idx);
  // Compares all fields exactly, doubles included. A mobile that still moves is written even if it
  // matches at this instant, since it would move on from there.
  if (mobile.at_rest(field.island()) && state == resolved_state(field, state.slot_idx)) return false;
  if (mobile.mobile() != state.vehicle_id) {
    // The way to another vehicle leads through a tag swap: the sent one is put in as partner and
    // swapped in. The real partner, health and delay have to follow, so that they replace what the
    // swap leaves behind.
    mobile.set_tag_partner(TagPartner{state.vehicle_id});
    mobile.perform_tag_swap();
  }
  mobile.set_tag_partner(state.partner);
  mobile.set_health_authoritative(state.hp, state.max_hp, state.shield_hp);
  mobile.set_delay_authoritative(state.delay);
  // Switches the guard only if it differs, so one that's already up isn't activated again.
  if (state.is_bungee_guarded != mobile.is_bungee_guarded())
    state.is_bungee_guarded ? mobile.activate_bungee_guard() : mobile.end_bungee_guard();
  mobile.rest_at({state.x, state.y}, state.rot, state.facing_right, field.island());
  combatant.ss_cooldown = state.ss_cooldown;
  combatant.deck = state.deck;
  combatant.kills = state.kills;
  combatant.damage_dealt = state.damage_dealt;
  return true;
}

static bool eliminate_or_bring_back(MatchField& field, const ResolvedTankState& state) {
  const std::optional<EliminationReason> ended = field.combatant(state.slot_idx).ended;
  // Stays out in two cases: the player has left, or is out on both sides. Someone who is out here
  // but alive there comes back.
  if (ended && (has_left(*ended) || !state.alive)) return false;
  if (state.alive) {
    field.rules.bring_back(state.slot_idx);
    // Bringing back is asked for in any case, but it counts as a change only if the player was
    // out.
    return ended.has_value();
  }
  field.rules.eliminate_participant(
      state.slot_idx,
      state.eliminated_by_abyss ? EliminationReason::QUEDA_ABISMO : EliminationReason::VIDA_ZERO);
  return true;
}

bool apply_resolution(
    MatchField& field, const ShotResolution& result, const std::vector<CraterEntry>& all_craters) {
  // Compared before anything is written, and against the full history, not only this turn's
  // craters.
  bool changed = all_craters != field.terrain.export_craters_snapshot();
  if (changed) field.terrain.apply_craters_snapshot(all_craters);
  field.shots.lay_heal_pots(result.heal_pots);
  field.cannon.set_authoritative(result.thor_energy, result.thor_level);
  // With |= the call runs for each player; a || would skip the rest after the first change.
  for (const ResolvedTankState& state : result.players) changed |= eliminate_or_bring_back(field, state);
  // Only now, since an elimination books a kill.
  for (const ResolvedTankState& state : result.players) {
    if (field.combatant(state.slot_idx).is_in_play()) changed |= apply_state(field, state);
    // Written for those out of play as well, whom apply_state() doesn't reach.
    field.combatant(state.slot_idx).kills = state.kills;
    field.combatant(state.slot_idx).damage_dealt = state.damage_dealt;
  }
  // Both counts are set together, so a difference in either team's is enough.
  if (result.team_a_score_lives != field.rules.score_lives(Team::A) ||
      result.team_b_score_lives != field.rules.score_lives(Team::B))
    field.rules.set_score_lives(result.team_a_score_lives, result.team_b_score_lives);
  return changed;
}
