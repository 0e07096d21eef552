/*
 * Sorts an island's outlines into strips of rim, underside and scorched edge, and finds the
 * stretches that one crater has burnt. edges_of lists the craters by columns, cuts an outline
 * where the kind of its edges changes, and measures the rock behind strips that aren't rims.
 * part_within copies those measures, so it needs strips whose `rock` is filled. Directions into
 * the rock rely on outlines that keep it to the right of their way.
 */
#include "world/island_edges.h"

namespace {

constexpr double SCORCHED_AROUND = 6;  // so far beyond its radius a crater blackens what it meets
constexpr double FACES_UP = -0.3;      // of an edge's normal
constexpr double STEP = 6.5;           // into the rock
constexpr float SPECK = 0.1f;          // shorter edges aren't drawn

bool reaches(const CraterEntry& crater, Vec place) {
  return crater.reaches(place.x, place.y, SCORCHED_AROUND);
}

// All craters, by the columns of the world that they touch: an island has a thousand edges, and a long match
// a hundred craters.
class Craters {
 public:
  // Only a reference to the island's list is kept, so this must not outlive the island, nor may
  // the list change meanwhile.
  explicit Craters(const Island& island) : _all(island.carved_craters_history()) {
    for (uint32_t i = 0; i < _all.size(); ++i) {
      // The same margin as in reaches(): with a smaller one, a place near a column's border could
      // miss its crater.
      const double reach = _all[i].radius + SCORCHED_AROUND;
      for (int at = column(_all[i].x - reach); at <= column(_all[i].x + reach); ++at)
        _columns[size_t(at)].push_back(i);
    }
  }
  bool reach(Vec place) const {
    const auto& near = _columns[size_t(column(place.x))];
    return std::ranges::any_of(near, [&](uint32_t i) { return reaches(_all[i], place); });
  }

 private:
  static constexpr int COLUMNS = 64;
  static int column(double x) {
    const double part = (x - MAP_ISLAND_MIN_X) / (MAP_ISLAND_MAX_X - MAP_ISLAND_MIN_X);
    // What lies beyond the map goes to the first or last column, for craters and places alike.
    return std::clamp(int(part * COLUMNS), 0, COLUMNS - 1);
  }
  const std::vector<Island::Crater>& _all;
  std::array<std::vector<uint32_t>, COLUMNS> _columns;
};

enum Kind : uint8_t { RIM, UNDERSIDE, SCORCHED, NOT_SEEN };

Kind kind_of(Vec from, Vec to, const Craters& craters) {
  const Vec way = to - from;
  const float length = way.length();
  if (length < SPECK) return NOT_SEEN;
  // Asked before the direction, so burnt ground is never a rim. Only the edge's middle counts.
  if (craters.reach((from + to) * 0.5)) return SCORCHED;
  // This is the height of the outward normal, negative when it points up. A way of (10, 0) gives
  // -1, a rim; (2, 10) gives about -0.2, so steep walls count as undersides.
  return -way.x / length < FACES_UP ? RIM : UNDERSIDE;
}

// Cuts a closed outline where its kind changes. `kind_of_edge` tells that of the edge from a point to the
// next.
void cut(const Outline& outline, auto&& kind_of_edge, auto&& add) {
  std::vector<Kind> kinds(outline.size());
  for (size_t i = 0; i < outline.size(); ++i)
    kinds[i] = kind_of_edge(outline[i], outline[(i + 1) % outline.size()]);
  std::vector<size_t> seen;
  for (size_t i = 0; i < kinds.size(); ++i)
    if (kinds[i] != NOT_SEEN) seen.push_back(i);
  if (seen.empty()) return;

  size_t first = 0;  // edge after a change, so that no strip is cut where the outline happens to begin
  // Of the kinds rim, rim, underside, underside, rim it picks the third edge. The last rim then
  // joins the first two in one strip.
  while (first < seen.size() && kinds[seen[first]] == kinds[seen[(first + seen.size() - 1) % seen.size()]])
    ++first;
  // No change anywhere: the whole outline is one closed strip, unseen short edges included.
  if (first == seen.size()) return add(kinds[seen[0]], EdgeStrip{outline, true});
  EdgeStrip strip;
  for (size_t i = 0; i < seen.size(); ++i) {
    const size_t edge = seen[(first + i) % seen.size()], next = seen[(first + i + 1) % seen.size()];
    if (strip.points.empty()) strip.points.push_back(outline[edge]);
    // Only the edge's end is added, as its start is already there. Across a skipped edge the strip
    // jumps by less than SPECK.
    strip.points.push_back(outline[(edge + 1) % outline.size()]);
    if (i + 1 == seen.size() || kinds[next] != kinds[edge]) add(kinds[edge], std::exchange(strip, {}));
  }
}

// In steps, by the columns: it needn't be exact, and a thousand points ask.
std::vector<float> rock_behind(const EdgeStrip& strip, const ColumnTable& columns, double most) {
  const std::vector<Vec> ways = inwards(strip);
  std::vector<float> rock(ways.size());
  for (size_t i = 0; i < ways.size(); ++i) {
    // Looks one step ahead and stops at the first air. Seven steps make 45.5, hence the cut to 44
    // below. A gap between two steps goes unnoticed.
    double depth = 0;
    while (depth < most && columns.is_point_solid(strip.points[i] + ways[i] * (depth + STEP))) depth += STEP;
    rock[i] = float(std::min(depth, most));
  }
  return rock;
}

}  // namespace

