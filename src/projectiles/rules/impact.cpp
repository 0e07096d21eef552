/*
 * Carries out what a shot does at the place where it lands: it digs, hurts, heals, moves and
 * delays, and tells listeners through the signals of `_shots`. `explode` picks one of four
 * outcomes by the kind of shot, the direct hit and the bounces left. An `Impact` serves a single
 * call, but `_setup` refers to the shot's own setup, so damage and bounces changed here stay with
 * the shot if it flies on. `_hurt_at` links the damage steps to the life steal that follows them.
 * Where the shot lies must be settled beforehand, since each step reads `_shot.position()`.
 */
#include "projectiles/rules/impact.h"

#include "ballistics/hit_circles.h"
#include "projectiles/rules/contacts.h"
#include "vehicles/rules/battle_log.h"

namespace {

constexpr double BOUNCE_CRATER = 0.55, BOUNCE_SPLASH = 0.35, DAMAGE_AFTER_BOUNCE = 0.8;

constexpr double UNSTABLE_DAMAGE = 0.55, BACKSHOT_DAMAGE = 1.12;
constexpr double LEAST_SPLASH = 0.25, ALLIED_SPLASH = 0.5;
constexpr double SAFE_FOR_ALLIES = 85;  // this close to where the shot started
constexpr Vec MECHANICS_CENTRE = {0, -28};
// Added to the crater's radius: a crater of 40 makes mobiles up to 135 to either side settle anew.
constexpr double CRATER_MOVES_BEYOND_RADIUS = 95;

// y grows downwards, so this puts the shooter 25 above the place of impact.
constexpr Vec TELEPORT_OFFSET = {0, -25};
constexpr double HEAL_POT_LIFT = 8;
constexpr BattleItemId HEAL_POT = "dual_plus";

// What some weapons do besides exploding.
struct Mechanic {
  ShotEffect effect;
  bool pulls = false;
  double push = 0;
  int delay = 0;
  double life_steal = 0;
};
// An effect needs a row only if it does something here; fields left out keep values that switch
// their part off.
constexpr Mechanic MECHANICS[] = {
    {.effect = ShotEffect::VORTEX, .delay = 40},
    {.effect = ShotEffect::CHRONO_GEARS, .delay = 80},
    {.effect = ShotEffect::BLACK_HOLE, .pulls = true, .delay = 130},
    {.effect = ShotEffect::COSMIC_PORTAL, .pulls = true},
    {.effect = ShotEffect::SUB_ABYSS_ECLIPSE, .pulls = true},
    {.effect = ShotEffect::WIND_VORTEX, .push = 38},
    {.effect = ShotEffect::CHI_HEAL, .life_steal = 70},
    {.effect = ShotEffect::SUB_SHADOW_DIVE, .life_steal = 70},
};
constexpr double PULL_FROM = 4, PULL_TO = 150, PULL_PART = 0.45, MOST_PULL = 28;

// An effect without a row gets a neutral `Mechanic`, so callers can test its fields without asking
// whether it was found.
Mechanic mechanic_of(ShotEffect effect) {
  const auto* it = std::ranges::find(MECHANICS, effect, &Mechanic::effect);
  return it != std::end(MECHANICS) ? *it : Mechanic{.effect = effect};
}

bool gains_by_wind(ShotEffect effect) {
  return effect == ShotEffect::WIND_BOOMERANG || effect == ShotEffect::WIND_DOUBLE ||
         effect == ShotEffect::WIND_VORTEX;
}

}  // namespace

// The kind is asked first, so heal pots and capsules neither bounce nor blast. A mobile hit
// directly stops a weapon even if it has bounces left.
void Impact::explode(VehicleBase* direct) {
  if (_setup.kind == ShotKind::HEAL_POT)
    land_heal_pot(direct ? direct : find_living_vehicle_near(_shot, _field));
  else if (_setup.kind == ShotKind::TELEPORT)
    teleport_shooter();
  else if (!direct && _setup.bounces_left > 0)
    bounce();
  else
    explode_weapon(direct);
}

void Impact::report_flight() {
  if (_shooter) _shooter->last_shot = _shot.report();
}

void Impact::tell(ShotBonus::Kind kind, Vec place, double amount) {
  _shots.bonus(_shot, {kind, place, amount});
}

// Splash takes the damage from before the cut. With 100 damage the first bounce splashes from 35
// and leaves 80, the second splashes from 28 and leaves 64. Nobody counts as hit directly, so
// `nullptr` exempts no mobile from the splash.
void Impact::bounce() {
  --_setup.bounces_left;
  const double crater = _setup.explosion_radius * _setup.dig_multiplier * BOUNCE_CRATER;
  dig(crater);
  apply_splash_damage(_setup.damage * BOUNCE_SPLASH, nullptr);
  _setup.damage *= DAMAGE_AFTER_BOUNCE;
  _shots.blasted(_shot, {.crater_radius = crater, .is_bounce = true});

  Flight& flight = _shot._flight;
  flight.velocity = Flight::bounced(flight.velocity);
  flight.position.y -= Flight::BOUNCE_LIFT;
  // Start and end of the way are both the lifted point, so no stretch is left that leads back
  // through the ground just hit.
  _shot._previous = flight.position;
  BattleLog::tell(
      "ProjectileBase [BOUNCE]: Quique elástico executado! Quiques restantes: {}", _setup.bounces_left);
}

