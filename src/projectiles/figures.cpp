/*
 * Paints tables of shapes, and makes the point lists that such tables are built from. draw() skips
 * the rows that the weapon doesn't have, lets copy() place every copy and draw_one() paint it,
 * first as a dark rim if the row is outlined, then in colour.
 */
#include "projectiles/figures.h"

#include "kit/surfaces.h"

namespace {

constexpr float OUTLINE = 3;

struct Copy {
  Vec at;
  double turn;
};
// An ellipse wins over a row, and a row over turning in place. Three copies in a row stand at -1,
// 0 and 1 times beside, so the row stays centred.
Copy copy(const Shape& it, int number) {
  const double angle = it.first + number * (it.step != 0 ? it.step : 2 * PI / it.copies);
  if (it.on != Vec()) return {at_angle(angle, 1) * it.on, 0};
  if (it.beside != Vec()) return {it.beside * (number - (it.copies - 1) / 2.0), it.first};
  return {{}, angle};
}

void draw_one(Painter p, const Shape& it, Colour colour, float wider) {
  // A line closes only if its last point repeats the first, as oval() does and star() doesn't; the
  // rim of a filled shape always closes.
  const bool closed = it.width == 0 || it.points.front() == it.points.back();
  if (it.width > 0 || wider > 0)
    p.line(it.points, {.colour = colour, .width = it.width + wider, .closed = closed, .round = true});
  else
    p.fill(it.points, Fill{colour.mixed(WHITE, 0.35), colour});
}

}  // namespace

void draw(Painter p, const Shapes& shapes, int weapon) {
  for (const Shape& it : shapes) {
    if (!(it.only >> weapon & 1)) continue;
    const auto each_copy = [&](auto draw_copy) {
      for (int i = 0; i < it.copies; ++i) {
        const Copy one = copy(it, i);
        draw_copy(p.at(one.at, one.turn), it.colours[size_t(i) % it.colours.size()]);
      }
    };
    // All rims of a row come before its bodies, so no copy's rim covers its neighbour. Half of the
    // extra 6 lies inside the shape, so 3 shows.
    if (it.outlined)
      each_copy([&](Painter p, Colour colour) {
        draw_one(p, it, {colour.mixed(INK, 0.8), 0.85f * colour.a}, 2 * OUTLINE);
      });
    each_copy([&](Painter p, Colour colour) {
      draw_one(p, it, colour, 0);
      if (it.glows) draw_one(p.glowing(), it, colour.faded(0.5), 0);
    });
  }
}

std::vector<Vec> oval(Vec reach, int corners) {
  std::vector<Vec> points;
  for (int i = 0; i < corners; ++i) points.push_back(at_angle(2 * PI * i / corners, 1) * reach);
  points.push_back(points.front());
  return points;
}

std::vector<Vec> star(double reach, double inner, int rays) {
  std::vector<Vec> points;
  for (int i = 0; i < 2 * rays; ++i) points.push_back(at_angle(i * PI / rays, i % 2 ? inner : reach));
  return points;
}

std::vector<Vec> kite(double from, double to, double half) {
  const double widest = from + 0.47 * (to - from);
  return {{from, 0}, {widest, -half}, {to, 0}, {widest, half}};
}

std::vector<Vec> spiral(double turns, double from, double to, double flat) {
  constexpr int PIECES = 32;
  std::vector<Vec> points;
  // Counting up to PIECES itself gives 33 points, so the line ends exactly at the outer reach.
  for (int i = 0; i <= PIECES; ++i) {
    const double part = double(i) / PIECES;
    points.push_back(at_angle(turns * 2 * PI * part, mix(from, to, part)) * Vec(1, flat));
  }
  return points;
}
