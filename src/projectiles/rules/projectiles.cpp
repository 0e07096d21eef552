/*
 * Owns the shots and drives them tick by tick: each moves through air or rock, is tested against
 * what lies on its way, then against what its circle touches. Whatever it hits goes to `Impact`;
 * shots that leave the world or get lost end here. Ended shots are only marked, and removed at the
 * start of the next `step`. Listeners hear of every stage through the signals, mostly after the
 * shot's state has changed.
 */
#include "projectiles/rules/projectiles.h"

#include "ballistics/shot_limits.h"
#include "projectiles/rules/contacts.h"
#include "projectiles/rules/impact.h"
#include "vehicles/rules/battle_log.h"

namespace {

constexpr double FORCE_BEAM_DAMAGE = 1.3;
constexpr double SS_GROWS = 1.12;

constexpr int SPLITS_FROM = ticks(0.12);
constexpr double SPLIT_DAMAGE = 0.35, LEAST_SPLIT_DAMAGE = 25, SPLIT_RADIUS = 0.86, LEAST_SPLIT_RADIUS = 28;
constexpr double SPLIT_DEGREES = 9, UPPER_PACE = 0.94, LOWER_PACE = 1.04;

constexpr double ROCK_TO_ERUPT_IN_CAVE = 12, LEAST_ERUPTION = -165, ERUPTION = -220;

}  // namespace

void Projectiles::spawn_single_projectile(const Volley& volley) {
  const FirePattern pattern = get_fire_pattern(volley.mobile, volley.weapon, shot_kind(volley.item));
  for (int i = 0; i < int(pattern.projectiles.size()); ++i)
    launch(ProjectileBase(make_shot(volley, pattern, i, _field)));
}

// Shots are held by pointer, so a reference to one stays valid when a launch makes `_all` grow, as
// happens in the middle of a split. The touches are noted last: what a shot touches at its start
// isn't new to it in `meet_by_touch`.
void Projectiles::launch(const ProjectileBase& made) {
  ProjectileBase& shot = *_all.emplace_back(std::make_unique<ProjectileBase>(made));
  shot._id = ++_launched;
  launched(shot);
  if (shot.can_enter_rock() && _field.columns().is_point_solid(shot.position()))
    enter_underground_phase(shot, shot.position());
  shot._touches = touched_by(shot, _field);
}

int Projectiles::in_flight() const {
  return int(std::ranges::count_if(
      _all, [](const auto& shot) { return !shot->has_ended() && !shot->is_resting_heal_pot(); }));
}

void Projectiles::clear_flying() {
  // Goes by index, since a listener of `ended` that launched a shot would make iterators invalid.
  for (size_t i = 0; i < _all.size(); ++i) {
    ProjectileBase& shot = *_all[i];
    if (shot._has_ended || shot._is_resting_heal_pot) continue;
    shot._has_ended = true;
    ended(shot, ShotEnd::CLEARED);
  }
}

std::vector<HealPot> Projectiles::heal_pots() const {
  std::vector<HealPot> pots;
  for (const auto& shot : _all)
    if (!shot->_has_ended && shot->_is_resting_heal_pot)
      pots.push_back({shot->position(), shot->_setup.shooter});
  return pots;
}

// Laying the same pots again, in the same order, changes nothing and tells nothing. Otherwise all
// present shots end silently, flying ones too, and only the new pots are told.
void Projectiles::lay_heal_pots(const std::vector<HealPot>& pots) {
  if (pots == heal_pots()) return;
  for (const auto& shot : _all) shot->_has_ended = true;
  for (const HealPot& it : pots) {
    const Volley volley = {.shooter = it.shooter, .item = "dual_plus", .muzzle = it.place};
    launch(ProjectileBase(
        make_shot(volley, get_fire_pattern(volley.mobile, volley.weapon, ShotKind::HEAL_POT), 0, _field)));
    ProjectileBase& pot = *_all.back();
    pot._is_resting_heal_pot = true;
    pot._flight.velocity = {};
    pot._flight.position = pot._previous = it.place;
    ended(pot, ShotEnd::RESTS);
  }
}

void Projectiles::step() {
  std::erase_if(_all, [](const auto& shot) { return shot->has_ended(); });
  // Counted before anything moves, so children launched in this tick wait for the next. The test
  // in the loop is repeated because a listener may have ended a later shot meanwhile.
  const size_t count = _all.size();
  for (size_t i = 0; i < count; ++i)
    if (!_all[i]->has_ended()) step(*_all[i]);
}

