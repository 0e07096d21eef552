/*
 * Runs one mobile through a battle by joining its hull, aim and chassis, and tells listeners by
 * signals what happened. In a tick, move_vehicle may drive it first; step then does only what is
 * left: falling, the drop from the sky, or aligning to the ground. State changes come before the
 * signals that report them, so a listener reads the new values. Methods for another phone's word
 * overwrite state directly and never raise `died`.
 */
#include "vehicles/rules/vehicle_base.h"

#include "ballistics/ground_queries.h"
#include "vehicles/rules/battle_log.h"

namespace {

constexpr double LEAST_DRIVE = 0.01;  // of a full one
// By the second, not by the distance: full drive costs 20 fuel and 30 delay in a second, half
// drive 10 and 15.
constexpr double FUEL_A_TICK = 20.0 / PHYSICS_FIXED_HZ, DELAY_A_TICK = 30.0 / PHYSICS_FIXED_HZ;
constexpr double LEAST_WAY = 0.15;  // a shorter one costs nothing

// A landing at y 500 starts from 340. One at 150 starts from 60 instead of -10, so it falls a
// shorter way in the same time.
constexpr double DROP_HEIGHT = 160, HIGHEST_DROP_Y = 60;
constexpr int DROP_TICKS = ticks(0.42);

// While a player drives, his phone tells the others his place some twenty times a second. In between, his
// mobile mustn't slide back there.
constexpr int HELD_WHERE_TOLD = ticks(0.15);

constexpr double STEEPEST_TILT = GroundQueries::MAX_CHASSIS_SLOPE_DEG * PI / 180;

// A mobile that fell into the abyss lies out of sight. Its pilot's soul rises from so near to the island.
constexpr double SEEN_BESIDE_ISLAND = 24;

constexpr double ABOVE_GROUND = 25, DEEP_UNDER_GROUND = 16;

// Over a gap, a capsule finds ground this near.
std::optional<Vec> ground_beside(const ColumnTable& columns, double x) {
  // Nearest first, and left before right. The x that comes back can differ from the one asked for,
  // which teleport_to checks.
  for (const double aside : {0, -12, 12, -24, 24, -40, 40, -64, 64}) {
    const double there = std::clamp(x + aside, PLAYABLE_ARENA_MIN_X, PLAYABLE_ARENA_MAX_X);
    const double top = GroundQueries::get_actual_terrain_height_at(columns, there);
    if (top > 40 && is_ground(top)) return Vec(there, top);
  }
  return {};
}

}  // namespace

// The hull reads _pilot, so _pilot must stay declared before _hull in the class: members are built
// in that order, whatever this list says.
VehicleBase::VehicleBase(const Setup& setup)
    : _seat(setup.seat),
      _team(setup.team),
      _mobile(setup.mobile),
      _pilot(setup.pilot),
      _hull(setup.mobile, _pilot),
      _aim(setup.mobile),
      _chassis(setup.place),
      _fuel(setup.mobile->fuel) {
  _aim.set_facing(_team == Team::A);
  BattleLog::tell_pilot(*this, setup.pilot);
}

void VehicleBase::set_fuel(double fuel) {
  _fuel = fuel;
  fuel_changed(_fuel, _mobile->fuel);
}

// Needed wherever the same object comes to life again: a revival, a tag swap, or health told from
// outside after it had none. It also lets the soul rise once more.
void VehicleBase::begin_life() {
  ++_life;
  _soul_ascended = false;
}

// Its tick.

bool VehicleBase::has_left_the_world() const {
  return _is_defeated_wreck && place().y > ABYSS_Y;
}

bool VehicleBase::at_rest(const Island& island) const {
  // A wreck below ABYSS_Y counts as resting even if its chassis still falls, so step leaves it
  // alone.
  return !is_dropping() && (_chassis.at_rest(island) || has_left_the_world());
}

