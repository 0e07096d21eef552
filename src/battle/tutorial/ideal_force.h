#pragma once

#include "ai/bot_mind.h"

// The force that brings a shot closest to the target, as a part of the greatest. A bot's eyes see the ground
// and all that a weapon does on its way; so what burrows finds the target, too.
double find_ideal_force(const BotView&, WeaponType, double angle, Vec target);
