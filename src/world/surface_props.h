#pragma once

#include "engine/widget.h"
#include "world/rules/destructible_terrain.h"
#include "world/rules/standing_props.h"

std::string prop_picture(const std::string& key);

// Draws the totems, monuments and the bridge. Whatever loses its ground falls and fades.
class SurfaceProps : public Widget {
 public:
  SurfaceProps(std::vector<std::string> surface_prop_keys, const DestructibleTerrain& terrain);

 private:
  Part picture() override;

  struct Fallen {
    StandingProps::Prop prop;
    Seconds since;
  };
  StandingProps _standing;
  std::vector<Fallen> _fallen;
};
