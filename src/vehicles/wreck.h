#pragma once

#include "catalogue/vehicle_definitions.h"
#include "engine/widget.h"

// What is left of a mobile: its hull, burnt by the build, whose embers still glow.
Part burnt_hull_of(MobileId, Seconds now);
std::vector<std::string> wreck_pictures(MobileId);

// What goes on around it: scrap, smoke from the empty seat, and two short circuits that crackle from the
// moment on in which it was wrecked.
Part wreckage(bool faces_right, Seconds since_wrecked);
