/*
 * Plays a simple bot that picks by chance and aims by trying shots. Choosing a target, weapon and
 * item comes first; the thinking object then flies a fixed number of shots on its own copy of the
 * view and spoils the best one by an error that shrinks with level. The bot's one random stream
 * serves its decisions in the order they are asked, so another order of calls changes what it
 * does. What it saw when planning is kept to tell later whether the plan still holds.
 */
#include "ai/plain_bot.h"

#include "ballistics/fire_pattern.h"
#include "ballistics/hit_circles.h"
#include "ballistics/muzzle.h"
#include "ballistics/physics_calculator.h"
#include "ballistics/shot_limits.h"
#include "catalogue/ranks.h"

namespace {

constexpr double TOO_NEAR = 130;  // to its own side

// 108 flights over the grid and 24 around the best make 132 for a whole plan.
constexpr int ANGLES = 9, FORCES = 12, COARSE = ANGLES * FORCES, FINE = 24;
constexpr double LEAST_FORCE = 200;

struct Target {
  std::optional<int> seat;
  Vec place;
};

// Flies a grid of shots, then some around the best of them.
class Thought : public BotThinking {
 public:
  Thought(
      const BotView& view,
      Target target,
      WeaponType weapon,
      std::optional<BattleItemId> item,
      Random random,
      double error)
      : _view(view),
        _target(target),
        _kind(shot_kind(item)),
        _aim(view.own().mobile),
        _random(random),
        _error(error) {
    // The plan's weapon must be set before the first flight, as fly() reads it from there.
    _plan.target = target.seat;
    _plan.weapon = weapon;
    _plan.item = item;
    _aim.apply_weapon_angle_limits(weapon, _kind != ShotKind::WEAPON);
    _aim.set_facing(target.place.x >= view.own().place.x);
  }

  bool go_on(const Pace& pace) override {
    for (; _flights < COARSE + FINE; ++_flights) {
      // Asked before each flight. On a refusal the count stays as it is, and the next call goes on
      // with the same flight.
      if (!pace()) return false;
      if (_flights < COARSE)
        consider(part(_flights / FORCES, ANGLES), part(_flights % FORCES, FORCES));
      else
        refine(_flights - COARSE);
    }
    // Settling once matters: a further call would draw the error anew and change a finished plan.
    if (!_plan.valid) settle();
    return true;
  }
  const BotShotPlan& plan() const override { return _plan; }

 private:
  static double part(int i, int of) { return double(i) / (of - 1); }

  // Goes through the shared aim, so the facing and limits set in the constructor apply, and then
  // the tilt of the ground.
  double angle_at(double part) {
    const AngleLimits limits = _aim.limits();
    _aim.set_current_angle(limits.min + (limits.max - limits.min) * part);
    return _aim.get_real_shoot_angle(_view.own().tilt);
  }
  static double force_at(double part) { return LEAST_FORCE + (MAX_SHOOT_FORCE - LEAST_FORCE) * part; }

  // Angle and force are parts from 0 to 1; the clamp holds the fine steps inside at the edges. Of
  // equal shots the earlier one stays.
  void consider(double angle, double force) {
    angle = std::clamp(angle, 0.0, 1.0), force = std::clamp(force, 0.0, 1.0);
    const double miss = fly(angle_at(angle), force_at(force));
    if (miss >= _miss) return;
    _miss = miss, _angle = angle, _force = force;
  }
  void refine(int i) {
    // The division is whole: the reach is 0.06 for the first four flights, 0.03 for the next four,
    // then 0.02, down to 0.01.
    const double reach = 0.06 / (1 + i / 4);
    // Four flights make a cross: angle down, force down, angle up, force up. Each starts from the
    // best so far, which may have moved within the round.
    const Vec way = Vec(i % 2 ? 0 : 1, i % 2 ? 1 : 0) * (i / 2 % 2 ? reach : -reach);
    consider(_angle + way.x, _force + way.y);
  }

