/*
 * Searches the angle and force for one weapon, going from cheap flights to exact ones. scan_all
 * tries the whole range and leaves the cheapest safe shot in _best and the cheapest steep one in
 * _high_arc. refine then shifts _best, prove_around flies its neighbours tick by tick with their
 * spread and writes _proven, and prove_high_arc is the last resort. The order matters, as each
 * step starts from what the former left. If nothing is proven, the answer still carries an angle
 * and a force, but found stays false.
 */
#include "ai/shot_search.h"

namespace {

constexpr double INF = std::numeric_limits<double>::infinity();

// How a scan sees the shots that it flies. Costs are pixels by the target.
struct Scan {
  int stride, burrowing_stride;
  double below_elevation, above_elevation;  // for each degree beside the preferred ones
  double near_self, near_allies;
  double force_beam_within;
};
constexpr Scan COARSE = {7, 5, 0.42, 0.28, 18, 24, 45}, REFINE = {4, 3, 0.35, 0.22, 16, 22, 30};
constexpr double CLOSE_TO_SELF = 14, CLOSE_TO_ALLIES = 18, FORCE_BEAM_REWARD = 9.5;

constexpr double COARSE_ANGLE_STEP = 6;
// Strongest first: scan_all judges by the first entry whether the weaker ones are worth flying.
constexpr double COARSE_FORCES[] = {1060, 963, 866, 769, 672, 575, 478, 381, 284, 187, 90};
constexpr double REFINE_ANGLES[] = {-3, 0, 3}, REFINE_FORCES[] = {-48, -24, 0, 24, 48};
// Both lists of forces begin with 0, so prove_around can leave an angle early if the unshifted
// force already endangers the bot.
constexpr double FINE_ANGLES[] = {0, -1, -2, 1, -3, -4}, FINE_FORCES[] = {0, -4.5, 4.5, -9, 9};
constexpr double FAR_MISS_ANGLES[] = {0, -1, 1}, FAR_MISS_FORCES[] = {0, -10, 10};

constexpr double FIRST_ANGLE = -55, FIRST_FORCE = 420;
constexpr double HIGH_ARC = 64, HIGH_ARC_WITHIN = 42;
constexpr double BOUNCES_MATTER_WITHIN = 44;
constexpr int BOUNCE_STRIDE = 8;

// The result is at least 4 degrees wide, and low + 4 never exceeds the upper bound, as std::clamp
// requires. Limits of -90 to 0 become -89 to -5.
AngleLimits search_range(const WeaponBallisticProfile& profile) {
  const AngleLimits limits = profile.angles;
  if (profile.is_subterranean) {
    const double low = std::clamp(std::max(-8.0, limits.min), -8.0, 36.0);
    return {low, std::clamp(limits.max, low + 4, 42.0)};
  }
  const double low = std::clamp(limits.min, -89.0, -20.0);
  return {low, std::clamp(limits.max, low + 4, -5.0)};
}

class Search {
 public:
  Search(Breath& breath, const ShotSimulator& simulator, const BallisticSolveParams& params)
      : _breath(breath),
        _simulator(simulator),
        _profile(simulator.profile()),
        _params(params),
        _range(search_range(_profile)) {
    // A burrowing weapon's range begins at -8 or higher, so the first angle of -55 has to be
    // clamped, or the fallback answer would lie outside it.
    _best.angle = _high_arc.angle = clamped(FIRST_ANGLE);
  }

  Thought<BallisticSolution> solve() {
    co_await scan_all();
    // The swap comes before refine, so that all later steps work around the steep shot. If the
    // scan met none, its distance is infinite and the test fails.
    if (_params.force_high_angle && !_profile.is_subterranean && _high_arc.distance <= HIGH_ARC_WITHIN)
      _best = _high_arc;
    if (_best.cost < INF) {
      co_await refine();
      const double centre = clamped(std::round(_best.angle));
      co_await prove_around(centre);
      // Closer than that, prove_around has already looked at about the same angles.
      if (!_proven.found && _high_arc.cost < INF && std::abs(_high_arc.angle - centre) > 2)
        co_await prove_high_arc();
    }
    if (_proven.found) co_return _proven;
    co_return BallisticSolution{.local_angle = _best.angle, .force = _best.force};
  }

 private:
  struct Candidate {
    double cost = INF, angle = FIRST_ANGLE, force = FIRST_FORCE, distance = INF;
  };

