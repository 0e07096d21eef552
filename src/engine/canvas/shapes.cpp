#include "engine/canvas/shapes.h"

#include "engine/canvas/shapes_inside.h"

namespace engine::inside {

namespace {

constexpr uint32_t NOWHERE = ~0u;
constexpr float SOFT = 0.5f;   // pixels to either side of the true edge
constexpr float FARTHEST = 1;  // pixels from a corner to its soft edge; a sharper one gets two clear corners
constexpr float UNSEEN = 0.03f;   // pixels; a thinner thorn is left out
constexpr float LONG = 2;         // pixels; a shorter thorn is so small that it may be a bit too strong
constexpr float REPEATED = 0.1f;  // pixels; what lies closer to the corner before adds nothing
constexpr size_t MANY = 256;      // corners; shapes with more aren't searched for thin places

struct Bend {  // a corner of an outline
  Vec at;
  uint32_t before = 0, after = 0;  // its neighbours
  Ink ink;
  Vec along = {};     // from here to the one after, one unit long
  float room = 0;     // how far it is to there, in pixels
  uint32_t full = 0;  // its corners in the mesh: the full one, and the clear ones of the edges that meet here
  uint32_t clear_in = 0, clear_out = 0;
};

// Finds a corner by its place, since triangles() gives places only.
class PlaceTable {
 public:
  void fill(const std::vector<Bend>& bends) {
    size_t size = 16;
    while (size < bends.size() * 2) size *= 2;
    _slots.assign(size, NOWHERE);
    for (uint32_t i = 0; i < bends.size(); ++i) {
      size_t slot = first_slot(bends[i].at);
      while (_slots[slot] != NOWHERE) slot = (slot + 1) & (size - 1);
      _slots[slot] = i;
    }
  }
  uint32_t find(const std::vector<Bend>& bends, Vec at) const {
    size_t slot = first_slot(at);
    while (_slots[slot] != NOWHERE && bends[_slots[slot]].at != at) slot = (slot + 1) & (_slots.size() - 1);
    return _slots[slot];
  }

 private:
  size_t first_slot(Vec at) const {
    const uint64_t both =
        uint64_t(std::bit_cast<uint32_t>(at.x + 0.f)) << 32 | std::bit_cast<uint32_t>(at.y + 0.f);
    return (both * 0x9e3779b97f4a7c15 >> 32) & (_slots.size() - 1);
  }
  std::vector<uint32_t> _slots;
};

// Fills outlines. It is kept from one call to the next, so that its memory is used again.
class Filler {
 public:
  void begin(float pixel) {
    _pixel = pixel;
    _bends.clear();
    _used = 0;
  }

  void add(Points outline, std::span<const Colour> corners = {}) {
    const uint32_t first = uint32_t(_bends.size());
    for (size_t i = 0; i < outline.size(); ++i) {
      if (!usable(outline[i])) continue;
      const Vec at = {
          std::clamp<float>(outline[i].x, -REACH, REACH), std::clamp<float>(outline[i].y, -REACH, REACH)};
      drop_needless(first, at);
      if (_bends.size() > first && near(_bends.back().at, at)) continue;
      _bends.push_back({.at = at});
      if (!corners.empty()) _bends.back().ink = Ink(corners[std::min(i, corners.size() - 1)]);
    }
    if (_bends.size() > first) drop_needless(first, _bends[first].at);
    while (_bends.size() > first && near(_bends.back().at, _bends[first].at)) _bends.pop_back();
    if (_bends.size() < first + 3) return _bends.resize(first);
    close(first);
  }

  void untangle() {
    _outlines.resize(_used);
    if (_used < 2) return;
    const auto largest =
        std::ranges::max_element(_outlines, {}, [](const Outline& it) { return std::abs(area(it)); });
    const bool turned = area(*largest) < 0;
    if (!tangled(_outlines, turned)) return;
    const std::vector<Outline> apart = untangled(_outlines, turned, _pixel);
    begin(_pixel);
    for (const Outline& outline : apart) add(outline);
  }

  void colour(const Fill& fill) {
    float top = INFINITY, bottom = -INFINITY;
    for (const Bend& bend : _bends) top = std::min(top, bend.at.y), bottom = std::max(bottom, bend.at.y);
    const Ink from(fill.top), to(fill.bottom);
    const bool plain = fill.top == fill.bottom || bottom <= top;
    for (Bend& bend : _bends) bend.ink = plain ? from : from.mixed(to, (bend.at.y - top) / (bottom - top));
  }

