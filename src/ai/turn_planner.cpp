/*
 * Works out one turn's shot as a chain of coroutines that share one Breath, so a long search can
 * pause between flights. plan walks a fixed ladder and ends at the first rung that yields a shot:
 * heal, forced escape, attack, easy escape, a blow at a neighbour, the nearest miss, a relief
 * shot. The search for an attack leaves its nearest miss in _closest, so it has to run before that
 * rung. An attack becomes a shot only through the safety lock in aim; a refused one turns into a
 * relief shot.
 */
#include "ai/turn_planner.h"

#include "ai/bot_movement.h"
#include "ai/distance.h"
#include "ai/item_shots.h"

namespace {

constexpr Seconds ESCAPE_THINKING = 0.72, RELIEF_THINKING = 0.75, REFUSED_THINKING = 0.78;

// The budget covers the whole turn, not each enemy: if the first enemy costs two calls of the
// solver, the second gets none.
constexpr int MOST_SEARCHES = 2;
constexpr double ALLY_BESIDE = 142, ALLY_SHIFT = 174, LEAST_SHIFT = 48, MOST_SHIFT = 102;
constexpr double VERY_CLOSE = 265;
constexpr int EXPERT_LEVEL = 15, HIGH_ARC_LEVEL = 6;
constexpr double ACCEPT_SPLASH = 0.95, ACCEPT_WITHIN = 96, ACCEPT_MISS = 42, CLEAN_WITHIN = 26;
constexpr Vec MIDDLE = {0, -25};

constexpr int SURE_LEVEL = 9;
constexpr double WORTH_DUAL = 1.05;

constexpr double RELIEF_ANGLES[] = {-78, -68, -84, -56}, BURROWING_RELIEF_ANGLES[] = {26, 18, 34, 40, 10, 2};
constexpr double RELIEF_FORCES[] = {580, 380, 680};
constexpr int RELIEF_STRIDE = 4;
constexpr double MORE_ROOM = 120;
constexpr double STRIKE_ANGLES[] = {-5, -20, -35, -50, -65, -80};

// The order has to follow the values of WeaponType: others look up a weapon at its value less one,
// and take index 0 for the plain shot.
BotAI::WeaponProfiles profiles_of(MobileId mobile) {
  using enum WeaponType;
  return {
      BotAI::get_weapon_ballistic_profile(mobile, SHOT1),
      BotAI::get_weapon_ballistic_profile(mobile, SHOT2),
      BotAI::get_weapon_ballistic_profile(mobile, SS)};
}

BotShotPlan item_plan(
    const BotItemShot& shot, BattleItemId item, std::optional<Seat> target, Seconds thinking) {
  return {
      .valid = true,
      .target = target,
      .item = item,
      .angle = shot.real_angle,
      .force = shot.force,
      .faces_right = shot.faces_right,
      .think_duration = thinking};
}

}  // namespace

// The initialisers need the order in which the header declares the members: the weapons need _bot,
// and the ranking needs the weapons and _ss_available. The knowledge is copied.
TurnPlanner::TurnPlanner(const BotView& view, const BotKnowledge& knowledge)
    : _view(view),
      _bot(view.own()),
      _knowledge(knowledge),
      _environment(view),
      _weapons(profiles_of(_bot.mobile)),
      _ss_available(view.ss_cooldown <= 0 && !view.already_used_instant_item),
      _ranked(BotAI::rank_living_enemies_for_turn(view, _weapons, _ss_available)) {}

bool TurnPlanner::may_use(BattleItemId item) const {
  return !_view.already_used_instant_item && BattleItems::holds(_knowledge.deck, item);
}

