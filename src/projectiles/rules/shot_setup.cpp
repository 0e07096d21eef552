/*
 * Turns one projectile of a settled volley into the setup with which it flies. What is needed of
 * the shooter is copied from him as he stands on the field, and the fire pattern scales the
 * weapon's radius, force and damage. Weapon shots then get their effect and the mobile's own
 * factors, while those of an item keep the defaults there.
 */
#include "projectiles/rules/shot_setup.h"

#include "ballistics/muzzle.h"

namespace {

constexpr int SEED_STEP = 7919;

// Doubling comes first, so there is one rounding at the end: 30 becomes 60, times 1.12 is 67.2,
// which gives 67. A multiplier within 0.001 of 1 rounds nothing.
double with_bonuses(double damage, bool is_double_death, double attack_multiplier) {
  if (is_double_death) damage *= 2;
  return std::abs(attack_multiplier - 1) > 0.001 ? std::round(damage * attack_multiplier) : damage;
}

}  // namespace

ShotSetup make_shot(
    const Volley& volley, const FirePattern& pattern, int projectile, const Battlefield& field) {
  const VehicleBase& shooter = *field.mobiles[volley.shooter];
  const WeaponDefinition& weapon = volley.mobile->weapon(volley.weapon);
  const double angle = pattern.angle(projectile, volley.angle);
  ShotSetup it = {
      .shooter = volley.shooter,
      .shooter_life = shooter.life(),
      .team = shooter.team(),
      .dig_multiplier = shooter.pilot().dig_multiplier,
      .true_elevation = double(shooter.get_true_elevation_angle()),
      .kind = shot_kind(volley.item),
      .weapon = volley.weapon,
      .explosion_radius = weapon.radius * pattern.radius,
      .launch =
          {.angle = angle,
           .force = volley.force * pattern.projectiles[size_t(projectile)].force,
           .gravity = volley.gravity,
           .wind = volley.wind},
      .seed = std::max<int64_t>(1, int64_t(volley.seed) + projectile * SEED_STEP),
  };
  if (it.is_weapon()) {
    it.effect = weapon.effect;
    it.traj_style = weapon.traj_style;
    it.is_subterranean = weapon.is_subterranean;
    it.damage_type = weapon.damage_type;
    it.bounces_left = pattern.bounces;
    it.is_double_death = field.weather.is_double_death_active();
    it.damage =
        with_bonuses(weapon.damage * pattern.damage, it.is_double_death, shooter.pilot().attack_multiplier);
    it.launch.gravity *= volley.mobile->gravity_factor;
    it.launch.wind = volley.wind * weapon.wind;
  }
  // Stands last, as is_subterranean is settled only above.
  it.launch.from = start_of_shot(field.columns(), volley.muzzle, shooter.place(), angle, it.is_subterranean);
  return it;
}
