#pragma once

#include "engine/canvas/mesh.h"
#include "engine/core/geometry.h"

// What fills and lines share.
namespace engine::inside {

inline bool usable(Vec at) {  // neither endless nor no number at all
  constexpr float FARTHEST = 1e7f;
  return std::abs(at.x) < FARTHEST && std::abs(at.y) < FARTHEST;
}
inline float dot(Vec a, Vec b) {
  return a.x * b.x + a.y * b.y;
}
inline float cross(Vec a, Vec b) {
  return a.x * b.y - a.y * b.x;
}

inline uint32_t add_corner(Mesh& mesh, Vec at, uint32_t colour, Vec on_picture = {}) {
  mesh.corners.push_back({at, on_picture, colour});
  return uint32_t(mesh.corners.size() - 1);
}
inline void add_triangle(Mesh& mesh, uint32_t a, uint32_t b, uint32_t c) {
  mesh.triangles.insert(mesh.triangles.end(), {a, b, c});
}
inline void add_quad(Mesh& mesh, uint32_t a, uint32_t b, uint32_t c, uint32_t d) {  // in order around it
  mesh.triangles.insert(mesh.triangles.end(), {a, b, c, a, c, d});
}

// Into how many straight pieces a bend goes, so that it strays from the true one by a tenth of a pixel.
inline int pieces_of(double angle, double radius_in_pixels) {
  constexpr double STRAYS = 0.1, MOST = 1000;
  const double pieces = std::abs(angle) * std::sqrt(std::max(radius_in_pixels, 0.5) / (8 * STRAYS));
  return int(std::min(MOST, std::max(1.0, std::ceil(pieces))));  // what is no number is 1
}

// Do outlines touch or cross, or does a hole lie in another? Their soft edges would show where nothing ends.
// `turned`: they run the other way round than usual.
bool tangled(std::span<const Outline>, bool turned);
// The same shape by outlines that keep apart.
std::vector<Outline> untangled(std::span<const Outline>, bool turned, float pixel);
// All pieces together, however each of them runs.
std::vector<Outline> united(std::span<const Outline> pieces, float pixel);

}  // namespace engine::inside
