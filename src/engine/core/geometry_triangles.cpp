#include <numeric>

#include "engine/core/geometry.h"

namespace engine {
namespace {

struct Corner {
  double x = 0, y = 0;
  int before = 0, after = 0;
  int next = -1;       // in the same cell
  bool hollow = true;  // reflex: what is solid takes half a turn or more around it
};

// Above 0 where c lies to the right of the way from a to b, which is where outlines are solid.
double turn(const Corner& a, const Corner& b, const Corner& c) {
  return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
}
bool same_place(const Corner& a, const Corner& b) {
  return a.x == b.x && a.y == b.y;
}

// Ear clipping: cuts triangles off a ring of corners, until nothing is left. Holes are first joined to the
// ring by a way there and back. Only a hollow corner can lie in the way of a cut, so just those are looked
// up, in a grid.
class Ring {
 public:
  explicit Ring(const Outline& outline) { _start = add(outline); }
  void join(const Outline& hole);
  void cut(std::vector<Vec>& triangles);

 private:
  int add(const Outline& outline);
  int seen_from(int corner) const;
  bool opens_to(int corner, const Corner& place) const;
  void link(int before, int after) { _corners[before].after = after, _corners[after].before = before; }
  void remove(int corner);
  void update_hollow(int corner);
  void sort_hollow();
  bool is_ear(int corner);
  bool enters(const Corner& corner, const Corner& a, const Corner& b, const Corner& c) const;
  int cut_anyway(int from, std::vector<Vec>& triangles);
  void add_triangle(int corner, std::vector<Vec>& triangles) const;
  int column(double x) const { return std::clamp(int((x - _left) / _cell), 0, _columns - 1); }
  int row(double y) const { return std::clamp(int((y - _top) / _cell), 0, _rows - 1); }

