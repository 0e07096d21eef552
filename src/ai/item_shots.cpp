/*
 * Searches for throws that carry an item instead of damage: a pot to a wounded ally or a teleport
 * capsule to better ground. Candidates are flown in the simulator, and what the simulated flight
 * meets decides whether they count. The searches are coroutines that await the breath between
 * flights, so a long one can be spread out. An empty result means that no throw met the
 * conditions.
 */
#include "ai/item_shots.h"

#include "ai/bot_situation.h"

namespace {

constexpr double WOUNDED = 0.5, HEAL_WITHIN = 24;
constexpr double HEAL_MIN_ELEV = 35, HEAL_MAX_ELEV = 76;

constexpr double ESCAPE_ELEVATIONS[] = {84, 78, 71, 63, 54, 45}, ESCAPE_FORCES[] = {980, 820, 680, 540, 400};
constexpr double ESCAPE_MARGIN = 95, ESCAPE_REFERENCE_Y = 420;
constexpr double LEAST_WAY = 140, LEAST_RISE = 22, LOWEST_LANDING = 815, HIGH_ENOUGH = 580;

constexpr double DESTINATION_MARGIN = 120, DESTINATION_STEP = 95;
constexpr double NEAREST_DESTINATION = 180, FARTHEST_DESTINATION = 1850;
constexpr double HIGHEST_GROUND = 150, LOWEST_GROUND = 780;
constexpr double BESIDE_ANOTHER = 80;  // nearer to each other, two mobiles look like one
constexpr double TELEPORT_WITHIN = 82, TELEPORT_MIN_ELEV = 60, TELEPORT_MAX_ELEV = 86;

// The first enemy in the view's order stands for the whole side; without one, the arena's centre
// does.
double enemy_reference_x(const BotView& view) {
  for (const BotView::Mobile& it : view.mobiles)
    if (it.team != view.own().team) return it.place.x;
  return ARENA_CENTER_X;
}

// High ground is good, and some distance to the enemy.
double geo_score(Vec place, double enemy_x) {
  // Best about 480 from the enemy: ground at y 500 gets 153 + 200 = 353 there, and 140 less at 80
  // or 880 away from him.
  return (680 - place.y) * 0.85 + 200 - std::abs(std::abs(place.x - enemy_x) - 480) * 0.35;
}
// Both edges need ground below, so that a landing on a narrow tip or a rim is refused.
bool stands_on_ground(const ColumnTable& columns, Vec place, double half_width) {
  return columns.has_solid_ground_below(place.x - half_width, place.y - 20) &&
         columns.has_solid_ground_below(place.x + half_width, place.y - 20);
}

bool is_taken(const BotView& view, Vec place) {
  return BotAI::enemy_too_near(view, place) || std::ranges::any_of(view.mobiles, [&](const auto& it) {
           return it.seat != view.own().seat && (it.place - place).length() < BESIDE_ANOTHER;
         });
}

// The landing must be a real step out: at least 140 sideways, more than 22 higher, off the arena's
// edges and free. A bot at y 700 needs less than 678; one at 900 needs less than 815.
bool leads_out(const BotView& view, const ShotSimResult& shot) {
  const Vec bot = view.own().place, at = shot.hit_pos;
  return shot.hit_terrain && at.x >= PLAYABLE_ARENA_MIN_X + ESCAPE_MARGIN &&
         at.x <= PLAYABLE_ARENA_MAX_X - ESCAPE_MARGIN && std::abs(at.x - bot.x) >= LEAST_WAY &&
         at.y < std::min(LOWEST_LANDING, bot.y - LEAST_RISE) && !is_taken(view, at);
}

// Tries 60 throws, those towards the enemy first, and takes the first that lands above y 580. If
// none does, the best-scored landing counts.
Thought<std::optional<BotItemShot>> find_steep_pit_teleport_escape(
    Breath& breath, const ShotSimulator& simulator) {
  const BotView& view = simulator.environment().view;
  const BotView::Mobile& bot = view.own();
  const double enemy_x = enemy_reference_x(view), slope = bot.tilt * 180 / PI;
  const bool towards_enemy = enemy_x >= bot.place.x;
  const AngleLimits limits = simulator.profile().angles;
  std::optional<BotItemShot> best;
  double best_score = 0;
  for (const bool right : {towards_enemy, !towards_enemy})
    for (const double elevation : ESCAPE_ELEVATIONS)
      for (const double force : ESCAPE_FORCES) {
        // Local angles are relative to the tilted bot: with a slope of 10, an elevation of 45 is
        // -55 to the right and -35 to the left, before the limits cut it.
        const double local = std::clamp(-elevation + (right ? -slope : slope), limits.min, limits.max);
        SimulatedShot shot = {
            .real_angle = BotAI::local_to_real_shoot_angle(local, right, bot.tilt),
            .force = force,
            .target = {enemy_x, ESCAPE_REFERENCE_Y},
            .stride = 3};
        co_await breath;
        if (!leads_out(view, simulator.fly(shot))) continue;
        // The coarse flight with stride 3 is a cheap sieve. What passes is flown again tick by
        // tick, and that landing must meet the conditions too.
        shot.stride = 1;
        co_await breath;
        const ShotSimResult result = simulator.fly(shot);
        if (!leads_out(view, result) || !stands_on_ground(view.columns, result.hit_pos, 36)) continue;
        const double score = geo_score(result.hit_pos, enemy_x);
        if (best && score <= best_score) continue;
        best = {.real_angle = shot.real_angle, .force = force, .faces_right = right}, best_score = score;
        if (result.hit_pos.y < HIGH_ENOUGH) co_return best;
      }
  co_return best;
}

}  // namespace

