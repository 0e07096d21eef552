#pragma once

#include "ballistics/flight.h"
#include "world/rules/island.h"

// A mobile's body on the ground: how it drives, climbs, falls, tilts and comes to rest. Its place is where it
// touches the ground; above that is one circle, which collides with the island and with nothing else. It's
// never left in rock.
class Chassis {
 public:
  static constexpr double RADIUS = 26;
  static constexpr double DRIVE_SPEED = 90, STEEPEST_FLOOR_DEG = 78, FLOOR_SNAP = 32;

  explicit Chassis(Vec place) : _place(place) {}

  Vec place() const { return _place; }
  double tilt() const { return _tilt; }  // in radians; the right side lower is above 0
  Vec velocity() const { return _velocity; }
  bool is_on_floor() const { return _on_floor; }
  bool at_rest(const Island&) const;  // on this ground, as it is now

  // Each tick has one of these. A drive of 0 is a fall, or a stand.
  struct Moved {
    double across = 0;        // how far it came
    bool is_blocked = false;  // it met a wall
  };
  Moved move(const Island&, double drive, double gravity);
  void align_to_terrain(const Island&, bool faces_right);  // afterwards: eases its tilt

  // After the ground changed, or to be set down: at once onto ground that is less than 120 px below.
  void recalculate_slope(const Island&, bool faces_right);
  double apply_crater_wall_depenetration(const Island&);  // out of a wall beside it; says how far

  // Sideways, by a blast; then onto the floor that driving would find, if it ended in rock.
  void push(const Island&, double by);
  void put(Vec place, double tilt = 0);  // anywhere, standing still

 private:
  Vec _place, _velocity;
  double _tilt = 0, _target_tilt = 0;
  bool _on_floor = false, _touches_wall = false;
  Vec _settled_place;
  int _settled_revision = -1;  // of the ground on which it came to rest
};
