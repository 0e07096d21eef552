#pragma once

#include "ballistics/flight.h"
#include "vehicles/rules/round_body.h"

// A mobile's body on the ground: how it drives, climbs, falls, tilts and comes to rest. It's one circle,
// which collides with the island and with nothing else, and its place is the lowest point of that. It's never
// left in rock.
class Chassis {
 public:
  static constexpr double RADIUS = RoundBody::RADIUS;
  static constexpr double DRIVE_SPEED = 90, FLOOR_SNAP = 32;

  explicit Chassis(Vec place) : _place(place) {}

  Vec place() const { return _place; }
  double tilt() const { return _tilt; }  // in radians; the right side lower is above 0
  Vec velocity() const { return _velocity; }
  bool is_on_floor() const { return _on_floor; }
  bool at_rest(const Island& island) const { return _settled_revision == island.columns().revision; }

  // Each tick has one of these. A drive of 0 is a fall, or a stand.
  struct Moved {
    double driven = 0;        // how far along the ground
    bool is_blocked = false;  // it met a wall
  };
  Moved move(const Island&, double drive, double gravity);
  void align_to_terrain(const Island&, bool faces_right);  // afterwards: eases its tilt

  // After the ground changed, or to be set down: at once onto ground that is less than 120 px below.
  void recalculate_slope(const Island&, bool faces_right);

  // By a blast: along the ground, over low steps, and not into walls or up cliffs.
  void push(const Island&, double by);
  void put(Vec place, double tilt = 0);                 // anywhere, standing still
  void rest_at(Vec place, double tilt, const Island&);  // as it came to rest in another player's match

 private:
  void adopt(RoundBody);  // goes where that has gone, and out of any rock
  bool snap(RoundBody&, double reach);
  Moved drive(RoundBody&, double way);
  Moved climb(RoundBody&, Vec ledge, double way);
  void stand(RoundBody&, double gravity);
  void fall(RoundBody&, double gravity, bool is_carried, double steepest_hold);
  bool leave_wall(const Island&);
  double target_tilt(const Island&, bool faces_right) const;

  Vec _place, _velocity;
  Vec _floor = {0, -1};       // its normal, where the body touches it
  std::optional<Vec> _ledge;  // onto which it's just climbing
  double _tilt = 0;
  bool _on_floor = false;
  bool _is_still = false;      // since the last tick
  int _settled_revision = -1;  // of the ground on which it came to rest
};
