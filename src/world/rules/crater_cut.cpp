/*
 * Takes a round hole out of the rock outlines and makes the edge that is left fit to drive on.
 * cut_crater first finds out whether the circle touches rock, subtracts a polygon from the
 * outlines near it, smooths the new outlines and finally takes out pieces too small to stay.
 * Smoothing changes one outline in place, corner by corner, and refuses a change that would make
 * outlines cross. Outlines and their boxes share indices, so none may be added or removed until
 * all smoothing is done.
 */
#include "world/rules/crater_cut.h"

namespace {

constexpr int CRATER_CIRCLE_SEGMENTS = 28;
constexpr double CRATER_MIN_EDGE_LEN = 2.5;
constexpr double CRATER_MIN_SPIKE_ANGLE_DEG = 52, NARROW_TAB_ANGLE_DEG = 78;
constexpr double CRATER_MAX_LIP_WIDTH = 14, SHORT_EDGE = 1.65 * CRATER_MAX_LIP_WIDTH;
constexpr double BEVEL = 8.5;
// Edges that turn by less than about 2.3 degrees count as one straight line.
constexpr double STRAIGHT = 0.9992;        // the cosine of the turn
constexpr double RUNS_BACK = 0.9995;       // likewise, between two edges that leave a point
constexpr double SMOOTHED_AROUND = 22;     // beyond the crater's radius
constexpr double SPECK = 10, CRUMB = 480;  // square pixels; a crumb would hang in the air
constexpr int CORRECTIONS = 5;             // for each outline

struct Way {  // from one point to another; exact for points of the grid
  double x, y;
  Way(Vec from, Vec to) : x(double(to.x) - from.x), y(double(to.y) - from.y) {}
  double length() const { return std::sqrt(x * x + y * y); }
};
double cross(Way a, Way b) {
  return a.x * b.y - a.y * b.x;
}
double dot(Way a, Way b) {
  return a.x * b.x + a.y * b.y;
}
// Above 0 where c lies to the right of the way from a to b.
double side(Vec a, Vec b, Vec c) {
  return cross(Way(a, b), Way(a, c));
}
Vec along(Vec from, Vec to, double distance) {
  const Way way(from, to);
  const double part = distance / way.length();
  return {from.x + way.x * part, from.y + way.y * part};
}
Vec on_grid(Vec point) {
  return engine::on_grid(Outline{point})[0];
}

struct Edge {
  Vec from, to;
  bool meets(const Edge& other) const {  // touching counts too
    if (std::max(from.x, to.x) < std::min(other.from.x, other.to.x) ||
        std::max(other.from.x, other.to.x) < std::min(from.x, to.x) ||
        std::max(from.y, to.y) < std::min(other.from.y, other.to.y) ||
        std::max(other.from.y, other.to.y) < std::min(from.y, to.y))
      return false;
    // Two edges on the same line give 0 in all these tests, however far apart they are. That is
    // why the boxes are compared first.
    return side(from, to, other.from) * side(from, to, other.to) <= 0 &&
           side(other.from, other.to, from) * side(other.from, other.to, to) <= 0;
  }
  // They go on from each other, and may do so unless one runs back along the other.
  bool joins(const Edge& other) const {
    // Ways that leave the shared point less than about 1.8 degrees apart lie almost on each other,
    // and nothing but a sliver would be between them.
    const auto apart = [](Vec joint, Vec a, Vec b) {
      const Way one(joint, a), two(joint, b);
      return dot(one, two) <= RUNS_BACK * one.length() * two.length();
    };
    return (from == other.from && apart(from, to, other.to)) ||
           (from == other.to && apart(from, to, other.from)) ||
           (to == other.from && apart(to, from, other.to)) || (to == other.to && apart(to, from, other.from));
  }
};

Vec before(const Outline& outline, size_t i) {
  return outline[i == 0 ? outline.size() - 1 : i - 1];
}
Vec after(const Outline& outline, size_t i) {
  return outline[i + 1 == outline.size() ? 0 : i + 1];
}

// What comes in a corner's place. It changes the ground within one triangle: the corner and two points on the
// ways to it.
struct Correction {
  Outline points;
  Vec from, to;
};

bool meet(Rect a, Rect b) {  // touching counts too
  return a.x <= b.x + b.w && b.x <= a.x + a.w && a.y <= b.y + b.h && b.y <= a.y + a.h;
}

// Makes one outline near a crater smooth enough to drive on. What is solid lies to the right of every edge,
// of caves too, so a corner that turns right is always one of rock.
class Smoothing {
 public:
  // `boxes` lie around the outlines, with some room: a match of caves has hundreds of them.
  Smoothing(
      std::vector<Outline>& rock, const std::vector<Rect>& boxes, size_t which, const CraterEntry& crater)
      : _rock(rock), _boxes(boxes), _outline(rock[which]), _crater(crater) {}

