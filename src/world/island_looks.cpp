#include "world/island_looks.h"

#include "world/band.h"
#include "world/crags.h"

namespace {

constexpr double LIT = 320;  // the highest ground. Further down light gets lost
constexpr Colour DEEP = 0x9a90b8;

void draw(Painter p, const EdgeStrip& strip, Colour colour, double width, std::string picture = {}) {
  p.line(
      strip.points,
      {.colour = colour,
       .width = width,
       .closed = strip.closed,
       .round = true,
       .picture = std::move(picture)});
}

bool ends_at(const EdgeStrip& strip, size_t point) {
  return !strip.closed && (point == 0 || point + 1 == strip.points.size());
}

// How far one may go into the rock from a point before another one of the strip is nearer. Of thin rock each
// side gets its half.
double room_at(const EdgeStrip& strip, size_t point, Vec inwards, double most) {
  const auto& points = strip.points;
  const int count = int(points.size());
  double room = std::min(most, double(strip.rock[point]));
  for (const int step : {-1, 1}) {
    double gone = 0;
    for (int i = int(point), walked = 1; walked < count && gone < 3 * most; ++walked) {
      const int next = i + step;
      if (!strip.closed && (next < 0 || next >= count)) break;
      const Vec before = points[size_t(i)];
      i = (next + count) % count;
      gone += (points[size_t(i)] - before).length();
      const Vec way = points[size_t(i)] - points[point];
      const double ahead = way.x * inwards.x + way.y * inwards.y;
      if (ahead > 0) room = std::min(room, (way.x * way.x + way.y * way.y) / (2 * ahead));
    }
  }
  return room;
}

// Where two sides of the rock are near each other they meet half faded. At the strip's ends, where another
// begins, it doesn't reach so far. A half-clear line would cover itself where it bends.
void shade_inside(Painter p, const EdgeStrip& strip, double depth, Colour colour) {
  const std::vector<Vec> ways = inwards(strip);
  std::vector<Vec> to;
  std::vector<Colour> fades;
  for (size_t i = 0; i < ways.size(); ++i) {
    const double most = ends_at(strip, i) ? depth * 0.2 : depth, room = room_at(strip, i, ways[i], most);
    to.push_back(strip.points[i] + ways[i] * room);
    fades.push_back(colour.faded(1 - room / most));
  }
  p.mesh(
      band(strip.points, to, strip.closed),
      band(std::vector(fades.size(), colour), fades, strip.closed),
      {},
      {});
}

// One ink a point, which fades on the way.
void shade(Painter p, const EdgeStrip& from, const std::vector<Vec>& to, const std::vector<Colour>& inks) {
  std::vector<Colour> clear;
  for (const Colour ink : inks) clear.push_back(ink.faded(0));
  p.mesh(band(from.points, to, from.closed), band(inks, clear, from.closed), {}, {});
}

void fill(Painter p, const Crags& crags, const Stone& stone, Colour shade) {
  const std::vector<Vec> triangles = band(crags.feet, crags.tips, crags.closed);
  stone.fill(p, triangles);
  p.mesh(triangles, {&shade, 1}, {}, {});
}

}  // namespace

void Stone::fill(Painter p, const std::vector<Vec>& corners) const {
  const Picture picture = {.path = texture};
  const Vec size = picture.least(p);
  if (size.x <= 0) return p.mesh(corners, {&colour, 1}, {}, {});
  std::vector<Vec> on_picture;  // a texel a pixel
  std::vector<Colour> light;
  for (const Vec corner : corners) {
    on_picture.emplace_back(corner.x / size.x, corner.y / size.y);
    light.push_back(WHITE.mixed(DEEP, (corner.y - LIT) / (MAP_ISLAND_BOTTOM_Y - LIT)));
  }
  p.mesh(corners, light, on_picture, picture);
}

void Crumb::paint(Painter p) const {
  stone.fill(p, triangles({*outline}));
  p.line(*outline, {.colour = {0x1d120f, 0.95}, .width = 4.2, .closed = true, .round = true});
}

// Its picture is fixed to the world too: nothing jumps when a shot cuts the strip in two.
void Rim::paint(Painter p) const {
  draw(p.at({0, 3}), *strip, {BLACK, 0.55}, 10);
  const Picture picture = {.path = texture};
  const Vec size = picture.least(p);
  if (size.x <= 0) return draw(p, *strip, colour, 6);

  constexpr float HALF = 12, STANDS_OUT = 8;  // the second at its ends
  std::vector<Vec> points = strip->points;
  const std::vector<Vec> ways = inwards(*strip);
  if (!strip->closed) {
    points.front() += Vec(-ways.front().y, ways.front().x) * STANDS_OUT;
    points.back() += Vec(ways.back().y, -ways.back().x) * STANDS_OUT;
  }
  std::vector<Vec> above, below, on_top, on_foot;
  for (size_t i = 0; i < points.size(); ++i) {
    const float along = points[i].x * size.y / (2 * HALF * size.x);
    above.push_back(points[i] + ways[i] * -HALF), on_top.emplace_back(along, 0);
    below.push_back(points[i] + ways[i] * HALF), on_foot.emplace_back(along, 1);
  }
  const bool closed = strip->closed;
  p.mesh(band(above, below, closed), {&WHITE, 1}, band(on_top, on_foot, closed), picture);
}

void Underside::paint(Painter p) const {
  const auto hanging = [](Vec at, Vec in) { return (4 + 24 * std::max(0.f, -in.y)) * lump_at(at); };
  const Crags crags(*strip, 13, hanging);
  fill(p, crags, stone, {0x0b0d18, 0.8});
  shade_inside(p, *strip, SHADED, {0x080a14, 0.6});
  shade_inside(p, *strip, 16, {0x0d0f1a, 0.7});
  draw(p, {crags.within(3.5), strip->closed}, {rim, 0.7}, 3);
  draw(p, crags.edge(), {0x140e0c, 0.94}, 4.8);
}

void Burnt::paint(Painter p) const {
  const Crags crags(*strip, 9, [](Vec at, Vec) { return 5 * chance_at(at); });
  fill(p, crags, stone, {0x1a0d08, 0.75});
  shade_inside(p, *strip, BURNT, {0x1a0d08, 0.75});
  std::vector<Colour> light;  // falls on what faces up
  for (const Vec in : crags.ways) light.push_back({0xffd9a8, std::max(0.f, in.y) * 0.5});
  shade(p, {crags.within(2), strip->closed}, crags.within(9), light);
  draw(p, crags.edge(), {0x1d120f, 0.95}, 4.2);
}

void Embers::paint(Painter p) const {
  shade_inside(p.glowing(), *strip, 20, {WHITE, 0.85});
  draw(p, *strip, WHITE, 5);
}

void Gloom::paint(Painter p) const {
  const std::vector<Vec> ways = inwards(*strip);
  std::vector<Vec> to = strip->points;
  std::vector<Colour> inks;
  for (size_t i = 0; i < to.size(); ++i) {
    const double faces = reach > 0 ? -ways[i].y : ways[i].y;
    inks.push_back(colour.faded(ends_at(*strip, i) ? 0 : std::max(0.0, faces)));
    to[i].y += float(reach);
  }
  shade(p, *strip, to, inks);
}
