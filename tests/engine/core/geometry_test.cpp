/*
 * Tests how outlines are cut, turned into triangles and used as ground for rays and circles. Small
 * tables hold cases whose results can be worked out by hand; the larger tests blow craters into
 * random islands and compare the results with slow, simple calculations of area and distance.
 * Those helpers come first and are shared. Random numbers start from fixed seeds, so a failure
 * comes back in the next run.
 */
#include "engine/core/geometry.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <bit>
#include <numeric>

#include "../../golden.h"

namespace {

// y grows downwards. Points in this order give a positive area; holes run the other way round and
// have a negative one.
Outline box(double left, double top, double right, double bottom) {
  return {{left, top}, {right, top}, {right, bottom}, {left, bottom}};
}
const Outline SQUARE = box(0, 0, 100, 100);

// The corners lie on the circle, so the sides run slightly inside it: with 28 corners and radius
// 120 by up to 0.76.
Outline disc(Vec centre, double radius, int corners = 28) {
  Outline outline;
  for (int i = 0; i < corners; ++i) outline.push_back(centre + at_angle(2 * PI * i / corners, radius));
  return outline;
}

// The upper side runs from left to right, the lower one back, and the last point joins the first.
// The two can't cross: the upper side stays above y = 562, the lower one starts at 571 or below.
// exact::sin keeps the points the same on every machine, which the hash of the craters needs.
Outline island(Random& random, int edges) {  // 3,000 wide, hilly above, pointed below
  Outline outline;
  const double hills = random.between(3, 9), phase = random.between(0, 6);
  for (int i = 0; i < edges / 2; ++i) {
    const double along = 2.0 * i / edges;
    outline.emplace_back(
        200 + 3000 * along, 500 + 60 * exact::sin(phase + hills * along) + random.between(-2, 2));
  }
  for (int i = edges / 2; i > 0; --i) {
    const double along = 2.0 * i / edges;
    outline.emplace_back(200 + 3000 * along, 580 + 1400 * along * (1 - along) + random.between(-9, 9));
  }
  return outline;
}

// Holes count as negative, so the sum is the area that is really solid.
double whole_area(const std::vector<Outline>& outlines) {
  return std::accumulate(
      outlines.begin(), outlines.end(), 0.0, [](double sum, const Outline& it) { return sum + area(it); });
}

// The distance to the nearest edge, whether the place is in rock or in the open; infinite if there
// are no edges.
double distance(const std::vector<Outline>& outlines, Vec place) {
  double least = INFINITY;
  for (const Outline& outline : outlines)
    for (size_t i = 0; i < outline.size(); ++i) {
      const Vec from = outline[i], to = outline[(i + 1) % outline.size()];
      const double x = double(to.x) - from.x, y = double(to.y) - from.y;
      const double part = ((place.x - from.x) * x + (place.y - from.y) * y) / (x * x + y * y);
      // Keeps the nearest point on the edge. From (0, 0) to (10, 0), the place (13, 4) gives part
      // 1.3, held at 1, and so the distance 5 to the end.
      const double held = std::clamp(part, 0.0, 1.0);
      least = std::min(least, std::hypot(from.x + x * held - place.x, from.y + y * held - place.y));
    }
  return least;
}

}  // namespace

TEST(Outlines, are_cut_into_pieces_and_holes) {
  const struct {
    const char* what;
    std::vector<Outline> taken;
    std::vector<double> areas;
  } CASES[] = {
      {"a notch", {box(40, -10, 60, 50)}, {9000}},
      {"a hole", {box(40, 40, 60, 60)}, {10000, -400}},
      {"two holes that overlap", {box(20, 20, 40, 40), box(30, 20, 60, 40)}, {10000, -800}},
      {"two pieces", {box(40, -10, 60, 110)}, {4000, 4000}},
      {"two that meet in a point", {box(0, 0, 50, 50), box(50, 50, 100, 100)}, {2500, 2500}},
      {"everything", {box(-1, -1, 101, 101)}, {}},
      {"nothing", {box(200, 0, 300, 100)}, {10000}},
      {"what only touches", {box(100, 0, 200, 100)}, {10000}},
  };
  // The areas are signed and may come in any order. The two holes that overlap have to become a
  // single one: 400 + 600 - 200 = 800.
  for (const auto& [what, taken, areas] : CASES) {
    std::vector<double> found;
    for (const Outline& outline : without({SQUARE}, taken)) found.push_back(area(outline));
    EXPECT_THAT(found, testing::UnorderedElementsAreArray(areas)) << what;
  }
}

