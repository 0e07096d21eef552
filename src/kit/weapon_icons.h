#pragma once

#include "catalogue/vehicle_definitions.h"
#include "engine/paint.h"

struct WeaponIcon {  // its shot; what burrows lies in earth
  ShotEffect weapon = {};
  void paint(Painter p) const;
};
