/*
 * Chooses the x at which each mobile starts, from a seeded generator, so the same seed and number
 * give the same list. Two combatants get one place on either side of the middle; more are spread
 * evenly with some jitter, shuffled, and from four on the teams are mixed.
 */
#include "world/rules/spawn_list.h"

#include "engine/core/values.h"

namespace {

constexpr double MARGIN = 75, MOST_JITTER = 22;

}  // namespace

double rounded_within(double x, double low, double high) {
  return std::clamp(std::round(x), low, high);
}

// Needs two places or more, since minmax mustn't get an empty half. Halves of 200, 600 and 1500,
// 2000 don't overlap, so their first places change over: 1500, 600 and 200, 2000.
void mix_teams(std::vector<double>& places) {
  const size_t half = places.size() / 2;
  const auto [a_left, a_right] = std::ranges::minmax(std::span(places).first(half));
  const auto [b_left, b_right] = std::ranges::minmax(std::span(places).subspan(half));
  if (a_right < b_left || b_right < a_left) std::swap(places[0], places[half]);
}

std::vector<double> generate_spawn_x_list(int combatants, int64_t match_seed) {
  Random random(uint64_t(std::abs(match_seed) + 3701));
  if (combatants <= 2) {
    constexpr SpawnZone ZONE = DUEL_SPAWN_ZONE;
    const double left = std::round(random.between(ZONE.left, 1080));
    // The spacing can push the lower limit past 1520: a left place of 1080 makes it 1660.
    const double right = std::round(random.between(std::max(left + ZONE.spacing, 1520.0), ZONE.right));
    return random.chance(0.5) ? std::vector{left, right} : std::vector{right, left};
  }
  constexpr SpawnZone ZONE = SPAWN_ZONE;
  const double step = (ZONE.right - ZONE.left - 2 * MARGIN) / (combatants - 1);
  // With 8 combatants the step is about 344 and the jitter 22, so neighbours stay at least 300
  // apart before rounding.
  const double jitter = std::clamp((step - ZONE.spacing) * 0.45, 2.0, MOST_JITTER);
  std::vector<double> places;
  for (int i = 0; i < combatants; ++i) {
    const double wanted = ZONE.left + MARGIN + i * step + random.between(-jitter, jitter);
    double x = rounded_within(wanted, ZONE.left, ZONE.right);
    if (i > 0 && std::abs(x - places.back()) < ZONE.spacing)
      x = std::clamp(places.back() + ZONE.spacing, ZONE.left, ZONE.right);
    places.push_back(x);
  }
  shuffle(places, random);
  if (combatants >= 4) mix_teams(places);
  return places;
}
