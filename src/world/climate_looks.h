#pragma once

#include "engine/widget.h"

// What a weather shows at one moment.
struct Moment {
  Seconds now;
  Vec glass = {}, wind = {};
  Vec at(Vec on_small_glass) const { return on_small_glass * glass * Vec(1 / 1280.0, 1 / 720.0); }
};

// In the sky, behind the island.
Part moon(const Moment&);
Part distant_bolts(const Moment&);

// Before it. All are thin, so that mobiles stay easy to find.
Part floating_dust(const Moment&);
Part ribbons(const Moment&);  // that fly with the wind
Part fog_banks(const Moment&);
Part prisms(const Moment&);
Part ruby_edge(const Moment&);  // of the glass

// Behind the satellite.
Part corona(const Moment&);
Part looking_glass(const Moment&);
Part embers(const Moment&);
