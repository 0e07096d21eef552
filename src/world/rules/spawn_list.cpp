#include "world/rules/spawn_list.h"

#include "engine/core/values.h"

namespace {

constexpr double LEFT = 140, RIGHT = 2700, SPACING = 295, MARGIN = 75, MOST_JITTER = 22;
constexpr double DUEL_LEFT = 180, DUEL_RIGHT = 2620, DUEL_SPACING = 580;

}  // namespace

double whole_within(double x, double low, double high) {
  return std::clamp(std::round(x), low, high);
}

void mix_teams(std::vector<double>& places) {
  const size_t half = places.size() / 2;
  const auto [a_left, a_right] = std::ranges::minmax(std::span(places).first(half));
  const auto [b_left, b_right] = std::ranges::minmax(std::span(places).subspan(half));
  if (a_right < b_left || b_right < a_left) std::swap(places[0], places[half]);
}

std::vector<double> generate_spawn_x_list(int combatants, int64_t match_seed) {
  Random random(uint64_t(std::abs(match_seed) + 3701));
  if (combatants <= 2) {
    const double left = std::round(random.between(DUEL_LEFT, 1080));
    const double right = std::round(random.between(std::max(left + DUEL_SPACING, 1520.0), DUEL_RIGHT));
    return random.chance(0.5) ? std::vector{left, right} : std::vector{right, left};
  }
  const double step = (RIGHT - LEFT - 2 * MARGIN) / (combatants - 1);
  const double jitter = std::clamp((step - SPACING) * 0.45, 2.0, MOST_JITTER);
  std::vector<double> places;
  for (int i = 0; i < combatants; ++i) {
    double x = whole_within(LEFT + MARGIN + i * step + random.between(-jitter, jitter), LEFT, RIGHT);
    if (i > 0 && std::abs(x - places.back()) < SPACING) x = std::clamp(places.back() + SPACING, LEFT, RIGHT);
    places.push_back(x);
  }
  shuffle(places, random);
  if (combatants >= 4) mix_teams(places);
  return places;
}
