#include <polyclipping/clipper.hpp>

#include "engine/core/geometry.h"

// The clipping library would look at a whole island for each crater. So a frame is drawn around what is taken
// out, and of each outline only its ways through the frame are given to the library, joined along the frame's
// sides. What comes back is joined to the rest of the outlines.
//
// The library rounds as we do only where it's built as we are: a phone's build compiles it with the game's
// own flags, above all without contracted multiplications.
namespace engine {
namespace {

using ClipperLib::cInt;

struct Spot {  // in half steps of the grid: outlines have even numbers, and so never lie on the frame
  cInt x = 0, y = 0;
  bool operator==(const Spot&) const = default;
};
Spot spot(Vec place) {
  return {cInt(place.x * 2 / GRID_STEP), cInt(place.y * 2 / GRID_STEP)};
}
Vec place(Spot spot) {
  return {std::floor(double(spot.x) / 2 + 0.5) * GRID_STEP, std::floor(double(spot.y) / 2 + 0.5) * GRID_STEP};
}

// The library sweeps from one height to the next, past all edges there, and islands are wide: it's given the
// plane on its side. Points of equal height it takes in an order that it leaves to the standard library's
// sort, and so to the phone: the plane is slanted too, until no two points have the same height.
constexpr cInt SLANT = cInt(4 * REACH / GRID_STEP) * 2;
ClipperLib::IntPoint slanted(Spot spot) {
  return {-spot.y, spot.x * SLANT - spot.y};
}
Spot upright(ClipperLib::IntPoint point) {
  return {cInt(std::floor(double(point.Y - point.X) / SLANT + 0.5)), -point.X};
}

struct Frame {
  cInt left, top, right, bottom;

  explicit Frame(Rect box)
      : left(spot({box.x, 0}).x | 1),
        top(spot({0, box.y}).y | 1),
        right(spot({box.x + box.w, 0}).x | 1),
        bottom(spot({0, box.y + box.h}).y | 1) {}

  bool holds(Spot it) const { return it.x > left && it.x < right && it.y > top && it.y < bottom; }
  bool has_on_it(Spot it) const { return it.x == left || it.x == right || it.y == top || it.y == bottom; }
  std::array<Spot, 4> corners() const {
    return {{{left, top}, {right, top}, {right, bottom}, {left, bottom}}};
  }
  cInt round() const { return 2 * (right - left + bottom - top); }
  cInt along(Spot it) const {  // how far a spot on it lies from the upper left corner, clockwise
    if (it.y == top) return it.x - left;
    if (it.x == right) return right - left + it.y - top;
    if (it.y == bottom) return right - left + bottom - top + right - it.x;
    return round() - (it.y - top);
  }

  // Where a straight line comes in and goes out.
  bool crosses(Spot from, Spot to, Spot& in, Spot& out) const {
    double begin = 0, end = 1;
    in = from, out = to;
    const double x = double(to.x - from.x), y = double(to.y - from.y);
    const auto side = [&](cInt border, cInt start, double step, bool vertical, bool inwards) {
      const double part = double(border - start) / step;
      if (inwards ? part < begin : part > end) return;
      (inwards ? begin : end) = part;
      const auto held = [](double value, cInt low, cInt high) {
        return std::clamp(cInt(std::floor(value + 0.5)), low, high);
      };
      (inwards ? in : out) = vertical ? Spot{border, held(double(from.y) + y * part, top, bottom)}
                                      : Spot{held(double(from.x) + x * part, left, right), border};
    };
    if (x == 0 && (from.x < left || from.x > right)) return false;
    if (y == 0 && (from.y < top || from.y > bottom)) return false;
    if (x != 0) side(left, from.x, x, true, x > 0), side(right, from.x, x, true, x < 0);
    if (y != 0) side(top, from.y, y, false, y > 0), side(bottom, from.y, y, false, y < 0);
    return begin < end && in != out;
  }
};

// An outline's way through the frame, from where it comes in to where it goes out, and how it goes on from
// there.
struct Way {
  std::vector<Spot> spots;
  Outline rest = {};
  size_t next = 0;  // the way that begins where the rest ends

  // Once the cuts are made: what remains of this way, and by the end of which one the outline then goes out.
  std::vector<Spot> remaining = {};
  size_t goes_out = SIZE_MAX;
};

// For a spot that lies on no outline.
bool lies_in_solid(const std::vector<Outline>& shapes, Spot it) {
  int depth = 0;
  for (const Outline& shape : shapes)
    for (size_t i = 0; i < shape.size(); ++i) {
      const Spot from = spot(shape[i]), to = spot(shape[i + 1 == shape.size() ? 0 : i + 1]);
      if ((from.y > it.y) == (to.y > it.y)) continue;
      const double part = double(it.y - from.y) / double(to.y - from.y);
      if (double(from.x) + part * double(to.x - from.x) < double(it.x)) depth += from.y > it.y ? 1 : -1;
    }
  return depth != 0;
}

class Cut {
 public:
  Cut(const std::vector<Outline>& taken_out, Rect box) : _frame(box) {
    for (const Outline& outline : taken_out) {
      ClipperLib::Path path;
      for (const Vec point : outline) path.push_back(slanted(spot(point)));
      _clipper.AddPath(path, ClipperLib::ptClip, true);
    }
  }

