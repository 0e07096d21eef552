/*
 * Keeps the energy, level and charge of the satellite's cannon and deals the damage of its beam
 * and of random lightning. Both attacks note the targets' lives, announce themselves by signal and
 * then go through strike, which applies a damage function of distance. Energy sets the level, and
 * the level sets crater, reach, damage and picture size; the charge is reset by a beam but doesn't
 * decide whether one may fire.
 */
#include "world/rules/orbital_cannon.h"

namespace {

constexpr double THOR_ENERGY_PER_DAMAGE_SCALE = 3.2;
constexpr double THOR_ENERGY_PER_LEVEL = 1112;
constexpr double THOR_BASE_SCALE_LV1 = 0.81, THOR_MUZZLE_BASE_OFFSET_PX = 56;
constexpr double LEAST_STRIKE_DAMAGE = 20;
constexpr double LIGHTNING_REACH = 45, LIGHTNING_DAMAGE = 75;
constexpr Seconds SHOCK = 0.55;

// Strikes whoever is near. `lives` were noted before: a mobile that has come back since isn't struck.
void strike(
    Vec impact,
    double reach,
    const StrikeTargets& targets,
    const std::vector<int>& lives,
    std::optional<Seat> by,
    auto&& damage) {
  for (size_t i = 0; i < targets.size(); ++i) {
    StrikeTarget& target = *targets[i];
    if (target.life() != lives[i] || !target.can_be_struck()) continue;
    const double distance = (target.place() - impact).length();
    if (distance >= reach) continue;
    target.take_damage(damage(distance), DamageType::ELECTRIC, by);
    target.trigger_electric_shock(SHOCK);
  }
}

std::vector<int> lives_of(const StrikeTargets& targets) {
  std::vector<int> lives;
  for (const StrikeTarget* target : targets) lives.push_back(target->life());
  return lives;
}

}  // namespace

bool OrbitalCannon::add_thor_energy(double damage) {
  // Written this way round so that NaN is turned away too.
  if (!(damage > 0)) return false;
  _energy += damage * THOR_ENERGY_PER_DAMAGE_SCALE;
  // The cap is applied before the conversion, as a huge energy wouldn't fit an int. Level 2 takes
  // 1112 energy, which is 347.5 damage.
  const int reached = 1 + int(std::min(_energy / THOR_ENERGY_PER_LEVEL, LEVELS - 1.0));
  if (reached <= _level) return false;
  _level = reached;
  return true;
}

void OrbitalCannon::register_shot_for_thor(const SatelliteSystem& weather) {
  if (!is_thor_ready(weather)) return;
  _charge = std::min(_charge + 1, THOR_MAX_CHARGE);
  thor_charge_changed(_charge);
}

void OrbitalCannon::set_authoritative(double energy, int level) {
  // A bad energy discards the level with it, so the two stay a pair. The level is taken as told
  // and not worked out from the energy.
  if (!std::isfinite(energy) || energy < 0) return;
  _energy = energy;
  _level = std::clamp(level, 1, LEVELS);
}

double OrbitalCannon::get_thor_visual_scale(int level) {
  return (0.45 + 0.025 * (std::clamp(level, 1, LEVELS) - 1)) * 1.8;
}
SatelliteSight OrbitalCannon::sight(const SatelliteSystem& weather) const {
  return {weather.thor_sky_position(), get_thor_visual_scale(_level)};
}

void OrbitalCannon::trigger_thor_strike(
    Vec impact, DestructibleTerrain& terrain, const StrikeTargets& targets, Seat by) {
  // All this damage charges the cannon, so its level may rise in the middle of it.
  const double radius = crater_radius(_level), reach = radius + 20, most = 150 + 35 * (_level - 1);
  // Noted before the signals and the crater, so a life that changes during them is spared.
  const std::vector<int> lives = lives_of(targets);
  _charge = 0;
  thor_charge_changed(_charge);
  thor_strike_fired(impact);
  terrain.destroy_area(impact, radius);
  strike(impact, reach, targets, lives, by, [&](double distance) {
    // At level 1 the reach is 80: 40 px away takes 75, and 75 px away would take about 9 but gets
    // the least, 20.
    return std::max(LEAST_STRIKE_DAMAGE, most * (1 - distance / reach));
  });
}

void OrbitalCannon::trigger_random_lightning(Vec target, const StrikeTargets& targets) {
  const std::vector<int> lives = lives_of(targets);
  lightning_strike_spawned(target);
  strike(target, LIGHTNING_REACH, targets, lives, {}, [](double) { return LIGHTNING_DAMAGE; });
}

Vec compute_thor_beam_muzzle_origin(Vec impact, SatelliteSight sight) {
  const Vec way = impact - sight.centre;
  const double length = way.length();
  // With the impact at the satellite's centre there's no direction to divide out, so the beam
  // points straight down.
  const Vec direction = length * length > 0.001 ? way * (1 / length) : Vec(0, 1);
  return sight.centre + direction * (THOR_MUZZLE_BASE_OFFSET_PX * sight.scale / THOR_BASE_SCALE_LV1);
}
