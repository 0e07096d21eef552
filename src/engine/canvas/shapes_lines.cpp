/*
 * Strokes become triangles by way of one LineCourse per thread: begin() gives it the stroke, add()
 * each point, and lay_line() finishes it and lays a ribbon, or a dot where a single point is left.
 * Arcs are cut into straight pieces and take the same path, except thick plain ones, which are
 * filled as a disc or a pie.
 */
#include "engine/canvas/line_course.h"
#include "engine/canvas/shapes.h"

namespace engine::inside {

namespace {

constexpr float NARROW = 8;  // pixels

thread_local LineCourse line;

void lay_line(Mesh& mesh) {
  if (line.finish()) return lay_ribbon(mesh, line);
  const Stroke& stroke = line.stroke();
  const double radius = line.width_at(0) / 2;
  if (line.points().size() == 1 && stroke.round && radius > 0)
    fill_disc(
        mesh,
        line.points()[0],
        radius,
        stroke.colours.empty() ? stroke.colour : stroke.colours[0],
        line.pixel());
}

// An arc whose inner side has next to no room is filled as a shape, since a ribbon would fold there.
void fill_pie(
    Mesh& mesh, Vec centre, Vec radius, double half, double from, double angle, Colour colour, float pixel) {
  const Vec outer = radius + half, inner = radius - half;
  Outline pie;
  // A negative `way` runs backwards, so the inner side returns to where the outer one began and
  // the outline closes without crossing itself.
  const auto add_side = [&](Vec side, double begin, double way) {
    const int pieces = pieces_of(way, std::max(side.x, side.y) / pixel);
    for (int i = 0; i <= pieces; ++i) {
      const double at = begin + way * i / pieces;
      pie.push_back(centre + side * Vec{std::cos(at), std::sin(at)});
    }
  };
  add_side(outer, from, angle);
  if (std::min(inner.x, inner.y) > pixel)
    add_side(inner, from + angle, -angle);
  else
    pie.push_back(centre);
  fill_corners(mesh, pie, {&colour, 1}, pixel);
}

}  // namespace

void stroke_line(Mesh& mesh, Points points, const Stroke& stroke, float pixel, float tile) {
  line.begin(stroke, pixel, tile);
  for (const Vec point : points) line.add(point);
  lay_line(mesh);
}

void stroke_arc(
    Mesh& mesh, Vec centre, Vec radius, double from, double to, const Stroke& stroke, float pixel) {
  radius = {std::abs(radius.x), std::abs(radius.y)};
  const double angle = std::clamp(to - from, -2 * PI, 2 * PI), half = stroke.width / 2;
  const double longest = std::max(radius.x, radius.y);
  // Also stops what is no number, since its comparisons are false.
  if (!usable(centre) || !usable(longest + half) || !usable(from) || !usable(angle)) return;
  const bool whole = std::abs(angle) > 2 * PI - 1e-6, plain = stroke.widths.empty() && stroke.colours.empty();
  if (plain && whole && half > 0 && half >= longest)
    return fill_disc(mesh, centre, radius + half, stroke.colour, pixel);
  // With radius 20, width 30 and pixel 1, half is 15, above 20 - 8, so this is a pie; its inner
  // side of 5 is still traced.
  if (plain && !whole && !stroke.round && half > longest - NARROW * pixel && half > pixel)
    return fill_pie(mesh, centre, radius, half, from, angle, stroke.colour, pixel);

  const int pieces = pieces_of(angle, (longest + half) / pixel);
  // Corners move outwards until the pieces enclose the area of the true arc: a sixth of a quarter
  // turn gives 1.0057. No turn would divide 0 by 0.
  const double turn = angle / pieces, swell = turn == 0 ? 1 : std::sqrt(turn / std::sin(turn));
  line.begin(stroke, pixel, 0);
  line.follow_arc(whole);
  for (int i = 0; i <= pieces; ++i)
    line.add(centre + radius * Vec{std::cos(from + turn * i), std::sin(from + turn * i)} * swell);
  lay_line(mesh);
}

}  // namespace engine::inside
