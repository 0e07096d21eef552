/*
 * Scores enemies and orders the weapons to try on them. One quick choice looks at health,
 * distance, delay and friends nearby; the full ranking first estimates the damage of three
 * weapons, then scores each enemy with it. A ranked entry then decides the weapons, together with
 * the level and a roll. Entries point into the view, which must outlive them.
 */
#include "ai/bot_targets.h"

namespace {

constexpr double KILL_BONUS = 1250, FULL_HP = 1200, HP_RATE = 0.18, MOST_HP = 220;
constexpr double MOST_THREAT = 220, DELAY_RATE = 0.25, MOST_NEARNESS = 160, DISTANCE_RATE = 0.07;
constexpr double CROWDED_WITHIN = 165, CROWDING_RATE = 3.4;

constexpr double FACED_IF_WEAKER = 280;

constexpr double SURE_KILL = 1.04, WORTH_THE_SS = 1.15;
constexpr double ALLY_IN_FRONT = 195, ALLY_BESIDE_ENEMY = 135;
constexpr int ALWAYS_SHOT2_FROM = 13, CAREFUL_UP_TO = 8;
constexpr double FAR = 940, WINDY = 62;

struct WeaponChances {
  double ss, shot2;
};
WeaponChances weapon_chances(int level) {
  if (level <= 4) return {0.25, 0.25};
  if (level <= 8) return {0.5, 0.45};
  if (level >= ALWAYS_SHOT2_FROM) return {1, 1};
  const double part = (level - 9) / 3.0;
  return {0.75 + 0.2 * part, 0.62 + 0.3 * part};
}

// An ally counts if he is within 195 sideways on the enemy's side of the bot, even behind the
// enemy, or within 135 of the enemy in whatever direction.
bool endangers_ally(const BotView& view, const BotView::Mobile& enemy) {
  const BotView::Mobile& bot = view.own();
  return std::ranges::any_of(view.mobiles, [&](const BotView::Mobile& it) {
    if (it.team != bot.team || it.seat == bot.seat) return false;
    const double to_ally = double(it.place.x) - bot.place.x, to_enemy = double(enemy.place.x) - bot.place.x;
    return (to_ally * to_enemy > 0 && std::abs(to_ally) < ALLY_IN_FRONT) ||
           (it.place - enemy.place).length() < ALLY_BESIDE_ENEMY;
  });
}

// Needs the damages filled in. An enemy with 600 left, a delay of 400 and 1000 away gets 108 + 120
// + 90 = 318. Those three parts reach 600 at most, so the kill bonus outweighs them together;
// friends crowding the enemy can still pull him down.
void score(const BotView& view, RankedEnemyEntry& entry, bool ss_available) {
  const BotView::Mobile& enemy = *entry.enemy;
  double best = std::max(entry.damage[0], entry.damage[1]);
  if (ss_available) best = std::max(best, entry.damage[2]);
  if (best >= entry.enemy_total_hp) entry.sort_score += KILL_BONUS;
  entry.sort_score += std::clamp((FULL_HP - entry.enemy_total_hp) * HP_RATE, 0.0, MOST_HP);
  entry.sort_score += std::clamp(MOST_THREAT - enemy.delay * DELAY_RATE, 0.0, MOST_THREAT);
  const double away = std::abs(double(enemy.place.x) - view.own().place.x);
  entry.sort_score += std::clamp(MOST_NEARNESS - away * DISTANCE_RATE, 0.0, MOST_NEARNESS);
  for (const BotView::Mobile& it : view.mobiles) {
    const double distance = (it.place - enemy.place).length();
    if (it.team != view.own().team || it.seat == view.seat || distance >= CROWDED_WITHIN) continue;
    // A friend 100 away from the enemy costs 65 * 3.4 = 221.
    entry.sort_score -= (CROWDED_WITHIN - distance) * CROWDING_RATE;
    if (distance < entry.min_ally_dist) entry.min_ally_dist = distance, entry.close_ally = &it;
  }
}

}  // namespace

namespace BotAI {

// Gives no seat if no enemy is in the view, and the earlier one of equals.
std::optional<Seat> select_target_for_bot(const BotView& view) {
  const BotView::Mobile& bot = view.own();
  std::optional<Seat> best;
  double best_score = 0;
  for (const BotView::Mobile& it : view.mobiles) {
    if (it.team == bot.team) continue;
    const double left = it.health + it.shield_hp;
    // Up to 280 left earns a flat 360, three times what a stronger enemy can get for his wounds.
    double score = left <= FACED_IF_WEAKER ? 360 : std::clamp((1 - left / it.max_health) * 120, 0.0, 120.0);
    score += std::clamp(140 - std::abs(double(it.place.x) - bot.place.x) * 0.08, 0.0, 140.0);
    // An enemy whose turn comes 100 later than the bot's loses 12; the clamp keeps delay from
    // outweighing the rest.
    score -= std::clamp((it.delay - bot.delay) * 0.12, -45.0, 60.0);
    for (const BotView::Mobile& friendly : view.mobiles) {
      const double distance = (friendly.place - it.place).length();
      if (friendly.team == bot.team && friendly.seat != bot.seat && distance < 145)
        score -= (145 - distance) * 3.5;
    }
    if (!best || score > best_score) best = it.seat, best_score = score;
  }
  return best;
}

std::vector<RankedEnemyEntry> rank_living_enemies_for_turn(
    const BotView& view, const WeaponProfiles& weapons, bool ss_available) {
  std::vector<RankedEnemyEntry> ranked;
  for (const BotView::Mobile& it : view.mobiles) {
    if (it.team == view.own().team) continue;
    RankedEnemyEntry entry = {.enemy = &it, .enemy_total_hp = it.health + it.shield_hp};
    for (size_t i = 0; i < weapons.size(); ++i)
      entry.damage[i] = estimate_effective_damage(view, it, weapons[i]);
    score(view, entry, ss_available);
    ranked.push_back(entry);
  }
  std::ranges::stable_sort(ranked, std::greater{}, &RankedEnemyEntry::sort_score);  // equals stay by seat
  return ranked;
}

std::vector<WeaponType> select_weapon_priority_for_enemy(
    const BotView& view, const RankedEnemyEntry& entry, int level, bool ss_available, double roll) {
  using enum WeaponType;
  const WeaponChances chances = weapon_chances(level);
  // The plain shot alone, if it kills with 4% to spare (312 against 300) or a friend could be hit
  // by something bigger.
  if (entry.damage[0] >= SURE_KILL * entry.enemy_total_hp || endangers_ally(view, *entry.enemy))
    return {SHOT1};
  const bool is_worth_ss = entry.enemy_total_hp >= WORTH_THE_SS * entry.damage[0];
  // A roll of exactly 1 isn't below a chance of 1, hence the second test. The same roll serves the
  // second shot below, whose chance is never the higher one: whoever passes up the SS by the roll
  // also starts with SHOT1.
  if (ss_available && is_worth_ss && (roll < chances.ss || chances.ss == 1)) return {SS, SHOT1};
  const double distance = (entry.enemy->place - view.own().place).length();
  if (level <= CAREFUL_UP_TO && distance > FAR && view.wind.length() > WINDY) return {SHOT1};
  if (level >= ALWAYS_SHOT2_FROM || roll < chances.shot2) return {SHOT2, SHOT1};
  return {SHOT1, SHOT2};
}

}  // namespace BotAI
