/*
 * Turns the best aim into one with a human error and checks what it would hit. The error is drawn
 * anew, with a spread that depends on level, distance and wind, or it is a shrunken copy of the
 * last one. bounded() then keeps its force noticeable and on the gauge, and with_error() applies
 * it in several variants until one passes the simulated flight. All draws come from one Random in
 * a fixed order, so adding or moving one changes those that follow.
 */
#include "ai/ballistic_memory.h"

#include "catalogue/ranks.h"

namespace {

// Not std::lerp, which each phone's library rounds in its own way.
double lerp(double from, double to, double part) {
  return from + (to - from) * part;
}
struct Range {  // from a band's first level to its last
  double first, last;
  double at(double part) const { return lerp(first, last, part); }
};

// How far first shots spread around their target, in pixels.
struct SigmaBand {
  int first, last;
  Range sigma;
};
// Bands must be in rising order and reach the highest level, as band_of() takes the first that
// fits and doesn't check for none. Each needs more than one level, since part_of() divides by last
// - first.
constexpr SigmaBand SIGMAS[] = {
    {1, 3, {435, 358}},
    {4, 6, {272, 198}},
    {7, 11, {174, 126}},
    {12, 17, {104, 80}},
    {18, 24, {54, 30}},
};

// How little target, bot and wind must have changed for the last shot's error to count, and which part of it
// is left then.
struct MemoryBand {
  int first, last;
  Range target_move, bot_move, wind_delta, conv_factor, jitter, conv_limits;
};
constexpr MemoryBand MEMORIES[] = {
    {1, 6, {45, 60}, {55, 75}, {14, 18}, {0.8, 0.69}, {-0.01, 0.02}, {0.68, 0.82}},
    {7, 14, {68, 102}, {85, 118}, {19, 23}, {0.64, 0.46}, {-0.03, 0.03}, {0.42, 0.67}},
    {15, 24, {106, 125}, {122, 140}, {23.5, 26}, {0.42, 0.28}, {-0.03, 0.03}, {0.24, 0.46}},
};

template <class Band>
const Band& band_of(std::span<const Band> bands, int level) {
  return *std::ranges::find_if(bands, [&](const Band& it) { return level <= it.last; });
}
double part_of(const auto& band, int level) {
  // Level 9 in the band from 7 to 11 gives 2 / 4 = 0.5, hence a sigma halfway from 174 to 126,
  // which is 150.
  return double(level - band.first) / (band.last - band.first);
}

// All from the weakest level to the strongest.
constexpr Range WIND_SENSITIVITY = {0.36, 0.14};
constexpr Range FORCE_ERROR_FLOOR = {4.2, 1.2};
constexpr Range OVERCORRECTION = {0.24, 0.12};
constexpr Range MOTOR_JITTER = {14, 3};           // pixels
constexpr Range MOST_ANGLE_SIGMA = {2.5, 0.16};   // degrees
constexpr Range LEAST_ANGLE_SHIFT = {2.2, 0.55};  // degrees

constexpr double SECOND_SHOT_ANGLE = 0.85, LATER_SHOTS_ANGLE = 0.55;
constexpr double FORCE_MARGIN = 6;

struct AimError {
  double force, angle;
};
// Factors of the error, which are tried in turn until the shot is safe.
constexpr AimError VARIANTS[] = {{1, 1}, {-1, -1}, {-0.8, 0.8}, {0.8, -0.8}, {1.25, 1.25}, {-1.25, -1.25}};

double skill(int level) {
  return double(level - Ranks::MIN_LEVEL) / (Ranks::MAX_LEVEL - Ranks::MIN_LEVEL);
}

double normal(Random& random, double most) {
  // The Box-Muller method, with two draws for each number. Taking 1 minus the draw turns a 0 into
  // log(1) = 0 instead of minus infinity. The clamp cuts off rare extremes.
  const double length = std::sqrt(-2 * exact::log(1 - random.between(0, 1)));
  return std::clamp(length * exact::cos(2 * PI * random.between(0, 1)), -most, most);
}

// How far the shot's end moves.
struct Sensitivity {
  double pixels_per_force, pixels_per_degree;
};
// Derived from the range on flat ground, force² * sin(2 * elevation) / gravity. Its slope by force
// is 2 * span / force: 900 pixels at a force of 450 give 4 pixels for each unit. Its slope by
// angle vanishes at 45 degrees, where the lower limit of 4 applies. The limits also keep later
// divisions away from zero.
Sensitivity sensitivity(const ShotSimulator& simulator, const AimedShot& best) {
  const WeaponBallisticProfile& profile = simulator.profile();
  const double span = std::max(130.0, std::abs(double(best.target.x) - simulator.bot().place.x));
  const double gravity = std::max(180.0, simulator.environment().view.gravity * profile.gravity_factor);
  const double elevation = std::clamp(
      BotAI::local_to_true_elevation_deg(best.local_angle, best.faces_right, simulator.bot().tilt),
      profile.is_subterranean ? -65.0 : 12.0,
      85.0);
  const double turn = std::abs(exact::cos(2 * elevation * PI / 180)) * PI / 180;
  return {
      std::clamp(2 * span / std::max(140.0, best.force), 0.85, 4.2),
      std::max(4.0, best.force * best.force / gravity * 2 * turn)};
}

bool still_counts(
    const BallisticMemoryEntry& last,
    const BallisticMemoryEntry& now,
    const BotAI::LastMemoryConfig& within) {
  return (last.target - now.target).length() <= within.max_target_move_px &&
         (last.from - now.from).length() <= within.max_bot_move_px &&
         (last.wind - now.wind).length() <= within.max_wind_delta;
}

AimError corrected(
    const BallisticMemoryEntry& last, double conv_factor, int level, Sensitivity pixels, Random& random) {
  // Overcorrecting flips the sign of the force error: with a factor of 0.5, an error of 20 becomes
  // -10 instead of 10, before the jitter.
  const bool overcorrects = random.between(0, 1) < OVERCORRECTION.at(skill(level));
  const double jitter = normal(random, 1.8) * MOTOR_JITTER.at(skill(level)) / pixels.pixels_per_force;
  return {
      last.force_error * conv_factor * (overcorrects ? -1 : 1) + jitter,
      last.angle_error * conv_factor * (last.shots_at_target == 1 ? SECOND_SHOT_ANGLE : LATER_SHOTS_ANGLE)};
}

AimError fresh(double sigma, int level, Sensitivity pixels, Random& random) {
  const double angle_sigma =
      std::min(MOST_ANGLE_SIGMA.at(skill(level)), 0.28 * sigma / std::max(6.0, pixels.pixels_per_degree));
  const double share = angle_sigma * pixels.pixels_per_degree;
  // The angle takes its share of the spread and the force gets the rest, by squares. With a sigma
  // of 100 and a share of 25 pixels, sqrt(10000 - 625) leaves about 97. The 16 keeps at least 4
  // pixels and the root real.
  const double force_sigma =
      std::sqrt(std::max(16.0, sigma * sigma - share * share)) / pixels.pixels_per_force;
  const double force = normal(random, 2.25) * force_sigma;
  return {force, normal(random, 2) * angle_sigma};
}

// Nobody hits exactly, and no error leaves the gauge.
double bounded(double error, double best_force, int level, Random& random) {
  const double floor = FORCE_ERROR_FLOOR.at(skill(level));
  if (error == 0) error = random.between(0, 1) >= 0.5 ? floor : -floor;
  // Raised to the floor before the gauge is looked at, so that an error turned round below is no
  // smaller than the floor either.
  if (std::abs(error) < floor) error = error > 0 ? floor : -floor;
  if (best_force + error > MAX_SHOOT_FORCE - FORCE_MARGIN) return -std::abs(error);
  if (best_force + error < MIN_SHOOT_FORCE + FORCE_MARGIN) return std::abs(error);
  return error;
}

AimedShot with_error(const AimedShot& best, AimError error, AimError scale, AngleLimits limits, int level) {
  const auto clamped = [&](double angle) { return std::clamp(angle, limits.min, limits.max); };
  AimedShot shot = best;
  shot.local_angle = clamped(best.local_angle + error.angle * scale.angle);
  shot.force = std::clamp(best.force + error.force * scale.force, MIN_SHOOT_FORCE, MAX_SHOOT_FORCE);
  // Clamping may have eaten the error. If the shot is almost the best one again, the angle is
  // shifted instead, and to the other side if its limit is in the way.
  if (std::abs(shot.force - best.force) > 1 || std::abs(shot.local_angle - best.local_angle) > 0.25)
    return shot;
  const double shift = 0.75 * LEAST_ANGLE_SHIFT.at(skill(level)) * (scale.angle >= 0 ? 1 : -1);
  shot.local_angle = clamped(best.local_angle + shift);
  if (std::abs(shot.local_angle - best.local_angle) <= 0.2)
    shot.local_angle = clamped(best.local_angle - shift);
  return shot;
}

}  // namespace

