/*
 * Gives a shot its starting velocity and constant acceleration, its rebound, and the slowed time
 * of a Chrono shot.
 */
#include "ballistics/flight.h"

namespace {

constexpr double WIND_ACCEL_MULTIPLIER = 1.45;

constexpr double BOUNCE_ALONG = 0.72, BOUNCE_UP = 0.65;

constexpr int PAUSE_FROM = ticks(0.16), PAUSE_FOR = ticks(0.18);
constexpr double STILL_RISING = -15, PAUSED_PACE = 0.2;

}  // namespace

Vec at_degrees(double angle, double length) {
  return at_angle(angle * PI / 180, length);
}

Flight::Flight(const Launch& launch)
    : position(launch.from),
      velocity(at_degrees(launch.angle, launch.force)),
      acceleration(acceleration_by(launch.gravity, launch.wind)) {}

Vec Flight::acceleration_by(double gravity, Vec wind) {
  return {wind.x * WIND_ACCEL_MULTIPLIER, gravity + wind.y * WIND_ACCEL_MULTIPLIER};
}

// It leaves upwards whatever its direction was: (100, 200) becomes (72, -130).
Vec Flight::bounced(Vec velocity) {
  return {velocity.x * BOUNCE_ALONG, -std::abs(velocity.y) * BOUNCE_UP};
}

// Happens once per shot, from tick 10 at the earliest. The 11 slowed ticks, this one included,
// move it as far as 2.2 ordinary ones.
double ChronoPause::pace(int tick, double velocity_y) {
  if (!_done && tick >= PAUSE_FROM && velocity_y >= STILL_RISING) _done = true, _left = PAUSE_FOR;
  if (_left == 0) return 1;
  --_left;
  return PAUSED_PACE;
}
