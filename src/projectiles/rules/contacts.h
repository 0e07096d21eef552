#pragma once

#include "projectiles/rules/projectile_base.h"

// Whom or what a shot meets. A mobile's body is larger for shots than it is for the ground, and each of these
// questions spares the shooter in its own way: at the muzzle, while the shot is near it, and under the
// ground.

struct Met {
  Vec at;
  VehicleBase* mobile = nullptr;  // nobody: it's the island
  double part = 0;                // of the way
};

// On a shot's way of this tick. The first finds rock and the bodies themselves, the second a wide circle
// around them, which no capsule feels.
std::optional<Met> raycast_surface_impact(const ProjectileBase&, const Battlefield&);
std::optional<Met> find_swept_direct_hit_vehicle(const ProjectileBase&, const Battlefield&);

// What the shot's own circle touches: a bit for each seat, and one for the island.
inline constexpr unsigned TOUCHES_ROCK = 1 << SEATS;
unsigned touched_by(const ProjectileBase&, const Battlefield&);
bool may_touch(const ProjectileBase&, const VehicleBase&);

// The nearest but the shooter that a heal pot reaches.
VehicleBase* find_living_vehicle_near(const ProjectileBase&, const Battlefield&);

// Where a shot that met the ground lies on its surface.
Vec find_surface(const ProjectileBase&, const Battlefield&);
