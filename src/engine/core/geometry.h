#pragma once

#include <optional>

#include "engine/core/values.h"

// Outlines, and questions to them. Answers are the same on every phone.
namespace engine {

// Closes by itself. What is solid runs clockwise as one sees it, and a hole in it the other way round; if the
// largest outline doesn't, all are turned. One with fewer than three points, or with a point that is no
// number or beyond REACH, counts for nothing.
using Outline = std::vector<Vec>;
inline constexpr double REACH = 32768;

// Outlines are cut on a grid. Players who tell each other what they cut round it first, so all cut the same.
inline constexpr double GRID_STEP = 1 / 256.0;
Outline on_grid(Outline outline);

double area(const Outline& outline);  // a hole's is below 0
Rect around(const Outline& outline);

// All shapes at once, holes included. The shapes don't overlap; what is taken out may.
std::vector<Outline> without(const std::vector<Outline>& shapes, const std::vector<Outline>& taken_out);
std::vector<Vec> triangles(const std::vector<Outline>& with_holes);  // three points each

namespace inside {
std::vector<Outline> valid(std::vector<Outline> outlines);  // those that count, turned as they should be
}

struct Contact {
  Vec at, normal;  // the latter points away from the ground, to the side from which it was hit
  float part = 0;  // of the way, from 0 to 1
};

// Closed outlines in a grid, so that a thousand edges cost no more than ten. An edge stops what comes nearer
// to it, from outside and from inside. Touching isn't hitting: what rests on the ground can leave it, or move
// along it without being caught where two edges meet. A circle that starts too deep can do the same, only not
// go deeper.
class Ground {
 public:
  explicit Ground(std::vector<Outline> outlines = {});
  void renew(std::vector<Outline> outlines);  // cheap enough for each crater
  const std::vector<Outline>& outlines() const { return _outlines; }
  std::optional<Contact> ray(Vec from, Vec to) const;                    // the nearest hit
  std::optional<Contact> circle(Vec from, Vec to, double radius) const;  // the same for a moving circle
  bool fits(Vec centre, double radius) const;                            // a circle, in the open
  bool solid(Vec) const;

 private:
  struct Edge {
    Vec from, to;  // what is solid lies to its right
  };
  struct Way;
  struct Hit;

  int column(double x) const, row(double y) const;
  void enter(const Edge&), sort_entered();
  void visit(const Way&, double margin, const double& end, auto&& look) const;
  double clearance(Vec centre, double most) const;

  std::vector<Outline> _outlines;
  Vec _corner;
  double _cell = 1, _per_cell = 1;
  int _columns = 0, _rows = 0;
  std::vector<Edge> _edges;      // cell by cell; an edge is in each that it crosses
  std::vector<uint32_t> _first;  // the cell's first edge
  std::vector<int> _depth;       // how many outlines lie around the middle of the cell's right side
  std::vector<std::pair<uint32_t, Edge>> _entered;
};

}  // namespace engine
