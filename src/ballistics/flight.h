#pragma once

#include "catalogue/vehicle_definitions.h"

// The rules know time only as ticks. Seconds are counted from them, never added up.
inline constexpr int PHYSICS_FIXED_HZ = 60;
inline constexpr Seconds TICK = 1.0 / PHYSICS_FIXED_HZ;

// How many ticks it takes until so much time has passed.
constexpr int ticks(Seconds time) {
  const int whole = int(time * PHYSICS_FIXED_HZ);
  return whole + (time * PHYSICS_FIXED_HZ - whole > 1e-6);
}

inline constexpr double MIN_SHOOT_FORCE = 70, MAX_SHOOT_FORCE = VehicleDefinitions::MAX_FORCE;

// How a shot leaves. Shots, aim lines and bots begin with it alike.
struct Launch {
  Vec from;
  double angle = 0;  // in degrees; upwards is below 0
  double force = 0;  // the speed
  double gravity = 400;
  Vec wind = {};  // this and gravity as the shot feels them, with its own factors
};

Vec at_degrees(double angle, double length);

// A shot in the air, moved by the one rule that there is: velocity first, then position. Whoever wants to
// know where a shot will go moves one of these.
struct Flight {
  static constexpr double FLIGHT_VIVENCIA_TIME_SCALE = 0.984;  // of a tick's time counts for flying
  static constexpr Seconds STEP = TICK * FLIGHT_VIVENCIA_TIME_SCALE;

  Vec position, velocity, acceleration;

  explicit Flight(const Launch&);
  static Vec acceleration_by(double gravity, Vec wind);

  static constexpr double BOUNCE_LIFT = 14;  // off the ground, at once
  static Vec bounced(Vec velocity);

  void step(double pace = 1) { move(1, STEP * pace); }  // one tick; a slower pace is slower time
  void steps(int ticks) { move(ticks, STEP); }          // as many at once, but for rounding

 private:
  void move(double n, Seconds step) {
    const double ahead = n * step, bent = step * ahead * (n + 1) / 2;
    position = {
        position.x + velocity.x * ahead + acceleration.x * bent,
        position.y + velocity.y * ahead + acceleration.y * bent};
    velocity = {velocity.x + acceleration.x * ahead, velocity.y + acceleration.y * ahead};
  }
};

// Chrono shots all but stand still for a moment, once they no longer rise.
class ChronoPause {
 public:
  double pace(int tick, double velocity_y);  // asked once a tick, which is counted from 1
  bool holds() const { return _left > 0; }

 private:
  bool _done = false;
  int _left = 0;
};
