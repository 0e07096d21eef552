#pragma once

#include "ballistics/flight.h"
#include "world/rules/column_table.h"

struct ColumnBounds {  // both NO_GROUND_Y where there's no ground
  double top, bottom;
  bool has_ground() const { return is_ground(top); }
};
ColumnBounds query_terrain_column_bounds(const ColumnTable&, double x);

// Where between an open and a solid point the rock begins, as close as so many halvings come.
struct RockEdge {
  Vec open, solid;
};
RockEdge find_rock_edge(const ColumnTable&, RockEdge between, int halvings);

double eval_subterranean_u_profile(double u);  // how deep it is at a part of its way: 0 to 1

// A shot on its way through the rock, in a U under the surface, from where it went in until it comes out. The
// flight moves it as the aim line does; they differ only in what they make of its end.
//
//   burrow.step(columns);
//   … whom did it meet on its way to burrow.position()?
//   switch (burrow.look(columns)) …
class Burrow {
 public:
  enum Stage : uint8_t {
    GOES_ON,
    ERUPTS,        // at position(), just above the ground
    LEAVES_CLIFF,  // and flies on
    LEAKS,         // out of the island from below, and falls
    LOST_IN_CAVE,  // after UNDERGROUND_MAX_CAVITY_CROSS_PX without rock
  };
  static constexpr double UNDERGROUND_MAX_CAVITY_CROSS_PX = 160;

  Burrow(const ColumnTable&, Vec entry, Vec velocity, TrajStyle);

  void step(const ColumnTable&);   // one tick
  Stage look(const ColumnTable&);  // at what is there now

  Vec position() const { return _position; }
  Vec velocity() const { return _velocity; }
  double rock_crossed() const { return _rock; }  // in pixels of its way

 private:
  void move(const ColumnTable&, Seconds);
  double way_for_ground(double chord, double plain) const;
  Stage leak(double speed_x);

  // Settled by the speed, direction and weapon with which it went in.
  Vec _entry;
  double _span, _depth, _speed_x, _exit_y;

  Vec _position, _velocity;
  Vec _position_before, _velocity_before;  // this step
  double _across = 0, _u = 0;              // its way so far: in pixels, and as a part of the span
  double _bent = 0;                        // how far the ground has bent it off the plain U
  ColumnBounds _column;
  double _rock = 0, _cavity = 0, _chasm = 0;  // pixels of its way: in all rock, in this cave, over this abyss
};
