#include "engine/core/geometry.h"

namespace engine {
namespace {

constexpr double CELL = 32;        // several edges of a crater
constexpr size_t CELLS = 1 << 14;  // the most; then they grow
constexpr double FAR = 1e6;        // a question from beyond has no answer
constexpr double MARGIN = 0.01;    // more than all rounding

// How deep a circle may sink in before it counts as a hit. Places are rounded, and a joint of two level edges
// must not catch a circle that glides over it. A place where one came to stand still `fits`, so that allows
// twice as much.
constexpr double SKIN = 1 / 128.0;
constexpr double ROUNDING = 1 / 2048.0;  // of a place
constexpr double NEVER = 2;              // parts of the way go from 0 to 1

struct Point {  // exact for differences of places
  double x = 0, y = 0;
  Point() = default;
  Point(double x, double y) : x(x), y(y) {}
  Point(Vec place) : x(place.x), y(place.y) {}
};
Point operator-(Point a, Point b) {
  return {a.x - b.x, a.y - b.y};
}
Point operator+(Point a, Point b) {
  return {a.x + b.x, a.y + b.y};
}
Point operator*(Point a, double by) {
  return {a.x * by, a.y * by};
}
double cross(Point a, Point b) {
  return a.x * b.y - a.y * b.x;
}
double dot(Point a, Point b) {
  return a.x * b.x + a.y * b.y;
}
double length(Point a) {
  return std::sqrt(dot(a, a));
}
Vec rounded(Point a) {
  return {a.x, a.y};
}

bool near_enough(Vec place) {
  return std::abs(place.x) <= FAR && std::abs(place.y) <= FAR;
}

Point nearest_on(Point from, Point to, Point place) {
  const Point along = to - from;
  return from + along * std::clamp(dot(place - from, along) / dot(along, along), 0.0, 1.0);
}

// Where an edge crosses a height. It never leaves the edge's own columns.
double crossing(Vec from, Vec to, double y) {
  const double x = from.x + (y - from.y) * (double(to.x) - from.x) / (double(to.y) - from.y);
  return std::clamp(x, double(std::min(from.x, to.x)), double(std::max(from.x, to.x)));
}
// 1 where an edge that is crossed from the left leads into something solid, -1 where out of it, else 0.
int step_in(Vec from, Vec to, double y) {
  return (from.y > y) - (to.y > y);
}

// The part of the way after which a circle that is free of a point, or of an edge, touches it.
double touches(Point from, Point move, Point point, double radius) {
  const Point away = from - point;
  const double nearing = -dot(away, move), left = dot(away, away) - radius * radius;
  if (nearing <= 0) return NEVER;
  if (left <= 0) return 0;
  const double root = nearing * nearing - dot(move, move) * left;
  if (root < 0) return NEVER;
  const double part = left / (nearing + std::sqrt(root));
  return part <= 1 ? part : NEVER;
}
double touches(Point from, Point move, Point begin, Point end, double radius) {
  const Point along = end - begin;
  const double size = length(along);
  double before = cross(along, from - begin) / size, change = cross(along, move) / size;
  if (before < 0) before = -before, change = -change;
  if (before >= radius) {
    if (before + change >= radius) return NEVER;
    const double part = (radius - before) / change;
    const double place = dot(from + move * part - begin, along);
    if (place >= 0 && place <= size * size) return part;
  }
  return std::min(touches(from, move, begin, radius), touches(from, move, end, radius));
}

}  // namespace

struct Ground::Way {
  Point from, to, move = to - from;
  Point at(double part) const { return from + move * part; }
};

struct Ground::Hit {
  double part = NEVER;
  Edge edge;
  void take_if_sooner(double other_part, const Edge& other) {
    if (other_part < part) part = other_part, edge = other;
  }
};

Ground::Ground(std::vector<Outline> outlines) {
  renew(std::move(outlines));
}

int Ground::column(double x) const {
  return int(std::clamp((x - _corner.x) * _per_cell, 0.0, double(_columns - 1)));
}
int Ground::row(double y) const {
  return int(std::clamp((y - _corner.y) * _per_cell, 0.0, double(_rows - 1)));
}

void Ground::renew(std::vector<Outline> outlines) {
  _outlines = inside::valid(std::move(outlines));
  Rect all;
  for (const Outline& outline : _outlines) all = all.with(around(outline).grown(1));
  _corner = {all.x, all.y};
  _cell = CELL;
  const auto cells = [&](double size) { return int(size / _cell) + 1; };
  while (size_t(cells(all.w)) * size_t(cells(all.h)) > CELLS) _cell *= 2;
  _per_cell = 1 / _cell;
  _columns = cells(all.w), _rows = cells(all.h);

  _entered.clear();
  _depth.assign(size_t(_columns * _rows), 0);
  for (const Outline& outline : _outlines)
    for (size_t i = 0; i < outline.size(); ++i) {
      const Edge edge = {outline[i], outline[i + 1 == outline.size() ? 0 : i + 1]};
      if (edge.from != edge.to) enter(edge);
    }
  for (int row = 0; row < _rows; ++row)
    for (int column = 1; column < _columns; ++column)
      _depth[size_t(row * _columns + column)] += _depth[size_t(row * _columns + column - 1)];
  sort_entered();
}

void Ground::enter(const Edge& edge) {
  const auto [high, low] = std::minmax(edge.from.y, edge.to.y);
  const auto [left, right] = std::minmax(edge.from.x, edge.to.x);
  const int first_row = row(high), last_row = row(low), first_column = column(left),
            last_column = column(right);
  const auto column_at = [&](double y, double margin) {
    return first_column == last_column ? first_column : column(crossing(edge.from, edge.to, y) + margin);
  };
  for (int row = first_row; row <= last_row; ++row) {
    const double top = _corner.y + row * _cell, middle = top + _cell / 2;
    if (const int step = step_in(edge.from, edge.to, middle))
      _depth[size_t(row * _columns + column_at(middle, 0))] += step;

    int begin = first_column, end = last_column;
    if (first_row != last_row && begin != end) {
      const double enters = std::max(top, double(high)), leaves = std::min(top + _cell, double(low));
      begin = std::min(column_at(enters, -MARGIN), column_at(leaves, -MARGIN));
      end = std::max(column_at(enters, MARGIN), column_at(leaves, MARGIN));
    }
    for (int column = begin; column <= end; ++column) _entered.emplace_back(row * _columns + column, edge);
  }
}

void Ground::sort_entered() {
  _first.assign(size_t(_columns * _rows) + 1, 0);
  for (const auto& [cell, edge] : _entered) ++_first[cell];
  uint32_t sum = 0;
  for (uint32_t& first : _first) sum += first, first = sum;
  _edges.resize(_entered.size());
  for (const auto& [cell, edge] : _entered) _edges[--_first[cell]] = edge;
}

// Looks at the edges of all cells along the way, the nearer ones first, as far as `end`: a part of the way
// that shrinks when `look` finds a hit.
void Ground::visit(const Way& way, double margin, const double& end, auto&& look) const {
  if (_edges.empty()) return;
  margin += MARGIN;
  const bool down = way.move.y >= 0, right = way.move.x >= 0;
  const int first = row(way.from.y + (down ? -margin : margin)),
            last = row(way.to.y + (down ? margin : -margin));
  for (int row = first; down ? row <= last : row >= last; row += down ? 1 : -1) {
    double begin = 0, stop = 1;  // the part of the way that comes near this row
    if (way.move.y != 0) {
      const double top = (_corner.y + row * _cell - margin - way.from.y) / way.move.y;
      const double bottom = (_corner.y + (row + 1) * _cell + margin - way.from.y) / way.move.y;
      if (row != first) begin = std::clamp(std::min(top, bottom), 0.0, 1.0);
      if (row != last) stop = std::clamp(std::max(top, bottom), 0.0, 1.0);
    }
    if (begin > end) return;
    const double near = way.from.x + way.move.x * begin, far = way.from.x + way.move.x * std::min(stop, end);
    const int till = column(far + (right ? margin : -margin));
    for (int column = this->column(near + (right ? -margin : margin));
         right ? column <= till : column >= till;
         column += right ? 1 : -1) {
      const size_t cell = size_t(row * _columns + column);
      for (uint32_t i = _first[cell]; i < _first[cell + 1]; ++i) look(_edges[i]);
      if (end < stop) {  // something was hit: is the next column beyond it?
        const double border = _corner.x + (column + right) * _cell + (right ? -margin : margin);
        if ((border - way.at(end).x) * (right ? 1 : -1) > 0) break;
      }
    }
  }
}

std::optional<Contact> Ground::ray(Vec from, Vec to) const {
  if (!near_enough(from) || !near_enough(to)) return {};
  const Way way = {from, to};
  Hit hit;
  visit(way, 0, hit.part, [&](const Edge& edge) {
    const Point along = Point(edge.to) - edge.from;
    const double one = cross(way.move, Point(edge.from) - way.from);
    const double other = cross(way.move, Point(edge.to) - way.from);
    const double before = cross(way.from - edge.from, along), after = cross(way.to - edge.from, along);
    const double touching = 2 * ROUNDING * (std::abs(along.x) + std::abs(along.y));
    // A corner belongs to both edges on the way in, and to one on the way out, so none slips through between
    // them.
    if (before > after) {
      if (std::min(one, other) > 0 || std::max(one, other) < 0) return;
      if (before < -touching || after >= -touching) return;
    } else {
      if ((one < 0) == (other < 0) || before >= -touching || after < -touching) return;
    }
    hit.take_if_sooner(std::clamp(before / (before - after), 0.0, 1.0), edge);
  });
  if (hit.part == NEVER) return {};
  const Point at = way.at(hit.part), along = Point(hit.edge.to) - hit.edge.from;
  const double outwards = (cross(way.move, along) < 0 ? 1 : -1) / length(along);
  return Contact{rounded(at), {along.y * outwards, -along.x * outwards}, float(hit.part)};
}

// How far away the nearest edge is, or `most` if none is nearer.
double Ground::clearance(Vec centre, double most) const {
  double least = most * most;
  visit({centre, centre}, most, NEVER, [&](const Edge& edge) {
    const Point away = Point(centre) - nearest_on(edge.from, edge.to, centre);
    least = std::min(least, dot(away, away));
  });
  return std::sqrt(least);
}

std::optional<Contact> Ground::circle(Vec from, Vec to, double radius) const {
  if (!near_enough(from) || !near_enough(to) || !(radius <= FAR)) return {};
  double core = radius - SKIN;
  if (core > 0)
    if (const double free = clearance(from, core + ROUNDING); free < core + ROUNDING)
      core = free - ROUNDING, radius = free;
  if (core <= 0) return ray(from, to);

  const Way way = {from, to};
  Hit hit;
  visit(way, core, hit.part, [&](const Edge& edge) {
    hit.take_if_sooner(touches(way.from, way.move, edge.from, edge.to, core), edge);
  });
  if (hit.part == NEVER) return {};

  // The core has hit. The circle itself came to touch a little earlier.
  const Point begin = hit.edge.from, end = hit.edge.to;
  const Point gap = way.from - nearest_on(begin, end, way.from);
  const double touched = length(gap) <= radius ? 0 : touches(way.from, way.move, begin, end, radius);
  const double part = std::min(touched, hit.part);
  const Point centre = way.at(part), at = nearest_on(begin, end, centre), normal = centre - at;
  return Contact{rounded(at), rounded(normal * (1 / length(normal))), float(part)};
}

bool Ground::fits(Vec centre, double radius) const {
  if (!near_enough(centre) || !(radius <= FAR) || solid(centre)) return false;
  const double core = radius - 2 * SKIN;
  return core <= 0 || clearance(centre, core) >= core;
}

// Counts the edges to the left, as far as a cell that has none.
bool Ground::solid(Vec place) const {
  const double x = place.x, y = place.y;
  if (!near_enough(place) || x < _corner.x || y < _corner.y || x >= _corner.x + _columns * _cell ||
      y >= _corner.y + _rows * _cell)
    return false;
  int depth = 0;
  const int first = row(y) * _columns;
  for (int column = this->column(x); column >= 0; --column) {
    const size_t cell = size_t(first + column);
    if (_first[cell] == _first[cell + 1]) return depth + _depth[cell] != 0;
    for (uint32_t i = _first[cell]; i < _first[cell + 1]; ++i) {
      const auto& [from, to] = _edges[i];
      const int step = step_in(from, to, y);
      if (step == 0) continue;
      const double there = crossing(from, to, y);
      if (there <= x && this->column(there) == column) depth += step;
    }
  }
  return depth != 0;
}

}  // namespace engine