namespace BotAI {

Thought<std::optional<BotItemShot>> find_ally_heal_pot_shot(
    Breath& breath, const BotSimEnvironment& environment) {
  const BotView& view = environment.view;
  const BotView::Mobile& bot = view.own();
  const ShotSimulator simulator(
      environment, get_weapon_ballistic_profile(bot.mobile, WeaponType::SHOT1, "dual_plus"));
  std::optional<BotItemShot> best;
  // The small surplus lets an ally with exactly half of his health pass the test for less than the
  // least so far.
  double least = WOUNDED + 0.0001;
  for (const BotView::Mobile& ally : view.mobiles) {
    const double left = ally.health / std::max(1.0, ally.max_health);
    // Anybody no worse off than the ally already found is skipped before the costly search.
    if (ally.team != bot.team || ally.seat == bot.seat || left > WOUNDED || left >= least) continue;
    const bool right = ally.place.x >= bot.place.x;
    const BallisticSolution solution = co_await find_optimal_ballistic_solution(
        breath, simulator, {ally.place, right, HEAL_MIN_ELEV, HEAL_MAX_ELEV});
    if (!solution.found || solution.sim.dist_to_target > HEAL_WITHIN) continue;
    const double angle = local_to_real_shoot_angle(solution.local_angle, right, bot.tilt);
    co_await breath;
    // A path that ends near the ally isn't enough: he must be the first it meets, or the pot would
    // go to somebody else.
    if (simulator.whom_it_meets(angle, solution.force) != ally.seat) continue;
    // The mark sinks just on success, so when the most wounded can't be hit, a less wounded one
    // still gets the pot.
    best = {ally.seat, angle, solution.force, right}, least = left;
  }
  co_return best;
}

// Samples the arena every 95, between 180 and 1850 away from the bot, and keeps the best-scored
// free place with firm ground under both sides.
std::optional<Vec> find_teleport_destination(const BotView& view) {
  const Vec bot = view.own().place;
  const double enemy_x = enemy_reference_x(view);
  std::optional<Vec> best;
  for (const bool right : {true, false})  // which is also the better one of equals
    for (double x = PLAYABLE_ARENA_MIN_X + DESTINATION_MARGIN; x <= PLAYABLE_ARENA_MAX_X - DESTINATION_MARGIN;
         x += DESTINATION_STEP) {
      const double away = std::abs(x - bot.x);
      // Each sample belongs to one of the two passes: those from the bot's own x onwards to the
      // right one, the rest to the left.
      if ((x >= bot.x) != right || away < NEAREST_DESTINATION || away > FARTHEST_DESTINATION) continue;
      const Vec place = {x, view.columns.find_safe_respawn_ground_y(x)};
      if (place.y <= HIGHEST_GROUND || place.y >= LOWEST_GROUND ||
          !stands_on_ground(view.columns, place, 45) || is_taken(view, place))
        continue;
      if (!best || geo_score(place, enemy_x) > geo_score(*best, enemy_x)) best = place;
    }
  return best;
}

Thought<std::optional<BotItemShot>> find_safe_teleport_shot(
    Breath& breath, const BotSimEnvironment& environment) {
  const BotView& view = environment.view;
  const BotView::Mobile& bot = view.own();
  const ShotSimulator simulator(
      environment, get_weapon_ballistic_profile(bot.mobile, WeaponType::SHOT1, "teleport"));
  // The steep throw is tried even if the bot isn't in a pit; a destination is looked for when it
  // finds nothing.
  if (const auto escape = co_await find_steep_pit_teleport_escape(breath, simulator)) co_return escape;
  const std::optional<Vec> destination = find_teleport_destination(view);
  if (!destination) co_return std::nullopt;
  const bool right = destination->x >= bot.place.x;
  const BallisticSolution solution = co_await find_optimal_ballistic_solution(
      breath, simulator, {*destination, right, TELEPORT_MIN_ELEV, TELEPORT_MAX_ELEV});
  // A destination is at least 180 away, but a throw may miss it by 82 and so land just 98 from the
  // bot. The last test refuses such a wasted teleport.
  if (!solution.found || solution.sim.dist_to_target > TELEPORT_WITHIN ||
      std::abs(solution.sim.hit_pos.x - bot.place.x) < LEAST_WAY)
    co_return std::nullopt;
  co_return BotItemShot{
      .real_angle = local_to_real_shoot_angle(solution.local_angle, right, bot.tilt),
      .force = solution.force,
      .faces_right = right};
}

}  // namespace BotAI
