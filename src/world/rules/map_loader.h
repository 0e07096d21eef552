#pragma once

#include <map>

#include "engine/core/files.h"
#include "engine/core/record.h"

// One map, as its file states it, with x already in world pixels. Texts and colours that are missing are the
// theme's.
struct MapData {
  std::string id, name, theme = "default";
  std::string bg_texture, terrain_texture, border_texture, bgm_track;
  std::optional<Colour> border_color, rim_color, mist_color, ray_color, particle_color;
  double arch_thickness_px = 210, bastion_thickness_px = 386, sculpt_seed = 1.1;
  bool has_sky_clouds = true;
  std::vector<std::string> surface_props;
  double gravity = 400;   // world pixels per second squared; may be 0 or less
  double wind_max = 115;  // the greatest length of the wind
  Colour terrain_color = 0x2e5c1e, bg_color = 0x14161d;
  std::vector<Vec> terrain_points;  // the ground from left to right, before it's shaped
  Record others;                    // weather profile, platforms, spawn points: nothing reads them yet
};

// Reads the maps, each once. Whatever is wrong with a file is logged, and the file is read again the next
// time.
class MapLoader {
 public:
  explicit MapLoader(const Files& resources) : _resources(resources) {}

  // By id or path, which may come from the server; it never leads out of the maps' folder. What is returned
  // lives as long as the loader.
  const MapData* load_map(const std::string& map);
  std::string get_map_name(const std::string& map);  // the id itself when there's no such map

  // Maps are numbered without gaps: the inside of an app's package can't be listed.
  const std::vector<std::string>& get_available_map_files();

  static std::optional<MapData> validate_and_format(const Record& file, const std::string& path);

 private:
  const Files& _resources;
  std::map<std::string, MapData> _maps;  // by path
  std::vector<std::string> _available;
};
