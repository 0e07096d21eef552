#pragma once

#include "world/rules/island_shape.h"
#include "world/rules/map_loader.h"

// What islands are made of.
struct Biome {
  const char* material;  // of its pictures, terrain_MATERIAL and border_MATERIAL
  Colour border_color, rim_color;
  std::vector<std::string> surface_prop_keys;  // names in src/assets/terrain/props
};

// The words by which maps name a place, each with all that comes of it. Several may stand for one biome or
// one background.
struct Theme {
  const char* id;
  const Biome& biome;
  const char* background;
  Colour clouds;  // over the background; CLEAR: none
  bool motes_rise = false;

  bool has_sky_clouds() const { return clouds.a > 0; }
};
const Theme& find_theme(const std::string& name);  // whatever its case; the forest for an unknown one

struct IslandLook {
  std::string terrain_texture, border_texture;
  Colour terrain_color, border_color;  // where the pictures are missing; the first is rubble too
  Colour rim_color;                    // of undersides
  std::vector<std::string> surface_prop_keys;
};
struct IslandDesign {
  IslandShape shape;
  IslandLook look;
};
IslandDesign design_island(const MapData&);