TEST(Outlines, are_ignored_when_they_enclose_nothing_or_reach_too_far) {
  const float nan = NAN, infinite = INFINITY;
  const std::vector<Outline> bad = {
      {},
      {{1, 1}},
      {{0, 0}, {50, 50}},
      {{0, 0}, {nan, 0}, {0, 50}},
      {{0, 0}, {infinite, 0}, {0, 50}},
      {{0, 0}, {1e17, 0}, {0, 1e17}}};
  // ElementsAre compares the points themselves, so the square has to come back with the same
  // points in the same order.
  EXPECT_THAT(without({SQUARE}, bad), testing::ElementsAre(SQUARE));
  EXPECT_THAT(without(bad, {SQUARE}), testing::IsEmpty());
  EXPECT_THAT(triangles(bad), testing::IsEmpty());
  const Ground ground(bad);
  EXPECT_FALSE(ground.solid({10, 10}));
  EXPECT_FALSE(ground.ray({-10, 10}, {100, 10}));
}

// Islands that are blown to pieces: nothing is lost or added, the pieces are drawn as they are asked, and
// every machine and build ends with the same ones.
TEST(Outlines, stay_valid_through_hundreds_of_craters) {
  uint64_t hash = 0;
  for (int seed = 0; seed < 4; ++seed) {
    Random random(seed);
    std::vector<Outline> rock = {on_grid(island(random, 300))};
    for (int crater = 0; crater < 120; ++crater) {
      const Vec centre = {random.between(200, 3200), random.between(440, 900)};
      const Outline cut = on_grid(disc(centre, random.between(15, 120)));
      // Cutting what is left out of the old rock gives what the crater removed, and the two parts
      // have to add up to the area before.
      const std::vector<Outline> left = without(rock, {cut});
      const double before = whole_area(rock), after = whole_area(left),
                   removed = whole_area(without(rock, left));
      ASSERT_NEAR(before, after + removed, 2) << "seed " << seed << ", crater " << crater;

      const Ground then(rock), now(left), hole({cut});
      for (int i = 0; i < 20; ++i) {
        const Vec place = centre + at_angle(random.between(0, 2 * PI), random.between(0, 150));
        // This close to an edge, rounding may decide between solid and open.
        if (distance({cut}, place) < 0.1 || distance(rock, place) < 0.1) continue;
        ASSERT_EQ(now.solid(place), then.solid(place) && !hole.solid(place)) << place.x << ", " << place.y;
      }
      // Each crater cuts into the result of the one before, so that small errors would add up over
      // 120 of them.
      rock = left;

      // Every three points are a triangle. Their areas are added without sign, so triangles that
      // overlap or lie in the open would make the sum too large.
      const std::vector<Vec> drawn = triangles(rock);
      double sum = 0;
      for (size_t i = 0; i < drawn.size(); i += 3)
        sum += std::abs(area({drawn[i], drawn[i + 1], drawn[i + 2]}));
      ASSERT_NEAR(sum, after, 1) << "seed " << seed << ", crater " << crater;
    }
    // Takes in the bits of each coordinate in order: the same shape with its outlines or points in
    // another order gives another hash.
    for (const Outline& outline : rock)
      for (const Vec point : outline)
        for (const float value : {point.x, point.y})
          hash = (hash ^ std::bit_cast<uint32_t>(value)) * 0x9e3779b97f4a7c15, hash ^= hash >> 29;
  }
  EXPECT_EQ(hash, 17083239130285861761u) << IF_IT_WAS_MEANT;
}

TEST(Triangles, fill_what_is_solid) {
  const struct {
    const char* what;
    std::vector<Outline> outlines;
    double area;
  } CASES[] = {
      {"points on the sides", {{{0, 0}, {50, 0}, {100, 0}, {100, 100}, {50, 100}, {0, 100}, {0, 50}}}, 10000},
      {"a hole that touches a corner", {SQUARE, {{0, 0}, {20, 40}, {40, 20}}}, 9400},
      {"a hole that touches a side", {SQUARE, {{0, 50}, {30, 60}, {30, 40}}}, 9700},
      {"holes that touch each other",
       {SQUARE, {{20, 20}, {20, 40}, {40, 40}, {40, 20}}, {{40, 40}, {40, 60}, {60, 60}, {60, 40}}},
       9200},
      {"an island in a hole", {SQUARE, {{20, 20}, {20, 80}, {80, 80}, {80, 20}}, box(40, 40, 60, 60)}, 6800},
      {"all turned round", {{{0, 0}, {0, 100}, {100, 100}, {100, 0}}, box(20, 20, 40, 40)}, 9600},
      {"a line", {{{0, 0}, {100, 0}, {50, 0}}}, 0},
  };
  // Areas are the square less its holes, such as 10000 - 3600 + 400 for the island in a hole. In
  // the case that is all turned round, both outlines change direction, and the hole must still be
  // a hole.
  for (const auto& [what, outlines, expected] : CASES) {
    const std::vector<Vec> corners = triangles(outlines);
    double sum = 0;
    for (size_t i = 0; i < corners.size(); i += 3)
      sum += std::abs(area({corners[i], corners[i + 1], corners[i + 2]}));
    EXPECT_DOUBLE_EQ(sum, expected) << what;
  }
}