  // False when rounding has laid outlines across each other on the frame. Then a wider one is needed.
  bool make(const std::vector<Outline>& shapes, std::vector<Outline>& left) {
    for (const Outline& shape : shapes) follow(shape);
    if (!_ways.empty() && !join_along_frame()) return false;
    if (_ways.empty() && lies_in_solid(shapes, _frame.corners()[0])) give(_frame.corners());
    ClipperLib::Paths paths;
    if (!_clipper.Execute(ClipperLib::ctDifference, paths, ClipperLib::pftNonZero, ClipperLib::pftNonZero))
      return false;
    for (const ClipperLib::Path& path : paths) take_back(path);
    if (!join_rest()) return false;
    std::ranges::move(_done, std::back_inserter(left));
    return true;
  }

 private:
  struct Gate {
    cInt along;
    size_t way;
    bool in;
  };

  void follow(const Outline& shape);
  bool join_along_frame();
  void take_back(const ClipperLib::Path& path);
  bool join_rest();
  void give(std::span<const Spot> loop) {
    ClipperLib::Path path;
    for (const Spot spot : loop) path.push_back(slanted(spot));
    _clipper.AddPath(path, ClipperLib::ptSubject, true);
  }

  Frame _frame;
  ClipperLib::Clipper _clipper;
  std::vector<Way> _ways;
  std::vector<Gate> _gates;  // clockwise
  std::vector<Outline> _done;
};

void Cut::follow(const Outline& shape) {
  std::vector<Spot> spots;
  for (const Vec point : shape) spots.push_back(spot(point));
  const auto start = std::ranges::find_if(spots, [&](Spot it) { return !_frame.holds(it); });
  if (start == spots.end()) return give(spots);

  const size_t first_way = _ways.size(), count = spots.size(), first = size_t(start - spots.begin());
  Outline lead;  // what comes before the first way
  for (size_t i = 0; i < count; ++i) {
    const size_t here = (first + i) % count;
    const Spot from = spots[here], to = spots[(here + 1) % count];
    const bool was_in = _frame.holds(from), is_in = _frame.holds(to);
    if (was_in)
      _ways.back().spots.push_back(from);
    else
      (_ways.size() == first_way ? lead : _ways.back().rest).push_back(shape[here]);
    Spot in, out;
    if ((was_in && is_in) || !_frame.crosses(from, to, in, out)) continue;
    if (!was_in) _ways.push_back({.spots = {in}, .next = _ways.size() + 1});
    if (!is_in) _ways.back().spots.push_back(out);
  }
  if (_ways.size() == first_way) {
    _done.push_back(shape);
    return;
  }
  _ways.back().next = first_way;
  _ways.back().rest.insert(_ways.back().rest.end(), lead.begin(), lead.end());
}

bool Cut::join_along_frame() {
  for (size_t i = 0; i < _ways.size(); ++i) {
    _gates.push_back({_frame.along(_ways[i].spots.front()), i, true});
    _gates.push_back({_frame.along(_ways[i].spots.back()), i, false});
  }
  std::ranges::sort(_gates, {}, &Gate::along);
  std::vector<size_t> onwards(_ways.size());  // from each way's end, the gate that follows clockwise
  for (size_t i = 0; i < _gates.size(); ++i) {
    const size_t next = (i + 1) % _gates.size();
    if (_gates[i].along == _gates[next].along || _gates[i].in == _gates[next].in) return false;
    if (!_gates[i].in) onwards[_gates[i].way] = next;
  }

  const std::array<Spot, 4> corners = _frame.corners();
  std::vector<bool> given(_ways.size());
  for (size_t first = 0; first < _ways.size(); ++first) {
    std::vector<Spot> loop;
    for (size_t way = first; !given[way]; way = _gates[onwards[way]].way) {
      given[way] = true;
      loop.insert(loop.end(), _ways[way].spots.begin(), _ways[way].spots.end());
      const cInt from = _frame.along(loop.back()), round = _frame.round();
      const cInt distance = (_gates[onwards[way]].along - from + round) % round;
      for (size_t i = 0, corner = 0; i < 8; ++i, corner = i % 4) {  // twice round finds them in their order
        const cInt ahead = _frame.along(corners[corner]) + (i < 4 ? 0 : round) - from;
        if (ahead > 0 && ahead < distance) loop.push_back(corners[corner]);
      }
    }
    if (!loop.empty()) give(loop);
  }
  return true;
}

void Cut::take_back(const ClipperLib::Path& path) {
  std::vector<Spot> spots;
  for (const ClipperLib::IntPoint point : path) spots.push_back(upright(point));
  const auto gate = [&](Spot it) -> const Gate* {
    if (!_frame.has_on_it(it)) return nullptr;
    const auto found = std::ranges::lower_bound(_gates, _frame.along(it), {}, &Gate::along);
    return found != _gates.end() && found->along == _frame.along(it) ? &*found : nullptr;
  };
  if (std::ranges::none_of(spots, [&](Spot it) { return _frame.has_on_it(it); })) {
    Outline whole;
    for (const Spot it : spots) whole.push_back(place(it));
    _done.push_back(std::move(whole));
    return;
  }
  Way* way = nullptr;
  for (size_t i = 0; i < 2 * spots.size(); ++i) {  // twice round, as it may begin in the middle of a way
    const Spot it = spots[i % spots.size()];
    if (const Gate* reached = gate(it)) {
      if (way && !reached->in) way->goes_out = reached->way;
      way = reached->in && _ways[reached->way].goes_out == SIZE_MAX ? &_ways[reached->way] : nullptr;
      if (way) way->remaining.clear();
    } else if (way) {
      way->remaining.push_back(it);
    }
  }
}

bool Cut::join_rest() {
  if (std::ranges::any_of(_ways, [](const Way& way) { return way.goes_out == SIZE_MAX; })) return false;
  std::vector<bool> joined(_ways.size());
  for (size_t first = 0; first < _ways.size(); ++first) {
    Outline whole;
    for (size_t way = first; !joined[way]; way = _ways[_ways[way].goes_out].next) {
      joined[way] = true;
      for (const Spot it : _ways[way].remaining) whole.push_back(place(it));
      const Outline& rest = _ways[_ways[way].goes_out].rest;
      whole.insert(whole.end(), rest.begin(), rest.end());
    }
    if (!whole.empty()) _done.push_back(std::move(whole));
  }
  return true;
}

// Thinner than the grid: what rounding leaves between two cuts.
bool sliver(const Outline& outline) {
  double around = 0;
  for (size_t i = 0; i < outline.size(); ++i) {
    const Vec from = outline[i], to = outline[i + 1 == outline.size() ? 0 : i + 1];
    around += std::abs(to.x - from.x) + std::abs(to.y - from.y);
  }
  return std::abs(area(outline)) <= GRID_STEP * around;
}

// An outline that meets itself in a point becomes two. That happens only where something was cut.
void add_simple(Outline outline, Rect cut, std::vector<Outline>& outlines) {
  Outline open;
  std::vector<size_t> fresh;  // places in it
  const auto add = [&](Outline closed) {
    if (closed.size() >= 3 && !sliver(closed)) outlines.push_back(std::move(closed));
  };
  for (const Vec point : outline) {
    if (cut.holds(point)) {
      const auto met = std::ranges::find(fresh, point, [&](size_t place) { return open[place]; });
      if (met != fresh.end()) {
        const auto start = open.begin() + ptrdiff_t(*met);
        add(Outline(start, open.end()));
        open.erase(start, open.end());
        fresh.erase(met, fresh.end());
      }
      fresh.push_back(open.size());
    }
    open.push_back(point);
  }
  add(std::move(open));
}

bool overlap(Rect a, Rect b) {
  return !b.empty() && a.x < b.x + b.w && b.x < a.x + a.w && a.y < b.y + b.h && b.y < a.y + a.h;
}

}  // namespace

std::vector<Outline> without(const std::vector<Outline>& shapes, const std::vector<Outline>& taken_out) {
  std::vector<Outline> left, touched, cuts;
  Rect cut;
  for (Outline& outline : inside::valid(taken_out)) {
    cuts.push_back(on_grid(std::move(outline)));
    cut = cut.with(around(cuts.back()).grown(2));
  }
  for (Outline& shape : inside::valid(shapes))
    (overlap(around(shape), cut) ? touched : left).push_back(on_grid(std::move(shape)));
  if (touched.empty()) return left;

  std::vector<Outline> done;
  if (!Cut(cuts, cut).make(touched, done) &&
      !Cut(cuts, Rect(-REACH, -REACH, 2 * REACH, 2 * REACH).grown(9)).make(touched, done))
    done = std::move(touched);
  for (Outline& outline : done) add_simple(std::move(outline), cut, left);
  return left;
}

}  // namespace engine
