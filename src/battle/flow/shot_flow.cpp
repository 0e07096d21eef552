/*
 * Takes a shot from the command to the end of its turn. fire() freezes all that the flight depends
 * on into one Volley, launches it and charges the delay; step() then waits until nothing flies,
 * and close_shot() until the mobiles rest too, before it sends the result and ends the turn. _shot
 * ties the waiting tasks to their shot: fire() and forget_shot() both raise it, and a task that
 * finds another number after a wait gives up. Whoever ends a turn here has to forget the shot
 * first, because the rules wait while one is open.
 */
#include "battle/flow/shot_flow.h"

#include "ballistics/muzzle.h"

namespace {

constexpr int SS_RECHARGE_TURNS = 4;
constexpr int64_t OFFLINE_SEED = 88442211;
constexpr int SECOND_SEED_STEP = 9973;  // between the two shots of a Dual
constexpr Seconds SECOND_AFTER = 0.35;

constexpr int SHOT_WATCHDOG = ticks(18);
// The longest wait before a shot closes is 0.65 + 50 * 0.1 = 5.65 seconds.
constexpr Seconds CLOSES_AFTER = 0.65, LOOKS_AGAIN_AFTER = 0.1;
constexpr int LOOKS_AT_MOST = 50;

}  // namespace

ShotFlow::ShotFlow(Schedule& schedule, MatchField& field, const MatchSetup& setup, Arsenal& arsenal)
    : Living(schedule),
      _field(field),
      _seed_base(uint64_t(setup.seed_of_room_or(OFFLINE_SEED))),
      _private(uint64_t(setup.private_seed)),
      _arsenal(arsenal) {}

// A refused command changes nothing: all the checks come before the first item is taken or seed
// drawn.
bool ShotFlow::fire(const ShotCommand& command) {
  if (!may_fire(command)) return false;
  const Seat seat = command.seat;
  VehicleBase& mobile = *_field.mobile(seat);
  CombatantState& combatant = _field.combatant(seat);

  const WeaponType weapon =
      _arsenal.loaded(seat, command.peer ? command.peer->weapon : mobile.aim().weapon());
  // A peer's command brings its own item, muzzle and seed, so that the shot flies here as it did
  // there. Wind and gravity are read once and kept, so the second shot of a Dual meets the same
  // ones even if the weather has turned.
  _volley = {
      .shooter = seat,
      .mobile = mobile.mobile(),
      .weapon = weapon,
      .item = command.peer ? Arsenal::allowed(command.peer->item, weapon) : _arsenal.take_armed(seat, weapon),
      .muzzle = command.peer ? command.peer->muzzle : muzzle(mobile.place(), mobile.chassis().tilt()),
      .angle = command.angle,
      .force = std::clamp(command.force, MIN_SHOOT_FORCE, MAX_SHOOT_FORCE),
      .cannon = mobile.aim().current_angle(),
      .wind = _field.effective_wind(),
      .gravity = _field.effective_gravity(),
      .seed = command.peer ? std::max(1, command.peer->seed) : generate_next_shot_seed(seat)};

  // A peer's shot may arrive while another is still open. The new number makes that one's tasks
  // end.
  ++_shot;
  _is_open = true;
  _is_closing = false;
  _ticks_open = 0;
  _shooter = seat;
  launch(_volley);
  if (_volley.item || weapon != mobile.aim().weapon()) _arsenal.aim_with(seat, weapon);
  // Set before any waiting, since it keeps step() from closing the shot if the first projectile
  // lands within the 0.35 seconds.
  _second_is_due = _volley.item && (*_volley.item)->shots_count > 1;
  if (_second_is_due) fire_again(_shot, mobile.life());

  charge_delay(command);
  if (_volley.is_ss_special()) {
    combatant.ss_cooldown = SS_RECHARGE_TURNS;
    _fired_ss_this_turn = true;
    if (combatant.is_steered_here()) _arsenal.aim_with(seat, WeaponType::SHOT1);
  }
  _field.cannon.register_shot_for_thor(_field.weather);
  shot_fired(_volley);
  return true;
}

bool ShotFlow::may_fire(const ShotCommand& command) const {
  if (!_field.combatant(command.seat).plays) return false;
  // std::clamp() lets NaN through, so the force has to be checked before it gets there.
  if (!std::isfinite(command.angle) || !std::isfinite(command.force)) return false;
  // A peer's shot isn't held to turn, pause or life here, since all of these may differ for a
  // moment between devices.
  if (command.peer) return std::isfinite(command.peer->muzzle.x) && std::isfinite(command.peer->muzzle.y);
  return may_act(command.seat);
}

bool ShotFlow::may_act(Seat seat) const {
  return !_is_open && _field.rules.is_turn_of(seat) && !_field.rules.is_paused() && _field.lives(seat);
}

int ShotFlow::generate_next_shot_seed(Seat shooter) {
  const uint64_t salt = _private.bits() & 0x3fffffff;
  // The count of drawn seeds sets a seat's shots apart, and the private salt keeps others from
  // working out the next seed from the room's. The sum wraps in 64 bits, and the mask keeps 31 of
  // them, so the int can't be negative; 0 becomes 1.
  const uint64_t seed = _seed_base * 1103515245 + uint64_t(number_of(shooter)) * 12345 +
                        uint64_t(++_seeds_drawn) * 2654435761 + salt;
  return std::max(1, int(seed & 0x7fffffff));
}

void ShotFlow::charge_delay(const ShotCommand& command) {
  VehicleBase& mobile = *_field.mobile(command.seat);
  // A peer sends its total, which replaces ours; adding the cost as well would count the shot
  // twice.
  if (command.peer) return mobile.set_delay_authoritative(std::max(0, command.peer->total_delay));
  mobile.add_delay(
      shot_cost(command.seat, _volley.weapon, _volley.item) +
      _field.rules.get_turn_thinking_delay(command.seat));
}