  double clamped(double angle) const { return std::clamp(angle, _range.min, _range.max); }
  double elevation(double angle) const {
    return BotAI::local_to_true_elevation_deg(angle, _params.faces_right, _simulator.bot().tilt);
  }
  AimedShot aimed(double angle, double force) const {
    return {
        angle, std::clamp(force, MIN_SHOOT_FORCE, MAX_SHOOT_FORCE), _params.target_pos, _params.faces_right};
  }
  // Replaces the exact stride and the full bounces that simulated sets. Without the last argument
  // only the flight up to the first impact is judged.
  ShotSimResult fly(double angle, double force, int stride, int bounces = 0) const {
    SimulatedShot shot = BotAI::simulated(_simulator, aimed(angle, force));
    shot.stride = stride, shot.bounces = bounces;
    return _simulator.fly(shot);
  }
  int stride(const Scan& scan) const {
    return _profile.is_subterranean ? scan.burrowing_stride : scan.stride;
  }

  // Turns everything into pixels, so that a less fitting shot can still win by landing nearer. In
  // the coarse scan, an elevation of 20 against a preferred minimum of 32 adds 12 * 0.42, about 5
  // pixels. The surcharges for nearness apply to shots that are safe, but by less than 14 or 18
  // pixels.
  double cost(const Scan& scan, double angle, const ShotSimResult& shot, bool passed_force_beam) const {
    const double over_horizon = elevation(angle);
    double cost = shot.dist_to_target;
    cost += std::max(0.0, _params.preferred_min_elev - over_horizon) * scan.below_elevation;
    cost += std::max(0.0, over_horizon - _params.preferred_max_elev) * scan.above_elevation;
    if (_profile.is_benign()) return cost;
    const SafeRadii safe = _simulator.safe_radii();
    if (shot.min_self_dist < safe.self + CLOSE_TO_SELF) cost += scan.near_self;
    if (shot.min_ally_dist < safe.allies + CLOSE_TO_ALLIES) cost += scan.near_allies;
    if (_params.seek_force_beam && passed_force_beam && shot.dist_to_target <= scan.force_beam_within)
      cost -= FORCE_BEAM_REWARD;
    return cost;
  }

  Thought<Done> scan_all() {
    for (double angle = _range.min;; angle += COARSE_ANGLE_STEP) {
      // The last step snaps to the exact end, so that the end itself is tried and the comparison
      // below can stop the loop. From -80 to -5 the angles run -80, -74 and so on to -8, then -5.
      if (angle >= _range.max - 0.01) angle = _range.max;
      for (const double force : COARSE_FORCES) {
        co_await _breath;
        ShotSimResult shot = fly(angle, force, stride(COARSE));
        if (force == COARSE_FORCES[0] && strikes_at_muzzle(angle, shot)) break;
        if (!shot.is_safe()) continue;
        // Kept from the first flight, because the one with bounces replaces shot.
        const bool passed_force_beam = shot.passed_force_beam;
        if (_profile.pattern.bounces > 0 && shot.dist_to_target <= BOUNCES_MATTER_WITHIN) {
          co_await _breath;
          shot = fly(angle, force, BOUNCE_STRIDE, _profile.pattern.bounces);
          if (!shot.is_safe()) continue;
        }
        const Candidate candidate = {
            cost(COARSE, angle, shot, passed_force_beam), angle, force, shot.dist_to_target};
        if (candidate.cost < _best.cost) _best = candidate;
        if (elevation(angle) >= HIGH_ARC && candidate.cost < _high_arc.cost) _high_arc = candidate;
      }
      if (angle == _range.max) co_return Done();
    }
  }
  // Then a weaker shot at this angle would do the same.
  bool strikes_at_muzzle(double angle, const ShotSimResult& shot) const {
    // At 68 degrees or more the weaker forces are still flown, whatever the strongest did.
    return !shot.is_safe() && !_profile.is_benign() && !_profile.is_subterranean && shot.hit_terrain &&
           shot.ticks < ticks(0.16) && shot.min_self_dist < 88 && elevation(angle) < 68;
  }