  std::vector<Corner> _corners;
  int _start = 0, _remaining = 0;
  double _left = 0, _top = 0, _cell = 1;
  int _columns = 1, _rows = 1;
  std::vector<int> _cells;  // the first of its hollow corners
};

int Ring::add(const Outline& outline) {
  const int first = int(_corners.size());
  for (const Vec point : outline) {
    const int here = int(_corners.size());
    _corners.push_back({point.x, point.y, here - 1, here + 1});
  }
  link(int(_corners.size()) - 1, first);
  return first;
}

// Does the ring's inside, at this corner, lie towards the place?
bool Ring::opens_to(int corner, const Corner& place) const {
  const Corner &here = _corners[corner], &before = _corners[here.before], &after = _corners[here.after];
  const bool right_of_in = turn(before, here, place) > 0, right_of_out = turn(here, after, place) > 0;
  return turn(before, here, after) > 0 ? right_of_in && right_of_out : right_of_in || right_of_out;
}

// A corner of the ring from which a straight line to this corner of a hole, its leftmost, crosses nothing.
int Ring::seen_from(int hole) const {
  constexpr double ROUNDING = 0.01;  // holes may stick out by so much
  const Corner& from = _corners[hole];
  int best = -1;
  double wall = -INFINITY;
  int i = _start;
  do {  // the nearest edge to the left
    const Corner &a = _corners[i], &b = _corners[a.after];
    if (a.y >= from.y && b.y <= from.y && a.y > b.y) {
      const double x = a.x + (from.y - a.y) * (b.x - a.x) / (b.y - a.y);
      if (x <= from.x + ROUNDING && x > wall) wall = x, best = a.x < b.x ? i : a.after;
    }
  } while ((i = _corners[i].after) != _start);
  if (best < 0) return -1;

  // Corners between it and the hole may hide its end. The one at the smallest angle is hidden by none.
  const Corner end = _corners[best], hit = {wall, from.y};
  const double side = end.y > from.y ? 1 : -1;
  double least = INFINITY, nearest = -INFINITY;
  do {
    const Corner& it = _corners[i];
    if (it.x < end.x || it.x > from.x || side * (it.y - from.y) < 0 || side * turn(end, from, it) > 0 ||
        side * turn(hit, end, it) > 0)
      continue;
    const bool there = same_place(it, from);
    const double slope = there ? 0 : std::abs(it.y - from.y) / (from.x - it.x);
    if ((slope < least || (slope == least && it.x > nearest)) &&
        opens_to(i, there ? _corners[from.after] : from))
      least = slope, nearest = it.x, best = i;
  } while ((i = _corners[i].after) != _start);
  return best;
}

void Ring::join(const Outline& outline) {
  const int first = add(outline);
  int hole = first;
  for (int i = first; i < int(_corners.size()); ++i)
    if (std::pair(_corners[i].x, _corners[i].y) < std::pair(_corners[hole].x, _corners[hole].y)) hole = i;
  const int ring = seen_from(hole);
  if (ring < 0) return;

  const int hole_goes_on = _corners[hole].after, ring_goes_on = _corners[ring].after;
  if (same_place(_corners[hole], _corners[ring])) {
    link(ring, hole_goes_on), link(hole, ring_goes_on);
    return;
  }
  const int back = int(_corners.size());
  _corners.push_back(_corners[hole]);
  _corners.push_back(_corners[ring]);
  link(ring, hole), link(_corners[back].before, back), link(back, back + 1), link(back + 1, ring_goes_on);
}

void Ring::update_hollow(int corner) {
  Corner& it = _corners[corner];
  it.hollow = turn(_corners[it.before], it, _corners[it.after]) <= 0;
}

void Ring::sort_hollow() {
  double right = _left = _corners[_start].x, bottom = _top = _corners[_start].y;
  _remaining = 0;
  int i = _start;
  do {
    const Corner& it = _corners[i];
    _left = std::min(_left, it.x), right = std::max(right, it.x);
    _top = std::min(_top, it.y), bottom = std::max(bottom, it.y);
    update_hollow(i);
    ++_remaining;
  } while ((i = _corners[i].after) != _start);

  const double width = right - _left, height = bottom - _top;
  _cell = std::max({std::sqrt(width * height / _remaining), width / _remaining, height / _remaining, 1e-3});
  _columns = int(width / _cell) + 1, _rows = int(height / _cell) + 1;
  _cells.assign(size_t(_columns * _rows), -1);
  do {
    Corner& it = _corners[i];
    if (it.hollow) it.next = std::exchange(_cells[size_t(row(it.y) * _columns + column(it.x))], i);
  } while ((i = _corners[i].after) != _start);
}

// Does the outline lead from a corner on the triangle's border into the triangle?
bool Ring::enters(const Corner& corner, const Corner& a, const Corner& b, const Corner& c) const {
  return std::ranges::any_of(std::array{corner.before, corner.after}, [&](int end) {
    const Corner& to = _corners[end];
    return (turn(a, b, corner) > 0 || turn(a, b, to) > 0) && (turn(b, c, corner) > 0 || turn(b, c, to) > 0) &&
           (turn(c, a, corner) > 0 || turn(c, a, to) > 0);
  });
}

// Can the triangle at this corner be cut off? Nothing of the outline may lie in it.
bool Ring::is_ear(int corner) {
  const Corner& b = _corners[corner];
  if (b.hollow) return false;
  const Corner &a = _corners[b.before], &c = _corners[b.after];
  const auto [left, right] = std::minmax({a.x, b.x, c.x});
  const auto [top, bottom] = std::minmax({a.y, b.y, c.y});
  const int last_row = row(bottom), first_column = column(left), last_column = column(right);
  for (int row = this->row(top); row <= last_row; ++row)
    for (int column = first_column; column <= last_column; ++column) {
      int* link = &_cells[size_t(row * _columns + column)];
      while (*link >= 0) {
        Corner& it = _corners[*link];
        if (!it.hollow) {  // no longer
          *link = it.next;
          continue;
        }
        link = &it.next;
        if (it.x < left || it.x > right || it.y < top || it.y > bottom || &it == &a || &it == &c) continue;
        const double ab = turn(a, b, it), bc = turn(b, c, it), ca = turn(c, a, it);
        if (ab < 0 || bc < 0 || ca < 0) continue;
        if ((ab > 0 && bc > 0 && ca > 0) || enters(it, a, b, c)) return false;
      }
    }
  return true;
}

void Ring::remove(int corner) {
  Corner& it = _corners[corner];
  it.hollow = false;
  link(it.before, it.after);
  update_hollow(it.before), update_hollow(it.after);
  --_remaining;
}

void Ring::add_triangle(int corner, std::vector<Vec>& triangles) const {
  const Corner& it = _corners[corner];
  for (const int i : {it.before, corner, it.after}) triangles.emplace_back(_corners[i].x, _corners[i].y);
}

// There's no ear left: corners lie on a line, or the outline crosses itself. Takes what does the least harm.
int Ring::cut_anyway(int from, std::vector<Vec>& triangles) {
  int best = from;
  double least = INFINITY;
  int i = from;
  do {
    const Corner& it = _corners[i];
    const double size = std::abs(turn(_corners[it.before], it, _corners[it.after]));
    if (size < least) least = size, best = i;
  } while ((i = _corners[i].after) != from);
  if (!_corners[best].hollow) add_triangle(best, triangles);
  remove(best);
  return _corners[best].after;
}

void Ring::cut(std::vector<Vec>& triangles) {
  sort_hollow();
  int tried = 0;
  for (int i = _start; _remaining >= 3;) {
    if (is_ear(i)) {
      add_triangle(i, triangles);
      remove(i);
      i = _corners[_corners[i].after].after;  // not the next: that would make a fan of splinters
      tried = 0;
    } else if (++tried > _remaining) {
      i = cut_anyway(i, triangles);
      tried = 0;
    } else {
      i = _corners[i].after;
    }
  }
}

// By most of its corners that don't lie on the other's border, since holes may touch it.
bool lies_in(const Outline& inner, const Outline& outer) {
  int votes = 0;
  for (size_t i = 0; i < inner.size() && std::abs(votes) < 3; ++i) {
    const Vec it = inner[i];
    bool in = false, on = false;
    for (size_t k = 0; k < outer.size(); ++k) {
      const Vec a = outer[k], b = outer[k + 1 == outer.size() ? 0 : k + 1];
      if (a == it) on = true;
      if ((a.y > it.y) == (b.y > it.y)) continue;
      const double x = a.x + (double(it.y) - a.y) * (double(b.x) - a.x) / (double(b.y) - a.y);
      if (x == it.x) on = true;
      if (x < it.x) in = !in;
    }
    if (!on) votes += in ? 1 : -1;
  }
  return votes >= 0;
}

}  // namespace

std::vector<Vec> triangles(const std::vector<Outline>& with_holes) {
  std::vector<Outline> solids, holes;
  std::vector<double> sizes;
  for (Outline& outline : inside::valid(with_holes)) {
    const double size = area(outline);
    if (size > 0) sizes.push_back(size);
    if (size != 0) (size > 0 ? solids : holes).push_back(std::move(outline));
  }

  std::vector<std::vector<std::pair<float, const Outline*>>> holes_of(solids.size());  // by their left ends
  for (const Outline& hole : holes) {
    size_t home = solids.size();
    for (size_t i = 0; i < solids.size(); ++i)
      if ((home == solids.size() || sizes[i] < sizes[home]) &&
          (solids.size() == 1 || lies_in(hole, solids[i])))
        home = i;
    if (home < solids.size()) holes_of[home].emplace_back(around(hole).x, &hole);
  }

  std::vector<Vec> triangles;
  for (size_t i = 0; i < solids.size(); ++i) {
    Ring ring(solids[i]);
    std::ranges::stable_sort(holes_of[i], {}, [](const auto& hole) { return hole.first; });
    for (const auto& [left, hole] : holes_of[i]) ring.join(*hole);
    ring.cut(triangles);
  }
  return triangles;
}

}  // namespace engine
