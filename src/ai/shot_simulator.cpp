/*
 * Predicts where a shot ends, how near it comes to its target and whom its explosion reaches. The
 * environment sorts the view's mobiles into allies and enemies and sums up the ground once, for
 * all flights to share. fly sends burrowing weapons through burrow and the others through
 * fly_through_air, with the same kind of result, while whom_it_meets runs its own flight until a
 * body or rock stops it. The environment and its view are held by reference and must outlive the
 * simulator; the profile is copied.
 */
#include "ai/shot_simulator.h"

#include "ai/aerial_flight.h"
#include "ai/distance.h"
#include "ballistics/muzzle.h"
#include "ballistics/physics_calculator.h"
#include "ballistics/shot_limits.h"

namespace {

constexpr double OWN_ROCK = 98;  // pixels of its way, after which it may come up under the bot itself

}  // namespace

BotSimEnvironment::BotSimEnvironment(const BotView& seen) : view(seen), own_place(seen.own().place) {
  for (const BotView::Mobile& it : view.mobiles) {
    if (it.seat == view.seat) continue;
    if (it.team == view.own().team)
      allies.push_back(it.place);
    else
      enemy_bodies.push_back(it.place + ShotSimulator::BODY);
  }
  const ColumnTable& columns = view.columns;
  // Band 0 covers the columns 0 to 8, band 1 the columns 8 to 16. As y grows downwards, the
  // smallest top is the highest ground.
  for (int band = 0; band < BANDS; ++band) {
    double top = NO_GROUND_Y;  // neighbours share a column
    for (int i = BAND_COLUMNS * band;
         i <= std::min(BAND_COLUMNS * (band + 1), ColumnTable::LUT_COLUMN_COUNT - 1);
         ++i)
      top = std::min<double>(top, columns.lut_single_top_y[size_t(i)]);
    band_tops[size_t(band)] = top;
    highest_ground = std::min(highest_ground, top);
  }
}

// An explosion hurts at a mobile's feet and at its middle.
BotSimEnvironment::Nearness BotSimEnvironment::measure(Vec impact) const {
  const auto to = [&](Vec place) {
    return std::sqrt(
        std::min(square_distance(impact, place), square_distance(impact, place + SPLASH_CENTRE)));
  };
  // Without allies the distance stays at 9999, which stands for nobody near.
  Nearness near = {to(own_place), 9999};
  for (const Vec ally : allies) near.allies = std::min(near.allies, to(ally));
  return near;
}

// Whole bands are taken, so the answer may include higher ground just outside the stretch. From
// 2.5 to 4.1 band widths it looks at the bands 2 to 4. left must not exceed right, or no band may
// be visited and the stretch seems empty.
double BotSimEnvironment::highest_ground_between(double left, double right) const {
  constexpr double WIDTH = BAND_COLUMNS * ColumnTable::LUT_STEP_PX;
  if (right < MAP_ISLAND_MIN_X || left > MAP_ISLAND_MAX_X) return NO_GROUND_Y;
  const int first = std::max(0, int((left - MAP_ISLAND_MIN_X) / WIDTH));
  const int last = std::min(BANDS - 1, int((right - MAP_ISLAND_MIN_X) / WIDTH));
  double top = NO_GROUND_Y;
  for (int band = first; band <= last; ++band) top = std::min(top, band_tops[size_t(band)]);
  return top;
}

ShotSimulator::ShotSimulator(const BotSimEnvironment& environment, const WeaponBallisticProfile& profile)
    : _environment(environment),
      _profile(profile),
      _bot(environment.view.own()),
      _safe(BotAI::compute_safe_radii(profile, environment.view.phase, environment.view.thor_level)),
      _muzzle(muzzle(_bot.place, _bot.tilt)) {}

Launch ShotSimulator::launch(double real_angle, double force) const {
  return {
      .from = start_of_shot(_environment.view.columns, _muzzle, _bot.place, real_angle, true),
      .angle = real_angle,
      .force = std::clamp(force, MIN_SHOOT_FORCE, MAX_SHOOT_FORCE),
      .gravity = _environment.view.gravity * _profile.gravity_factor,
      .wind = _environment.view.wind * _profile.wind_factor};
}

ShotSimResult ShotSimulator::fly(const SimulatedShot& shot) const {
  return _profile.is_subterranean ? burrow(shot) : fly_through_air(*this, shot);
}