  // What it finds counts even if it seems worse than before: this scan looks closer than the first.
  Thought<Done> refine() {
    const Candidate centre = _best;
    Candidate best;
    for (const double angle_offset : REFINE_ANGLES)
      for (const double force_offset : REFINE_FORCES) {
        // The clamped values are flown and stored alike. At the edge of the range several offsets
        // may give the same shot; the strict comparison below then keeps the first.
        const AimedShot attempt = aimed(clamped(centre.angle + angle_offset), centre.force + force_offset);
        co_await _breath;
        const ShotSimResult shot = fly(attempt.local_angle, attempt.force, stride(REFINE));
        if (!shot.is_safe()) continue;
        const double new_cost = cost(REFINE, attempt.local_angle, shot, shot.passed_force_beam);
        if (new_cost < best.cost) best = {new_cost, attempt.local_angle, attempt.force, shot.dist_to_target};
      }
    if (best.cost < INF) _best = best;
    co_return Done();
  }

  Thought<Done> prove_around(double centre) {
    const double expected = _best.distance;
    const bool is_far_miss = !_profile.is_benign() && expected > std::max(92.0, _profile.splash_radius + 12);
    // Refined to 20 pixels, the search goes on until a proven shot is within 4; refined to 60, it
    // is content with 62.5.
    const double good_enough = expected <= 28 ? 4 : expected + 2.5;
    const std::span<const double> angles =
        is_far_miss ? FAR_MISS_ANGLES : std::span<const double>(FINE_ANGLES);
    const std::span<const double> forces =
        is_far_miss ? FAR_MISS_FORCES : std::span<const double>(FINE_FORCES);
    int checks = 0;
    for (const double angle_offset : angles)
      for (const double force_offset : forces) {
        const AimedShot attempt = aimed(clamped(centre + angle_offset), _best.force + force_offset);
        co_await _breath;
        ShotSimResult shot = _simulator.fly(BotAI::simulated(_simulator, attempt));
        if (!shot.is_safe()) {
          // Danger to the bot at the unshifted force gives up the whole angle; otherwise only this
          // force is skipped.
          if (!shot.safe_self && force_offset == 0) break;
          continue;
        }
        if (!is_better(shot)) continue;
        // Counts the costly looks at the spread, which are spent only on shots that would beat the
        // proven one.
        ++checks;
        shot = co_await BotAI::verify_dispersion_tail(_breath, _simulator, attempt, shot);
        if (!shot.is_safe()) {
          if (!shot.safe_self) break;
          // A spread that endangers allies ends the search once enough looks are spent, sooner if
          // there is a proven shot to fall back on.
          if (checks >= (_proven.found ? 3 : 6)) co_return Done();
          continue;
        }
        // Asked again, because the look at the spread may have made the distance worse.
        if (!is_better(shot)) continue;
        _proven = {true, attempt.local_angle, attempt.force, shot};
        // For a far miss the first proven shot will do. Otherwise patience shrinks with the looks:
        // with 20 expected, a shot at 60 is accepted from the third look on, since it is within
        // 65.
        if (is_far_miss || shot.dist_to_target <= good_enough || checks >= 8 ||
            (shot.dist_to_target <= expected + 45 && checks >= 3))
          co_return Done();
      }
    co_return Done();
  }
  bool is_better(const ShotSimResult& shot) const {
    return !_proven.found || shot.dist_to_target < _proven.sim.dist_to_target;
  }

  // A single attempt with the values of the coarse scan, as refine worked on _best only.
  Thought<Done> prove_high_arc() {
    const AimedShot attempt = aimed(_high_arc.angle, _high_arc.force);
    const ShotSimResult shot = co_await BotAI::verify_post_dispersion_safety(_breath, _simulator, attempt);
    if (shot.is_safe()) _proven = {true, attempt.local_angle, attempt.force, shot};
    co_return Done();
  }

  Breath& _breath;
  const ShotSimulator& _simulator;
  const WeaponBallisticProfile& _profile;
  const BallisticSolveParams _params;
  // Must stay below _profile: members are initialised in the order of declaration, and the range
  // is computed from the profile.
  const AngleLimits _range;
  Candidate _best, _high_arc;
  BallisticSolution _proven;
};

}  // namespace

namespace BotAI {

Thought<BallisticSolution> find_optimal_ballistic_solution(
    Breath& breath, const ShotSimulator& simulator, BallisticSolveParams params) {
  // The search lives in this coroutine's frame, so it outlasts its own member coroutines, which
  // run on its fields. The caller has to keep breath and simulator alive until the answer is
  // there.
  Search search(breath, simulator, params);
  co_return co_await search.solve();
}

}  // namespace BotAI