std::vector<Vec> inwards(const EdgeStrip& strip) {
  const auto& points = strip.points;
  const size_t count = points.size();
  const auto from_edge = [&](size_t i) {
    const Vec way = points[(i + 1) % count] - points[i];
    // With y downwards this is the right-hand side: a way of (1, 0) gives (0, 1). The least length
    // keeps a doubled point from dividing by zero.
    return Vec(-way.y, way.x) * (1 / std::max(way.length(), 1e-6f));
  };
  std::vector<Vec> ways;
  for (size_t i = 0; i < count; ++i) {
    const bool first = !strip.closed && i == 0, last = !strip.closed && i + 1 == count;
    // The sum of both edges' normals halves the corner. An open end has only one edge to go by.
    const Vec both = (first ? Vec() : from_edge((i + count - 1) % count)) + (last ? Vec() : from_edge(i));
    ways.push_back(both * (1 / std::max(both.length(), 1e-6f)));
  }
  return ways;
}

IslandEdges edges_of(const Island& island) {
  const Craters craters(island);
  IslandEdges edges;
  for (const Outline& outline : island.active_polygons())
    cut(
        outline,
        [&](Vec from, Vec to) { return kind_of(from, to, craters); },
        [&](Kind kind, EdgeStrip strip) {
          if (kind != RIM)
            strip.rock = rock_behind(strip, island.columns(), kind == SCORCHED ? BURNT : SHADED);
          (kind == RIM         ? edges.rims
           : kind == UNDERSIDE ? edges.undersides
                               : edges.scorched)
              .push_back(std::move(strip));
        });
  return edges;
}

std::vector<EdgeStrip> part_within(const std::vector<EdgeStrip>& scorched, const CraterEntry& crater) {
  std::vector<EdgeStrip> parts;
  for (const EdgeStrip& strip : scorched) {
    EdgeStrip part;
    const auto add = [&](size_t point) {
      part.points.push_back(strip.points[point]);
      part.rock.push_back(strip.rock[point]);
    };
    const auto end = [&] {
      if (!part.points.empty()) parts.push_back(std::exchange(part, {}));
    };
    const size_t count = strip.points.size();
    // An open strip has one edge fewer than points. Written as a sum, this also holds for an empty
    // one, where `count - 1` would wrap round.
    for (size_t i = 0; i + !strip.closed < count; ++i) {
      const size_t next = (i + 1) % count;
      // The same test of the middle as in kind_of.
      if (!reaches(crater, (strip.points[i] + strip.points[next]) * 0.5)) {
        end();
        continue;
      }
      if (part.points.empty()) add(i);
      add(next);
    }
    // Parts are always open: a stretch across a closed strip's first point comes out as two, and a
    // ring burnt all round repeats its first point at the end.
    end();
  }
  return parts;
}
