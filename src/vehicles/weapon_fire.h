#pragma once

#include "catalogue/vehicle_definitions.h"
#include "engine/widget.h"

// What is seen at a weapon's mouth, in the weapon's colour: light that gathers until it fires, and then
// flame, sparks and smoke.
Part charge_glow(WeaponType, double charge, Seconds now);
Part muzzle_flash(WeaponType, double direction, Seconds age);