// Compared with the distance to every edge, worked out the slow way.
TEST(Ground, stops_circles_where_they_touch) {
  int hits = 0;
  for (int seed = 0; seed < 8; ++seed) {
    Random random(seed);
    std::vector<Outline> rock = {island(random, 120)};
    for (int i = 0; i < 30; ++i)
      rock = without(rock, {disc({random.between(200, 3200), random.between(450, 800)}, 60)});
    const Ground ground(rock);
    for (int i = 0; i < 200; ++i) {
      const Vec from = {random.between(200, 3200), random.between(350, 900)};
      const Vec way = at_angle(random.between(0, 2 * PI), random.between(0, 200));
      const double free = distance(rock, from), radius = random.between(1, 40);
      // Skips circles that overlap an edge from the start. Those deep in the rock stay in, and
      // have to stop at its edges from within.
      if (free < radius) continue;
      const std::optional<Contact> hit = ground.circle(from, from + way, radius);
      const auto room = [&](double part) { return distance(rock, from + way * part); };
      constexpr double SUNK = 0.02;
      // Samples the way up to the hit, or all of it if there is none: an edge that was missed
      // shows as too little room.
      for (double part = 0; part <= (hit ? hit->part : 1); part += 0.02) ASSERT_GT(room(part), radius - SUNK);
      if (!hit) continue;
      ++hits;
      ASSERT_NEAR(room(hit->part), radius, SUNK);
      const Vec centre = from + way * hit->part;
      // The normal has length 1 and points from the place of contact to the centre, so going along
      // it by the radius has to lead back to the centre.
      ASSERT_NEAR((hit->at + hit->normal * radius + centre * -1).length(), 0, SUNK);
      ASSERT_LT(hit->normal.x * way.x + hit->normal.y * way.y, 0);
    }
  }
  // Makes sure that the skipped circles and those without a hit have left enough to test.
  EXPECT_GT(hits, 200);
}

TEST(Ground, stops_rays_where_rock_begins_or_ends) {
  int hits = 0;
  for (int seed = 0; seed < 8; ++seed) {
    Random random(seed);
    std::vector<Outline> rock = {island(random, 120)};
    for (int i = 0; i < 30; ++i)
      rock = without(rock, {disc({random.between(200, 3200), random.between(450, 800)}, 60)});
    const Ground ground(rock);
    for (int i = 0; i < 200; ++i) {
      // Starts in the open and in rock alike, as rays stop where rock begins and where it ends.
      const Vec from = {random.between(100, 3300), random.between(350, 900)};
      const Vec way = at_angle(random.between(0, 2 * PI), random.between(0, 900));
      const std::optional<Contact> hit = ground.ray(from, from + way);
      const double part = hit ? hit->part : 1;
      // Up to the hit, the ray must stay in what it started in, be it rock or air. Samples within
      // 0.01 of an edge don't count.
      for (double at = 0; at < part; at += 0.01)
        if (distance(rock, from + way * at) > 0.01)
          ASSERT_EQ(ground.solid(from + way * at), ground.solid(from));
      if (!hit) continue;
      ++hits;
      ASSERT_LT(distance(rock, hit->at), 0.001);
      ASSERT_LT(hit->normal.x * way.x + hit->normal.y * way.y, 0);
      // The normal points back to the side the ray came from. The check is left out where another
      // edge is too close to that spot.
      if (distance(rock, hit->at + hit->normal * 0.1) > 0.05)
        ASSERT_EQ(ground.solid(hit->at + hit->normal * 0.1), ground.solid(from));
    }
  }
  EXPECT_GT(hits, 400);
}

