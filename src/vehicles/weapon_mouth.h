#pragma once

#include "catalogue/vehicle_definitions.h"

// Where the drawn weapon of a mobile ends, in its picture of 460×340. Glow and flash stand there; the rules
// have a point of their own, from which shots start.
Vec weapon_mouth(MobileId);