void Projectiles::step(ProjectileBase& shot) {
  if (shot._is_resting_heal_pot) {
    Impact(*this, _field, shot).offer_heal_pot();
    return;
  }
  check_force_beam_entry(shot);
  // Equality makes this happen once, on the very tick.
  if (++shot._ticks == SS_TRANSFORMS_AFTER && shot._setup.is_ss_special()) trigger_ss_phase_transform(shot);
  shot.is_burrowing() ? burrow(shot) : fly(shot);
  if (!shot._has_ended && !shot._is_resting_heal_pot) meet_by_touch(shot);
}

// The flag is part of the setup, so split children inherit it and the beam can't raise the same
// damage twice: 200 become 260, and stay so.
void Projectiles::check_force_beam_entry(ProjectileBase& shot) {
  if (shot._setup.is_force_empowered || shot._setup.kind == ShotKind::HEAL_POT ||
      !_field.weather.is_in_force_beam(shot.position().x))
    return;
  shot._setup.is_force_empowered = true;
  shot._setup.damage *= FORCE_BEAM_DAMAGE;
  BattleLog::tell(
      "ProjectileBase: Projétil cruzou o Feixe de Força! Dano aumentado em +30% (Dano Atual: {:.1f})",
      shot._setup.damage);
}

void Projectiles::trigger_ss_phase_transform(ProjectileBase& shot) {
  shot._setup.damage *= SS_GROWS;
  shot._setup.explosion_radius *= SS_GROWS;
}

void Projectiles::trigger_prism_apex_split(ProjectileBase& shot) {
  ShotSetup& it = shot._setup;
  // A negative y is still rising, so the split waits for the peak or after.
  if (it.effect != ShotEffect::PRISM_SPLIT || !it.is_weapon() || shot._has_split ||
      shot._ticks < SPLITS_FROM || shot.velocity().y < 0)
    return;
  shot._has_split = true;
  // The shot itself flies on as the middle one of three, and the children copy its reduced values.
  // 300 damage become 105 for each; 60 would become 21 and are raised to 25.
  it.damage = std::max(LEAST_SPLIT_DAMAGE, std::round(it.damage * SPLIT_DAMAGE));
  it.explosion_radius = std::max(LEAST_SPLIT_RADIUS, it.explosion_radius * SPLIT_RADIUS);
  split(shot);
  // Mirrored by the heading, so that the slower child is the upper one whichever way the shot
  // flies.
  const double down = SPLIT_DEGREES * shot.heading();
  launch(shot.split_child(-down, UPPER_PACE));
  launch(shot.split_child(down, LOWER_PACE));
}

void Projectiles::fly(ProjectileBase& shot) {
  trigger_prism_apex_split(shot);
  const bool was_held = shot._chrono_pause.holds();
  shot.fly();
  // Told only on the tick when the hold begins.
  if (shot._chrono_pause.holds() && !was_held) chrono_paused(shot);
  if (meet_on_way(shot)) return;
  // A digger too long in the air starts to tumble. That makes `can_enter_rock` false, so it
  // happens once and the shot will explode on the ground instead of entering it.
  if (shot.can_enter_rock() && shot._ticks > ShotLimits::CLEAN_AIR_TICKS) {
    shot.activate_aerial_instability();
    became_unstable(shot);
  }
  const Vec position = shot.position(), velocity = shot.velocity();
  if (shot._setup.kind == ShotKind::TELEPORT &&
      ShotLimits::is_teleport_lost(position, velocity, shot._setup.launch.wind, shot._ticks))
    end_without_impact(shot, ShotEnd::MISSED_TELEPORT);
  else if (ShotLimits::is_lost(position, velocity, shot._ticks))
    end_without_impact(shot, ShotEnd::LOST);
}

// True if it met something, also if it goes on: into the rock, or bouncing.
bool Projectiles::meet_on_way(ProjectileBase& shot) {
  const ColumnTable& columns = _field.columns();
  const std::optional<Met> ray = raycast_surface_impact(shot, _field);
  const std::optional<Met> swept = find_swept_direct_hit_vehicle(shot, _field);
  // The nearer one wins, and a tie goes to the mobile. Rock at 0.3 of the way beats a mobile at
  // 0.5.
  if (swept && !(ray && ray->part < swept->part)) {
    shot._flight.position = swept->at;
    explode(shot, swept->mobile);
    return true;
  }
  // A digger goes in where its way first turns solid, not where the tick ended.
  if (shot.can_enter_rock() && columns.is_point_solid(shot.position())) {
    enter_underground_phase(
        shot, find_rock_edge(columns, {shot.previous_position(), shot.position()}, 5).solid);
    return true;
  }
  // A shot that just left a cliff ignores the rock next to it, but not mobiles.
  if (!ray || (!ray->mobile && shot.is_clearing_canyon_exit_wall(columns))) return false;
  // Here the centre ended in the open though the way crossed rock, so the ray's point is the
  // entry.
  if (!ray->mobile && shot.can_enter_rock()) {
    enter_underground_phase(shot, ray->at);
    return true;
  }
  shot._flight.position = ray->at;
  explode(shot, ray->mobile);
  return true;
}

