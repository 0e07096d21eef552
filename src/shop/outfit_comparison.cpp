/*
 * Compares two outfits bonus by bonus. A table ties an icon to a stat and to the method that
 * scales it, so one loop can draw the rows: compared() works out the stats of both outfits,
 * text_of writes the value with its change, and gauge_of draws the same change as a bar.
 */
#include "shop/outfit_comparison.h"

#include "kit/icons.h"
#include "kit/ornaments.h"

namespace {

struct Bonus {
  Icon icon;
  int LoadoutStats::* value;
  double (LoadoutStats::*bar)() const;  // to 100

  // The bar as a fraction of 1. A bonus of 0 gives an empty gauge without asking the bar method.
  double share(const LoadoutStats& of) const { return of.*value ? (of.*bar)() / 100 : 0; }
};
// Has a name because text_of and compared() know it by its member pointer: it is counted in
// points, the others in percent.
const Bonus HEALTH = {BONUS_ICONS[2], &LoadoutStats::hp_bonus, &LoadoutStats::hp_bar};
const Bonus BONUSES[] = {
    {BONUS_ICONS[0], &LoadoutStats::attack_pct, &LoadoutStats::attack_bar},
    {BONUS_ICONS[1], &LoadoutStats::defense_pct, &LoadoutStats::defense_bar},
    {BONUS_ICONS[3], &LoadoutStats::delay_bonus, &LoadoutStats::delay_bar},
    HEALTH,
    {BONUS_ICONS[4], &LoadoutStats::dig_pct, &LoadoutStats::dig_bar},
    {BONUS_ICONS[5], &LoadoutStats::popularity_pct, &LoadoutStats::popularity_bar}};

// A value of 12 against 15 worn gives "+12% (-3% ▼)". No change counts as up: "(+0% ▲)".
std::string text_of(const Bonus& bonus, int value, int difference) {
  const char* const unit = bonus.value == HEALTH.value ? "" : "%";
  return format_text("+{}{} ({:+}{} {})", value, unit, difference, unit, difference < 0 ? "▼" : "▲");
}

// What is gained is lit, what is lost stays as a faint red end.
Gauge gauge_of(const Bonus& bonus, const LoadoutStats& shown, const LoadoutStats& worn) {
  constexpr Colour LOST = 0x8f2a3a;
  // The solid part is what both outfits share, and the rest is the difference. From 0.4 to 0.6 it
  // is 0.4 with 0.2 lit; from 0.6 to 0.4 it is 0.4 with 0.2 in LOST.
  const double now = bonus.share(shown), before = bonus.share(worn);
  const Colour colour = bonus.icon.colour, lit = colour.mixed(WHITE, 0.5);
  return {
      .part = std::min(now, before),
      .colour = colour,
      .parts = 10,
      .more = std::abs(now - before),
      .more_colour = now > before ? lit : LOST};
}

}  // namespace

Part compared(const AvatarLoadout& shown, const AvatarLoadout& worn) {
  const LoadoutStats now = Cosmetics::calculate_loadout_stats(shown);
  const bool has_none = std::ranges::all_of(BONUSES, [&](const Bonus& it) { return now.*it.value == 0; });
  // An outfit without a single bonus is compared with itself, so it shows plain zeros and empty
  // gauges instead of six losses.
  const LoadoutStats before = has_none ? now : Cosmetics::calculate_loadout_stats(worn);
  return part(
      Slot{},
      {.lay = GRID, .columns = 2, .gap = 8, .inside = {9, 6, 9, 8}},
      each(BONUSES, [&](const Bonus& it) {
        const int value = now.*it.value;
        const std::string text =
            has_none ? it.value == HEALTH.value ? "+0" : "+0%" : text_of(it, value, value - before.*it.value);
        return part(
            {.share = 1, .lay = ROW, .gap = 6},
            part(it.icon, {.least = 24, .down = CENTRE}),
            part(
                {.share = 1, .lay = COLUMN, .gap = 2},
                part({.across = END}, caption(text, 13, value < before.*it.value ? 0xfca5a5 : 0x86efac)),
                part(gauge_of(it, now, before), {.least = {0, 11}})));
      }));
}
