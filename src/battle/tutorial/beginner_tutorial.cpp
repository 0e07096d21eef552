#include "battle/tutorial/beginner_tutorial.h"

#include "battle/tutorial/ideal_force.h"

namespace {

constexpr double DRIVEN = 12, TURNED = 1.8;  // px, degrees
constexpr int RAISED = 2;                    // degrees, as the player reads them

constexpr double FIRST_AIM = 42, AERIAL_AIM = 55, LOWEST_GOOD_AIM = 38, HIGHEST_GOOD_AIM = 68,
                 BURROWING_AIM = -35;
constexpr double HIGHEST_AIM = 75;  // from which some force still hits
constexpr double SUGGESTED_BELOW_IDEAL = 0.14, LEAST_SUGGESTED = 0.18, MOST_SUGGESTED = 0.78;

constexpr int WIND_STRENGTH = 3;  // to the right, after the first shot in still air
constexpr int TARGETS_FIRST_DELAY = 250;
constexpr int TARGET_BEHIND = 420;  // so that the player has several turns in a row
constexpr int THOR_LEVEL = 5;

constexpr Seconds PASSES_AFTER = 0.25;
constexpr int PASSING_DELAY = 320;

// Until that step, the seat's health is restored when it has fallen to `lowest`: to half of all, or to
// `restored` if that's more.
struct Guard {
  Seat seat;
  BeginnerTutorial::Step until;
  double lowest, restored;
};
constexpr Guard GUARDS[] = {
    {BeginnerTutorial::PLAYER, BeginnerTutorial::WEATHER, 0, 350},
    {BeginnerTutorial::TARGET, BeginnerTutorial::ITEM, 240, 460}};

}  // namespace

BeginnerTutorial::BeginnerTutorial(Match& match)
    : Living(match.time()), _match(match), _start_x(match.mobiles[PLAYER]->place().x) {
  field().mobile(PLAYER)->set_current_angle(-FIRST_AIM);
  field().mobile(TARGET)->set_delay_authoritative(TARGETS_FIRST_DELAY);
  SeatSet people;
  people.add(PLAYER);
  match.decide_for(people);
  // Restored at once, before the match notices a death.
  for (const Guard& guard : GUARDS)
    listen(match.mobiles[guard.seat]->health_changed, [this, guard](double health, double most) {
      if (health <= guard.lowest && _step < guard.until)
        field().mobile(guard.seat)->set_health_authoritative(std::max(guard.restored, most / 2));
    });

  listen(match.rules.turn_started, [this](Seat seat) { begin_turn(seat); });
  listen(match.flow.shot_fired, [this](const Volley& shot) {
    _has_fired = true;
    if (shot.item == BattleItemId("dual")) _was_dual_armed = true;
    _awaits_shot = _step == SHOOT || (_step == ITEM && _was_dual_armed);
  });
  listen(match.flow.shot_resolved, [this](const ShotResolution&) { end_shot(); });
  follow();
}

// Watching the player

Task BeginnerTutorial::follow() {
  for (;;) {
    look();
    co_await next_frame();
  }
}

void BeginnerTutorial::look() {
  if (_step >= WEATHER) return;
  if (_match.is_over()) return advance_to_step(WEATHER);
  if (_step == MOVE && std::abs(own().place().x - _start_x) >= DRIVEN) return advance_to_step(ANGLE);
  if (_step == ANGLE) return look_at_aim();
  if (_step == WEAPON && own().aim().weapon() == WeaponType::SHOT2) return advance_to_step(ITEM);
  if (_step == SHOOT || _step == ITEM) lower_hopeless_aim();
  if (_step == ITEM && _match.combatants[PLAYER].armed_item == BattleItemId("dual")) _was_dual_armed = true;
}

// The slope turns the cannon, too, so the mobile must have stopped before its aim is compared.
void BeginnerTutorial::look_at_aim() {
  const AimSeen now = {own().aim().current_angle(), own().get_true_elevation_angle()};
  if (!_first_aim) {
    if (own().at_rest(_match.terrain.island())) _first_aim = now;
    return;
  }
  const bool has_aimed = std::abs(now.angle - _first_aim->angle) >= TURNED ||
                         std::abs(now.elevation - _first_aim->elevation) >= RAISED;
  if (has_aimed) advance_to_step(SHOOT);
}

