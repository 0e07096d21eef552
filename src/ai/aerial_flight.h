#pragma once

#include "ai/shot_simulator.h"

// The flight of whatever doesn't burrow. A plan asks for hundreds, so where nothing can happen it leaps, and
// comes out exactly where it would have come tick by tick.
ShotSimResult fly_through_air(const ShotSimulator&, const SimulatedShot&);
