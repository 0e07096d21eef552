#pragma once

#include "world/rules/island.h"

// Floors, by the height of their normal: the cosine of their slope.
inline constexpr double STEEPEST_FLOOR = 0.2079;  // 78 degrees: what a mobile can drive on
inline constexpr double STEEPEST_REST = 0.8746;   // 29 degrees: where it stands when nobody drives it
inline constexpr double NOTHING_HOLDS = 2;        // it falls as far as there is room

inline bool is_floor(Vec normal) {
  return -normal.y >= STEEPEST_FLOOR;
}
// The way along a surface, to the right.
inline Vec along(Vec normal) {
  return normal.y < 0 ? Vec(-normal.y, normal.x) : Vec(normal.y, -normal.x);
}

// A mobile as the ground knows it: a circle that stands on its lowest point, and goes as far as the island
// lets it. It's a plain value, so whoever wants to know what would happen tries it with a copy.
struct RoundBody {
  static constexpr double RADIUS = 26;
  static constexpr double STILL = 0.05;  // if it comes no further in a tick, it stands

  const Island* island;
  Vec place;

  bool fits() const;

  // By rock below its middle, or by the sides of a gap that is too narrow for it. Else the abyss has it.
  bool is_carried() const;

  // Where it would stand, a little further on, after a step up.
  std::optional<Vec> ledge_ahead(double across) const;

  std::optional<Contact> move(Vec way);  // until it hits something

  // Along floors, uphill and downhill at one speed, until a wall.
  struct Rolled {
    double left;  // of the way
    bool met_wall = false;
  };
  Rolled roll(Vec floor, double way);

  // Off whatever is too steep to hold it. True if something does; `floor` is the normal that it touched last.
  bool slide_down(double depth, double steepest_hold, Vec& floor);

  // When it doesn't fit: a little aside, back to where it was, off a wall, or onto the floor that is near.
  void leave_rock(Vec before);

 private:
  Vec centre() const { return place + Vec(0, -RADIUS); }
  bool slip_aside();
  bool step_off_wall();
  void climb_onto_floor();
};
