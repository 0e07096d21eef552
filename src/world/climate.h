#pragma once

#include "engine/widget.h"
#include "world/rules/satellite_system.h"

// The weather of a match as players see it: the sky takes its colour, and the air shows what it does to
// shots, so that nobody has to read it. One phase fades into the next. It changes nothing.
class Climate : public Living {
 public:
  Climate(Schedule&, const SatelliteSystem&);

  Part sky(Vec glass) const;                      // on the glass, before the backdrop
  Part air(Vec glass, Vec effective_wind) const;  // likewise, before the world
  Part aura() const;                              // in the world, behind the satellite

 private:
  template <class Show>
  Part both(const Place& place, Show show) const;

  std::array<WeatherPhase, 2> _phases;  // each keeps its place, and what flies there
  size_t _latest = 0;
  Seconds _since = -10;
};
