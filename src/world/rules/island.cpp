/*
 * Keeps the rock, the column table and the crater history in step. New craters go through add,
 * which cuts them in order and renews both forms of the ground. A list that doesn't continue the
 * history goes back to the last snapshot, or to the uncarved island, and is cut from there.
 */
#include "world/rules/island.h"

#include "world/rules/crater_cut.h"

Island::Island(IslandShape shape)
    : _ground({shape.build_sculpted_island_polygon()}),
      _columns(std::make_shared<IslandShape>(std::move(shape)), _ground.outlines()),
      _last_snapshot{0, _ground.outlines()} {
  _columns.revision = 1;
}

bool Island::destroy_area(Vec explosion_center, double radius) {
  const CraterEntry crater(explosion_center.x, explosion_center.y, radius);
  if (!crater.valid()) return false;
  add({&crater, 1}, true);
  return true;
}

bool Island::append_remote_craters_incremental(const std::vector<CraterEntry>& whole_list) {
  const size_t known = _craters.size();
  const auto same = [](const CraterEntry& a, const CraterEntry& b) { return a.same_as(b); };
  // With 5 craters known and 7 in the list, the last 2 are cut.
  const bool goes_on =
      whole_list.size() >= known && std::equal(_craters.begin(), _craters.end(), whole_list.begin(), same);
  if (!goes_on) return apply_craters_snapshot(whole_list);
  if (whole_list.size() == known) return false;
  add(std::span(whole_list).subspan(known), false);
  return true;
}

bool Island::apply_craters_snapshot(const std::vector<CraterEntry>& whole_list) {
  const auto known_end = _craters.begin() + ptrdiff_t(_last_snapshot.craters);
  // The comparison is exact here, because the stored rock came from precisely these craters. The
  // history is never shorter than the snapshot: add only appends, and the erase below stops there.
  const bool goes_on = whole_list.size() >= _last_snapshot.craters &&
                       std::equal(_craters.begin(), known_end, whole_list.begin());
  if (!goes_on) _last_snapshot = {0, {_columns.uncarved().build_sculpted_island_polygon()}};
  _craters.erase(_craters.begin() + ptrdiff_t(_last_snapshot.craters), _craters.end());
  _ground.renew(_last_snapshot.rock);
  _columns.renew(_ground.outlines());
  ++_times_restored;
  add(std::span(whole_list).subspan(_last_snapshot.craters), false);
  _last_snapshot = {_craters.size(), active_polygons()};
  return true;
}

void Island::add(std::span<const CraterEntry> craters, bool made_here) {
  std::vector<Outline> rock = active_polygons();
  _crumbs.clear();
  bool changed = false;
  for (const CraterEntry& crater : craters) {
    // Cutting the same hole twice would smooth it twice.
    const bool repeated = !_craters.empty() && _craters.back().same_as(crater);
    if (!repeated && cut_crater(rock, crater, _crumbs)) changed = true;
    // A repeated crater is noted even so, or the history would no longer match the lists by
    // position.
    _craters.push_back({crater, made_here});
  }
  if (changed) {
    _ground.renew(std::move(rock));
    _columns.renew(_ground.outlines());
  }
  // It rises even with no craters to add, as the rock may just have gone back to a snapshot.
  ++_columns.revision;
}
