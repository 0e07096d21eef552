#include "engine/core/geometry.h"

#include <polyclipping/clipper.hpp>

namespace engine {
namespace {

using ClipperLib::cInt;

// The clipping library sweeps from one height to the next, past all edges there. So it's given the plane on
// its side, since islands are wide. It takes points of equal height in an order that it leaves to the
// standard library's sort, and so to the phone. That's why the plane is slanted too, until no two points have
// the same height.
constexpr cInt SLANT = cInt(2 * REACH / GRID_STEP) + 1;

cInt steps(float value) {
  return cInt(std::floor(value / GRID_STEP + 0.5));
}

ClipperLib::Path slanted(const Outline& outline) {
  ClipperLib::Path path;
  path.reserve(outline.size());
  for (const Vec point : outline) path.emplace_back(-steps(point.y), steps(point.x) * SLANT - steps(point.y));
  return path;
}

Vec upright(ClipperLib::IntPoint point) {
  return {std::floor(double(point.Y - point.X) / SLANT + 0.5) * GRID_STEP, double(-point.X) * GRID_STEP};
}

bool overlap(Rect a, Rect b) {
  return a.x <= b.x + b.w && b.x <= a.x + a.w && a.y <= b.y + b.h && b.y <= a.y + a.h;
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

// Puts the path among the outlines. Where it meets itself in a point, it becomes two; that happens only where
// something was cut.
void add_simple(const ClipperLib::Path& path, const std::vector<Rect>& cuts, std::vector<Outline>& outlines) {
  Outline open;
  std::vector<size_t> fresh;  // places in it
  const auto add = [&](Outline closed) {
    if (closed.size() >= 3 && !sliver(closed)) outlines.push_back(std::move(closed));
  };
  for (const ClipperLib::IntPoint slanted : path) {
    const Vec point = upright(slanted);
    const Rect here = {point.x - 1, point.y - 1, 2, 2};
    if (std::ranges::any_of(cuts, [&](Rect cut) { return overlap(cut, here); })) {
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

}  // namespace

Outline on_grid(Outline outline) {
  for (Vec& point : outline)
    point = {std::floor(point.x / GRID_STEP + 0.5) * GRID_STEP, std::floor(point.y / GRID_STEP + 0.5) * GRID_STEP};
  return outline;
}

double area(const Outline& outline) {
  double twice = 0;
  for (size_t i = 2; i < outline.size(); ++i) {
    const Vec a = outline[0], b = outline[i - 1], c = outline[i];
    twice += (double(b.x) - a.x) * (double(c.y) - a.y) - (double(c.x) - a.x) * (double(b.y) - a.y);
  }
  return twice / 2;
}

Rect around(const Outline& outline) {
  if (outline.empty()) return {};
  Vec least = outline[0], most = outline[0];
  for (const Vec point : outline) {
    least = {std::min(least.x, point.x), std::min(least.y, point.y)};
    most = {std::max(most.x, point.x), std::max(most.y, point.y)};
  }
  return {least.x, least.y, most.x - least.x, most.y - least.y};
}

std::vector<Outline> inside::sound(std::vector<Outline> outlines) {
  std::erase_if(outlines, [](const Outline& outline) {
    return outline.size() < 3 ||
           !std::ranges::all_of(
               outline, [](Vec point) { return std::abs(point.x) <= REACH && std::abs(point.y) <= REACH; });
  });
  double largest = 0;
  for (const Outline& outline : outlines)
    if (const double its = area(outline); std::abs(its) > std::abs(largest)) largest = its;
  if (largest < 0)
    for (Outline& outline : outlines) std::ranges::reverse(outline);
  return outlines;
}

std::vector<Outline> without(const std::vector<Outline>& shapes, const std::vector<Outline>& taken_out) {
  ClipperLib::Clipper clipper;
  std::vector<Rect> cuts;
  for (const Outline& outline : inside::sound(taken_out)) {
    clipper.AddPath(slanted(outline), ClipperLib::ptClip, true);
    cuts.push_back(around(outline));
  }

  std::vector<Outline> left, touched;
  for (const Outline& shape : inside::sound(shapes)) {
    const Rect box = around(shape);
    const bool cut = std::ranges::any_of(cuts, [&](Rect cut) { return overlap(cut, box); });
    (cut ? touched : left).push_back(on_grid(shape));
  }
  if (touched.empty()) return left;

  for (const Outline& shape : touched) clipper.AddPath(slanted(shape), ClipperLib::ptSubject, true);
  ClipperLib::Paths paths;
  if (clipper.Execute(ClipperLib::ctDifference, paths, ClipperLib::pftNonZero, ClipperLib::pftNonZero))
    for (const ClipperLib::Path& path : paths) add_simple(path, cuts, left);
  else
    std::ranges::move(touched, std::back_inserter(left));
  return left;
}

}  // namespace engine