// Teleport and heal pot fly instead of the weapon, and cost only their own delay.
int ShotFlow::shot_cost(Seat seat, WeaponType weapon, std::optional<BattleItemId> item) const {
  const double multiplier = _field.mobile(seat)->pilot().item_delay_multiplier;
  const int of_item = item ? BattleItems::get_effective_item_delay(*item, multiplier) : 0;
  const bool is_weapon = shot_kind(item) == ShotKind::WEAPON;
  return of_item + (is_weapon ? _field.rules.get_shot_delay(seat, weapon) : 0);
}

int ShotFlow::next_shot_cost(Seat seat) const {
  const WeaponType weapon = _arsenal.loaded(seat, _field.mobile(seat)->aim().weapon());
  if (_field.combatant(seat).is_steered_here()) return shot_cost(seat, weapon, _arsenal.armed(seat, weapon));
  // For a seat that's steered elsewhere, any weapon but SS counts as SHOT1.
  return shot_cost(seat, weapon == WeaponType::SS ? weapon : WeaponType::SHOT1, {});
}

void ShotFlow::launch(const Volley& volley) {
  _field.mobile(volley.shooter)
      ->trigger_energy_out_launch(volley.angle, volley.force / MAX_SHOOT_FORCE, volley.item.has_value());
  _field.shots.spawn_single_projectile(volley);
}

// The second shot of a Dual is like the first. It isn't fired if the mobile has died meanwhile.
Task ShotFlow::fire_again(int shot, int life) {
  co_await seconds(SECOND_AFTER);
  if (shot != _shot) co_return;
  // Cleared before the check for life, or the shot of a shooter who has died would stay open until
  // the watchdog.
  _second_is_due = false;
  const VehicleBase& mobile = *_field.mobile(_volley.shooter);
  // The life is compared too, since the mobile may have died and come back in between, and then
  // it's alive again.
  if (!mobile.is_alive() || mobile.life() != life) co_return;
  Volley second = _volley;
  // The mask wraps the sum into 31 bits: 2147483647 + 9973 becomes 9972.
  second.seed = std::max(1, int((uint64_t(_volley.seed) + SECOND_SEED_STEP) & 0x7fffffff));
  launch(second);
}

void ShotFlow::step() {
  if (!_is_open || _is_closing) return;
  if (_field.shots.in_flight() == 0 && !_second_is_due) {
    // Set first, so that later ticks neither start a second close_shot() nor count towards the
    // watchdog.
    _is_closing = true;
    close_shot(_shot);
  } else if (++_ticks_open >= SHOT_WATCHDOG) {
    ++_safety_nets;
    // The watchdog's way out: projectiles are removed and the turn ends without closing or
    // shot_resolved.
    clear_orphan_shots();
    _field.rules.end_current_turn();
  }
}

Task ShotFlow::close_shot(int shot) {
  closing(*_shooter);
  co_await seconds(CLOSES_AFTER);
  int looks = 0;
  while (shot == _shot && _field.is_anything_moving() && looks < LOOKS_AT_MOST) {
    ++looks;
    co_await seconds(LOOKS_AGAIN_AFTER);
  }
  if (shot != _shot) co_return;  // another one has begun, or a safety net has cleared it
  if (looks == LOOKS_AT_MOST) ++_safety_nets;
  // Taken while the turn still runs, so it shows cooldowns before end_turn() shortens them.
  const ShotResolution result = resolution(*_shooter);
  forget_shot();  // first, or the rules would wait for it
  shot_resolved(result);
  _field.rules.end_current_turn();
}

void ShotFlow::forget_shot() {
  // Since fire() raises it as well, the number tells shots apart but doesn't count them.
  ++_shot;
  _is_open = _is_closing = _second_is_due = false;
}

void ShotFlow::clear_orphan_shots() {
  forget_shot();
  _field.shots.clear_flying();
}

void ShotFlow::begin_turn() {
  clear_orphan_shots();
  // Marks where this turn's craters begin in the history, for resolution().
  _turn_start_crater_count = _field.island().carved_craters_history().size();
  _fired_ss_this_turn = false;
}

void ShotFlow::end_turn(Seat seat) {
  CombatantState& combatant = _field.combatant(seat);
  // An armed item that wasn't fired is lost, and the cannon aims for the weapon again.
  if (std::exchange(combatant.armed_item, {})) _arsenal.aim_with(seat, _field.mobile(seat)->aim().weapon());
  // The turn that fired the SS doesn't count: the cooldown is still 4 after it, and drops to 3 at
  // the end of the seat's next turn.
  if (!_fired_ss_this_turn && combatant.ss_cooldown > 0) --combatant.ss_cooldown;
}

ShotResolution ShotFlow::resolution(Seat of_turn) const {
  const auto& craters = _field.island().carved_craters_history();
  // The history may have become shorter than it was at the turn's start; the list is then empty
  // instead of starting past the end.
  const size_t first = std::min(_turn_start_crater_count, craters.size());
  return {
      .shooter_slot = of_turn,
      .shot_seed = _volley.seed,
      .craters = {craters.begin() + ptrdiff_t(first), craters.end()},
      .players = resolved_states(_field),
      .heal_pots = _field.shots.heal_pots(),
      .verdict = _field.rules.verdict(),
      .thor_energy = _field.cannon.thor_accumulated_energy(),
      .thor_level = _field.cannon.thor_level(),
      .team_a_score_lives = _field.rules.score_lives(Team::A),
      .team_b_score_lives = _field.rules.score_lives(Team::B)};
}
