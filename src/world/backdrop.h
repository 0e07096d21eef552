#pragma once

#include "engine/stage.h"
#include "world/rules/map_loader.h"

// What lies behind an island: a picture that fills the glass, and over it the same one, larger, which follows
// the camera a little.
Part backdrop(const MapData& map, const Camera& camera, Vec glass);

// Everything that has to be loaded before a world is seen.
std::vector<std::string> pictures_of(const MapData& map);