  void run() {
    const Outline untouched = _outline;
    const bool is_rock = area(_outline) > 0;
    prune();
    for (int i = 0; i < CORRECTIONS && correct_a_corner(); ++i) {
    }
    prune();
    // An outline that turned inside out, or has shrunk to 15 square pixels or less, is put back as
    // it was. A cave's area is below 0, hence the sign: -40 counts as 40, but a cave that became
    // +3 counts as -3.
    if (_outline.size() < 3 || (is_rock ? 1 : -1) * area(_outline) <= 1.5 * SPECK) _outline = untouched;
  }

 private:
  // Only the distance across counts, so points far above or below the crater are near too. A
  // radius of 30 gives 52 px to either side.
  bool near(Vec point) const { return std::abs(point.x - _crater.x) <= _crater.radius + SMOOTHED_AROUND; }

  void prune() {
    while (_outline.size() > 3 && remove_a_point()) {
    }
  }

  // A removal shifts the indices, so the search then starts over. It comes to an end because each
  // removal leaves one point less.
  bool remove_a_point() {
    for (size_t i = 0; i < _outline.size(); ++i)
      if (near(_outline[i]) && superfluous(i) && replace(i, {{}, before(_outline, i), after(_outline, i)}))
        return true;
    return false;
  }

  // Only the end of a short edge goes, never its start too: small holes would vanish point by point.
  bool superfluous(size_t i) const {
    const Way in(before(_outline, i), _outline[i]), out(_outline[i], after(_outline, i));
    const double length_in = in.length();
    return length_in < CRATER_MIN_EDGE_LEN || dot(in, out) > STRAIGHT * length_in * out.length();
  }

  // A corner whose replacement is refused is passed over for the next one that needs it. False
  // means that nothing could be changed, which ends the loop in run.
  bool correct_a_corner() {
    if (_outline.size() <= 3) return false;
    for (size_t i = 0; i < _outline.size(); ++i)
      if (near(_outline[i]) && needs_correction(i) && replace(i, correction(i))) return true;
    return false;
  }

  // A spike, or near the crater a thin lip or tab.
  bool needs_correction(size_t i) const {
    static const double SPIKE = exact::cos(CRATER_MIN_SPIKE_ANGLE_DEG * PI / 180);
    static const double TAB = exact::cos(NARROW_TAB_ANGLE_DEG * PI / 180);
    const Vec corner = _outline[i], previous = before(_outline, i), next = after(_outline, i);
    const Way in(previous, corner), out(corner, next);
    // A left turn is a hollow in the rock and stays. An edge without length gives 0 here too, so
    // the division below never has a length of 0.
    if (cross(in, out) <= 0) return false;
    const double length_in = in.length(), length_out = out.length();
    // The cosine of the angle that the rock fills: 0 for a right angle, and larger the sharper it
    // is. Above SPIKE, about 0.616, means less than 52 degrees.
    const double cosine = -dot(in, out) / (length_in * length_out);
    if (cosine > SPIKE) return true;

    if (!_crater.reaches(corner.x, corner.y, SMOOTHED_AROUND)) return false;
    const double shorter = std::min(length_in, length_out), chord = Way(previous, next).length();
    // As y grows downwards and rock lies to the right, an edge that runs left has the rock above
    // it. One that does so by more than about 1 degree is an underside.
    const bool overhangs = -in.x > 0.02 * length_in || -out.x > 0.02 * length_out;
    if (overhangs && (shorter < SHORT_EDGE || chord < CRATER_MAX_LIP_WIDTH)) return true;
    return std::min(shorter, chord) < CRATER_MAX_LIP_WIDTH && cosine > TAB;
  }

