#pragma once

#include "kit/services.h"
#include "kit/surfaces.h"

inline constexpr Surface PINK = {0xf472b6, 0xdb2777, 0x831843, 0xfbcfe8};  // for women, as BLUE for men

// Shows whether the player's pilot is a man or a woman, and changes it.
Part gender_key(GlobalGame&);