TEST(Ground, knows_touching_from_hitting) {
  // A floor of many edges, a wall at its end, a slope that rises by a tenth.
  const Ground ground(
      {{{0, 100},
        {10, 100},
        {20, 100},
        {30, 100},
        {40, 100},
        {40, 50},
        {60, 50},
        {160, 40},
        {160, 200},
        {0, 200}}});
  // Circles of radius 10 rest on the floor at y = 90. The fall from 80 to 100 therefore ends
  // halfway, and the glide from x = 10 to 50 stops at 30, 10 before the wall: 20 / 40 = 0.5. From
  // inside the rock, the circle stops at y = 110, after 40 of 60. Once sunk in, it may glide or
  // leave, but not go deeper.
  const struct {
    const char* what;
    Vec from, to;
    double radius, part;  // 2: no hit
  } CASES[] = {
      {"falls on the floor", {20, 80}, {20, 100}, 10, 0.5},
      {"rests and is pressed down", {20, 90}, {20, 95}, 10, 0},
      {"leaves the floor", {20, 90}, {25, 80}, 10, 2},
      {"glides over joints", {5, 90}, {29, 90}, 10, 2},
      {"glides against the wall", {10, 90}, {50, 90}, 10, 0.5},
      {"has sunk in, and glides", {5, 93}, {28, 93}, 10, 2},
      {"has sunk in, and goes deeper", {5, 93}, {5, 94}, 10, 0},
      {"has sunk in, and leaves", {5, 93}, {5, 60}, 10, 2},
      {"doesn't move", {20, 90}, {20, 90}, 10, 2},
      {"passes a corner", {30, 39.99}, {50, 39.99}, 10, 2},
      {"has sunk in as deep as it can, and rises past the corner",
       {30 + 1 / 128., 80},
       {30 + 1 / 128., 30},
       10,
       2},
      {"from inside the rock", {20, 150}, {20, 90}, 10, 2 / 3.},
      {"a ray falls on a joint", {20, 80}, {20, 120}, 0, 0.5},
      {"a ray leaves the floor", {20, 100}, {20, 50}, 0, 2},
      {"a ray goes in from the floor", {20, 100}, {20, 120}, 0, 0},
      {"a ray along the floor meets the wall", {5, 100}, {75, 100}, 0, 0.5},
      {"a ray from inside", {20, 150}, {20, 50}, 0, 0.5},
      {"a ray ends before the floor", {20, 50}, {20, 99}, 0, 2},
  };
  for (const auto& [what, from, to, radius, part] : CASES) {
    const std::optional<Contact> hit = radius > 0 ? ground.circle(from, to, radius) : ground.ray(from, to);
    // No hit counts as 2, which no real part between 0 and 1 can be mistaken for.
    EXPECT_NEAR(hit ? hit->part : 2, part, 1e-5) << what;
  }
  // Touching is allowed, overlapping by 1 is not. The last circle is 20 away from the nearest
  // edge, so looking at edges alone would not find that it is inside the rock.
  EXPECT_TRUE(ground.fits({20, 90}, 10));
  EXPECT_FALSE(ground.fits({20, 91}, 10));
  EXPECT_FALSE(ground.fits({20, 150}, 10));
}

// A circle drives along an island, then stands. It falls in each step, and slides along what it meets.
TEST(Ground, lets_circles_slide_without_catching_sinking_in_or_trembling) {
  for (int seed = 0; seed < 10; ++seed) {
    Random random(seed);
    const Ground ground({island(random, 400)});
    const double radius = random.between(8, 30);
    Vec place = {500, 300};
    // Moves up to the contact, then goes on with the rest of the way along the surface. A fall of
    // (0, 5) that meets a flat floor at part 0.4 moves by 2 and keeps (0, 3); with the normal (0,
    // -1), nothing of that remains.
    const auto step = [&](Vec wanted) {
      const Vec before = place;
      Vec way = wanted;
      // Stops as soon as the rest no longer leads towards the wanted side; otherwise a circle in a
      // notch could be thrown to and fro.
      for (int slide = 0; slide < 4 && way.x * wanted.x + way.y * wanted.y > 0; ++slide) {
        const std::optional<Contact> hit = ground.circle(place, place + way, radius);
        place += way * (hit ? hit->part : 1);
        if (!hit) break;
        way = way * (1 - hit->part);
        way += hit->normal * -(way.x * hit->normal.x + way.y * hit->normal.y);
      }
      EXPECT_TRUE(ground.fits(place, radius)) << "seed " << seed << " at " << place.x << ", " << place.y;
      return place - before;
    };
    // Falls freely from above the island until a step is cut short by the first contact.
    while (step({0, 5}).y == 5) {
    }
    // Each step has to gain more than a tenth of the 2 it asks for; getting caught on a joint
    // between two edges would show here.
    for (int steps = 0; place.x < 2900 && steps < 2000; ++steps) ASSERT_GT(step({2, 0.5}).x, 0.2);
    // First gives the circle time to roll to a place where it can rest; after that, the same push
    // must hardly move it.
    for (int steps = 0; steps < 1000; ++steps) step({0, 3});
    for (int steps = 0; steps < 20; ++steps) ASSERT_LT(step({0, 3}).length(), 0.001);
  }
}
