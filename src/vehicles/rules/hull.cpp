/*
 * Keeps a mobile's health and shield. A hit is scaled by pilot, armour and guard, spent on the
 * shield first, and only the rest reaches health. Nothing is signalled from here: callers learn
 * what changed from the returned Hit or Regained, or compare for themselves.
 */
#include "vehicles/rules/hull.h"

namespace {

constexpr double SHIELD_BREAKER = 1.25;  // what a laser or electricity costs a shield for each point stopped
constexpr double STRONG = 1.2;

}  // namespace

Hull::Hull(MobileId mobile, const PilotStats& pilot) : _mobile(mobile), _pilot(pilot) {
  refill();
}

void Hull::refill() {
  // At least 1 even if the bonus is negative, so that dividing by the maximum never meets zero.
  _max_health = _health = std::max(1.0, _mobile->health + _pilot.bonus_hp);
  _shield_hp = max_shield();
  _is_bungee_guarded = false;
}

void Hull::drain() {
  _health = _shield_hp = 0;
  _is_bungee_guarded = false;
}

void Hull::change_to(MobileId mobile, double health_ratio) {
  _mobile = mobile;
  _max_health = std::max(1.0, mobile->health + _pilot.bonus_hp);
  // The ratio is carried over, not the points. The floor of 1 keeps whoever comes in alive.
  _health = std::clamp(std::round(_max_health * health_ratio), 1.0, _max_health);
  _shield_hp = std::clamp(std::round(max_shield() * health_ratio), 0.0, max_shield());
}

Hit Hull::take_damage(double amount, DamageType type) {
  const double strength = VehicleDefinitions::get_armor_multiplier(_mobile->category, type);
  double left = amount * _pilot.defense_multiplier * strength * damage_reduction_factor();
  Hit hit = {.type = type, .met_shield = _shield_hp > 0, .is_strong = strength >= STRONG};
  if (hit.met_shield) {
    const double breaker = type == DamageType::LASER || type == DamageType::ELECTRIC ? SHIELD_BREAKER : 1;
    const double cost = left * breaker;
    hit.shield_lost = std::min(cost, _shield_hp);
    // With 100 left, LASER and a shield of 50, the cost is 125. The shield loses its 50, which
    // stops 50 / 1.25 = 40, so 60 go on to health and 110 are shown.
    left = _shield_hp >= cost ? 0 : std::max(0.0, left - _shield_hp / breaker);
    _shield_hp -= hit.shield_lost;
  }
  hit.health_lost = std::min(left, _health);
  hit.shown = hit.shield_lost + left;
  _health -= hit.health_lost;
  return hit;
}

void Hull::heal(double amount) {
  _health = std::clamp(_health + amount, 0.0, _max_health);
}

Hull::Regained Hull::regenerate() {
  if (_mobile->category == ArmorCategory::SHIELD || max_shield() > 0) {
    if (_shield_hp >= max_shield() || _mobile->shield_regen <= 0) return {};
    _shield_hp = std::min(_shield_hp + _mobile->shield_regen, max_shield());
    return {.shield = _mobile->shield_regen};
  }
  if (_health >= _max_health || _mobile->hp_regen <= 0) return {};
  _health = std::min(_health + _mobile->hp_regen, _max_health);
  return {.health = _mobile->hp_regen};
}

void Hull::set_authoritative(double health, double max_health, double shield_hp) {
  // The maximum comes first, because health is clamped to it in the next step.
  if (std::isfinite(max_health) && max_health > 0) _max_health = std::max(1.0, max_health);
  _health = std::clamp(std::isfinite(health) ? health : _health, 0.0, _max_health);
  if (std::isfinite(shield_hp) && shield_hp >= 0) _shield_hp = std::min(shield_hp, max_shield());
}
