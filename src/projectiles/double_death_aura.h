#pragma once

#include "engine/widget.h"

// Flames and a badge on a shot that does double damage. It lies around the shot.
Part double_death_aura(Vec velocity, Seconds now);
