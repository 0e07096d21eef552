#pragma once

#include "engine/widget.h"

// The shield over a mobile. It lights up where a hit meets it, and bursts into shards with its last point.
Part shield_dome(bool holds, double lit, Seconds since_burst);
