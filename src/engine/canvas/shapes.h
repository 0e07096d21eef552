#pragma once

#include "engine/canvas/mesh.h"
#include "engine/core/geometry.h"
#include "engine/paint.h"

// Makes triangles of what a painter draws, added to a mesh. `pixel` is the width of a device pixel in the
// units of the shape; edges fade over one. Lines thinner than a pixel get fainter instead of thinner.
namespace engine::inside {

void fill_outlines(Mesh&, std::span<const Outline> outlines_and_holes, const Fill&, float pixel);
void fill_corners(Mesh&, Points outline, std::span<const Colour> corners, float pixel);
void fill_disc(Mesh&, Vec centre, Vec radius, const Fill&, float pixel);

// With caps, joints, a width curve, a colour gradient. Where the stroke has a picture, `tile` is the length
// that one repetition takes at the line's width, and on_picture runs along the line.
void stroke_line(Mesh&, Points, const Stroke&, float pixel, float tile = 0);
void stroke_arc(Mesh&, Vec centre, Vec radius, double from, double to, const Stroke&, float pixel);

}  // namespace engine::inside