void VehicleBase::step(const Island& island, double gravity) {
  if (_ticks_held > 0) {
    --_ticks_held;
    return;
  }
  // Read and cleared at once, so it counts for one step. If move_vehicle has already moved the
  // chassis, moving it here too would apply gravity twice in a tick.
  const bool was_moved = std::exchange(_was_moved, false);
  if (at_rest(island)) return;
  if (is_dropping()) return drop(island);
  if (!was_moved) _chassis.move(island, 0, gravity);
  _chassis.align_to_terrain(island, _aim.faces_right());
}

void VehicleBase::drop(const Island& island) {
  // The last tick goes through set_down, so it ends exactly on the landing and takes the slope
  // there.
  if (--_drop_ticks_left == 0) return set_down(_landing, island);
  const double from = std::max(HIGHEST_DROP_Y, _landing.y - DROP_HEIGHT);
  const double part = quad_out(1 - double(_drop_ticks_left) / DROP_TICKS);
  _chassis.put({_landing.x, from + (_landing.y - from) * part}, _chassis.tilt());
}

Chassis::Moved VehicleBase::move_vehicle(const Island& island, double dir_x, double gravity) {
  if (is_dropping()) return {};
  _was_moved = true;
  const bool wanted = std::abs(dir_x) > LEAST_DRIVE;
  if (wanted) _aim.set_facing(dir_x > 0);
  // Without fuel it still turns and still falls; only the drive becomes 0.
  const Chassis::Moved moved = _chassis.move(island, wanted && _fuel > 0 ? dir_x : 0, gravity);
  if (moved.driven < LEAST_WAY) return moved;

  const double left = _fuel - std::abs(dir_x) * FUEL_A_TICK;
  set_fuel(left < 1e-6 ? 0 : left);  // thirds don't add up to a whole
  _movement_delay += std::abs(dir_x) * DELAY_A_TICK;
  // Only whole points are added and the fraction waits: 0.75 and another 0.5 make 1.25, so 1 is
  // added and 0.25 stays.
  if (const int whole = int(_movement_delay); whole > 0) {
    _movement_delay -= whole;
    add_delay(whole);
  }
  return moved;
}

// Its turn.

void VehicleBase::reset_turn_fuel() {
  set_fuel(_mobile->fuel);
  // The unfinished fraction of a point is dropped here, but _delay itself stays.
  _movement_delay = 0;
  _tag_swapped_this_turn = false;
}

void VehicleBase::regenerate_turn_passives() {
  if (_hull.is_bungee_guarded())
    BattleLog::tell("VehicleBase [{}]: Bungee Guard expirou para o novo turno.", _mobile->name);
  _hull.set_bungee_guard(false);
  // A copy, because regenerate changes the hull in place and the log is given the state before it.
  const Hull before = _hull;
  const Hull::Regained gain = _hull.regenerate();
  BattleLog::tell_regained(*this, gain, before);
  if (gain.shield > 0) tell_shield();
  if (gain.health > 0) tell_health();
  if (gain.shield > 0 || gain.health > 0) regained(gain);
}

void VehicleBase::add_delay(int points) {
  _delay += points;
  delay_added(points);
}

// Its cannon.

void VehicleBase::choose_weapon(WeaponType weapon, bool force_aerial) {
  // Compared before the aim changes. The choice is passed on even for the same weapon, since
  // force_aerial may differ.
  const bool is_another = weapon != _aim.weapon();
  _aim.choose_weapon(weapon, force_aerial);
  if (is_another) weapon_changed(weapon);
}

void VehicleBase::set_charging_power(bool on, double ratio) {
  charging(on ? std::optional(std::clamp(ratio, 0.0, 1.0)) : std::nullopt);
}

void VehicleBase::trigger_energy_out_launch(double shoot_angle, double force_ratio, bool with_item) {
  set_charging_power(false);
  launched(shoot_angle, force_ratio, with_item);
}

// Damage and healing.

void VehicleBase::take_damage(double amount, DamageType type, std::optional<Seat> by) {
  // Also what keeps `died` to once a life: after a fatal hit, further ones end here.
  if (!is_alive()) return;
  Hit result = _hull.take_damage(amount, type);
  result.by = by;
  BattleLog::tell_hit(*this, amount, result);
  if (result.met_shield) tell_shield();
  if (result.health_lost > 0) tell_health();
  hit(result);
  // The shock checks for life itself, so an ELECTRIC hit that kills gives none.
  if (type == DamageType::ELECTRIC) trigger_electric_shock();
  if (!_hull.is_alive()) died(*this);
}

