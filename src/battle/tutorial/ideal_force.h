#pragma once

#include "ai/bot_mind.h"

// The force that brings a shot closest to the target, as a part of the greatest. Bots' simulation finds it,
// so it holds for all weapons, also for those that burrow.
double find_ideal_force(const BotView&, WeaponType, double angle, Vec target);
