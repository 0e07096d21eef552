/*
 * Gives credit for damage, craters and kills. Each hit passes through book(), which adds up the
 * damage, remembers a deadly blow and announces it; the kill itself is recorded later, when the
 * match reports the lost life. If no blow explains the death, the killer is worked out from the
 * open shot, the last digger nearby and the current turn.
 */
#include "battle/flow/ledger.h"

namespace {
constexpr double BESIDE_A_CRATER = 64;
}

Ledger::Ledger(Schedule& schedule, MatchField& field, const ShotFlow& flow)
    : Living(schedule), _field(field), _flow(flow) {
  for (VehicleBase& mobile : field.mobiles)
    listen(mobile.hit, [this, &victim = mobile](const Hit& hit) { book(victim, hit); });
  // A mobile that falls later is credited to the player who has dug the hole.
  listen(field.shots.dug, [this](Seat by, Vec at, double radius) {
    // Only the horizontal distance counts: a crater of radius 40 marks mobiles up to 104 away. The
    // latest digger replaces the earlier one, whatever his team; opponents are sorted out when a
    // killer is sought.
    for (const VehicleBase& mobile : _field.mobiles)
      if (std::abs(mobile.place().x - at.x) <= radius + BESIDE_A_CRATER)
        _field.combatant(mobile.seat()).last_crater_attacker = by;
  });
  listen(flow.shot_fired, [this](const Volley&) { _kills_in_shot = {}; });
  listen(field.rules.turn_started, [this](Seat) { _kills_in_shot = {}; });
}

void Ledger::book(const VehicleBase& victim, const Hit& hit) {
  const double lost = hit.shield_lost + hit.health_lost;
  if (lost <= 0) return;
  // Comes before the attacker is looked at, so damage to one's own team charges the cannon too.
  if (_field.cannon.add_thor_energy(lost)) thor_level_rose(_field.cannon.thor_level());

  std::optional<Seat> attacker = hit.by;
  if (attacker && !_field.are_opponents(*attacker, victim.seat())) attacker.reset();
  if (attacker) _field.combatant(*attacker).damage_dealt += lost;
  // The life's number is kept with the blow, so that it can't explain the death of a later life.
  if (victim.hull().health() <= 0) _field.combatant(victim.seat()).last_blow = {victim.life(), attacker};
  damage_done({victim.seat(), attacker, hit, victim.hull().health()});
}

std::optional<Seat> Ledger::resolve_combat_killer_for_victim(Seat victim) const {
  const std::optional<Seat> current = _field.rules.current_player(), last_shooter = _flow.shooter();
  const bool is_shot = _flow.is_shot_open();
  if (!is_shot && current == victim) return {};  // it has driven there by itself
  const std::optional<Seat> active = is_shot ? last_shooter : current;
  const std::optional<Seat> digger = _field.combatant(victim).last_crater_attacker;
  // During a shot the shooter comes before the digger, otherwise the digger comes first. If seat 2
  // slides into seat 3's hole in seat 1's turn, seat 3 gets it, or seat 1 if seat 3 is no
  // opponent. Empty or repeated suspects do no harm.
  const std::array suspects = {is_shot ? active : digger, is_shot ? digger : active, last_shooter, current};
  for (const std::optional<Seat> suspect : suspects)
    if (suspect && _field.are_opponents(*suspect, victim)) return suspect;
  return {};
}

void Ledger::record_participant_kill(Seat victim, int life, bool is_last_life) {
  CombatantState& combatant = _field.combatant(victim);
  const std::optional<Seat> killer = combatant.last_blow.life == life && combatant.last_blow.by
                                         ? combatant.last_blow.by
                                         : resolve_combat_killer_for_victim(victim);
  // Without a killer the life isn't marked as lost, and no kill is announced.
  if (!killer || combatant.last_life_lost >= life) return;
  combatant.last_life_lost = life;
  kill_recorded(
      {.killer = *killer,
       .victim = victim,
       .kills = ++_field.combatant(*killer).kills,
       .kills_in_shot = ++_kills_in_shot[*killer],
       .is_last_life = is_last_life,
       .place = _field.mobile(victim)->place()});
}
