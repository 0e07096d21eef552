/*
 * Turns an outfit's percentages into factors, all but attack's clamped: 80 percent defence still
 * lets 0.35 of the damage through, and digging gains nothing beyond 70 points.
 */
#include "vehicles/rules/pilot_stats.h"

PilotStats::PilotStats(const LoadoutStats& worn)
    : attack_multiplier(1 + worn.attack_pct / 100.0),
      defense_multiplier(std::clamp(1 - worn.defense_pct / 100.0, 0.35, 1.0)),
      dig_multiplier(1 + std::clamp(worn.dig_pct * 0.005, 0.0, 0.35)),
      item_delay_multiplier(std::clamp(1 - worn.item_delay_pct / 100.0, 0.5, 1.0)),
      popularity_multiplier(std::clamp(1 + worn.popularity_pct / 100.0, 1.0, 1.75)),
      delay_bonus(worn.delay_bonus),
      popularity_pct(worn.popularity_pct),
      bonus_hp(worn.hp_bonus) {}