Thought<BotShotPlan> TurnPlanner::plan(Breath& breath) {
  // Without a living enemy the default plan goes back, which isn't valid. This also guards
  // _ranked[0] at the end.
  if (_ranked.empty()) co_return BotShotPlan{};
  if (may_use("dual_plus"))
    if (const auto heal = co_await BotAI::find_ally_heal_pot_shot(breath, _environment)) {
      const Vec ally = _view.find(heal->target)->place;
      const Seconds thinking = BotAI::compute_human_thinking_duration(_bot.place, ally, _view.wind, false);
      co_return item_plan(*heal, "dual_plus", heal->target, thinking);
    }
  const bool must_escape =
      may_use("teleport") && BotAI::analyze_terrain_situation(_view).calls_for_teleport();
  if (must_escape)
    if (const auto escape = co_await BotAI::find_safe_teleport_shot(breath, _environment))
      co_return item_plan(*escape, "teleport", {}, ESCAPE_THINKING);
  if (const std::optional<Attack> attack = co_await find_attack(breath))
    co_return co_await aim(breath, *attack);

  // If the bot had to escape, the same search has already failed above, so it isn't repeated.
  if (!must_escape && may_use("teleport"))
    if (const auto escape = co_await BotAI::find_safe_teleport_shot(breath, _environment))
      co_return item_plan(*escape, "teleport", {}, RELIEF_THINKING);
  if (const BotShotPlan strike = co_await strike_beside(breath); strike.valid) co_return strike;
  if (_closest) co_return co_await aim(breath, *_closest);
  co_return co_await find_guaranteed_safe_relief_shot(breath, *_ranked[0].enemy);
}

Thought<std::optional<TurnPlanner::Attack>> TurnPlanner::find_attack(Breath& breath) {
  int searches = 0;
  for (const RankedEnemyEntry& enemy : _ranked) {
    if (searches == MOST_SEARCHES) break;
    if (const auto attack = co_await find_attack_on(breath, enemy, searches)) co_return attack;
  }
  co_return std::nullopt;
}

Thought<std::optional<TurnPlanner::Attack>> TurnPlanner::find_attack_on(
    Breath& breath, const RankedEnemyEntry& entry, int& searches) {
  const std::vector<Vec> points = aim_points(entry);
  const double roll = _knowledge.weapon_rolls.between(0, 1);
  std::optional<bool> failed_below;  // the ground: another weapon that goes there would fail, too
  for (const WeaponType weapon :
       BotAI::select_weapon_priority_for_enemy(_view, entry, _knowledge.level, _ss_available, roll)) {
    const WeaponBallisticProfile& profile = _weapons[size_t(weapon) - 1];
    // An empty optional equals neither true nor false, so the first weapon passes. Once a shot
    // through the air has missed, it holds false, and the next weapon that flies there ends the
    // loop. A point without a solution doesn't count as a miss.
    if (failed_below == profile.is_subterranean) break;
    const ShotSimulator simulator(_environment, profile);
    // With a splash radius of 120 an impact up to 114 away counts; with 80 it would be 76, so the
    // floor of 96 applies.
    const double reach = std::max(ACCEPT_SPLASH * profile.splash_radius, ACCEPT_WITHIN);
    const Vec middle = entry.enemy->place + MIDDLE;
    // An accepted impact is at most this sum away from the bot. With a reach of 114 and a safe
    // radius of 158, an enemy less than 44 away is skipped, before a search is spent on it.
    if (distance(_bot.place, middle) + reach < simulator.safe_radii().self) continue;  // it would hurt both
    for (const Vec aim : points) {
      if (searches == MOST_SEARCHES) co_return std::nullopt;
      ++searches;
      const BallisticSolveParams params = solve_params(*entry.enemy, aim, profile);
      const BallisticSolution solution =
          co_await BotAI::find_optimal_ballistic_solution(breath, simulator, params);
      if (!solution.found) continue;
      // The entry points into _ranked, which therefore mustn't change while an attack or _closest
      // is in use.
      const Attack attack = {
          &entry,
          weapon,
          {solution.local_angle, solution.force, aim, params.faces_right},
          solution.sim.dist_to_target};
      const double miss = distance(solution.sim.hit_pos, middle);
      if (miss <= reach || attack.dist_to_target <= ACCEPT_MISS) co_return attack;
      // The special shot is too good to clear the way. In the air the plain one flies as far.
      const bool is_ss = weapon == WeaponType::SS;
      if (miss < _least_miss && !(is_ss && profile.is_subterranean)) {
        _closest = attack, _least_miss = miss;
        // Only the weapon changes: angle and force stay those found for the special shot, and aim
        // checks them with the plain one's profile.
        if (is_ss) _closest->weapon = WeaponType::SHOT1;
      }
      failed_below = profile.is_subterranean;
    }
  }
  co_return std::nullopt;
}

