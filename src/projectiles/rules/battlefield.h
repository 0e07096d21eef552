#pragma once

#include "vehicles/rules/vehicle_base.h"

// Whatever a shot may touch. Whoever owns the shots owns all of this too.
struct Battlefield {
  DestructibleTerrain& terrain;
  const SatelliteSystem& weather;
  OrbitalCannon& cannon;
  Mobiles& mobiles;

  const Island& island() const { return terrain.island(); }
  const ColumnTable& columns() const { return terrain.columns(); }
};
