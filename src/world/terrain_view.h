#pragma once

#include "world/island_looks.h"
#include "world/surface_props.h"

// Draws the island as it is, with its props, the glow of fresh craters and the rubble that flies out of them.
// It lies in the world, at its origin. After a crater only those stretches of the edge are painted again that
// have changed.
class TerrainView : public Widget {
 public:
  TerrainView(const DestructibleTerrain& terrain, IslandLook look);

 private:
  using Strips = std::vector<SharedStrip>;  // null where one has gone
  struct Fresh {                            // a crater that glows, or throws rubble
    CraterEntry crater;
    Seconds since;
    Strips glowing;
  };

  struct Falling {
    std::shared_ptr<const Outline> crumb;
    Seconds since;
  };

  Part picture() override;
  Part fresh(const Fresh&) const, falling(const Falling&) const;
  void follow(const Island&);
  void note_fresh(const Island&);

  const IslandLook _look;
  Own<SurfaceProps> _props;
  std::shared_ptr<const std::vector<Vec>> _triangles;
  Strips _rims, _undersides, _scorched;
  std::vector<Fresh> _fresh;
  std::vector<Falling> _falling;
  size_t _craters_seen = 0;
  int _times_restored = 0;
};
