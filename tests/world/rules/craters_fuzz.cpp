#include "world/rules/island.h"

// A peer's list as text; or, after a first byte of 0, craters of four bytes each, close together, which are
// cut one by one and as a list.
extern "C" int LLVMFuzzerTestOneInput(const unsigned char* data, size_t size) {
  std::vector<CraterEntry> craters;
  if (size > 0 && data[0] == 0) {
    for (size_t i = 1; i + 4 <= size && craters.size() < 60; i += 4)
      craters.emplace_back(900 + data[i], 400 + 2 * data[i + 1], 1 + data[i + 2] / 2.0 + data[i + 3] / 256.0);
  } else if (const auto record = Record::read(std::string(reinterpret_cast<const char*>(data), size))) {
    craters = read_craters(*record, nullptr).value_or(craters);
    if (craters.size() > 60) craters.resize(60);
  }
  Island one_by_one({}), at_once({});
  for (const CraterEntry& it : craters) one_by_one.destroy_area({it.x, it.y}, it.radius);
  at_once.append_remote_craters_incremental(craters);
  if (one_by_one.active_polygons() != at_once.active_polygons()) __builtin_trap();
  for (const CraterEntry& it : craters)
    if (it.radius > 8 && at_once.ground().solid({it.x, it.y})) __builtin_trap();
  return 0;
}