void VehicleBase::heal_hp(double amount) {
  // Written this way round so that NaN is turned away too.
  if (!is_alive() || !(amount > 0)) return;
  const double before = _hull.health();
  _hull.heal(amount);
  BattleLog::tell_healing(*this, amount, before);
  tell_health();
  healed(amount);
}

void VehicleBase::activate_bungee_guard() {
  if (!is_alive()) return;
  _hull.set_bungee_guard(true);
  guarded();
  BattleLog::tell(
      "VehicleBase [{}]: Bungee Guard ATIVADO! (Dano reduzido em 50% no próximo turno)", _mobile->name);
}

void VehicleBase::trigger_electric_shock(Seconds duration) {
  if (is_alive()) shocked(duration);
}

// Other places.

void VehicleBase::teleport_to(Vec target, const Island& island) {
  const ColumnTable& columns = island.columns();
  const double x = std::clamp<double>(target.x, PLAYABLE_ARENA_MIN_X, PLAYABLE_ARENA_MAX_X);
  Vec landing = {x, target.y};
  if (const std::optional<Vec> ground = ground_beside(columns, x)) {
    const bool in_rock = columns.is_point_solid(landing) || columns.is_point_solid(landing + Vec(0, -8));
    // A free target in the air is kept, and it falls from there. It's moved to 25 above the ground
    // found if that lies at another x, if the target is in rock, or if it's more than 16 below the
    // surface: with ground at 300, a target at 320 becomes 275.
    if (ground->x != target.x || in_rock || target.y > ground->y + DEEP_UNDER_GROUND)
      landing = *ground + Vec(0, -ABOVE_GROUND);
  }
  set_down(landing, island);
  BattleLog::tell("VehicleBase [{}]: Teleportado para ({:.1f}, {:.1f})", _mobile->name, place().x, place().y);
  teleported(place());
}

void VehicleBase::push(double by, const Island& island) {
  if (is_alive() && !is_dropping()) _chassis.push(island, by);
}

int VehicleBase::recalculate_slope_and_true_angle_from_terrain(const Island& island) {
  if (!is_dropping()) _chassis.recalculate_slope(island, _aim.faces_right());
  return get_true_elevation_angle();
}

void VehicleBase::set_down(Vec place, const Island& island) {
  // Ends a drop or a hold that is still running. Otherwise step would pull it back to the old
  // landing, or freeze it here.
  _drop_ticks_left = _ticks_held = 0;
  _chassis.put(place);
  _chassis.recalculate_slope(island, _aim.faces_right());
}

void VehicleBase::drop_from_sky(Vec landing) {
  _landing = landing;
  _drop_ticks_left = DROP_TICKS;
  _ticks_held = 0;
  _chassis.put({landing.x, std::max(HIGHEST_DROP_Y, landing.y - DROP_HEIGHT)});
}

// Deaths and lives.

bool VehicleBase::trigger_death_soul_ascension(bool out_of_abyss) {
  if (std::exchange(_soul_ascended, true)) return false;
  Vec from = place();
  // Brought to within 24 of the island's sides, and at least 24 above its bottom.
  if (out_of_abyss)
    from = {
        std::clamp<double>(
            from.x, ISLAND_SOLID_LEFT_X - SEEN_BESIDE_ISLAND, ISLAND_SOLID_RIGHT_X + SEEN_BESIDE_ISLAND),
        std::min<double>(from.y, MAP_ISLAND_BOTTOM_Y - SEEN_BESIDE_ISLAND)};
  soul_ascended(from, out_of_abyss);
  return true;
}

void VehicleBase::enter_defeated_wreck_state() {
  // The flag is set and tested in one go, so a second call neither drains nor signals again.
  if (std::exchange(_is_defeated_wreck, true)) return;
  _hull.drain();
  _fuel = 0;
  set_charging_power(false);
  wrecked();
}

