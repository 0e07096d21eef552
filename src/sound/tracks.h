#pragma once

#include "engine/core/files.h"

// Which music belongs to which map and menu.
struct Track {
  std::string_view key, path;
  double gain_db = 0;  // for one that was recorded softer
};
const Track* find_menu_track(std::string_view context);
const Track* find_map_track(std::string_view map_id);

std::string normalize_map_id(const std::string& raw_map_id);  // "MAPAS/mapa_01.json" is "mapa_01"

// The custom path, or the map's own; empty if it has none. Where a custom MP3 is missing, an Ogg Vorbis file
// of the same name takes its place.
std::string resolve_map_bgm_path(
    const Files& resources, const std::string& map_id, const std::string& custom_path);
