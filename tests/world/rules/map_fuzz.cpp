/*
 * Feeds arbitrary bytes to the map reader and traps if an accepted map gives anything but one
 * outline, then cuts a crater into it.
 */
#include "world/rules/island.h"
#include "world/rules/themes.h"

extern "C" int LLVMFuzzerTestOneInput(const unsigned char* data, size_t size) {
  const auto file = Record::read(std::string(reinterpret_cast<const char*>(data), size));
  if (!file) return 0;
  const auto map = MapLoader::validate_and_format(*file, "fuzz");
  if (!map) return 0;
  Island island(design_island(*map).shape);
  if (island.active_polygons().size() != 1) __builtin_trap();
  island.destroy_area({1400, 500}, 60);
  return 0;
}
