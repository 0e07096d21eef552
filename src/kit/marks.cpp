/*
 * Turns marks into lines of points and paints them with ink around them. Path reads a mark's text
 * into points, Line scales these to the painter and settles colour and closure, and draw() orders
 * the layers: first the ink that surrounds the drawing as a whole, then each mark in the order of
 * the table. Nothing is kept between calls.
 */
#include "kit/marks.h"

#include <cstdlib>

namespace {

// The fixed least wins below a side of 26, where a twentieth would be thinner than 1.3.
constexpr double LEAST_INK = 1.3, INK_PART = 0.05, SHADOW_PART = 0.05;  // of the drawing's side
constexpr float CORNER = 13;                                            // toys have no sharp ones

class Path {
 public:
  explicit Path(const char* text) : _text(text) {
    while (*_text) read(*_text++);
  }
  std::vector<Vec> points;

 private:
  void read(char letter);
  void curve(Vec from, Vec a, Vec b, Vec to);
  double number() {
    char* end = nullptr;
    // Skips spaces before the number and takes its sign, so "M-74 8" needs no space after the
    // letter. Spaces left before the next letter reach read(), which ignores them.
    const long number = std::strtol(_text, &end, 10);
    _text = end;
    return double(number);
  }
  Vec point() {
    const double x = number();
    return {x, number()};
  }

  const char* _text;
};

void Path::read(char letter) {
  if (letter == 'M' || letter == 'L') {
    points.push_back(point());
  } else if (letter == 'Q') {
    const Vec from = points.back(), by = point(), to = point();
    // The same curve as a cubic: each control point lies two thirds of the way from its end to
    // `by`, so from 0 towards 30 it's at 20.
    curve(from, from + (by - from) * (2 / 3.0), to + (by - to) * (2 / 3.0), to);
  } else if (letter == 'C') {
    const Vec a = point(), b = point();
    curve(points.back(), a, b, point());
  } else if (letter == 'O') {
    const Vec centre = point();
    const double radius = number(), from = number(), to = number();
    // About 12 degrees each: a full circle gets 30 pieces and 31 points, the last upon the first.
    const int pieces = std::max(2, int(std::abs(to - from) / 12));
    for (int i = 0; i <= pieces; ++i)
      points.push_back(centre + at_angle(mix(from, to, double(i) / pieces) * PI / 180, radius));
  } else if (letter == 'S') {
    const Vec centre = point();
    const double radius = number(), rays = number(), inner = number();
    // Five rays give ten points 36 degrees apart, from the top on, with every second one at
    // `inner`.
    for (int i = 0; i < 2 * rays; ++i)
      points.push_back(centre + at_angle(i * PI / rays - PI / 2, i % 2 ? inner : radius));
  }
}

// Leaves out `from`, which is in the points already. It's taken by value because push_back may
// move them.
void Path::curve(Vec from, Vec a, Vec b, Vec to) {
  constexpr int PIECES = 10;
  for (int i = 1; i <= PIECES; ++i) {
    const double t = double(i) / PIECES, u = 1 - t;
    points.push_back(from * (u * u * u) + a * (3 * u * u * t) + b * (3 * u * t * t) + to * (t * t * t));
  }
}

// Replaces each corner by four points of a curve. It starts at most CORNER away and never beyond
// the middle of an edge, so the curves at both ends of a short edge can't overlap. Where two
// points coincide, the corner stays, as there is no direction to divide by.
std::vector<Vec> without_sharp_corners(const std::vector<Vec>& points) {
  std::vector<Vec> round;
  const size_t count = points.size();
  for (size_t i = 0; i < count; ++i) {
    const Vec corner = points[i];
    const auto towards = [&](Vec other) {
      const float away = (other - corner).length();
      return away > 0 ? corner + (other - corner) * (std::min(CORNER, away / 2) / away) : corner;
    };
    const Vec from = towards(points[(i + count - 1) % count]), to = towards(points[(i + 1) % count]);
    for (const double t : {0.0, 0.33, 0.67, 1.0})
      round.push_back(from * ((1 - t) * (1 - t)) + corner * (2 * t * (1 - t)) + to * (t * t));
  }
  return round;
}

struct Line {  // a mark in its painter's units
  std::vector<Vec> points;
  float width;
  Mark::Ink ink;
  Colour colour;
  bool closed;

  Line(const Mark& mark, Vec middle, double unit, Colour own)
      : points(Path(mark.path).points), width(float(mark.width * unit)), ink(mark.ink) {
    colour = own.mixed(Colour(mark.colour, 1.0), mark.colour.a);
    // Measured before scaling, as is the rounding below, since both limits are in the drawing's
    // units. The path must have a point.
    closed = width == 0 || (points.front() - points.back()).length() < 1;
    if (width == 0) points = without_sharp_corners(points);
    for (Vec& it : points) it = middle + it * unit;
  }
  void stroke(Painter p, Colour colour, double width) const {
    p.line(points, {.colour = colour, .width = width, .closed = closed, .round = true});
  }
  void paint(Painter p) const {
    if (width > 0) return stroke(p, colour, width);
    const bool shaded = ink != Mark::NONE;
    p.fill(points, shaded ? Fill{colour.mixed(WHITE, 0.26), colour.mixed(BLACK, 0.06)} : Fill{colour});
  }
};

}  // namespace

void draw(Painter p, const Marks& marks, Colour own) {
  const Vec middle = p.size() * 0.5;
  const double side = 2 * std::min(middle.x, middle.y), ink = std::max(LEAST_INK, side * INK_PART);
  std::vector<Line> lines;
  // Leaves a margin for the ink. With a side of 40 the ink is 2 and a unit (20 - 2) / 100 = 0.18,
  // so a stroke of 38 becomes 6.84 wide.
  for (const Mark& it : marks) lines.emplace_back(it, middle, std::max(0.0, side / 2 - ink) / 100, own);

  // All of this ink comes before any mark is painted, so that it merges into one outline and no
  // mark is crossed by its neighbour's. The lowered pass is the shadow.
  for (const double low : {side * SHADOW_PART, 0.0})  // as letters have it
    for (const Line& it : lines)
      if (it.ink == Mark::AROUND_ALL) it.stroke(p.at({0, low}), INK, it.width + 2 * ink);
  for (const Line& it : lines) {
    if (it.ink == Mark::AROUND_IT) it.stroke(p, INK, it.width + 2 * ink);
    it.paint(p);
  }
}