  // Rates a shot, less being better. The grades don't mix: a direct hit counts a hundredth of its
  // miss, a landing its distance, and a lost shot over a million. Even lost shots differ, so the
  // search still leans towards the target.
  double fly(double angle, double force) const {
    const BotView::Mobile& own = _view.own();
    const WeaponDefinition& weapon = own.mobile->weapon(_plan.weapon);
    const bool is_weapon = _kind == ShotKind::WEAPON, burrows = is_weapon && weapon.is_subterranean;
    // An item's flight takes the bare gravity and wind; a weapon's own factors belong to the
    // weapon alone.
    const Launch launch = {
        .from = start_of_shot(_view.columns, muzzle(own.place, own.tilt), own.place, angle, burrows),
        .angle = angle,
        .force = force,
        .gravity = _view.gravity * (is_weapon ? own.mobile->gravity_factor : 1),
        .wind = _view.wind * (is_weapon ? weapon.wind : 1)};
    const Vec aimed = _target.place + DIRECT_HIT_OFFSET;
    // A burrowing shot is judged by the point where its path comes nearest to the target, not by
    // where it ends.
    if (burrows) {
      std::array<Vec, 200> buffer;
      double miss = 1e9;
      for (const Vec place : PhysicsCalculator::get_subterranean_trajectory_points(
               launch, weapon.traj_style, _view.columns, buffer))
        miss = std::min<double>(miss, (place - aimed).length());
      return miss;
    }
    constexpr int STRIDE = 3;
    Flight flight(launch);
    for (int tick = 0; !ShotLimits::is_lost(flight.position, flight.velocity, tick); tick += STRIDE) {
      flight.steps(STRIDE);
      const double miss = (flight.position - aimed).length();
      if (is_weapon && miss < DIRECT_HIT_RADIUS) return miss / 100;
      // Near its own side a weapon's landing costs 600 more, so one 50 off there loses to a
      // harmless one 600 off.
      if (_view.columns.is_point_solid(flight.position))
        return miss + (is_weapon && hurts_own(flight.position) ? 600 : 0);
    }
    return 1e6 + (flight.position - aimed).length();
  }
  // The bot itself is on that side too, so a shot into the ground at its feet is also held off.
  bool hurts_own(Vec impact) const {
    return std::ranges::any_of(_view.mobiles, [&](const BotView::Mobile& it) {
      return it.team == _view.own().team && (it.place + DIRECT_HIT_OFFSET - impact).length() < TOO_NEAR;
    });
  }

  // The error comes after the search. At the highest level it is 0.2, so up to 0.6 in angle and
  // 1.2% in force; at half that level it is 0.7, so 2.1 and 4.2%.
  void settle() {
    _plan.valid = true;
    _plan.angle = angle_at(_angle) + _random.between(-3, 3) * _error;
    _plan.force = std::clamp(
        force_at(_force) * (1 + _random.between(-0.06, 0.06) * _error), MIN_SHOOT_FORCE, MAX_SHOOT_FORCE);
    _plan.think_duration = _random.between(0.8, 2.2);
  }

  const BotView _view;
  const Target _target;
  const ShotKind _kind;
  Aim _aim;
  Random _random;
  const double _error;
  BotShotPlan _plan;
  int _flights = 0;
  double _miss = 1e12, _angle = 0.5, _force = 0.5;
};

}  // namespace

PlainBot::PlainBot(const BotSeat& seat, uint64_t seed)
    : _level(seat.level), _deck(seat.deck), _random(seed) {}

int PlainBot::consume_bot_item(BattleItemId item) {
  return BattleItems::consume_item(_deck, item);
}

std::optional<BattleItemId> PlainBot::decide_instant_item_before_shot(const BotView& view) {
  const BotView::Mobile& own = view.own();
  if (has("energy_kit") && own.health < own.max_health * 0.5) return "energy_kit";
  if (has("bungee_guard") && _random.chance(0.1)) return "bungee_guard";
  if (has("wind_change") && _random.chance(0.1)) return "wind_change";
  return {};
}