void BeginnerTutorial::end_shot() {
  if (std::exchange(_awaits_shot, false)) return advance_to_step(Step(_step + 1));
  if (_step == ITEM) ensure_dual_slot_ready();
}

// Turns

void BeginnerTutorial::begin_turn(Seat seat) {
  if (seat == TARGET)
    pass_turn();
  else if (_step == WEAPON)
    keep_target_behind();
}

Task BeginnerTutorial::pass_turn() {
  const int turn = _match.rules.turn_transition_seq();
  co_await seconds(PASSES_AFTER);
  if (_step >= WEATHER || turn != _match.rules.turn_transition_seq()) co_return;
  field().mobile(TARGET)->add_delay(PASSING_DELAY);
  field().rules.end_current_turn();
}

// The player has the next turn again.
void BeginnerTutorial::keep_target_behind() {
  field().mobile(TARGET)->set_delay_authoritative(std::max(target().delay(), own().delay() + TARGET_BEHIND));
}

// Steps

void BeginnerTutorial::advance_to_step(Step next) {
  _step = next;
  _awaits_shot = _was_dual_armed = false;
  if (next == SHOOT) prepare_shot();
  if (next == WEAPON) prepare_weapon();
  if (next == ITEM) prepare_item();
  if (next == WEATHER) prepare_weather();
  step_changed(next);
}

void BeginnerTutorial::show_completion_card() {
  if (_step == WEATHER) advance_to_step(COMPLETED);
}

void BeginnerTutorial::prepare_shot() {
  if (own().aim().is_subterranean()) _match.choose_weapon(PLAYER, WeaponType::SHOT1);
  take_aim();
  if (!_has_fired)
    force_suggested(std::clamp(ideal_force() - SUGGESTED_BELOW_IDEAL, LEAST_SUGGESTED, MOST_SUGGESTED));
}

void BeginnerTutorial::prepare_weapon() {
  Wind& wind = field().rules.wind();
  wind.set_wind_authoritative({wind.max_wind() * WIND_STRENGTH / Wind::STEPS, 0});
  if (own().aim().weapon() == WeaponType::SHOT2) _match.choose_weapon(PLAYER, WeaponType::SHOT1);
  keep_target_behind();
}

void BeginnerTutorial::prepare_item() {
  take_aim();
  ensure_dual_slot_ready();
}

// No more turns are played: the match is paused for good.
void BeginnerTutorial::prepare_weather() {
  _match.wait_for(PLAYER, true);
  field().cannon.set_authoritative(0, THOR_LEVEL);
}

// Turns the mobile to the target. The player's own aim stays if some force hits from it.
void BeginnerTutorial::take_aim() {
  VehicleBase& mobile = *field().mobile(PLAYER);
  const bool to_right = target().place().x >= mobile.place().x;
  mobile.set_facing(to_right);
  const int elevation = mobile.get_true_elevation_angle();
  const bool burrows = mobile.aim().is_subterranean();
  if (!burrows && elevation >= LOWEST_GOOD_AIM && elevation <= HIGHEST_GOOD_AIM) return;
  aim_at(burrows ? BURROWING_AIM : AERIAL_AIM);
}

// From a steeper one no force hits, and the ruler would show no golden zone.
void BeginnerTutorial::lower_hopeless_aim() {
  if (!own().aim().is_subterranean() && own().get_true_elevation_angle() > HIGHEST_AIM) aim_at(HIGHEST_AIM);
}

void BeginnerTutorial::aim_at(double elevation) {
  const double angle = own().aim().faces_right() ? -elevation : elevation - 180;
  field().mobile(PLAYER)->set_current_angle(own().aim().to_local(angle, own().chassis().tilt()));
}

void BeginnerTutorial::ensure_dual_slot_ready() {
  field().combatant(PLAYER).deck[0] = BattleItemId("dual");
}

double BeginnerTutorial::ideal_force() {
  const AimedShot shot = {
      own().aim().weapon(),
      own().get_real_shoot_angle(),
      own().place(),
      target().place(),
      _match.field.effective_wind(),
      _match.terrain.columns().revision};
  if (_searched != shot) {
    _searched = shot;
    _ideal_force = find_ideal_force(_match.bots.view(PLAYER), shot.weapon, shot.angle, shot.to);
  }
  return _ideal_force;
}
