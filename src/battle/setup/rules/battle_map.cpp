/*
 * Turns a map's name into its data, with a draw by seed for RANDOM_MAP and a built-in island if
 * loading fails.
 */
#include "battle/setup/rules/battle_map.h"

#include "profile/next_match.h"

const std::string& random_battle_map(const std::vector<std::string>& all, int64_t seed) {
  // Unsigned, so a negative seed can't give a negative index. Seed 7 of three maps gives index 1.
  return all[uint64_t(seed) % all.size()];
}

MapData load_battle_map(MapLoader& loader, const std::string& map, int64_t seed) {
  const auto& all = loader.get_available_map_files();
  const bool is_random = map == RANDOM_MAP && !all.empty();
  const MapData* found = loader.load_map(is_random ? random_battle_map(all, seed) : map);
  return found ? *found : create_fallback_map();
}

MapData create_fallback_map() {
  return {
      .name = "Arena Fallback",
      .theme = "floresta",
      .arch_thickness_px = 212,
      .bastion_thickness_px = 388,
      .sculpt_seed = 1.1,
      .gravity = 400,
      .wind_max = 115,
      .terrain_color = 0x4a702c,
      .bg_color = 0x1e222a,
      .terrain_points = {{20, 500}, {1420, 470}, {2820, 500}}};
}
