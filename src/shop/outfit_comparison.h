#pragma once

#include "catalogue/cosmetics.h"
#include "engine/widget.h"

// Six gauges: what one outfit is good for, and how that differs from another one, which is worn.
Part compared(const AvatarLoadout& shown, const AvatarLoadout& worn);