// The last test of a step. It finds what the way missed: the rock around a shot that was fired inside a wall
// or bounced into a ceiling, and whatever it grazes.
void Projectiles::meet_by_touch(ProjectileBase& shot) {
  // Only new contact counts. If it touched seat 1 and now touches seats 1 and 2, only seat 2 is
  // fresh, so a shot that starts against a body isn't set off by it every tick.
  const unsigned before = std::exchange(shot._touches, touched_by(shot, _field));
  const unsigned now = shot._touches, fresh = now & ~before;
  for (VehicleBase& mobile : _field.mobiles)
    if (fresh >> int(mobile.seat()) & 1 && may_touch(shot, mobile))
      return shot.is_burrowing() ? explode_underground_eruption(shot, &mobile) : explode(shot, &mobile);

  if (!(now & TOUCHES_ROCK) || shot.is_burrowing()) return;
  const bool is_inside = _field.terrain.ground().solid(shot.position());
  if (shot.can_enter_rock()) {  // only where its centre goes in, as the aim line shows
    if (is_inside) enter_underground_phase(shot, shot.position());
  } else if ((is_inside || fresh & TOUCHES_ROCK) && !shot.is_clearing_canyon_exit_wall(_field.columns())) {
    explode_at_surface(shot);
  }
}

void Projectiles::enter_underground_phase(ProjectileBase& shot, Vec entry) {
  shot.enter_underground_phase(_field.columns(), entry);
  entered_rock(shot);
}

void Projectiles::burrow(ProjectileBase& shot) {
  const ColumnTable& columns = _field.columns();
  shot.burrow(columns);
  // Mobiles are tested between the move and `look_around`, so a hit comes before any eruption or
  // exit on the same tick.
  if (const std::optional<Met> swept = find_swept_direct_hit_vehicle(shot, _field)) {
    shot._flight.position = swept->at;
    return explode_underground_eruption(shot, swept->mobile);
  }
  const Burrow::Stage stage = shot.look_around(columns);
  if (stage == Burrow::ERUPTS) return explode_underground_eruption(shot, nullptr);
  if (stage == Burrow::LOST_IN_CAVE) {
    // In a cave it erupts only after at least 12 of rock and while not sinking. This is asked
    // before the reset, which would turn `rock_crossed` to 0.
    if (shot.rock_crossed() >= ROCK_TO_ERUPT_IN_CAVE && shot.velocity().y <= 0)
      return explode_underground_eruption(shot, nullptr);
    shot._burrow.reset();
    return explode_at_surface(shot);
  }
  if (stage != Burrow::GOES_ON) {
    const bool through_cliff = stage == Burrow::LEAVES_CLIFF;
    shot.transition_subterranean_to_aerial_flight(through_cliff);
    left_rock(shot, through_cliff);
  }
  if (ShotLimits::is_lost_underground(shot.position())) end_without_impact(shot, ShotEnd::ABYSS);
}

void Projectiles::explode(ProjectileBase& shot, VehicleBase* direct) {
  Impact(*this, _field, shot).explode(direct);
  // After a bounce the ground it now lies on must count as known, or the next test would take it
  // for a fresh contact.
  if (!shot._has_ended) shot._touches = touched_by(shot, _field);  // where it bounced to
}

void Projectiles::explode_at_surface(ProjectileBase& shot) {
  shot._flight.position = find_surface(shot, _field);
  explode(shot, nullptr);
}

// Makes sure the shot comes out upwards with force: -100 becomes -220, while -180 is fast enough
// and stays. The sideways speed is kept.
void Projectiles::explode_underground_eruption(ProjectileBase& shot, VehicleBase* direct) {
  if (shot.velocity().y > LEAST_ERUPTION) shot._flight.velocity.y = ERUPTION;
  explode(shot, direct);
}

void Projectiles::end_without_impact(ProjectileBase& shot, ShotEnd how) {
  shot._has_ended = true;
  VehicleBase* shooter = _field.mobiles[shot._setup.shooter];
  // A lost shot leaves the shooter's last report as it was. The other ends write one without
  // backshot or drop.
  if (shooter && how != ShotEnd::LOST)
    shooter->last_shot = {.flight_time = shot._ticks * TICK, .true_elevation = shot._setup.true_elevation};
  ended(shot, how);
}
