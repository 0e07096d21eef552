/*
 * Words the events of a battle, in Portuguese, and hands them to tell, which drops them unless the
 * log is read. The functions only read the mobile, and they read it as it is at the call. So hits,
 * healing and regained points have to be told after they took effect, with the earlier values
 * passed along where a line shows both.
 */
#include "vehicles/rules/battle_log.h"

#include <cstdlib>

namespace BattleLog {

// Looked up once, at the start. Any value counts, even 0, since only the variable's presence is
// tested.
const bool IS_READ = std::getenv("BATTLE_LOG") != nullptr;

// The order has to match DamageType, counted from 0; a new type needs its name here, or the index
// runs past the end.
const char* name_of(DamageType type) {
  constexpr const char* NAMES[] = {"EXPLOSION", "LASER", "ELECTRIC", "IMPACT"};
  return NAMES[int(type)];
}

void tell_pilot(const VehicleBase& mobile, const LoadoutStats& worn) {
  const PilotStats& pilot = mobile.pilot();
  tell(
      "VehicleBase [{}]: Atributos do Avatar aplicados -> Atk x{:.2f}, Def x{:.2f}, HP Extra +{:.0f}, "
      "Dig +{}% (x{:.3f}), Pop +{}% (x{:.2f}), ItemDelay -{}% (x{:.2f}) (HP: {:.0f}/{:.0f})",
      mobile.mobile()->name,
      pilot.attack_multiplier,
      pilot.defense_multiplier,
      pilot.bonus_hp,
      worn.dig_pct,
      pilot.dig_multiplier,
      pilot.popularity_pct,
      pilot.popularity_multiplier,
      worn.item_delay_pct,
      pilot.item_delay_multiplier,
      mobile.hull().health(),
      mobile.hull().max_health());
}

void tell_hit(const VehicleBase& mobile, double amount, const Hit& hit) {
  // tell would drop the lines anyway, but this saves the look-ups and products for each hit.
  if (!IS_READ) return;
  const char* name = mobile.mobile()->name;
  const Hull& hull = mobile.hull();
  const double defense = mobile.pilot().defense_multiplier, guard = hull.damage_reduction_factor();
  const double armor = VehicleDefinitions::get_armor_multiplier(mobile.mobile()->category, hit.type);
  tell(
      "VehicleBase [{}]: Recebendo dano (pós-Defesa Avatar x{:.2f}): {:.1f} (Tipo: {}, Mult: {:.2f}, "
      "Reducao: {:.2f}) = Total Efetivo: {:.1f}",
      name,
      defense,
      amount * defense,
      name_of(hit.type),
      armor,
      guard,
      amount * defense * armor * guard);
  if (hit.met_shield)
    tell(
        "VehicleBase [{}]: Escudo absorveu {:.1f} de dano. Escudo restante: {:.1f}/{:.1f}",
        name,
        hit.shield_lost,
        hull.shield_hp(),
        hull.max_shield());
  // The lost health decides whether there is a line, but the number is what was shown less the
  // shield's part: 80 shown with 30 from the shield gives 50.
  if (hit.health_lost > 0)
    tell(
        "VehicleBase [{}]: Dano no HP: {:.1f}. HP restante: {:.1f}/{:.1f}",
        name,
        hit.shown - hit.shield_lost,
        hull.health(),
        hull.max_health());
}

void tell_healing(const VehicleBase& mobile, double amount, double health_before) {
  tell(
      "VehicleBase [{}]: Curou +{:.1f} HP ({:.1f} -> {:.1f} / {:.1f})",
      mobile.mobile()->name,
      amount,
      health_before,
      mobile.hull().health(),
      mobile.hull().max_health());
}

// Shield and health are told apart, so one call can write two lines, one, or none. `before` has to
// be a copy of the hull from before the gain.
void tell_regained(const VehicleBase& mobile, const Hull::Regained& gain, const Hull& before) {
  const Hull& hull = mobile.hull();
  if (gain.shield > 0)
    tell(
        "VehicleBase [{}] (SHIELD): Regenerou +{:.1f} de escudo ({:.1f} -> {:.1f} / {:.1f})",
        mobile.mobile()->name,
        gain.shield,
        before.shield_hp(),
        hull.shield_hp(),
        hull.max_shield());
  if (gain.health > 0)
    tell(
        "VehicleBase [{}] (BIONIC): Regenerou +{:.1f} de HP ({:.1f} -> {:.1f} / {:.1f})",
        mobile.mobile()->name,
        gain.health,
        before.health(),
        hull.health(),
        hull.max_health());
}

}  // namespace BattleLog
