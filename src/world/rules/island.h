#pragma once

#include "world/rules/column_table.h"
#include "world/rules/craters.h"

// A floating island and every hole in it. The same map and the same craters in the same order give the same
// island on every phone, to the last bit, whether they came one by one or as a list.
class Island {
 public:
  struct Crater : CraterEntry {
    bool made_here;  // just now, not heard of from another player
  };

  explicit Island(IslandShape shape);

  const std::vector<Outline>& active_polygons() const { return _ground.outlines(); }  // caves are holes in it
  const Ground& ground() const { return _ground; }                                    // for rays and circles
  const ColumnTable& columns() const { return _columns; }
  const std::vector<Crater>& carved_craters_history() const { return _craters; }  // also those in the sky
  const std::vector<Outline>& crumbs() const { return _crumbs; }  // broke off with the last craters, and fall
  int times_restored() const { return _times_restored; }  // to its first form, with all craters cut anew

  // All say whether the history changed.
  bool destroy_area(Vec explosion_center, double radius);
  bool append_remote_craters_incremental(
      const std::vector<CraterEntry>& whole_list);  // cuts only what is new
  bool apply_craters_snapshot(const std::vector<CraterEntry>& whole_list);

 private:
  void add(std::span<const CraterEntry> craters, bool made_here);

  Ground _ground;
  ColumnTable _columns;
  std::vector<Crater> _craters;
  std::vector<Outline> _crumbs;
  struct {  // the island after the last snapshot. The next one mostly begins with the same craters
    size_t craters;
    std::vector<Outline> rock;
  } _last_snapshot;
  int _times_restored = 0;
};
