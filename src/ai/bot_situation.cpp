/*
 * Turns the ground, the wind and a bot's health into verdicts its other decisions rest on. Wall
 * heights and missing ground give the terrain situation; this, the share of health left and the
 * deck choose the item to use before a shot. Nothing is kept between calls. Since y grows
 * downwards, higher ground has the smaller y.
 */
#include "ai/bot_situation.h"

namespace {

constexpr double LOOKS_UP = 260;
constexpr double WALL_PROBES[] = {38, 72, 108, 142}, ABYSS_PROBES[] = {-52, 0, 52};
constexpr double DEEP_PIT = 72, LOW_ON_ISLAND = 740, HIGH_WALL = 86;
constexpr double THIN_FLOOR = 195;  // above the island's base

constexpr double TELEPORTS_ABOVE = 0.32, HEALS_BELOW = 0.55, GUARDS_BELOW = 0.38;  // of its health
constexpr int WIND_CHANGE_LEVEL = 5;
constexpr double SHOWN_WIND = 26, STRONG_WIND = 14, HEAD_WIND = -32;

// Height of the highest probed ground on one side over the bot's feet. With the bot at y 700 and
// ground at 610 it is 90; lower ground or none at all leaves it at 0.
double wall(const ColumnTable& columns, Vec bot, int side) {
  double highest = 0;
  for (const double away : WALL_PROBES) {
    const double ground = columns.get_surface_y_at(bot.x + side * away, bot.y - LOOKS_UP);
    if (is_ground(ground)) highest = std::max(highest, bot.y - ground);
  }
  return highest;
}

bool has_strong_head_wind(const BotView& view) {
  const BotView::Mobile* target = view.find(view.target);
  // Wind on a scale up to 26: a length of 60 with a maximum of 104 shows as 15, just over the
  // limit. The larger divisor also avoids dividing by a zero maximum.
  const double shown = std::round(view.wind.length() / std::max(SHOWN_WIND, view.max_wind) * SHOWN_WIND);
  if (!target || shown <= STRONG_WIND) return false;
  // Negative means against the shot: wind.x of -40 hinders one to the right, and helps one to the
  // left.
  return view.wind.x * (target->place.x >= view.own().place.x ? 1 : -1) < HEAD_WIND;
}

}  // namespace

namespace BotAI {

using BattleItems::holds;

BotTerrainSituation analyze_terrain_situation(const BotView& view) {
  return analyze_terrain_situation(view.columns, view.own().place);
}
BotTerrainSituation analyze_terrain_situation(const ColumnTable& columns, Vec bot) {
  const double left = wall(columns, bot, -1), right = wall(columns, bot, 1);
  const bool is_abyss_near = std::ranges::any_of(
      ABYSS_PROBES, [&](double away) { return !columns.has_solid_ground_below(bot.x + away, bot.y - 16); });
  const bool is_thin = bot.y >= MAP_ISLAND_BOTTOM_Y - THIN_FLOOR;
  // A pit needs walls on both sides, but low on the island one high wall will do: 90 and 40 count
  // at y 750, not at 700.
  return {
      .trapped_in_deep_pit =
          std::min(left, right) >= DEEP_PIT || (bot.y >= LOW_ON_ISLAND && std::max(left, right) >= HIGH_WALL),
      .bungee_danger = is_abyss_near || is_thin,
      .thin_floor = is_thin,
      .pit_depth = std::min(left, right)};
}

// Gives the first such enemy in the view's order, which needn't be the nearest.
const BotView::Mobile* enemy_too_near(const BotView& view, Vec place) {
  const auto it = std::ranges::find_if(view.mobiles, [&](const BotView::Mobile& it) {
    return it.team != view.own().team && (it.place - place).length() < TOO_NEAR;
  });
  return it != view.mobiles.end() ? &*it : nullptr;
}

double estimate_effective_damage(
    const BotView& view, const BotView::Mobile& target, const WeaponBallisticProfile& profile) {
  return profile.total_base_damage * view.attack_multiplier * target.defense_multiplier *
         VehicleDefinitions::get_armor_multiplier(target.mobile->category, profile.damage_type) *
         (target.is_bungee_guarded ? 0.5 : 1) * (view.phase == WeatherPhase::DOUBLE_DEATH ? 2 : 1);
}

ElevationWindow get_human_elevation_window(int level) {
  return level <= 5    ? ElevationWindow{36, 58}
         : level <= 14 ? ElevationWindow{44, 70}
                       : ElevationWindow{52, 82};
}

// The order is the priority, and one item at most comes back. In a pit with 30% of its health a
// bot no longer waits for the teleport, but heals if it can.
std::optional<BattleItemId> decide_instant_item_before_shot(
    const BotView& view, int level, const BattleDeck& deck) {
  const BotView::Mobile& bot = view.own();
  const BotTerrainSituation situation = analyze_terrain_situation(view);
  const double left = bot.health / std::max(1.0, bot.max_health);
  // It saves its turn for the teleport.
  if (situation.trapped_in_deep_pit && left > TELEPORTS_ABOVE && holds(deck, "teleport")) return {};
  if (left <= HEALS_BELOW && holds(deck, "energy_kit")) return "energy_kit";
  if (!bot.is_bungee_guarded && (situation.bungee_danger || left <= GUARDS_BELOW) &&
      holds(deck, "bungee_guard"))
    return "bungee_guard";
  if (level >= WIND_CHANGE_LEVEL && holds(deck, "wind_change") && has_strong_head_wind(view))
    return "wind_change";
  return {};
}

}  // namespace BotAI
