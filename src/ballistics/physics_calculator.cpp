/*
 * Fills the caller's buffer with the points of an aim line and returns the part that was used. The
 * lines move the same Flight and Burrow as real shots do, so a change to those rules shows here
 * too. A burrowing shot is first tested for a timely entry, and gets a swerving warning line if it
 * fails.
 */
#include "ballistics/physics_calculator.h"

#include "ballistics/shot_limits.h"

namespace {

constexpr int WARNING_POINTS = 8;

// Puts a point into the buffer after each so many ticks, until `step` says that it's over.
std::span<Vec> sample(std::span<Vec> buffer, Vec start, int ticks_between_points, auto&& step) {
  if (buffer.empty()) return buffer;
  size_t count = 0;
  buffer[count++] = start;
  // The slot is overwritten every tick and keeps the last place. The point where the line ends
  // counts too, even if it comes before the full number of ticks.
  for (bool goes_on = true; goes_on && count < buffer.size(); ++count)
    for (int tick = 0; goes_on && tick < ticks_between_points; ++tick) goes_on = step(buffer[count]);
  return buffer.first(count);
}

// A burrowing shot as the aim line sees it: through the air, the rock and, out of a cliff, the air again.
class SubterraneanPreview {
 public:
  SubterraneanPreview(const Launch& launch, TrajStyle style, const ColumnTable& columns)
      : _columns(columns), _style(style), _flight(launch) {
    // A muzzle that is already in rock starts the burrow at once, without a tick of flight.
    if (columns.is_point_solid(launch.from)) enter(launch.from);
  }

  bool step(Vec& place) {
    const bool goes_on = _burrow ? burrow() : fly();
    place = _flight.position;
    return goes_on;
  }

 private:
  void enter(Vec place) {
    _burrow.emplace(_columns, place, _flight.velocity, _style);
    _flight.position = place;
    _has_entered = true;
  }
  bool burrow() {
    _burrow->step(_columns);
    const Burrow::Stage stage = _burrow->look(_columns);
    _flight.position = _burrow->position();
    // The flight follows the burrow, so that it has the right speed when it takes over beyond a
    // cliff.
    _flight.velocity = _burrow->velocity();
    if (stage == Burrow::LEAVES_CLIFF) _burrow.reset();
    return stage == Burrow::GOES_ON || stage == Burrow::LEAVES_CLIFF;
  }
  bool fly() {
    const Vec before = _flight.position;
    _flight.step();
    const Vec now = _flight.position;
    if (!_columns.is_point_solid(now))
      return now.y <= ABYSS_Y && now.x >= ShotLimits::MIN_X && now.x <= ShotLimits::MAX_X;
    if (!_has_entered) {
      // The solid side of the edge is taken, so that the burrow begins inside the rock.
      enter(find_rock_edge(_columns, {before, now}, 5).solid);
      return true;
    }
    // It burrows only once: after a cliff, the next ground ends the line just outside it.
    _flight.position = find_rock_edge(_columns, {before, now}, 6).open;
    return false;
  }

  const ColumnTable& _columns;
  const TrajStyle _style;
  Flight _flight;
  std::optional<Burrow> _burrow;
  bool _has_entered = false;
};

}  // namespace

namespace PhysicsCalculator {

std::span<Vec> get_trajectory_points(
    const Launch& launch, TrajStyle style, std::span<Vec> buffer, int ticks_between_points) {
  Flight flight(launch);
  ChronoPause pause;
  int tick = 0;
  return sample(buffer, launch.from, ticks_between_points, [&](Vec& place) {
    ++tick;
    // The pause is asked with the speed from before this tick's step.
    flight.step(style == TrajStyle::CHRONO_PAUSE ? pause.pace(tick, flight.velocity.y) : 1);
    place = flight.position;
    return true;
  });
}

// A smooth curve, without ticks or Chrono pause. Under a gravity of 400 it lies about 3.2 pixels
// above the stepped flight after 60 ticks.
Vec calculate_point_at_time(const Launch& launch, Seconds time) {
  const Flight start(launch);
  const double t = time * Flight::FLIGHT_VIVENCIA_TIME_SCALE;
  return start.position + start.velocity * t + start.acceleration * (t * t / 2);
}

bool will_subterranean_shot_enter_ground_cleanly(const Launch& launch, const ColumnTable& columns) {
  Flight flight(launch);
  for (int tick = 0; !columns.is_point_solid(flight.position); ++tick) {
    // The place after the last allowed tick is still tested before it gives up.
    if (tick == ShotLimits::CLEAN_AIR_TICKS) return false;
    flight.step();
  }
  return true;
}

std::span<Vec> get_subterranean_trajectory_points(
    const Launch& launch,
    TrajStyle style,
    const ColumnTable& columns,
    std::span<Vec> buffer,
    int ticks_between_points) {
  if (!will_subterranean_shot_enter_ground_cleanly(launch, columns))
    return get_unstable_aerial_warning_points(launch, buffer);
  SubterraneanPreview preview(launch, style, columns);
  return sample(buffer, launch.from, ticks_between_points, [&](Vec& place) { return preview.step(place); });
}

std::span<Vec> get_unstable_aerial_warning_points(const Launch& launch, std::span<Vec> buffer) {
  // Eight points have seven gaps, which together cover the whole time allowed in clean air.
  constexpr double PACE = double(ShotLimits::CLEAN_AIR_TICKS) / (WARNING_POINTS - 1);
  Flight flight(launch);
  const double side = at_degrees(launch.angle, 1).x >= 0 ? 1 : -1;
  int i = 0;
  return sample(
      buffer.first(std::min<size_t>(buffer.size(), WARNING_POINTS)), launch.from, 1, [&](Vec& place) {
        flight.step(PACE);
        place = flight.position;
        const Vec velocity = flight.velocity;
        const double speed = velocity.length();
        // From the sixth point on, the line swings to alternate sides by 4.5, 9 and 13.5 pixels.
        // Only the drawn place moves, not the flight, and the test of the speed keeps the division
        // away from 0.
        if (++i >= 5 && speed > 1) {
          const double aside = (i - 4) * (i % 2 ? 4.5 : -4.5) * side / speed;
          place += Vec(velocity.y, -velocity.x) * aside;
        }
        return true;
      });
}

}  // namespace PhysicsCalculator
