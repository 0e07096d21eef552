/*
 * Finds where a mobile lands when it returns, by drawing places from a seed that room, seat and
 * remaining lives determine. Equal columns, others and seed give an equal place, so anything
 * random or local to one device must stay out of here. It lowers its demands in steps: choosy
 * draws, draws that only need ground, a sweep from the left, and at last the arena's centre.
 */
#include "battle/flow/respawn.h"

#include "ballistics/ground_queries.h"
#include "world/rules/spawn_list.h"

namespace {

constexpr double SCAN_STEP = 32;
constexpr double APART = 150;  // mobiles that overlap can't be told apart, and are hit together
constexpr int ATTEMPTS = 60, CHOOSY_ATTEMPTS = 40;  // the first ones want even ground apart from all others

}  // namespace

Vec find_respawn_place(
    const ColumnTable& columns,
    const std::vector<double>& others,
    int64_t room_seed,
    Seat seat,
    int lives_left) {
  // Unsigned, because the products may wrap, which is undefined for signed numbers. Zero lives
  // count as 1, so both give the same seed.
  const int64_t mixed = int64_t(
      uint64_t(room_seed) * 131 + uint64_t(number_of(seat)) * 9973 +
      uint64_t(std::max(1, lives_left)) * 65537);
  Random random(mixed < 0 ? -uint64_t(mixed) : uint64_t(mixed));
  const auto carries = [&](double x) {
    const double y = columns.find_safe_respawn_ground_y(x);
    return y > 80 && y < 1010;
  };
  const auto is_free = [&](double x) {
    return std::ranges::none_of(others, [&](double other) { return std::abs(other - x) < APART; });
  };
  const auto landing = [&](double x) {
    return Vec(x, std::clamp(GroundQueries::get_actual_terrain_height_at(columns, x), 140.0, 1020.0));
  };
  for (int attempt = 0; attempt < ATTEMPTS; ++attempt) {
    const double x = std::round(random.between(SPAWN_ZONE.left, SPAWN_ZONE.right));
    // From attempt 40 on, ground that carries is enough, even if it's uneven or near another
    // mobile.
    if (carries(x) && (attempt >= CHOOSY_ATTEMPTS || (GroundQueries::is_even(columns, x) && is_free(x))))
      return landing(x);
  }
  for (double x = SPAWN_ZONE.left; x <= SPAWN_ZONE.right; x += SCAN_STEP)
    if (carries(x)) return landing(x);
  // Nothing carries anywhere on the sweep. The height is still clamped to between 140 and 1020.
  return landing(ARENA_CENTER_X);
}