  void finish(Mesh& mesh) {
    if (_bends.empty()) return;
    _outlines.resize(_used);
    const double area = measure_edges();
    const float solid = area < 0 ? -1 : 1;  // to which side of an edge the shape lies
    _thin = _bends.size() <= MANY && std::abs(area) < _length * _pixel;
    for (Bend& bend : _bends) soften(mesh, bend, solid);
    for (const Bend& bend : _bends) {
      const Bend& next = _bends[bend.after];
      add_quad(mesh, bend.full, next.full, next.clear_in, bend.clear_out);
      if (bend.clear_in != bend.clear_out) add_triangle(mesh, bend.full, bend.clear_in, bend.clear_out);
    }
    fill_inside(mesh);
  }

 private:
  // Removes the last corners where the outline, as it goes on, would return the way that it came.
  void drop_needless(uint32_t first, Vec next) {
    while (_bends.size() >= first + 2) {
      const Vec tip = _bends.back().at, before = _bends[_bends.size() - 2].at;
      const Vec in = {tip.x - before.x, tip.y - before.y}, out = {next.x - tip.x, next.y - tip.y};
      const float unseen = UNSEEN * _pixel, apart = cross(in, out);
      if (dot(in, out) >= 0 || apart * apart > unseen * unseen * std::max(dot(in, in), dot(out, out))) return;
      _bends.pop_back();
    }
  }

  bool near(Vec a, Vec b) const {
    const float x = a.x - b.x, y = a.y - b.y, least = REPEATED * _pixel;
    return x * x + y * y <= least * least;
  }

  void close(uint32_t first) {
    const uint32_t end = uint32_t(_bends.size());
    if (_outlines.size() <= _used) _outlines.emplace_back();
    Outline& outline = _outlines[_used++];
    outline.clear();
    for (uint32_t i = first; i < end; ++i) {
      _bends[i].before = i == first ? end - 1 : i - 1;
      _bends[i].after = i + 1 == end ? first : i + 1;
      outline.push_back(_bends[i].at);
    }
  }

  // Gives twice the area of the greatest outline: its sign says how all of them run.
  double measure_edges() {
    double greatest = 0, area = 0;
    _length = 0;
    for (uint32_t i = 0; i < _bends.size(); ++i) {
      Bend& bend = _bends[i];
      const Vec next = _bends[bend.after].at;
      const float x = next.x - bend.at.x, y = next.y - bend.at.y, length = std::sqrt(x * x + y * y);
      bend.along = {x / length, y / length};
      bend.room = length / _pixel;
      _length += length;
      area += double(bend.at.x) * next.y - double(next.x) * bend.at.y;
      if (bend.after > i) continue;  // the outline goes on
      if (std::abs(area) > std::abs(greatest)) greatest = area;
      area = 0;
    }
    return greatest;
  }

  // Makes two corners of one: full half a pixel inside the shape, clear half a pixel outside. Where the shape
  // is too narrow for that, they come closer and are fainter, so that it neither swells nor vanishes.
  void soften(Mesh& mesh, Bend& bend, float solid) {
    const Bend& before = _bends[bend.before];
    const Vec in = before.along, out = bend.along;
    Vec outwards = Vec{in.y + out.y, -in.x - out.x} * solid;
    float length = std::sqrt(dot(outwards, outwards));
    if (length < 1e-3f) outwards = in, length = 1;  // it turns back on itself
    outwards = {outwards.x / length, outwards.y / length};

    const float across = std::max(std::abs(cross(in, outwards)), 1e-3f);  // sine of half the corner's angle
    const float aslant = std::max(std::abs(dot(in, outwards)), 1e-6f);
    const float most = std::min(bend.room, before.room) / 2 / aslant;
    const bool juts_out = cross(in, out) * solid >= 0;
    const float narrow = std::min(SOFT / across, most), wide = std::min(SOFT / across, FARTHEST);
    float inwards = juts_out ? narrow : wide, fill = 1;
    const bool thorn = across < 0.7f && std::min(bend.room, before.room) > LONG;
    if (juts_out && (_thin || thorn)) fill = std::min(1.f, 2 * narrow * across);
    if (_thin) {
      const float through = way_through(bend, outwards * -1) / _pixel;
      inwards = std::min(inwards, through / 2);
      fill = std::min(fill, through * across);
    }
    const float strength = 2 * fill / (1 + fill);
    bend.full = add_corner(mesh, bend.at - outwards * (inwards * _pixel), bend.ink.packed(strength));
    if (juts_out && SOFT / across > FARTHEST) {
      const float out_of = SOFT * solid * _pixel;
      bend.clear_in = add_corner(mesh, bend.at + Vec{in.y, -in.x} * out_of, NO_INK);
      bend.clear_out = add_corner(mesh, bend.at + Vec{out.y, -out.x} * out_of, NO_INK);
    } else {
      const float far = (juts_out ? wide : narrow) * _pixel;
      bend.clear_in = bend.clear_out = add_corner(mesh, bend.at + outwards * far, NO_INK);
    }
  }

