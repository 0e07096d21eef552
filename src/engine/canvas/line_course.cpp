/*
 * Turns the points of a stroke into stations along its way. For each line, begin comes first, then
 * follow_arc for an arc, since begin resets what that sets, then the points, then finish. Widths
 * and colours are looked up by the part of the whole length that has been passed, so finish
 * measures the length before it places a station. The stroke is held by pointer and must outlive
 * the use of the course.
 */
#include "engine/canvas/line_course.h"

namespace engine::inside {

namespace {

constexpr float REPEATED = 0.1f;  // pixels; what lies closer to the point before adds nothing
constexpr float MOST_WIDTH = 1e5f;

// Between which of a stroke's widths or colours a part of the way lies.
struct Between {
  // With three widths and a part of 0.75, the place is 1.5: from 1 to 2, half of the way on. At
  // part 1 both are the last one. The count must not be 0, as count - 1 would wrap around.
  Between(size_t count, float part) {
    const float place = part * float(count - 1);
    from = std::min(size_t(place), count - 1), to = std::min(from + 1, count - 1);
    on = place - float(from);
  }
  size_t from, to;
  float on;
};

}  // namespace

void LineCourse::begin(const Stroke& stroke, float pixel, float tile) {
  _stroke = &stroke, _pixel = pixel, _tile = tile;
  _closed = stroke.closed, _smooth = false, _faint = 1;
  _points.clear();
  _stations.clear();
}

// The distance is taken to the last point kept, not the last one offered, so tiny steps add up
// until one counts.
void LineCourse::add(Vec point) {
  if (usable(point) && (_points.empty() || (point - _points.back()).length() > REPEATED * _pixel))
    _points.push_back(point);
}

bool LineCourse::finish() {
  if (_stroke->widths.empty() && width_at(0) == 0) return false;
  if (_closed)
    while (_points.size() > 1 && (_points.back() - _points[0]).length() <= REPEATED * _pixel)
      _points.pop_back();
  // Closed, two points would make a line there and back over itself.
  if (_points.size() < 3) _closed = false;
  if (_points.size() < 2) return false;
  _length = 0;
  // An open line has one edge fewer than points: five points give four edges, or five if closed.
  const size_t edges = _points.size() - !_closed;
  for (size_t i = 0; i < edges; ++i) _length += (_points[(i + 1) % _points.size()] - _points[i]).length();
  if (!std::isfinite(_length)) return false;
  // A length of 100 with a tile of 30 gives three tiles of 33.3, so the picture meets itself where
  // the line closes.
  if (_tile > 0 && _closed) _tile = _length / std::max(1.f, std::round(_length / _tile));
  // An open line shorter than a pixel fades instead of vanishing: half a pixel long, it gets 2 *
  // 0.5 / 1.5, two thirds of its strength. This must be set before the stations, whose ink it
  // weakens.
  if (!_closed && !_stroke->round) _faint = std::min(1.f, 2 * _length / (_length + _pixel));
  set_stations(edges);
  return true;
}

void LineCourse::set_stations(size_t edges) {
  float along = 0;
  for (size_t i = 0; i < edges; ++i) {
    const Vec from = _points[i], to = _points[(i + 1) % _points.size()];
    const float distance = (to - from).length();
    add_station(from, along);
    for (float next = next_knot(along); next < along + distance; next = next_knot(next))
      add_station(from + (to - from) * ((next - along) / distance), next);
    along += distance;
  }
  if (!_closed) add_station(_points.back(), _length);
  // This needs a second pass, as each way leads to the station after it. After the last one comes
  // the first, in open lines too.
  for (size_t i = 0; i < _stations.size(); ++i) {
    Station& it = _stations[i];
    const Vec way = _stations[(i + 1) % _stations.size()].at - it.at;
    it.distance = way.length();
    it.way = way * (1 / std::max(it.distance, 1e-9f));
  }
}

// Where the next width or colour stands; those within a tenth of a pixel count as reached.
float LineCourse::next_knot(float after) const {
  float next = INFINITY;
  for (const size_t count : {_stroke->widths.size(), _stroke->colours.size()}) {
    // Two widths or colours change evenly from end to end, so nothing stands between.
    if (count < 3) continue;
    const float step = _length / float(count - 1);
    const float knot = (std::floor((after + REPEATED * _pixel) / step) + 1) * step;
    if (knot < _length - REPEATED * _pixel) next = std::min(next, knot);
  }
  return next;
}

// If it becomes thinner than a pixel on the way, or thicker, it fades from there only: another station.
void LineCourse::add_station(Vec at, float along) {
  const float width = width_at(std::min(along / _length, 1.f));
  if (!_stations.empty()) {
    const Station before = _stations.back();
    const float from = width_at(before.along / _length) - _pixel, to = width - _pixel;
    const float turns = from / (from - to);
    // From 3 pixels wide to 0.5, the differences are 2 and -0.5, so the line is one pixel wide
    // after 0.8 of the way. If both are equal, the division gives no usable number, but then the
    // product isn't negative.
    if (from * to < 0 && turns > 0.01f && turns < 0.99f)
      push_station(before.at + (at - before.at) * turns, mix(before.along, along, turns), _pixel);
  }
  push_station(at, along, width);
}

void LineCourse::push_station(Vec at, float along, float width) {
  // A quarter of a pixel wide, it's laid one pixel wide with a quarter of the ink.
  const float strength = std::min(1.f, width / _pixel) * _faint;
  const Ink ink = ink_at(std::min(along / _length, 1.f));
  _stations.push_back({at, along, std::max(width, _pixel) / 2, Ink().mixed(ink, strength)});
}

float LineCourse::width_at(float part) const {
  const auto& widths = _stroke->widths;
  if (widths.empty()) return std::min(MOST_WIDTH, std::max(0.f, float(_stroke->width)));
  const auto [from, to, on] = Between(widths.size(), part);
  return std::min(MOST_WIDTH, std::max(0.f, widths[from] + (widths[to] - widths[from]) * on));
}

Ink LineCourse::ink_at(float part) const {
  const auto& colours = _stroke->colours;
  if (colours.empty()) return Ink(_stroke->colour);
  const auto [from, to, on] = Between(colours.size(), part);
  return Ink(colours[from]).mixed(Ink(colours[to]), on);
}

}  // namespace engine::inside
