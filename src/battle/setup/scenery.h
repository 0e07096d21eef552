#pragma once

#include "engine/stage.h"
#include "world/rules/map_loader.h"
#include "world/rules/satellite_system.h"

// The air around an island: clouds in the sky, and in the world shafts of light, mist over the abyss, motes,
// the column of the force phase and whatever the wind carries along. A phone that saves its battery shows
// less of it.
class Scenery : public Living {
 public:
  Scenery(Stage&, Random&, const MapData&, bool saves_battery);

  Part sky(const Camera&) const;              // on the glass, before the backdrop
  Part behind(const SatelliteSystem&) const;  // the island, in the world
  Part before(Vec effective_wind) const;      // likewise

 private:
  struct Cloud {
    Vec at;
    double width, speed;
  };
  Task drift();

  const Stage& _stage;
  Random& _random;
  const MapData _map;
  const bool _saves_battery;
  std::vector<Cloud> _clouds;
};
