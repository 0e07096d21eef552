#include "battle/flow/ledger.h"

namespace {
constexpr double BESIDE_A_CRATER = 64;
}

Ledger::Ledger(Schedule& schedule, const MatchField& field, const ShotFlow& flow)
    : Living(schedule), _field(field), _flow(flow) {
  for (const auto& mobile : field.mobiles)
    if (mobile) listen(mobile->hit, [this, &victim = *mobile](const Hit& hit) { book(victim, hit); });
}

void Ledger::book(const VehicleBase& victim, const Hit& hit) {
  const double lost = hit.shield_lost + hit.health_lost;
  if (lost <= 0) return;
  if (_field.cannon.add_thor_energy(lost)) thor_level_rose(_field.cannon.thor_level());

  std::optional<int> attacker = _flow.is_shot_open() ? _flow.shooter() : _field.rules.current_player();
  if (attacker && !_field.are_opponents(*attacker, victim.seat())) attacker.reset();
  if (attacker) _field.its(*attacker).damage_dealt += lost;
  damage_done({victim.seat(), attacker, hit, victim.hull().health()});
}

// So that who falls later into a hole, or out of the island, was somebody's.
void Ledger::attribute_craters() {
  const auto& craters = _field.island().carved_craters_history();
  _attributed_craters = std::min(_attributed_craters, craters.size());
  for (; _attributed_craters < craters.size(); ++_attributed_craters) {
    if (!_flow.is_shot_open()) continue;
    const CraterEntry& crater = craters[_attributed_craters];
    for (const auto& mobile : _field.mobiles)
      if (mobile && std::abs(mobile->place().x - crater.x) <= crater.radius + BESIDE_A_CRATER)
        _field.its(mobile->seat()).last_crater_attacker = _flow.shooter();
  }
}

std::optional<int> Ledger::resolve_combat_killer_for_victim(int victim) const {
  const std::optional<int> current = _field.rules.current_player(), last_shooter = _flow.shooter();
  const bool is_shot = _flow.is_shot_open();
  if (!is_shot && current == victim) return {};  // his own fault
  const std::optional<int> active = is_shot ? last_shooter : current;
  const std::optional<int> digger = _field.its(victim).last_crater_attacker;
  const std::array suspects = {is_shot ? active : digger, is_shot ? digger : active, last_shooter, current};
  for (const std::optional<int> suspect : suspects)
    if (suspect && _field.are_opponents(*suspect, victim)) return suspect;
  return {};
}

void Ledger::record_participant_kill(int victim, int life, bool is_last_life) {
  CombatantState& his = _field.its(victim);
  const std::optional<int> killer = resolve_combat_killer_for_victim(victim);
  if (!killer || his.last_life_lost >= life) return;
  his.last_life_lost = life;
  if (std::exchange(_kills_shot, _flow.shot_number()) != _flow.shot_number()) _kills_in_shot = 0;
  kill_recorded(
      {.killer = *killer,
       .victim = victim,
       .kills = ++_field.its(*killer).kills,
       .kills_in_shot = ++_kills_in_shot,
       .is_last_life = is_last_life,
       .place = _field.mobile(victim)->place()});
}