void Impact::teleport_shooter() {
  _shot._has_ended = true;
  report_flight();
  BattleLog::tell(
      "ProjectileBase [TELEPORT]: Cápsula atingiu o alvo em ({:.1f}, {:.1f}). Teleportando atirador!",
      _shot.position().x,
      _shot.position().y);
  // The same seat may hold another life by now; comparing it with the life at launch keeps a
  // shooter who has come back from being moved by his old capsule. `TELEPORTED` is told either
  // way.
  if (_shooter && _shooter->is_alive() && _shooter->life() == _setup.shooter_life)
    _shooter->teleport_to(_shot.position() + TELEPORT_OFFSET, _field.island());
  _shots.ended(_shot, ShotEnd::TELEPORTED);
}

// With nobody in reach the pot stays unended, which keeps it in the list and lets
// `Projectiles::step` offer it again each tick. `ended` is told in both cases, so a pot that rests
// has had its signal already.
void Impact::land_heal_pot(VehicleBase* patient) {
  report_flight();
  if (patient) {
    _shot._has_ended = true;
    trigger_heal_pot_on_vehicle(*patient);
  } else {
    _shot._is_resting_heal_pot = true;
    _shot._flight.velocity = {};
    _shot._flight.position.y -= HEAL_POT_LIFT;
    _shot._previous = _shot.position();
  }
  _shots.ended(_shot, patient ? ShotEnd::HEALED : ShotEnd::RESTS);
}

void Impact::offer_heal_pot() {
  VehicleBase* patient = find_living_vehicle_near(_shot, _field);
  if (!patient) return;
  _shot._has_ended = true;  // it was told when it came to rest
  trigger_heal_pot_on_vehicle(*patient);
}

void Impact::trigger_heal_pot_on_vehicle(VehicleBase& patient) {
  const double amount = std::round(patient.hull().max_health() * HEAL_POT->heal_pct);
  patient.heal_hp(amount);
  tell(ShotBonus::HEAL_POT, patient.place(), amount);
}

// The order matters. The modifiers come first because the direct hit and the splash both read
// `_setup.damage`, and `steal_life` comes after both because it needs `_hurt_at`. The flight is
// reported before anybody is hurt, so `last_shot` already describes this shot when damage is
// dealt.
void Impact::explode_weapon(VehicleBase* direct) {
  _shot._has_ended = true;
  report_flight();
  apply_last_modifiers();

  Blast blast = {
      .is_direct = direct != nullptr, .has_sky_pillar = _setup.is_ss_special() && !_setup.is_subterranean};
  // A direct hit spares the ground, unless the shot is a digger. `crater_radius` then stays 0.
  if (!direct || _setup.is_subterranean) {
    blast.crater_radius = _setup.explosion_radius * _setup.dig_multiplier;
    dig(blast.crater_radius);
  }
  if (direct) hit_directly(*direct);
  // The mobile hit directly is passed along to be skipped, or it would pay twice.
  apply_splash_damage(_setup.damage, direct);
  apply_special_weapon_impact_mechanics(direct);
  steal_life();
  if (_field.cannon.is_thor_ready(_field.weather)) trigger_thor_strike();
  _shots.blasted(_shot, blast);
  _shots.ended(_shot, ShotEnd::EXPLODED);
}

void Impact::apply_last_modifiers() {
  // A digger that never got into rock loses almost half: 200 damage become 110.
  if (_setup.is_subterranean && !_shot._has_entered_rock) {
    _setup.damage *= UNSTABLE_DAMAGE;
    tell(ShotBonus::UNSTABLE_PENALTY, _shot.position());
  }
  if (_shot._wind_curved_backshot && gains_by_wind(_setup.effect)) {
    _setup.damage = std::round(_setup.damage * BACKSHOT_DAMAGE);
    tell(ShotBonus::WIND_BACKSHOT, _shot.position());
  }
}

// The terrain must change before the mobiles settle, as they read their slope from it. Only the
// horizontal distance counts, so a mobile high above the crater is recalculated too.
void Impact::dig(double radius) {
  _field.terrain.destroy_area(_shot.position(), radius);
  _shots.dug(_setup.shooter, _shot.position(), radius);
  for (VehicleBase& mobile : _field.mobiles)
    if (mobile.is_alive() &&
        std::abs(mobile.place().x - _shot.position().x) <= radius + CRATER_MOVES_BEYOND_RADIUS)
      mobile.recalculate_slope_and_true_angle_from_terrain(_field.island());
}