// The enemy's place, or one beside it, away from the bot's allies.
std::vector<Vec> TurnPlanner::aim_points(const RankedEnemyEntry& entry) const {
  const Vec enemy = entry.enemy->place;
  if (!entry.close_ally) return {enemy};
  // The nearer the ally, the wider the shift: at 100 it is 74, at 142 it would be 32 and is raised
  // to 48, at 60 it would be 114 and is cut to 102.
  const double shift = std::clamp(ALLY_SHIFT - entry.min_ally_dist, LEAST_SHIFT, MOST_SHIFT);
  Vec aside = {enemy.x + (enemy.x >= entry.close_ally->place.x ? shift : -shift), enemy.y};
  const double ground = _view.columns.get_surface_y_at(aside.x, enemy.y - 60);
  if (is_ground(ground)) aside.y = float(ground);
  // With an ally nearer than 142 a direct hit isn't tried at all; otherwise it comes first, and
  // the point aside can cost a second search.
  return entry.min_ally_dist < ALLY_BESIDE ? std::vector{aside} : std::vector{enemy, aside};
}

BallisticSolveParams TurnPlanner::solve_params(
    const BotView::Mobile& enemy, Vec aim, const WeaponBallisticProfile& profile) const {
  BallisticSolveParams params = {
      .target_pos = aim,
      .faces_right = aim.x >= _bot.place.x,
      .seek_force_beam = _knowledge.level >= EXPERT_LEVEL && _view.phase == WeatherPhase::FORCE};
  const auto prefer = [&](double low, double high) {
    params.preferred_min_elev = low, params.preferred_max_elev = high;
  };
  const bool must_go_high = distance(_bot.place, enemy.place) <= VERY_CLOSE ||
                            BotAI::has_high_terrain_obstacle_between(_view.columns, _bot.place, enemy.place);
  const ElevationWindow usual = BotAI::get_human_elevation_window(_knowledge.level);
  // The order of the cases decides: a burrowing weapon shoots flat at any level. At level 6 an
  // enemy 200 away asks for 66 to 84 degrees, at level 5 for 58 to 76. From level 15 the high arc
  // needs no obstacle.
  if (profile.is_subterranean)
    prefer(-42, 8);
  else if (_knowledge.level >= EXPERT_LEVEL || (must_go_high && _knowledge.level >= HIGH_ARC_LEVEL))
    prefer(66, 84);
  else if (must_go_high)
    prefer(58, 76);
  else
    prefer(usual.min_elev, usual.max_elev);
  params.force_high_angle = must_go_high && !profile.is_subterranean;
  return params;
}

// Nobody should lose before he has played: whoever still waits for his first turn gets one shot at a time.
bool TurnPlanner::wants_dual(const Attack& attack) const {
  if (attack.weapon == WeaponType::SS || attack.dist_to_target > CLEAN_WITHIN || !may_use("dual") ||
      !attack.entry->enemy->has_had_turn)
    return false;
  const auto& memory = _knowledge.memory[attack.entry->enemy->seat];
  const int shots = memory ? memory->shots_at_target : 0;
  // Level 9 is sure at once, levels 6 to 8 after one shot at this enemy, lower ones after two.
  const bool is_sure =
      _knowledge.level >= SURE_LEVEL || shots >= 2 || (shots >= 1 && _knowledge.level >= HIGH_ARC_LEVEL);
  // A second shot must have something left to do: at 200 damage the enemy needs more than 210 hit
  // points.
  return is_sure &&
         attack.entry->enemy_total_hp > WORTH_DUAL * attack.entry->damage[size_t(attack.weapon) - 1];
}

// Takes the attack by value: the copy lives in the coroutine's frame while the thought is paused.
Thought<BotShotPlan> TurnPlanner::aim(Breath& breath, Attack attack) {
  const BotView::Mobile& enemy = *attack.entry->enemy;
  const ShotSimulator simulator(_environment, _weapons[size_t(attack.weapon) - 1]);
  const BotLockedShot locked = co_await BotAI::apply_ballistic_memory_and_safety_lock(
      breath,
      simulator,
      _knowledge.level,
      attack.best,
      _knowledge.memory[enemy.seat],
      _knowledge.aiming_errors);
  if (!locked.approved) {
    BotShotPlan plan = co_await find_guaranteed_safe_relief_shot(breath, enemy);
    plan.think_duration = REFUSED_THINKING;
    plan.aimed = locked.entry;
    co_return plan;
  }
  co_return BotShotPlan{
      .valid = true,
      .target = enemy.seat,
      .weapon = attack.weapon,
      .item = wants_dual(attack) ? std::optional<BattleItemId>("dual") : std::nullopt,
      .angle = BotAI::local_to_real_shoot_angle(locked.shot.local_angle, locked.shot.faces_right, _bot.tilt),
      .force = locked.shot.force,
      .faces_right = locked.shot.faces_right,
      .think_duration = BotAI::compute_human_thinking_duration(
          _bot.place, attack.best.target, _view.wind, locked.entry.used_last_calibration),
      .aimed = locked.entry};
}

