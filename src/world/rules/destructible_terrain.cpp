/*
 * Passes craters on to the island and gathers what changed during a step: a flag that later calls
 * can't reset, and the crumbs of local shots, which the island itself forgets with its next
 * craters.
 */
#include "world/rules/destructible_terrain.h"

void DestructibleTerrain::destroy_area(Vec explosion_center, double radius) {
  if (!_island.destroy_area(explosion_center, radius)) return;
  _modified = true;
  std::ranges::copy(_island.crumbs(), std::back_inserter(_crumbs));
}
void DestructibleTerrain::append_remote_craters_incremental(const std::vector<CraterEntry>& whole_list) {
  _modified |= _island.append_remote_craters_incremental(whole_list);
}
void DestructibleTerrain::apply_craters_snapshot(const std::vector<CraterEntry>& whole_list) {
  _modified |= _island.apply_craters_snapshot(whole_list);
}

std::vector<CraterEntry> DestructibleTerrain::export_craters_snapshot() const {
  const auto& history = _island.carved_craters_history();
  return {history.begin(), history.end()};
}

// The flag is reset before the signal, and the crumbs are still there for its listeners.
void DestructibleTerrain::end_step() {
  if (std::exchange(_modified, false)) terrain_modified();
  _crumbs.clear();
}
