/*
 * Decides whether a bot walks before it shoots, and judges the ground between it and its target.
 * Where nothing troubles it, it mostly stays; otherwise find_safe_walk() says how far it gets to
 * either side, and trouble() compares the end with the start. Random numbers are drawn for the
 * small step alone. y grows downwards, so higher ground has the smaller y.
 */
#include "ai/bot_movement.h"

#include "ai/bot_situation.h"

namespace {

constexpr double EDGE = 100;  // of the arena, where it turns back
constexpr double MICRO_STEP_CHANCE = 0.15, MICRO_STEP = 24, LEAST_MICRO_STEP = 14;
constexpr double REPOSITION = 82, LEAST_REPOSITION = 26;

constexpr double STEP = 14, WALK_MARGIN = 55, LOOKS_AHEAD = 24, LOOKS_UP = 36;
constexpr double HIGHEST_STEP = 34, DEEPEST_STEP = 48;
constexpr double SURFACE_ABOVE = 42;
constexpr double HALF_WIDTH = 12, STEEPEST_REST = 0.55;  // the latter as a rise for each step

constexpr double PIT = 72, LEAST_RELIEF = 0.1;
constexpr double LINE_PROBES[] = {36, 72, 106, 140};

// It stands on a ledge, but slides back down a slope that is steep on both sides.
bool holds_a_mobile(const ColumnTable& columns, Vec place) {
  return std::ranges::any_of(std::array{-HALF_WIDTH, HALF_WIDTH}, [&](double beside) {
    const double ground = columns.get_surface_y_at(place.x + beside, place.y - SURFACE_ABOVE);
    // One side within 12 * 0.55 = 6.6 pixels of its feet is enough.
    return std::abs(ground - place.y) <= HALF_WIDTH * STEEPEST_REST;
  });
}

struct Walk {
  double distance = 0;
  Vec end;
};
Walk find_safe_walk(const BotView& view, int dir, double wanted) {
  const ColumnTable& columns = view.columns;
  const Vec start = view.own().place;
  Walk walk = {0, start};
  Vec place = start;
  // Goes in steps of 14 pixels: a wish for 82 ends at 70 at most, and one for 24 at 14, which just
  // meets LEAST_MICRO_STEP.
  for (double walked = STEP; walked <= wanted + 0.1; walked += STEP) {
    const double x = start.x + dir * walked;
    if (x < PLAYABLE_ARENA_MIN_X + WALK_MARGIN || x > PLAYABLE_ARENA_MAX_X - WALK_MARGIN) break;
    // Looks ahead as well, so that it doesn't stop at the brink of a hole.
    if (!columns.has_solid_ground_below(x, place.y - LOOKS_UP) ||
        !columns.has_solid_ground_below(x + dir * LOOKS_AHEAD, place.y - LOOKS_UP))
      break;
    const double y = columns.get_surface_y_at(x, place.y - SURFACE_ABOVE);
    if (!is_ground(y) || y <= 50 || place.y - y > HIGHEST_STEP || y - place.y > DEEPEST_STEP) break;
    // Moves on even where it couldn't rest, so a short steep piece can be crossed. The walk itself
    // ends at the last place that holds it.
    place = {x, y};
    if (holds_a_mobile(columns, place)) walk = {walked, place};
  }
  return walk;
}

// How many reasons there are to leave a place; parts of one, too. A walk must make it less, or the bot would
// go to and fro.
double trouble(const BotView& view, Vec place) {
  const BotTerrainSituation situation = BotAI::analyze_terrain_situation(view.columns, place);
  const double from_edge = std::min(place.x - PLAYABLE_ARENA_MIN_X, PLAYABLE_ARENA_MAX_X - place.x);
  double trouble = situation.pit_depth / PIT + situation.bungee_danger + situation.thin_floor +
                   std::max(0.0, 1 - from_edge / EDGE);
  if (const BotView::Mobile* enemy = BotAI::enemy_too_near(view, place))
    trouble += 1 + std::max(0.0, 1 - (enemy->place - place).length() / BotAI::TOO_NEAR);
  const BotView::Mobile* target = view.find(view.target);
  return trouble + (target && !BotAI::has_clean_line(view.columns, place, target->place));
}

}  // namespace