// Takes the radii from the shot and not from _safe, so that a caller can loosen them for one
// flight. A distance equal to the radius still counts as safe. The caller marks what was hit.
ShotSimResult ShotSimulator::explode_below(
    const SimulatedShot& shot, Vec at, double dist_to_target, size_t points) const {
  const BotSimEnvironment::Nearness near = _environment.measure(at);
  return {
      .hit_pos = at,
      .safe_self = near.self >= shot.safe.self,
      .safe_allies = near.allies >= shot.safe.allies,
      .dist_to_target = dist_to_target,
      .min_self_dist = near.self,
      .min_ally_dist = near.allies,
      .ticks = int(points) * shot.stride};
}

ShotSimResult ShotSimulator::burrow(const SimulatedShot& shot) const {
  const ColumnTable& columns = _environment.view.columns;
  const Launch start = launch(shot.real_angle, shot.force);
  // Both safety flags stay false here and the distance is infinite, so no search picks such a
  // shot.
  const ShotSimResult lost = {.hit_pos = start.from, .out_of_bounds = true, .dist_to_target = SELF_HIT};
  // The way is a view into this buffer and must not leave the function.
  std::array<Vec, 241> buffer;
  if (!PhysicsCalculator::will_subterranean_shot_enter_ground_cleanly(start, columns)) return lost;
  const std::span<Vec> way = PhysicsCalculator::get_subterranean_trajectory_points(
      start, _profile.traj_style, columns, buffer, shot.stride);
  if (way.size() < 2) return lost;

  const Vec own_body = _bot.place + BODY, target_body = shot.target + BODY;
  double travelled = 0, closest = 1e9;
  for (size_t i = 1; i < way.size(); ++i) {
    travelled += distance(way[i - 1], way[i]);
    const Vec near_self = nearest_on_way(way[i - 1], way[i], own_body);
    // The shot starts beside the bot, so its own body counts only after the first 98 pixels.
    if (travelled >= OWN_ROCK && distance(near_self, own_body) <= BODY_RADIUS)
      return {
          .hit_pos = near_self,
          .out_of_bounds = true,
          .dist_to_target = SELF_HIT,
          .min_self_dist = 0,
          .ticks = int(i) * shot.stride};
    // Measured along the whole piece between two points, so that a long stride can't jump over the
    // target.
    const Vec near = nearest_on_way(way[i - 1], way[i], target_body);
    closest = std::min(closest, distance(near, target_body));
    if (i < 2 || distance(near, target_body) > UNDERGROUND_DIRECT_HIT_RADIUS) continue;
    // A direct hit 20 pixels from the centre counts as 9. Its explosion is still measured against
    // the bot and its allies, so it can be refused.
    ShotSimResult hit = explode_below(shot, near, DIRECT_HIT * distance(near, target_body), i);
    hit.hit_target_direct = true;
    return hit;
  }
  const Vec last = way.back();
  const ColumnBounds column = query_terrain_column_bounds(columns, last.x);
  // A shot that fell out of the ground is ranked by its closest approach: 30 pixels past the
  // target counts as 270. Unlike a lost one it may still be safe, and so remains a poor choice
  // instead of none.
  const bool fell = last.y > 1060 || last.y > column.bottom + 14 ||
                    (!column.has_ground() && last.y > way[way.size() - 2].y);
  ShotSimResult ended = explode_below(
      shot,
      last,
      fell ? closest + MISS : std::min(distance(last, target_body), distance(last, shot.target)),
      way.size());
  (fell ? ended.out_of_bounds : ended.hit_terrain) = true;
  return ended;
}

// Steps tick by tick with this simulator's gravity and wind factors. Here allies' bodies stop the
// flight as well as enemies'.
std::optional<Seat> ShotSimulator::whom_it_meets(double real_angle, double force) const {
  Launch real = launch(real_angle, force);
  real.from = start_of_shot(_environment.view.columns, _muzzle, _bot.place, real_angle, false);
  Flight flight(real);
  for (int tick = 1; !ShotLimits::is_lost(flight.position, flight.velocity, tick); ++tick) {
    const Vec before = flight.position;
    flight.step();
    // Bodies are asked before rock, so a mobile touched in the same tick as the ground still
    // counts. If two are touched at once, the first in the view's order is returned.
    for (const BotView::Mobile& it : _environment.view.mobiles)
      if (it.seat != _bot.seat &&
          distance(nearest_on_way(before, flight.position, it.place + BODY), it.place + BODY) <= BODY_RADIUS)
        return it.seat;
    const auto touches_rock = [&](Vec side) {
      return _environment.view.columns.is_point_solid(flight.position + side * HEAL_POT_RADIUS);
    };
    // Looks below and to both sides at the pot's radius, but not above it.
    if (std::ranges::any_of(std::array{Vec(0, 1), Vec(-1, 0), Vec(1, 0)}, touches_rock)) break;
  }
  return {};
}
