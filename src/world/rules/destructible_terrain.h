#pragma once

#include "engine/core/life.h"
#include "world/rules/island.h"
#include "world/rules/themes.h"

// The island of one match. Questions see each crater at once, while `terrain_modified` comes once a step,
// however many there were.
class DestructibleTerrain {
 public:
  explicit DestructibleTerrain(const MapData& map) : _island(design_island(map).shape) {}

  Signal<> terrain_modified;

  const Island& island() const { return _island; }
  const ColumnTable& columns() const { return _island.columns(); }
  const Ground& ground() const { return _island.ground(); }
  const std::vector<Outline>& crumbs() const { return _crumbs; }  // that shots broke off in this step
  int terrain_revision() const { return columns().revision; }

  void destroy_area(Vec explosion_center, double radius);
  std::vector<CraterEntry> export_craters_snapshot() const;
  void append_remote_craters_incremental(const std::vector<CraterEntry>& whole_list);
  void apply_craters_snapshot(const std::vector<CraterEntry>& whole_list);

  void end_step();  // the match calls it when all else of its step is done

 private:
  Island _island;
  std::vector<Outline> _crumbs;
  bool _modified = false;
};
