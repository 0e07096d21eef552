#pragma once

#include "catalogue/vehicle_definitions.h"
#include "engine/paint.h"

// How a shot travels, as a sketch: through the air, or below the ground.
struct TrajectorySketch {
  ShotEffect effect = {};
  WeaponType weapon = WeaponType::SHOT1;
  bool burrows = false;
  void paint(Painter p) const;
};
