#pragma once

#include "engine/stage.h"
#include "world/rules/map_loader.h"

// What lies behind an island: a picture that fills the glass where one sees the whole island, and grows with
// it from near. It follows the camera a little, as what is far away does.
Part backdrop(const MapData& map, const Camera& camera, Vec glass);

std::string background_of(const MapData& map);  // its picture

// Everything that has to be loaded before a world is seen.
std::vector<std::string> pictures_of(const MapData& map);
