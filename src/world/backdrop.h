#pragma once

#include "engine/stage.h"
#include "world/rules/map_loader.h"

// What lies behind an island: a picture that fills the glass, and over it the same one, larger, which follows
// the camera a little.
Part backdrop(const MapData& map, const Camera& camera, Vec glass);
std::string backdrop_picture(const MapData& map);
