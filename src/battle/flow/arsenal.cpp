/*
 * Decides what a seat may take into its next shot and carries the choice out. The armed item and
 * the deck lie in the seat's CombatantState and the weapon in its mobile, so this class keeps no
 * state of its own about them. The item Dual and the special shot exclude each other; either can
 * be chosen first, so choose_weapon() and use_item() both check it. When the shot is fired,
 * loaded() and take_armed() settle what goes along.
 */
#include "battle/flow/arsenal.h"

Refusal Arsenal::why_not(Seat seat, WeaponType weapon) const {
  const CombatantState& combatant = _field.combatant(seat);
  if (weapon != WeaponType::SS) return {};
  if (combatant.armed_item == BattleItemId("dual")) return "SS indisponível com Item Dual ativo!";
  if (combatant.ss_cooldown > 0) return format_text("⏳ SS em recarga ({} turnos)!", combatant.ss_cooldown);
  return {};
}

Refusal Arsenal::choose_weapon(Seat seat, WeaponType weapon) {
  const std::optional<BattleItemId> item = _field.combatant(seat).armed_item;
  const Refusal refusal = why_not(seat, weapon);
  // A refused choice still sets a weapon. With Dual armed the present one stays; if the special
  // shot recharges, it becomes shot 1.
  if (refusal)
    weapon = item == BattleItemId("dual") ? _field.mobile(seat)->aim().weapon() : WeaponType::SHOT1;
  aim_with(seat, weapon, item);
  return refusal;
}

void Arsenal::aim_with(Seat seat, WeaponType weapon, std::optional<BattleItemId> item) {
  // A shot modifier leaves the weapon's own limits in force; an armed item of another type brings
  // its own.
  const bool replaces_weapon = item && (*item)->type != BattleItemType::SHOT_MODIFIER;
  _field.mobile(seat)->choose_weapon(weapon, replaces_weapon);
}

Refusal Arsenal::use_item(Seat seat, BattleItemId item) {
  VehicleBase& mobile = *_field.mobile(seat);
  CombatantState& combatant = _field.combatant(seat);
  // An empty text is still a refusal, one without words. Callers must test the optional itself,
  // not the text.
  if (!BattleItems::holds(combatant.deck, item)) return "";
  if (item == "dual" && mobile.aim().weapon() == WeaponType::SS)
    return "Não é permitido usar Dual com o Tiro Especial (SS)!";
  if (item == "bungee_guard" && mobile.is_bungee_guarded()) return "Bungee Guard já está ativo neste turno!";

  // Nothing below refuses any more, so every check that should spare the item has to stand above
  // this line.
  BattleItems::consume_item(combatant.deck, item);
  if (item->is_instant()) {
    take_effect(mobile, item);
    mobile.add_delay(BattleItems::get_effective_item_delay(item, mobile.pilot().item_delay_multiplier));
  } else {
    combatant.armed_item = item;  // one that was armed before is lost
    aim_with(seat, mobile.aim().weapon(), item);
    mobile.trigger_item_fire_state();
  }
  // Sent last, so listeners find the deck, the mobile and the armed item already changed.
  item_used({seat, item});
  return {};
}

void Arsenal::take_effect(VehicleBase& mobile, BattleItemId item) {
  switch (item->type) {
    case BattleItemType::ENERGY:
      return mobile.heal_hp(item->heal_amount);
    case BattleItemType::WIND:
      return _field.rules.wind().randomize_wind();
    case BattleItemType::GUARD:
      return mobile.activate_bungee_guard();
    case BattleItemType::SHOT_MODIFIER:
    case BattleItemType::HEAL_POT:
    case BattleItemType::TELEPORT:
      return;  // with the next shot
  }
}

std::string Arsenal::UsedItem::message() const {
  if (item == "energy_kit") return format_text("+{} HP recuperados!", item->heal_amount);
  if (item == "wind_change") return "Vento alterado!";
  if (item == "bungee_guard") return "Bungee Guard ativado (50% de redução de dano)!";
  return format_text("{} Ativado!", item->name);
}

// Replaces instead of refusing: with 2 turns of recharge left, a special shot goes out as shot 1.
// Other weapons pass unchanged.
WeaponType Arsenal::loaded(Seat seat, WeaponType chosen) const {
  return chosen == WeaponType::SS && _field.combatant(seat).ss_cooldown > 0 ? WeaponType::SHOT1 : chosen;
}

std::optional<BattleItemId> Arsenal::armed(Seat seat, WeaponType weapon) const {
  return allowed(_field.combatant(seat).armed_item, weapon);
}

// If the two meet after all, the special shot wins and Dual is left out. Other pairs pass.
std::optional<BattleItemId> Arsenal::allowed(std::optional<BattleItemId> item, WeaponType weapon) {
  return item == BattleItemId("dual") && weapon == WeaponType::SS ? std::nullopt : item;
}

std::optional<BattleItemId> Arsenal::take_armed(Seat seat, WeaponType weapon) {
  const std::optional<BattleItemId> item = armed(seat, weapon);
  // Cleared whether or not the item went along: Dual that is armed when a special shot is fired
  // returns nothing, and is gone.
  _field.combatant(seat).armed_item.reset();
  return item;
}