namespace BotAI {

double compute_human_first_shot_sigma_px(int level, double distance, double wind) {
  const SigmaBand& band = band_of<SigmaBand>(SIGMAS, level);
  const double sensitivity = WIND_SENSITIVITY.at(skill(level));
  // Both factors are 1 at 920 pixels and a wind of 46. At 1845 pixels the first would be 1.5 and
  // is cut to 1.32; without wind the second falls to 1 - sensitivity.
  return band.sigma.at(part_of(band, level)) * std::clamp(1 + (distance - 920) / 1850, 0.72, 1.32) *
         (1 - sensitivity + sensitivity * std::clamp(wind / 46, 0.0, 2.15));
}

LastMemoryConfig compute_last_memory_config(int level, Random& random) {
  const MemoryBand& band = band_of<MemoryBand>(MEMORIES, level);
  const double part = part_of(band, level);
  const double conv = band.conv_factor.at(part) + random.between(band.jitter.first, band.jitter.last);
  return {
      band.target_move.at(part),
      band.bot_move.at(part),
      band.wind_delta.at(part),
      std::clamp(conv, band.conv_limits.first, band.conv_limits.last)};
}

// The shot, the memory and the random source are taken by value, so the coroutine owns them while
// it rests. The simulator and the breath are references and must outlive it.
Thought<BotLockedShot> apply_ballistic_memory_and_safety_lock(
    Breath& breath,
    const ShotSimulator& simulator,
    int level,
    AimedShot best,
    std::optional<BallisticMemoryEntry> previous,
    Random random) {
  const Vec bot = simulator.bot().place, wind = simulator.environment().view.wind;
  BotLockedShot locked = {.shot = best, .entry = {.target = best.target, .from = bot, .wind = wind}};
  BallisticMemoryEntry& entry = locked.entry;
  // Drawn even when there is no memory to apply it to, so both branches start at the same point of
  // the random sequence.
  const LastMemoryConfig within = compute_last_memory_config(level, random);
  const Sensitivity pixels = sensitivity(simulator, best);
  AimError error;
  if (previous && still_counts(*previous, entry, within)) {
    error = corrected(*previous, within.conv_factor, level, pixels, random);
    entry.shots_at_target = previous->shots_at_target + 1;
    entry.used_last_calibration = true;
  } else {
    const double distance = (best.target - bot).length();
    error = fresh(compute_human_first_shot_sigma_px(level, distance, wind.length()), level, pixels, random);
  }
  error.force = bounded(error.force, best.force, level, random);
  entry.force_error = error.force, entry.angle_error = error.angle;

  // Below any distance, so that a first variant that spares the bot is accepted even at 0 pixels
  // from an ally.
  double farthest_from_allies = -1;
  for (const AimError scale : VARIANTS) {
    const AimedShot shot = with_error(best, error, scale, simulator.profile().angles, level);
    const ShotSimResult result = co_await verify_post_dispersion_safety(breath, simulator, shot);
    // A variant that hurts the bot is out. Among those that endanger allies the farthest from them
    // is kept: 40 pixels, then 70, keeps the second, until a fully harmless one ends the search.
    if (!result.safe_self || (!result.is_safe() && result.min_ally_dist <= farthest_from_allies)) continue;
    farthest_from_allies = result.min_ally_dist;
    locked.approved = true;
    locked.shot = shot;
    // Stores the error after clamping and shifting, since the next shot builds on what was really
    // fired.
    entry.force_error = shot.force - best.force, entry.angle_error = shot.local_angle - best.local_angle;
    if (result.is_safe()) break;
  }
  co_return locked;
}

}  // namespace BotAI