void VehicleBase::revive_for_score_respawn() {
  _is_defeated_wreck = false;
  begin_life();
  _hull.refill();
  _fuel = _mobile->fuel;
  _chassis.put(place(), _chassis.tilt());
  tell_health();
  tell_shield();
}

void VehicleBase::set_tag_partner(std::optional<TagPartner> partner) {
  // An unusable ratio keeps the one known so far, or counts as full health if there was no
  // partner.
  if (partner && !std::isfinite(partner->health_ratio))
    partner->health_ratio = _partner ? _partner->health_ratio : 1;
  _partner = partner;
}

bool VehicleBase::perform_tag_swap(bool preserve_current_alive) {
  if (!_partner || !_partner->is_alive) return false;
  // A copy, because _partner is overwritten with the outgoing mobile before the incoming one is
  // used. That in turn must happen before change_to, while the hull still holds the outgoing
  // health.
  const TagPartner incoming = *_partner;
  const bool stays_alive = preserve_current_alive && _hull.is_alive();
  // Fuel carries over as a share: 50 of 200 becomes 30 of 120.
  const double fuel_ratio = std::clamp(_fuel / _mobile->fuel, 0.0, 1.0);
  _partner = {
      .mobile = _mobile,
      .health_ratio = stays_alive ? _hull.health() / _hull.max_health() : 0,
      .is_alive = stays_alive};
  _mobile = incoming.mobile;
  _tag_swapped_this_turn = true;
  begin_life();
  // At least a hundredth, so a partner marked alive with a ratio of 0 still comes in with health.
  _hull.change_to(_mobile, std::clamp(incoming.health_ratio, 0.01, 1.0));
  _fuel = _mobile->fuel * fuel_ratio;
  _aim.change_to(_mobile);
  tell_health();
  tell_shield();
  fuel_changed(_fuel, _mobile->fuel);
  tag_mobile_swapped(_mobile, _partner->mobile);
  return true;
}

// What another player's phone says.

void VehicleBase::set_health_authoritative(double health, double max_health, double shield_hp) {
  const bool was_alive = _hull.is_alive();
  _hull.set_authoritative(health, max_health, shield_hp);
  if (!was_alive && _hull.is_alive()) begin_life();
  // The default of -1 and NaN both fail this test, so an untold shield isn't announced.
  if (shield_hp >= 0) tell_shield();
  tell_health();
}

// From farther up it would fall for minutes, and the match would wait for that.
static Vec in_reach(Vec place) {
  return {
      std::clamp<double>(place.x, MAP_ISLAND_MIN_X, MAP_ISLAND_MAX_X),
      std::clamp<double>(place.y, -ABYSS_Y, 2 * ABYSS_Y)};
}

void VehicleBase::set_place_authoritative(Vec place, double tilt, bool faces_right) {
  _aim.set_facing(faces_right);
  // The facing is taken even when the place is unusable; everything else is then left as it was.
  if (!std::isfinite(place.x) || !std::isfinite(place.y)) return;
  _drop_ticks_left = 0;
  // Each message starts the hold anew. At twenty a second they come 0.05 s apart, so 0.15 s
  // bridges a few late ones.
  _ticks_held = HELD_WHERE_TOLD;
  _chassis.put(
      in_reach(place),
      std::isfinite(tilt) ? std::clamp(tilt, -STEEPEST_TILT, STEEPEST_TILT) : _chassis.tilt());
}

void VehicleBase::rest_at(Vec place, double tilt, bool faces_right, const Island& island) {
  _aim.set_facing(faces_right);
  // No hold here, unlike set_place_authoritative, so step goes on with it in the next tick.
  _drop_ticks_left = _ticks_held = 0;
  _chassis.rest_at(in_reach(place), tilt, island);
}

void VehicleBase::go_on_from(Vec place, double tilt, bool faces_right) {
  _aim.set_facing(faces_right);
  _drop_ticks_left = _ticks_held = 0;
  _chassis.put(in_reach(place), tilt);
}

void VehicleBase::set_fuel_authoritative(double fuel) {
  if (!std::isfinite(fuel)) return;
  set_fuel(std::clamp(fuel, 0.0, _mobile->fuel));
}