namespace BotAI {

BotMovePlan decide_tactical_movement(const BotView& view, bool clean_line, Random& random) {
  if (view.fuel <= LEAST_FUEL) return {};
  const Vec place = view.own().place;
  const bool near_left = place.x < PLAYABLE_ARENA_MIN_X + EDGE;
  const bool near_right = place.x > PLAYABLE_ARENA_MAX_X - EDGE;
  const BotView::Mobile* target = view.find(view.target);
  const BotView::Mobile* crowding = enemy_too_near(view, place);
  const BotTerrainSituation situation = analyze_terrain_situation(view);

  if (!crowding && clean_line && !situation.bungee_danger && !situation.trapped_in_deep_pit && !near_left &&
      !near_right) {
    if (random.between(0, 1) > MICRO_STEP_CHANCE) return {};
    const int dir = target && target->place.x >= place.x ? 1 : -1;
    const double distance = compute_safe_walkable_distance(view, dir, MICRO_STEP);
    return {distance >= LEAST_MICRO_STEP, dir, distance};
  }
  const int towards_target = !target || target->place.x >= place.x ? 1 : -1;
  // The edge outranks a near enemy, and he outranks the target. The loop below tries the other
  // side, too, if this one brings no relief.
  const int preferred = near_left    ? 1
                        : near_right ? -1
                        : crowding   ? (place.x >= crowding->place.x ? 1 : -1)  // away from him
                                     : towards_target;
  for (const int dir : {preferred, -preferred}) {
    const Walk walk = find_safe_walk(view, dir, REPOSITION);
    if (walk.distance >= LEAST_REPOSITION && trouble(view, walk.end) < trouble(view, place) - LEAST_RELIEF)
      return {true, dir, walk.distance};
  }
  return {};
}

double compute_safe_walkable_distance(const BotView& view, int dir, double wanted) {
  return find_safe_walk(view, dir, wanted).distance;
}

bool has_clean_line(const ColumnTable& columns, Vec from, Vec target) {
  const int dir = target.x >= from.x ? 1 : -1;
  return std::ranges::none_of(LINE_PROBES, [&](double ahead) {
    const double ground = columns.get_surface_y_at(from.x + dir * ahead, from.y - 260);
    // The permitted height grows with the distance: 36 pixels ahead, ground blocks if it is more
    // than 36 + 22.3 + 12 = 70.3 above the feet.
    return is_ground(ground) && ground < from.y - 36 - (ahead * 0.62 + 12);
  });
}

bool has_high_terrain_obstacle_between(const ColumnTable& columns, Vec bot, Vec target) {
  const double away = std::abs(double(target.x) - bot.x);
  // Also keeps the division by away below from zero.
  if (away < 48) return false;
  const int dir = target.x >= bot.x ? 1 : -1;
  const double reference = std::min(bot.y, target.y) - 180;
  const auto ground = [&](double part) {
    return columns.get_surface_y_at(bot.x + dir * away * part, reference);
  };
  const auto is_over_line = [&](double ground, double part, double by) {
    const double line = mix(bot.y - 36, target.y - 24, part);
    return is_ground(ground) && ground < line - by;
  };
  // Probes 68 pixels ahead, but no farther than 35% of the way: for a target 100 pixels off that
  // is 35.
  const double near_part = std::min(68 / away, 0.35), near = ground(near_part);
  return (is_ground(near) && bot.y - near >= 38) || is_over_line(near, near_part, 16) ||
         is_over_line(ground(0.3), 0.3, 20) || is_over_line(ground(0.58), 0.58, 20);
}

Seconds compute_human_thinking_duration(Vec bot, Vec target, Vec wind, bool used_last_calibration) {
  const double distance = std::min(1.0, (target - bot).length() / 1400.0);
  const double complexity = 0.55 * distance + 0.45 * std::min(1.0, wind.length() / 85.0);
  // At 700 pixels and a wind of 42.5 the complexity is 0.5, so it thinks for 0.94 seconds, or
  // about 0.84 with a calibration to build on.
  return 0.65 + 0.58 * complexity * (used_last_calibration ? 0.65 : 1);
}

}  // namespace BotAI