  // A small corner goes without a substitute, a short end on a long edge is cut off, and the
  // others get a bevel. `from`, `to` and the corner must span all the ground that changes, because
  // spoils looks for other outlines in that triangle.
  Correction correction(size_t i) const {
    const Vec corner = _outline[i], previous = before(_outline, i), next = after(_outline, i);
    const Way in(previous, corner), out(corner, next);
    const double length_in = in.length(), length_out = out.length();
    if (std::max(length_in, length_out) <= CRATER_MAX_LIP_WIDTH ||
        Way(previous, next).length() < CRATER_MAX_LIP_WIDTH)
      return {{}, previous, next};
    // How far back the long edge is cut: 4.5 px more than the short one is wide, but always less
    // than half its length. A width of 10 gives 14.5 on an edge of 100, and 13.5 on one of 30.
    const auto cut_to = [](double width, double length) {
      return std::min(std::max(BEVEL, std::abs(width) + 4.5), 0.45 * length);
    };
    if (length_in > 1.6 * length_out && length_out <= SHORT_EDGE) {
      const Vec point = on_grid(along(corner, previous, cut_to(out.x, length_in)));
      return {{point}, point, next};
    }
    if (length_out > 1.6 * length_in && length_in <= SHORT_EDGE) {
      const Vec point = on_grid(along(corner, next, cut_to(in.x, length_out)));
      return {{point}, previous, point};
    }
    const Vec a = along(corner, previous, std::min(BEVEL, 0.4 * length_in));
    const Vec b = along(corner, next, std::min(BEVEL, 0.4 * length_out));
    // Two points this close would make an edge that prune takes away again, so one in the middle
    // does. It lies on neither old edge, so the triangle reaches to both neighbours.
    if (Way(a, b).length() < CRATER_MIN_EDGE_LEN) return {{on_grid((a + b) * 0.5)}, previous, next};
    return {{on_grid(a), on_grid(b)}, on_grid(a), on_grid(b)};
  }

  bool replace(size_t i, const Correction& correction) {
    // This has to come before the outline is touched: spoils reads it with the corner still in
    // place.
    if (_outline.size() - 1 + correction.points.size() < 3 || spoils(i, correction)) return false;
    const auto place = _outline.erase(_outline.begin() + ptrdiff_t(i));
    _outline.insert(place, correction.points.begin(), correction.points.end());
    return true;
  }

  // Would outlines cross, or one end up on the other side of another?
  bool spoils(size_t i, const Correction& correction) const {
    Outline chain = {before(_outline, i)};
    chain.insert(chain.end(), correction.points.begin(), correction.points.end());
    chain.push_back(after(_outline, i));
    std::vector<Edge> fresh;
    for (size_t k = 1; k < chain.size(); ++k) {
      if (chain[k] == chain[k - 1]) return true;
      fresh.push_back({chain[k - 1], chain[k]});
    }
    // With two points put in, the first and the last new edge share no point, so even a touch is
    // wrong. New edges that follow each other meet anyway and aren't compared.
    if (fresh.size() == 3 && fresh[0].meets(fresh[2])) return true;

    const Vec corner = _outline[i];
    // The new edges are made by now. The corner is added for the box alone, which must cover the
    // whole triangle.
    chain.push_back(corner);
    const Rect box = around(chain);
    const float right = box.x + box.w, bottom = box.y + box.h;
    const auto spoilt_by = [&](const Outline& outline, size_t k) {
      const Edge edge = {outline[k], after(outline, k)};
      if (std::max(edge.from.x, edge.to.x) < box.x || std::min(edge.from.x, edge.to.x) > right ||
          std::max(edge.from.y, edge.to.y) < box.y || std::min(edge.from.y, edge.to.y) > bottom)
        return false;
      // A small outline can lie inside the triangle without crossing a new edge, and would change
      // from rock into air or back. A point is inside if it is on the same side of all three
      // edges.
      if (&outline != &_outline &&
          side(correction.from, corner, edge.from) * side(corner, correction.to, edge.from) > 0 &&
          side(corner, correction.to, edge.from) * side(correction.to, correction.from, edge.from) > 0)
        return true;
      return std::ranges::any_of(fresh, [&](const Edge& it) { return it.meets(edge) && !it.joins(edge); });
    };
    for (size_t other = 0; other < _rock.size(); ++other) {
      const Outline& outline = _rock[other];
      if (!meet(_boxes[other], box)) continue;
      for (size_t k = 0; k < outline.size(); ++k) {
        // The two edges at the corner vanish with it, so they can't be in the way. For corner 0,
        // one of them is the outline's last edge.
        const bool replaced =
            &outline == &_outline && (k == i || k + 1 == i || (i == 0 && k + 1 == outline.size()));
        if (!replaced && spoilt_by(outline, k)) return true;
      }
    }
    return false;
  }