BotMovePlan PlainBot::decide_tactical_movement(const BotView&, bool clean_line) {
  // Neither the view nor the target counts here; a blocked line just makes a walk three times as
  // likely.
  return {
      .should_move = _random.chance(clean_line ? 0.2 : 0.6),
      .dir = _random.chance(0.5) ? 1 : -1,
      .distance = _random.between(20, 120)};
}

std::unique_ptr<BotThinking> PlainBot::plan_bot_shot_turn_async(const BotView& view) {
  const BotView::Mobile& own = view.own();
  std::vector<const BotView::Mobile*> enemies, wounded_allies;
  for (const BotView::Mobile& it : view.mobiles) {
    if (it.team != own.team) enemies.push_back(&it);
    if (it.team == own.team && it.seat != own.seat && it.health < it.max_health * 0.7)
      wounded_allies.push_back(&it);
  }
  // Nobody is left: whoever asks gets a plan that isn't valid.
  struct Nothing : BotThinking {
    BotShotPlan none;
    bool go_on(const Pace&) override { return true; }
    const BotShotPlan& plan() const override { return none; }
  };
  // Must come before the choice below, which needs at least one enemy.
  if (enemies.empty()) return std::make_unique<Nothing>();

  const auto nearest = [&](const BotView::Mobile* it) { return (it->place - own.place).length(); };
  // The other 30% draw from the whole list, so the nearest can come up there too.
  const BotView::Mobile* enemy = _random.chance(0.7) ? *std::ranges::min_element(enemies, {}, nearest)
                                                     : enemies[size_t(_random.pick(int(enemies.size())))];
  Target target = {enemy->seat, enemy->place};
  WeaponType weapon = _random.chance(0.5) ? WeaponType::SHOT1 : WeaponType::SHOT2;
  if (view.ss_cooldown == 0 && _random.chance(0.7)) weapon = WeaponType::SS;
  std::optional<BattleItemId> item;
  if (!view.already_used_instant_item) {
    // A held pot goes before the other items as soon as an ally is below 70%, to the first such
    // ally in the view's order. He then takes the enemy's place as the target.
    if (has("dual_plus") && !wounded_allies.empty()) {
      item = BattleItemId("dual_plus");
      target = {wounded_allies[0]->seat, wounded_allies[0]->place};
    } else if (has("teleport") && _random.chance(0.08)) {
      const double x = _random.between(200, 2600);
      item = BattleItemId("teleport");
      // A teleport has a place but no seat, so nobody's moving can void it. The y is capped at
      // 900.
      target = {{}, {x, std::min(view.columns.get_surface_y_at(x), 900.0)}};
    } else if (has("dual") && weapon != WeaponType::SS && _random.chance(0.3)) {
      item = BattleItemId("dual");
    }
  }
  const double error = 1.2 - double(_level) / Ranks::MAX_LEVEL;
  _seen = {view.columns.revision, view.wind, target.place};
  // The thinking gets a stream of its own, so the bot's further draws and those of the plan don't
  // disturb each other.
  return std::make_unique<Thought>(view, target, weapon, item, Random(_random.bits()), error);
}

// The ground and the wind must be unchanged, and a target with a seat must still be there, less
// than 4 from where it was.
bool PlainBot::still_holds(const BotShotPlan& plan, const BotView& view) const {
  const BotView::Mobile* target = view.find(plan.target);
  return view.columns.revision == _seen.revision && view.wind == _seen.wind &&
         (!plan.target || (target && (target->place - _seen.target).length() < 4));
}

BotMinds make_plain_bots(const std::vector<BotSeat>& seats, int, uint64_t seed) {
  BotMinds minds;
  for (const BotSeat& seat : seats)
    minds[size_t(seat.seat)] = std::make_unique<PlainBot>(seat, seed + uint64_t(seat.seat));
  return minds;
}
