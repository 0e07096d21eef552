#pragma once

#include "engine/canvas/shapes_inside.h"
#include "engine/paint.h"

namespace engine::inside {

struct Station {
  Vec at;
  float along = 0;     // from the beginning
  float half = 0;      // half its width, at least half a pixel
  Ink ink;             // fainter where it's thinner than a pixel
  Vec way = {};        // to the next one, one unit long
  float distance = 0;  // to the next one
};

// Where a line goes, and how wide and of which colour it is there. It has a station at each of its points,
// and between them where one of the stroke's widths or colours stands. Used again for the next line, it needs
// no new memory.
class LineCourse {
 public:
  void begin(const Stroke&, float pixel, float tile);
  void follow_arc(bool whole) { _smooth = true, _closed = whole; }
  void add(Vec point);
  bool finish();  // false if there's nothing to lay a ribbon along

  const Stroke& stroke() const { return *_stroke; }
  const std::vector<Vec>& points() const { return _points; }
  const std::vector<Station>& stations() const { return _stations; }
  float pixel() const { return _pixel; }
  float tile() const { return _tile; }  // of a closed line, one that fits into it
  float length() const { return _length; }
  bool is_smooth() const { return _smooth; }
  bool is_closed() const { return _closed; }

  // `part` of the way, from 0 to 1.
  float width_at(float part) const;
  Ink ink_at(float part) const;

 private:
  void set_stations(size_t edges);
  float next_knot(float after) const;
  void add_station(Vec at, float along);
  void push_station(Vec at, float along, float width);

  const Stroke* _stroke = nullptr;
  float _pixel = 1, _tile = 0, _length = 0, _faint = 1;
  bool _smooth = false, _closed = false;
  std::vector<Vec> _points;
  std::vector<Station> _stations;
};

// Its triangles, once it's finished.
void lay_ribbon(Mesh&, const LineCourse&);

}  // namespace engine::inside