// A bot beside an enemy can't hit it without hurting itself. If neither could leave, both would fire into the
// air for ever, so it takes the harm if it survives.
Thought<BotShotPlan> TurnPlanner::strike_beside(Breath& breath) {
  const BotView::Mobile* rival = BotAI::enemy_too_near(_view, _bot.place);
  // The plain weapon's full damage has to leave something of health and shield: with 150 and 30
  // against 180 the bot doesn't strike.
  if (!rival || _bot.health + _bot.shield_hp <= _weapons[0].total_base_damage) co_return BotShotPlan{};
  const ShotSimulator simulator(_environment, _weapons[0]);
  const bool right = rival->place.x >= _bot.place.x;
  for (const double angle : STRIKE_ANGLES)
    for (const double force : RELIEF_FORCES) {
      const double local = std::clamp(angle, _weapons[0].angles.min, _weapons[0].angles.max);
      const SimulatedShot shot = BotAI::simulated(simulator, {local, force, rival->place, right});
      co_await breath;
      const ShotSimResult result = simulator.fly(shot);
      if (result.safe_allies && result.dist_to_target <= ShotSimulator::BODY_RADIUS)
        co_return BotShotPlan{
            .valid = true,
            .target = rival->seat,
            .angle = shot.real_angle,
            .force = force,
            .faces_right = right,
            .think_duration = RELIEF_THINKING};
    }
  co_return BotShotPlan{};
}

// Towards the enemy, unless there's clearly more room between the bot and its allies on the other side.
bool TurnPlanner::prefers_right(const BotView::Mobile& enemy) const {
  // A side without allies keeps 99999 and so wins over one with an ally near. With allies 300 to
  // the left and 200 to the right the gap is too small, and the enemy decides.
  double left = 99999, right = 99999;
  for (const Vec ally : _environment.allies) {
    const double away = double(ally.x) - _bot.place.x;
    (away < 0 ? left : right) = std::min(away < 0 ? left : right, std::abs(away));
  }
  if (std::abs(right - left) > MORE_ROOM) return right > left;
  return enemy.place.x >= _bot.place.x;
}

// Tries both sides, the preferred one first, with up to 24 flights through the air or 36 for a
// burrowing weapon. The plan is valid from the start, so the caller gets a shot even if no flight
// is safe.
Thought<BotShotPlan> TurnPlanner::find_guaranteed_safe_relief_shot(
    Breath& breath, const BotView::Mobile& enemy) {
  const WeaponBallisticProfile& profile = _weapons[0];
  const ShotSimulator simulator(_environment, profile);
  const std::span<const double> angles =
      profile.is_subterranean ? BURROWING_RELIEF_ANGLES : std::span<const double>(RELIEF_ANGLES);
  BotShotPlan plan = {.valid = true, .target = enemy.seat, .think_duration = RELIEF_THINKING};
  // The least bad so far: safe for the bot and far from its allies, or else far from the bot.
  std::pair<bool, double> best = {false, -1};
  const bool preferred = prefers_right(enemy);
  for (const bool right : {preferred, !preferred})
    for (const double angle : angles)
      for (const double force : RELIEF_FORCES) {
        const double local = std::clamp(angle, profile.angles.min, profile.angles.max);
        const AimedShot aimed = {local, force, enemy.place, right};
        SimulatedShot shot = BotAI::simulated(simulator, aimed);
        shot.stride = RELIEF_STRIDE;
        co_await breath;
        ShotSimResult result = simulator.fly(shot);
        // A safe flight must also stay safe with dispersion, and the ranking below uses the result
        // of that check.
        if (result.is_safe())
          result = co_await BotAI::verify_post_dispersion_safety(breath, simulator, aimed);
        // Pairs compare the flag first: safe for the bot with an ally 40 away beats unsafe with
        // the bot 500 away.
        const std::pair safety = {
            result.safe_self, result.safe_self ? result.min_ally_dist : result.min_self_dist};
        if (result.is_safe() || safety > best) {
          best = safety;
          plan.angle = shot.real_angle, plan.force = force, plan.faces_right = right;
        }
        if (result.is_safe()) co_return plan;
      }
  co_return plan;
}
