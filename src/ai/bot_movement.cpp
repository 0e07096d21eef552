#include "ai/bot_movement.h"

#include "ai/bot_situation.h"

namespace {

constexpr double LEAST_FUEL = 12;
constexpr double EDGE = 100;  // of the arena, where it turns back
constexpr double MICRO_STEP_CHANCE = 0.15, MICRO_STEP = 24, LEAST_MICRO_STEP = 14;
constexpr double REPOSITION = 82, LEAST_REPOSITION = 26;

constexpr double CROWDED = 200;  // so near an enemy, no shot at him is safe for the bot

constexpr double STEP = 14, WALK_MARGIN = 55, LOOKS_AHEAD = 24, LOOKS_UP = 36;
constexpr double HIGHEST_STEP = 34, DEEPEST_STEP = 48;
constexpr double NO_GROUND_FROM = 1400;

// Which way leads out of an enemy's reach; 0 if nobody is too near.
int way_out_of_crowd(const BotView& view) {
  const BotView::Mobile& bot = view.own();
  for (const BotView::Mobile& it : view.mobiles)
    if (it.team != bot.team && (it.place - bot.place).length() < CROWDED)
      return bot.place.x >= it.place.x ? 1 : -1;
  return 0;
}

}  // namespace

namespace BotAI {

BotMovePlan decide_tactical_movement(const BotView& view, bool clean_line, Random& random) {
  if (view.fuel <= LEAST_FUEL) return {};
  const double x = view.own().place.x;
  const bool near_left = x<PLAYABLE_ARENA_MIN_X + EDGE, near_right = x> PLAYABLE_ARENA_MAX_X - EDGE;
  const BotView::Mobile* target = view.target ? view.find(*view.target) : nullptr;
  const BotTerrainSituation situation = analyze_terrain_situation(view);

  const int way_out = way_out_of_crowd(view);

  if (!way_out && clean_line && !situation.bungee_danger && !situation.trapped_in_deep_pit && !near_left &&
      !near_right) {
    if (random.between(0, 1) > MICRO_STEP_CHANCE) return {};
    const int dir = target && target->place.x >= x ? 1 : -1;
    const double distance = compute_safe_walkable_distance(view, dir, MICRO_STEP);
    return {distance >= LEAST_MICRO_STEP, dir, distance};
  }
  const int towards_target = !target || target->place.x >= x ? 1 : -1;
  const int preferred = near_left ? 1 : near_right ? -1 : way_out ? way_out : towards_target;
  for (const int dir : {preferred, -preferred})
    if (const double distance = compute_safe_walkable_distance(view, dir, REPOSITION);
        distance >= LEAST_REPOSITION)
      return {true, dir, distance};
  return {};
}

double compute_safe_walkable_distance(const BotView& view, int dir, double wanted) {
  const ColumnTable& columns = view.columns;
  const Vec start = view.own().place;
  double walked = 0, y = start.y;
  for (; walked + STEP <= wanted + 0.1; walked += STEP) {
    const double x = start.x + dir * (walked + STEP);
    if (x < PLAYABLE_ARENA_MIN_X + WALK_MARGIN || x > PLAYABLE_ARENA_MAX_X - WALK_MARGIN) break;
    if (!columns.has_solid_ground_below(x, y - LOOKS_UP) ||
        !columns.has_solid_ground_below(x + dir * LOOKS_AHEAD, y - LOOKS_UP))
      break;
    const double next = columns.get_surface_y_at(x, y - 42);
    if (next >= 1450 || next <= 50 || y - next > HIGHEST_STEP || next - y > DEEPEST_STEP) break;
    y = next;
  }
  return walked;
}

bool has_high_terrain_obstacle_between(const ColumnTable& columns, Vec bot, Vec target) {
  const double away = std::abs(double(target.x) - bot.x);
  if (away < 48) return false;
  const int dir = target.x >= bot.x ? 1 : -1;
  const double reference = std::min(bot.y, target.y) - 180;
  const auto ground = [&](double part) {
    return columns.get_surface_y_at(bot.x + dir * away * part, reference);
  };
  const auto is_over_line = [&](double ground, double part, double by) {
    const double line = mix(bot.y - 36, target.y - 24, part);
    return ground < NO_GROUND_FROM && ground < line - by;
  };
  const double near_part = std::min(68 / away, 0.35), near = ground(near_part);
  return (near < NO_GROUND_FROM && bot.y - near >= 38) || is_over_line(near, near_part, 16) ||
         is_over_line(ground(0.3), 0.3, 20) || is_over_line(ground(0.58), 0.58, 20);
}

Seconds compute_human_thinking_duration(Vec bot, Vec target, Vec wind, bool used_last_calibration) {
  const double distance = std::min(1.0, (target - bot).length() / 1400.0);
  const double complexity = 0.55 * distance + 0.45 * std::min(1.0, wind.length() / 85.0);
  return 0.65 + 0.58 * complexity * (used_last_calibration ? 0.65 : 1);
}

}  // namespace BotAI