void Impact::hit_directly(VehicleBase& mobile) {
  BattleLog::tell(
      "ProjectileBase: Acerto DIRETO em [{}]! Dano direto: {:.1f} ({})",
      mobile.mobile()->name,
      _setup.damage,
      BattleLog::name_of(_setup.damage_type));
  hurt(mobile, _setup.damage);
}

void Impact::hurt(VehicleBase& mobile, double amount) {
  // Taken before the damage, so it is the place where the mobile stood when hit. Each later victim
  // overwrites it.
  _hurt_at = mobile.place();
  mobile.take_damage(amount, _setup.damage_type, _setup.shooter);
}

void Impact::apply_splash_damage(double damage, const VehicleBase* direct) {
  const Vec here = _shot.position();
  const double reach = _setup.explosion_radius + SPLASH_BEYOND_RADIUS;
  // Measured from the muzzle to the impact, not to the ally: a shot that bursts within 85 of its
  // start spares all allies.
  const bool spares_allies = (here - _shot.spawn_position()).length() <= SAFE_FOR_ALLIES;
  for (VehicleBase& mobile : _field.mobiles) {
    if (&mobile == direct || !mobile.is_alive()) continue;
    const bool is_ally = _setup.is_ally(mobile);
    const double distance = (here - (mobile.place() + SPLASH_CENTRE)).length();
    if (distance > reach || (is_ally && spares_allies)) continue;
    // Falls off evenly, but not below a quarter. With 200 damage, half the reach gives 100, and
    // nine tenths give 50 instead of 20; an ally takes half of that. Beyond the reach there is
    // nothing.
    const double share = std::clamp(1 - distance / reach, LEAST_SPLASH, 1.0);
    const double amount = damage * share * (is_ally ? ALLIED_SPLASH : 1);
    if (is_ally) _shots.team_attacked(_setup.shooter, mobile.seat());
    BattleLog::tell(
        "ProjectileBase: Splash damage em [{}] - Dist: {:.1f}/{:.1f} (Pct: {:.1f}%) - Dano: {:.1f}",
        mobile.mobile()->name,
        distance,
        reach,
        share * 100,
        amount);
    hurt(mobile, amount);
  }
}

// Pulls and pushes allies too, but delays none. A shooter feels them only if he hit himself.
void Impact::apply_special_weapon_impact_mechanics(const VehicleBase* direct) {
  const Mechanic mechanic = mechanic_of(_setup.effect);
  if (!mechanic.pulls && mechanic.push == 0 && mechanic.delay == 0) return;
  const Vec here = _shot.position();
  for (VehicleBase& mobile : _field.mobiles) {
    const bool is_direct = &mobile == direct;
    if (!mobile.is_alive() || (_setup.is_shooter(mobile) && !is_direct)) continue;
    // Measured before the pull below moves the mobile, so `in_range` doesn't depend on it.
    const double distance = (here - (mobile.place() + MECHANICS_CENTRE)).length();
    const bool in_range = is_direct || distance <= _setup.explosion_radius + SPLASH_BEYOND_RADIUS;

    // The pull has its own range and ignores the radius of the explosion. Nearer than 4 there is
    // nothing left to pull.
    if (mechanic.pulls && distance > PULL_FROM && distance <= PULL_TO) {
      // The sign leads towards the impact. A gap of 40 moves the mobile by 18; a gap of 100 would
      // give 45 and is cut to 28.
      const double gap = double(here.x) - mobile.place().x;
      mobile.push(std::clamp(gap * PULL_PART, -MOST_PULL, MOST_PULL), _field.island());
    }
    // Pushes the way the shot was first fired, not away from the impact.
    if (mechanic.push > 0 && in_range) mobile.push(mechanic.push * _shot._initial_dir_x, _field.island());
    if (mechanic.delay > 0 && in_range && (is_direct || !_setup.is_ally(mobile))) {
      mobile.add_delay(mechanic.delay);
      tell(ShotBonus::DELAY, mobile.place(), mechanic.delay);
    }
  }
}

// A fixed amount, paid once however many were hurt, and nothing if nobody was. The popup appears
// where the last victim stood.
void Impact::steal_life() {
  const double amount = mechanic_of(_setup.effect).life_steal;
  if (amount == 0 || !_hurt_at || !_shooter || !_shooter->is_alive()) return;
  _shooter->heal_hp(amount);
  tell(ShotBonus::LIFE_STEAL, *_hurt_at, amount);
}

void Impact::trigger_thor_strike() {
  BattleLog::tell("ProjectileBase: Disparo do Satélite THOR solicitado no ponto de impacto!");
  StrikeTargets targets;
  for (VehicleBase& mobile : _field.mobiles) targets.push_back(&mobile);
  // Asked before the strike, so that what is told below fits the level it was fired with.
  const double radius = OrbitalCannon::crater_radius(_field.cannon.thor_level());
  _field.cannon.trigger_thor_strike(_shot.position(), _field.terrain, targets, _setup.shooter);
  _shots.dug(_setup.shooter, _shot.position(), radius);
}