  // How far it is from a corner to the other side of the shape.
  float way_through(const Bend& from, Vec way) const {
    float nearest = 1e9f;
    for (const Bend& bend : _bends) {
      if (&bend == &from || &bend == &_bends[from.before]) continue;
      const Vec to = bend.at - from.at, edge = _bends[bend.after].at - bend.at;
      const float slant = cross(way, edge);
      if (slant == 0) continue;
      const float distance = cross(to, edge) / slant, part = cross(to, way) / slant;
      if (distance > 0 && part >= 0 && part <= 1) nearest = std::min(nearest, distance);
    }
    return nearest;
  }

  // The triangles of the outlines themselves leave no gap when their corners move inwards, but splinters
  // among them can turn over and cover others. So where that shows, the moved outlines are taken.
  void fill_inside(Mesh& mesh) {
    const bool shows = std::ranges::any_of(_bends, [](const Bend& bend) { return bend.ink.a < 1; });
    if (shows && !_thin) {
      size_t i = 0;
      for (Outline& outline : _outlines)
        for (Vec& at : outline) at = _bends[i].at = mesh.corners[_bends[i].full].at, ++i;
    }
    _places.fill(_bends);
    const std::vector<Vec> corners = triangles(_outlines);
    for (size_t i = 0; i + 2 < corners.size(); i += 3)
      for (size_t corner = i; corner < i + 3; ++corner) {
        const uint32_t found = _places.find(_bends, corners[corner]);
        mesh.triangles.push_back(
            found == NOWHERE ? add_corner(mesh, corners[corner], _bends[0].ink.packed())
                             : _bends[found].full);
      }
  }

  float _pixel = 1;
  double _length = 0;
  bool _thin = false;
  std::vector<Bend> _bends;
  std::vector<Outline> _outlines;
  size_t _used = 0;
  PlaceTable _places;
};

thread_local Filler filler;

}  // namespace

void fill_outlines(Mesh& mesh, std::span<const Outline> outlines, const Fill& fill, float pixel) {
  filler.begin(pixel);
  for (const Outline& outline : outlines) filler.add(outline);
  filler.untangle();
  filler.colour(fill);
  filler.finish(mesh);
}

void fill_corners(Mesh& mesh, Points outline, std::span<const Colour> corners, float pixel) {
  if (corners.empty()) return;
  filler.begin(pixel);
  filler.add(outline, corners);
  filler.finish(mesh);
}

void fill_disc(Mesh& mesh, Vec centre, Vec radius, const Fill& fill, float pixel) {
  constexpr double SMALLEST = 0.58;  // pixels; a smaller disc gets fainter instead
  double across = std::abs(radius.x) / pixel, down = std::abs(radius.y) / pixel;
  if (!usable(centre) || !usable(radius) || !(across * down > 0)) return;
  const double strength = std::min(1.0, across / SMALLEST) * std::min(1.0, down / SMALLEST);
  across = std::max(across, SMALLEST), down = std::max(down, SMALLEST);
  across -= 1 / (24 * across), down -= 1 / (24 * down);  // what the soft edge adds to a small one

  const int pieces = std::max(8, pieces_of(2 * PI, std::max(across, down)));
  const double turn = 2 * PI / pieces, turn_x = std::cos(turn), turn_y = std::sin(turn);
  const double swell = std::sqrt(turn / turn_y);  // so that the many-sided shape has the round one's area
  const Ink top(fill.top), bottom(fill.bottom);
  const uint32_t first = uint32_t(mesh.corners.size());
  double x = 1, y = 0;
  for (int i = 0; i < pieces; ++i) {
    const Vec at = {x * across * swell, y * down * swell};
    const double length = std::sqrt(x * x * down * down + y * y * across * across);
    const Vec outwards = {x * down / length, y * across / length};
    const double curve = length * length * length / (across * down);  // the radius of the bend here
    const Vec full = at - outwards * std::min<double>(SOFT, curve), clear = at + outwards * SOFT;
    const float part = float(std::clamp(0.5 + full.y / down / 2, 0.0, 1.0));
    add_corner(mesh, centre + full * pixel, top.mixed(bottom, part).packed(float(strength)));
    add_corner(mesh, centre + clear * pixel, NO_INK);
    const double turned = x * turn_x - y * turn_y;
    y = x * turn_y + y * turn_x;
    x = turned;
  }
  for (int i = 0; i < pieces; ++i) {
    const uint32_t here = first + 2 * i, there = first + 2 * ((i + 1) % pieces);
    add_quad(mesh, here, there, there + 1, here + 1);
  }
  for (int low = 0, high = pieces - 1; low + 1 < high; ++low) {  // from side to side
    add_triangle(mesh, first + 2 * low, first + 2 * (low + 1), first + 2 * high);
    if (low + 2 >= high) break;
    add_triangle(mesh, first + 2 * (low + 1), first + 2 * (high - 1), first + 2 * high);
    --high;
  }
}

}  // namespace engine::inside