  std::vector<Outline>& _rock;
  const std::vector<Rect>& _boxes;
  Outline& _outline;
  const CraterEntry _crater;
};

// Counts the edges that a ray towards greater x crosses: an odd number means inside. An end at the
// very height of the place counts as not beyond it, so a ray through a corner keeps the count
// right and a level edge never counts.
bool in_outline(Vec place, const Outline& outline) {
  bool in = false;
  for (size_t i = 0; i < outline.size(); ++i) {
    const Vec a = outline[i], b = after(outline, i);
    if ((a.y > place.y) != (b.y > place.y) && (side(a, b, place) > 0) == (b.y > a.y)) in = !in;
  }
  return in;
}

// An edge nearer to the centre than the radius is a hit. Without one the circle is all rock or all
// air, and the centre decides: inside an outline of rock it's a hit, but a cave around it flips
// that back.
bool hits(const std::vector<Outline>& rock, const CraterEntry& crater) {
  const Vec centre = {crater.x, crater.y};
  bool in = false;
  for (const Outline& outline : rock) {
    for (size_t i = 0; i < outline.size(); ++i) {
      const Way edge(outline[i], after(outline, i)), way(outline[i], centre);
      const double part = std::clamp(dot(way, edge) / dot(edge, edge), 0.0, 1.0);
      const double x = way.x - edge.x * part, y = way.y - edge.y * part;
      if (x * x + y * y < crater.radius * crater.radius) return true;
    }
    if (in_outline(centre, outline)) in = !in;
  }
  return in;
}

// The corners lie on the circle, so the sides run a little inside it: by up to 0.63 px with a
// radius of 100.
Outline circle(const CraterEntry& crater) {
  Outline outline;
  for (int i = 0; i < CRATER_CIRCLE_SEGMENTS; ++i) {
    const double angle = 2 * PI * i / CRATER_CIRCLE_SEGMENTS;
    outline.emplace_back(
        crater.x + crater.radius * exact::cos(angle), crater.y + crater.radius * exact::sin(angle));
  }
  return outline;
}

// Rock that is too small to hang in the air, with the caves in it. Only the outlines from `first` on are new.
std::vector<Outline> drop_crumbs(std::vector<Outline>& rock, size_t first) {
  std::vector<Outline> crumbs;
  // Holes of less than 10 square pixels go as well, but don't fall. remove_if asks once for each
  // outline, so no crumb is noted twice.
  const auto is_crumb = [&](const Outline& it) {
    const double size = area(it);
    if (size > 0 && size < CRUMB) crumbs.push_back(it);
    return size > -SPECK && size < CRUMB;
  };
  rock.erase(std::remove_if(rock.begin() + ptrdiff_t(first), rock.end(), is_crumb), rock.end());
  if (crumbs.empty()) return {};
  std::erase_if(rock, [&](const Outline& it) {
    return area(it) < 0 && std::ranges::any_of(
                               crumbs,
                               [&](const Outline& crumb) {
                                 // More than half of a cave's points must be inside the crumb, 3
                                 // out of 5 for instance.
                                 const auto in = std::ranges::count_if(
                                     it, [&](Vec point) { return in_outline(point, crumb); });
                                 return 2 * size_t(in) > it.size();
                               });
  });
  return crumbs;
}

}  // namespace

bool cut_crater(std::vector<Outline>& rock, const CraterEntry& crater, std::vector<Outline>& crumbs) {
  const Outline hole = circle(crater);
  const Rect reach = around(hole).grown(2);
  std::vector<Outline> near, rest;
  // These are copies, as the rock must stay as it is when the crater misses.
  for (const Outline& it : rock)
    if (meet(around(it), reach)) near.push_back(it);
  if (!hits(near, crater)) return false;

  for (Outline& it : rock)
    if (!meet(around(it), reach)) rest.push_back(std::move(it));
  const size_t first = rest.size();
  for (Outline& it : without(near, {hole}))
    if (std::abs(area(it)) > SPECK) rest.push_back(std::move(it));
  rock = std::move(rest);

  // One set of boxes lasts for all the smoothing: new points lie within the triangles of old ones,
  // and 1 px leaves room for rounding to the grid.
  std::vector<Rect> boxes;
  for (const Outline& it : rock) boxes.push_back(around(it).grown(1));
  for (size_t i = first; i < rock.size(); ++i)
    if (meet(boxes[i], reach)) Smoothing(rock, boxes, i, crater).run();
  // This comes after the smoothing, which can shrink a piece to less than CRUMB.
  std::ranges::move(drop_crumbs(rock, first), std::back_inserter(crumbs));
  return true;
}
