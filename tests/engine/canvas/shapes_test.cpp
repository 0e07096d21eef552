/*
 * Builds meshes of outlines, discs, lines and arcs and measures their triangles directly, without
 * drawing a pixel. Small builders call the shape functions with one fixed pixel size, and two
 * measures read what comes out: one adds up area weighted by alpha, the other adds up the alpha
 * lying over a single point. Comparing areas shows parts that are missing or too large, while
 * sampling points shows overlaps, cracks and filled holes. The last test feeds in degenerate
 * numbers and checks that the mesh stays finite and its indices valid.
 */
#include "engine/canvas/shapes.h"

#include <gtest/gtest.h>

using namespace engine::inside;

namespace {

constexpr float PIXEL = 0.5f;  // two device pixels a unit

double alpha(const Mesh& mesh, uint32_t corner) {
  return (mesh.corners[corner].colour >> 24) / 255.0;
}

// Signed: positive for corners in the order box() gives them, negative the other way round.
// Widening to double comes before subtracting, so large coordinates lose less.
double twice_area(Vec a, Vec b, Vec c) {
  return (double(b.x) - a.x) * (double(c.y) - a.y) - (double(b.y) - a.y) * (double(c.x) - a.x);
}

// The area of a mesh, where half-clear parts count half.
double covered(const Mesh& mesh) {
  double sum = 0;
  for (size_t i = 0; i < mesh.triangles.size(); i += 3) {
    const uint32_t *it = &mesh.triangles[i], a = it[0], b = it[1], c = it[2];
    const double size = std::abs(twice_area(mesh.corners[a].at, mesh.corners[b].at, mesh.corners[c].at)) / 2;
    // Alpha runs evenly between the corners, so area times their mean is exact: a triangle of area
    // 6 with alphas 1, 1 and 0 counts 4.
    sum += size * (alpha(mesh, a) + alpha(mesh, b) + alpha(mesh, c)) / 3;
  }
  return sum;
}

// How much of all triangles together lies over a point: above 1 where they cover it twice.
double cover_at(const Mesh& mesh, Vec at) {
  double sum = 0;
  for (size_t i = 0; i < mesh.triangles.size(); i += 3) {
    const uint32_t* it = &mesh.triangles[i];
    const Vec a = mesh.corners[it[0]].at, b = mesh.corners[it[1]].at, c = mesh.corners[it[2]].at;
    const double all = twice_area(a, b, c);
    if (all == 0) continue;
    // Each weight is the share of the triangle opposite that corner. Dividing by the signed area
    // cancels the direction, so inside means no weight below 0. A point on an edge shared by two
    // triangles counts in both, which is why tests sample slightly off such edges.
    const double of_a = twice_area(at, b, c) / all, of_b = twice_area(a, at, c) / all, of_c = 1 - of_a - of_b;
    if (of_a < 0 || of_b < 0 || of_c < 0) continue;
    sum += of_a * alpha(mesh, it[0]) + of_b * alpha(mesh, it[1]) + of_c * alpha(mesh, it[2]);
  }
  return sum;
}

Mesh filled(const std::vector<Outline>& outlines, Fill fill = WHITE) {
  Mesh mesh;
  fill_outlines(mesh, outlines, fill, PIXEL);
  return mesh;
}
Mesh disc(Vec radius) {
  Mesh mesh;
  fill_disc(mesh, {3, 4}, radius, WHITE, PIXEL);
  return mesh;
}
Mesh line(Points points, const Stroke& stroke, float tile = 0) {
  Mesh mesh;
  stroke_line(mesh, points, stroke, PIXEL, tile);
  return mesh;
}
Mesh arc(Vec radius, double from, double to, const Stroke& stroke) {
  Mesh mesh;
  stroke_arc(mesh, {3, 4}, radius, from, to, stroke, PIXEL);
  return mesh;
}

Outline box(double x, double y, double w, double h) {
  return {{x, y}, {x + w, y}, {x + w, y + h}, {x, y + h}};
}
// The same corners as box() in the opposite order, which makes it cut when filled together with a
// box.
Outline hole(double x, double y, double w, double h) {
  return {{x, y}, {x, y + h}, {x + w, y + h}, {x + w, y}};
}

const Outline ARROW = {{0, 0}, {30, 20}, {0, 40}, {10, 20}};
const std::vector<Vec> ZIGZAG = {{0, 0}, {40, 0}, {40, 30}, {70, 5}, {72, 40}, {110, 40}};

constexpr Colour HALF = {WHITE, 0.5};
// Two of its pieces, about 4.2 and 5 long, are shorter than the width of 12 it is drawn with, so
// neighbouring corners run into each other.
const std::vector<Vec> CLOSE_CORNERS = {{0, 0}, {40, 0}, {43, 3}, {43, 40}, {48, 40}, {48, 10}};

TEST(Shapes, are_no_brighter_when_a_curve_overshoots_full_alpha) {
  // An alpha of 1.3 would be 331 of 255 and not fit its eight bits, so it has to come out as full
  // alpha.
  const Mesh solid = filled({ARROW}, 0x804020), beyond = filled({ARROW}, {0x804020, 1.3});
  EXPECT_EQ(beyond.corners[0].colour, solid.corners[0].colour);
}

TEST(Shapes, cover_their_true_area) {
  const struct {
    const char* what;
    Mesh mesh;
    double area;
  } cases[] = {
      {"a box", filled({box(5, 5, 20, 10)}), 200},
      {"a box whose corners run the other way", filled({hole(5, 5, 20, 10)}), 200},
      {"a concave outline", filled({ARROW}), 400},
      {"a box with a hole", filled({box(0, 0, 40, 40), hole(10, 10, 20, 20)}), 1200},
      {"a splinter a fifth of a pixel wide", filled({box(0, 0, 0.1, 40)}), 4},
      {"a needle", filled({{{0, 0}, {0.4, 0}, {0.2, 60}}}), 12},
      {"a bent strip", filled({{{0, 0}, {20, 5}, {40, 0}, {40, 0.2}, {20, 5.2}, {0, 0.2}}}), 8},
      {"a disc", disc(20), PI * 400},
      {"a speck", disc(0.2), PI * 0.04},
      {"an ellipse", disc({30, 8}), PI * 240},
      {"a line", line({{0, 0}, {30, 40}}, {.width = 4}), 200},
      {"a hair", line({{0, 0}, {30, 40}}, {.width = 0.1}), 5},
      {"a short stroke", line({{0, 0}, {0, 0.25}}, {.width = 8}), 2},
      {"round ends", line({{0, 0}, {50, 0}}, {.width = 10, .round = true}), 500 + PI * 25},
      {"a dot", line({{7, 7}}, {.width = 10, .round = true}), PI * 25},
      {"a frame", line(box(0, 0, 40, 20), {.width = 4, .closed = true}), 4 * 120},
      {"a ring", arc(20, 0, 2 * PI, {.width = 4}), 2 * PI * 20 * 4},
      {"a quarter of it", arc(20, 0, -PI / 2, {.width = 4}), PI / 2 * 20 * 4},
      {"a piece of pie", arc(10, 0, PI, {.width = 20}), PI / 2 * 400},
      {"a line that swells", line({{0, 0}, {60, 0}}, {.widths = {0, 12, 0}}), 60 * 6},
  };
  // Soft edges make the area inexact, hence the 5 percent. The expected numbers are plain
  // geometry: widths 0, 12, 0 average 6 over a length of 60, and an arc of radius 10 and width 20
  // reaches from the centre out to 20, half a disc of 400 PI.
  for (const auto& it : cases) EXPECT_NEAR(covered(it.mesh), it.area, 0.05 * it.area) << it.what;
}

TEST(Shapes, cover_nothing_twice) {
  const struct {
    const char* what;
    Mesh mesh;
    double alpha = 1;
  } cases[] = {
      {"an outline", filled({ARROW})},
      {"holes", filled({box(0, 0, 60, 40), hole(10, 10, 20, 20), hole(32, 10, 20, 20)})},
      {"a disc", disc(20)},
      {"pointed corners", line(ZIGZAG, {.width = 6})},
      {"round corners", line(ZIGZAG, {.width = 6, .round = true})},
      {"corners closer than its width",
       line(CLOSE_CORNERS, {.colour = HALF, .width = 12, .round = true}),
       0.5},
      {"pointed ones", line(CLOSE_CORNERS, {.colour = HALF, .width = 12}), 0.5},
      {"a closed line", line(box(5, 5, 40, 30), {.width = 6, .closed = true, .round = true})},
      {"a ring", arc(20, 0, 2 * PI, {.width = 8})},
      {"a piece of pie", arc(20, -PI / 2, 2.7, {.colour = HALF, .width = 40}), 0.5},
      {"one with a bite", arc(20, -PI / 2, 2.7, {.colour = HALF, .width = 37}), 0.5},
      {"a wide arc", arc(24, -PI / 2, 2.7, {.colour = HALF, .width = 36}), 0.5},
      {"an arc", arc({20, 14}, 1, 5, {.width = 8, .round = true})},
  };
  for (const auto& it : cases) {
    double most = 0;
    // The odd starts and steps keep samples from lining up with edges at round coordinates, where
    // cover_at would count two triangles.
    for (double y = -25.013; y < 60; y += 0.71)
      for (double x = -25.017; x < 120; x += 0.73) most = std::max(most, cover_at(it.mesh, {x, y}));
    // The peak has to reach the alpha as well as not exceed it, so an empty mesh fails too.
    EXPECT_NEAR(most, it.alpha, 0.01) << it.what;
  }
}

TEST(Shapes, are_clear_in_their_holes_however_these_lie) {
  const Mesh mesh = filled(
      {box(0, 0, 100, 60),
       hole(10, 10, 30, 30),
       hole(30, 20, 30, 30),    // crosses it
       hole(15, 15, 5, 5),      // lies in it
       hole(80, 10, 20, 10),    // touches the border
       hole(90, 40, 30, 10)});  // leads out
  // {35, 30} lies in two holes and the box. Three outlines are an odd number, so an even-odd rule
  // would fill it again. {110, 45} is in a hole but outside the box, and must not be painted.
  for (const Vec at : {Vec{15, 30}, {35, 30}, {55, 45}, {17, 17}, {99.9, 15}, {100, 45}, {110, 45}})
    EXPECT_EQ(cover_at(mesh, at), 0) << at.x << ", " << at.y;
  for (const Vec at : {Vec{5, 31}, {70, 33}, {50, 15}, {98, 30}}) EXPECT_NEAR(cover_at(mesh, at), 1, 0.01);
}

TEST(Shapes, change_colour_from_top_to_bottom) {
  for (const Mesh& mesh : {filled({box(0, 0, 10, 20)}, {0xff0000, 0x0000ff}), [] {
                             Mesh mesh;
                             fill_disc(mesh, {5, 10}, 10, {0xff0000, 0x0000ff}, PIXEL);
                             return mesh;
                           }()})
    for (const Mesh::Corner& corner : mesh.corners) {
      // Corners of colour 0 are fully clear and carry no tint to compare.
      if (!corner.colour) continue;
      // Red sits in the lowest byte of a mesh colour, though 0xff0000 is red in a fill. Both
      // shapes span 0 to 20, so at a height of 5 red is about 191 and blue about 64.
      EXPECT_NEAR(corner.colour & 255, 255 * (1 - corner.at.y / 20), 8);
      EXPECT_NEAR(corner.colour >> 16 & 255, 255 * corner.at.y / 20, 8);
    }
}

TEST(Lines, have_no_spikes) {
  for (const bool round : {false, true})
    for (const bool closed : {false, true})
      for (double back = -0.5; back <= 0.5; back += 0.0625) {
        // The line runs out and almost straight back, and exactly back when back is 0. At 0.0625
        // an unlimited pointed corner of this width would reach about 3200 units out.
        const std::vector<Vec> points = {{0, 0}, {50, 0}, {0, back}};
        for (const Mesh::Corner& corner :
             line(points, {.width = 4, .closed = closed, .round = round}).corners)
          EXPECT_TRUE(Rect(-5, -5, 60, 10).holds(corner.at)) << corner.at.x << ", " << corner.at.y;
      }
}

TEST(Lines, have_no_cracks_where_they_are_half_clear_and_bend_closely) {
  for (double bend = 0.05; bend < 0.25; bend += 0.01) {
    std::vector<Vec> wave;
    // At a bend of 0.2 the crests have a radius of 4, less than half the width of 12, so the inner
    // side folds over itself.
    for (int i = 0; i <= 80; ++i) wave.emplace_back(2 * i, 25 * std::sin(bend * i));
    const Mesh mesh = line(wave, {.colour = HALF, .width = 12, .round = true});
    for (const Vec at : wave) EXPECT_NEAR(cover_at(mesh, at + Vec{0.0137, 0.0171}), 0.5, 0.02) << bend;
  }
}

TEST(Lines, cut_arcs_off_along_their_radius) {
  const Mesh pie = arc(40, 0, PI / 2, {.width = 80});
  // The pie's centre is {3, 4}, so these points lie right on its two straight cuts, where a soft
  // edge is half clear.
  for (const double along : {5.0, 40.0, 75.0}) {
    EXPECT_NEAR(cover_at(pie, {3 + along, 4}), 0.5, 0.06);
    EXPECT_NEAR(cover_at(pie, {3, 4 + along}), 0.5, 0.06);
  }
}

TEST(Lines, run_through_their_widths_and_colours) {
  const Mesh mesh =
      line({{0, 0}, {80, 0}}, {.widths = {2, 10, 2}, .colours = {0xff0000, 0x00ff00, 0x0000ff}});
  // At 41 the line is 9.8 wide and reaches 4.9 to each side, so 4 is inside. At 5 it is 3 wide and
  // reaches only 1.5.
  EXPECT_NEAR(cover_at(mesh, {41, 4}), 1, 0.01);
  EXPECT_NEAR(cover_at(mesh, {5, 4}), 0, 0.01);
  const auto green = [](const Mesh::Corner& corner) { return corner.colour == 0xff00ff00; };
  EXPECT_TRUE(std::ranges::any_of(mesh.corners, green));
}

TEST(Lines, repeat_a_picture_along_them_without_a_seam) {
  const auto last = [](const Mesh& mesh) {
    return std::ranges::max(mesh.corners, {}, [](const auto& it) { return it.on_picture.x; }).on_picture.x;
  };
  EXPECT_NEAR(last(line({{0, 0}, {50, 0}}, {.width = 8}, 20)), 2.5, 0.02);
  const Mesh frame = line(box(0, 0, 30, 18), {.width = 4, .closed = true}, 20);  // 96 long
  // 96 over 20 is 4.8, which becomes 5 whole repeats of 19.2 so that the end meets the start. The
  // pointed corner reaches half the width, 2 units, further.
  EXPECT_NEAR(last(frame), 5 + 2 / 19.2, 0.02);
}

TEST(Shapes, take_anything) {
  const std::vector<Vec> lists[] = {
      {},
      {{1, 1}},
      {{1, 1}, {1, 1}, {1, 1}},
      {{0, 0}, {10, 0}},
      {{0, 0}, {10, 0}, {20, 0}, {5, 0}},
      {{0, 0}, {10, 10}, {10, 0}, {0, 10}},
      {{0, 0}, {NAN, 3}, {10, 0}, {10, INFINITY}, {0, 10}},
      {{-3e38, 0}, {3e38, 1}, {0, 3e38}},
      {{0, 0}, {1e-30, 0}, {10, 1e-30}, {0, 1e-20}}};
  // The same mesh goes through every call, so its corners and indices are checked once at the end.
  Mesh mesh;
  for (const auto& points : lists) {
    fill_outlines(mesh, std::vector<Outline>{points, points}, {0xff0000, 0x00ff00}, PIXEL);
    fill_corners(mesh, points, std::vector<Colour>{WHITE, BLACK}, PIXEL);
    for (const double width : {0.0, -1.0, 3.0, 1e30, double(NAN), double(INFINITY)})
      for (const bool round : {false, true}) {
        stroke_line(mesh, points, {.width = width, .closed = true, .round = round}, PIXEL);
        stroke_line(mesh, points, {.width = width, .round = round, .widths = {0, 5, NAN}}, PIXEL, 3);
      }
  }
  for (const Vec radius : {Vec(0), {0, 5}, {-5, 5}, {NAN, 5}, {INFINITY, 5}, {1e30, 1e30}}) {
    fill_disc(mesh, {0, 0}, radius, WHITE, PIXEL);
    // 1e9 radians is some 159 million turns, which must not cost corners for each turn.
    for (const double to : {0.0, 1e-9, 1e9, double(NAN), double(INFINITY)})
      stroke_arc(mesh, {0, 0}, radius, 0, to, {.width = 3, .round = true}, PIXEL);
  }
  for (const Mesh::Corner& corner : mesh.corners)
    ASSERT_TRUE(std::isfinite(corner.at.x) && std::isfinite(corner.at.y));
  for (const uint32_t corner : mesh.triangles) ASSERT_LT(corner, mesh.corners.size());
  // What has no area must give no triangles at all, not flat ones.
  EXPECT_EQ(filled({{{0, 0}, {10, 0}}}).triangles.size(), 0);
  EXPECT_EQ(line({{0, 0}, {10, 0}}, {.width = 0}).triangles.size(), 0);
}

}  // namespace
