#pragma once

#include "engine/core/values.h"

namespace engine::inside {

// A colour already multiplied by its alpha, so that it fades and mixes without dark seams.
struct Ink {
  float r = 0, g = 0, b = 0, a = 0;
  Ink() = default;
  explicit Ink(Colour it) : a(held(it.a)) { r = it.r * a, g = it.g * a, b = it.b * a; }
  Ink mixed(Ink other, float part) const {
    const float rest = 1 - part;
    Ink both;
    both.r = r * rest + other.r * part, both.g = g * rest + other.g * part;
    both.b = b * rest + other.b * part, both.a = a * rest + other.a * part;
    return both;
  }
  uint32_t packed(float strength = 1) const {  // as a mesh has it
    const auto byte = [strength](float part) { return uint32_t(held(part * strength) * 255 + 0.5f); };
    return byte(r) | byte(g) << 8 | byte(b) << 16 | byte(a) << 24;
  }

 private:
  // Easing curves may swing beyond 0 and 1. What is no number becomes 0.
  static float held(float part) { return std::min(1.f, std::max(0.f, part)); }
};
constexpr uint32_t NO_INK = 0;

// Triangles in the painter's units, made for one scale. A soft edge is a strip one device pixel wide whose
// outer corners are clear.
struct Mesh {
  struct Corner {
    Vec at;
    Vec on_picture;       // in parts of its size; (0, 0) where there is none
    uint32_t colour = 0;  // a packed Ink, red in the lowest byte
  };
  std::vector<Corner> corners;
  std::vector<uint32_t> triangles;  // three corners each

  void clear() { corners.clear(), triangles.clear(); }
};

}  // namespace engine::inside
