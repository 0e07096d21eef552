/*
 * Finds outlines that touch or cross, and rebuilds them as ones that don't. tangled() is the test,
 * by boxes first and by pairs of edges after; untangled() and united() round the corners to a fine
 * grid of whole numbers, let Clipper unite them there, and scale the result back. The two differ
 * in direction: the first keeps it, so that holes subtract, while the second makes all pieces run
 * alike, so that each adds.
 */
#include <polyclipping/clipper.hpp>

#include "engine/canvas/shapes_inside.h"

namespace engine::inside {

namespace {

struct Edge {
  Vec from, to;
};

bool meet(Edge a, Edge b) {
  const auto apart = [](float a, float b, float c, float d) {
    return std::max(a, b) < std::min(c, d) || std::max(c, d) < std::min(a, b);
  };
  // Needed for more than speed: edges on one straight line give 0 on both sides below, and would
  // count as meeting however far apart they lie.
  if (apart(a.from.x, a.to.x, b.from.x, b.to.x) || apart(a.from.y, a.to.y, b.from.y, b.to.y)) return false;
  const auto sides = [](Edge line, Edge other) {  // above 0 when the other lies on one side
    const Vec way = line.to - line.from;
    // Multiplied as double, or two tiny values could vanish to 0 and pass for a touch.
    return double(cross(way, other.from - line.from)) * cross(way, other.to - line.from);
  };
  return sides(a, b) <= 0 && sides(b, a) <= 0;
}

bool overlap(Rect a, Rect b) {
  return a.x <= b.x + b.w && b.x <= a.x + a.w && a.y <= b.y + b.h && b.y <= a.y + a.h;
}
bool within(Rect inner, Rect outer) {
  return inner.x >= outer.x && inner.y >= outer.y && inner.x + inner.w <= outer.x + outer.w &&
         inner.y + inner.h <= outer.y + outer.h;
}

// The last corner joins the first. An outline that lies inside the other without touching it
// doesn't meet it.
bool meet(const Outline& a, const Outline& b, Rect box_of_b) {
  for (size_t i = 0; i < a.size(); ++i) {
    const Edge edge = {a[i], a[i + 1 == a.size() ? 0 : i + 1]};
    const Rect box = {
        std::min(edge.from.x, edge.to.x),
        std::min(edge.from.y, edge.to.y),
        std::abs(edge.from.x - edge.to.x),
        std::abs(edge.from.y - edge.to.y)};
    if (!overlap(box, box_of_b)) continue;
    for (size_t k = 0; k < b.size(); ++k)
      if (meet(edge, {b[k], b[k + 1 == b.size() ? 0 : k + 1]})) return true;
  }
  return false;
}

// 6 of 64 steps are about a tenth of a pixel.
constexpr double STEPS = 64, UNSEEN = 6;  // steps of the grid in a pixel, and how far corners may move

double step_of(float pixel) {  // in units; finer ones would lead the largest shapes beyond the grid
  return std::max(pixel, 1e-4f) / STEPS;
}

double length(const ClipperLib::Path& path) {
  double sum = 0;
  for (size_t i = 0; i < path.size(); ++i) {
    const ClipperLib::IntPoint a = path[i], b = path[i + 1 == path.size() ? 0 : i + 1];
    sum += std::hypot(double(a.X - b.X), double(a.Y - b.Y));
  }
  return sum;
}

ClipperLib::Paths on_steps(std::span<const Outline> outlines, float pixel) {
  const double scale = 1 / step_of(pixel);
  ClipperLib::Paths paths;
  for (const Outline& outline : outlines) {
    ClipperLib::Path& path = paths.emplace_back();
    for (const Vec at : outline) path.emplace_back(std::llround(at.x * scale), std::llround(at.y * scale));
  }
  return paths;
}

// What lies in more outlines than in holes.
std::vector<Outline> unite(const ClipperLib::Paths& paths, float pixel) {
  ClipperLib::Clipper clipper;
  clipper.AddPaths(paths, ClipperLib::ptSubject, true);
  ClipperLib::Paths all;
  clipper.Execute(ClipperLib::ctUnion, all, ClipperLib::pftPositive, ClipperLib::pftPositive);
  ClipperLib::CleanPolygons(all, UNSEEN);
  const double step = step_of(pixel);
  std::vector<Outline> result;
  for (const ClipperLib::Path& path : all) {
    // A strip has about its length times its width as area and twice its length around it, so this
    // drops those narrower than 6 steps. Holes have a negative area, hence the abs.
    if (std::abs(ClipperLib::Area(path)) < UNSEEN * length(path) / 2) continue;  // a crack
    Outline& outline = result.emplace_back();
    for (const ClipperLib::IntPoint at : path) outline.emplace_back(double(at.X) * step, double(at.Y) * step);
  }
  return result;
}

}  // namespace

bool tangled(std::span<const Outline> outlines, bool turned) {
  struct Shape {
    Rect box;
    bool hole;
  };
  thread_local std::vector<Shape> shapes;
  shapes.clear();
  for (const Outline& outline : outlines)
    shapes.push_back({around(outline), turned ? area(outline) > 0 : area(outline) < 0});
  for (size_t i = 0; i < outlines.size(); ++i)
    for (size_t k = 0; k < i; ++k) {
      const Shape &a = shapes[i], &b = shapes[k];
      if (!overlap(a.box, b.box)) continue;
      // Boxes are enough here: a false alarm only costs a union that wasn't needed.
      if (a.hole && b.hole && (within(a.box, b.box) || within(b.box, a.box))) return true;
      // The box has to be that of the second outline, here number i.
      if (meet(outlines[k], outlines[i], a.box)) return true;
    }
  return false;
}

std::vector<Outline> untangled(std::span<const Outline> outlines, bool turned, float pixel) {
  ClipperLib::Paths paths = on_steps(outlines, pixel);
  // Clipper keeps what is wound more than 0 times, so outlines must count 1 and holes -1; those
  // that are turned would come out empty.
  if (turned) ClipperLib::ReversePaths(paths);
  return unite(paths, pixel);
}

std::vector<Outline> united(std::span<const Outline> pieces, float pixel) {
  ClipperLib::Paths paths = on_steps(pieces, pixel);
  // A piece running the other way would count -1 and cut a hole into its neighbours.
  for (ClipperLib::Path& path : paths)
    if (!ClipperLib::Orientation(path)) ClipperLib::ReversePath(path);
  return unite(paths, pixel);
}

}  // namespace engine::inside
