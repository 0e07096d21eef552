#include "engine/canvas/mesh.h"

namespace engine::inside {

uint32_t packed(Colour colour) {
  const auto byte = [](float part) { return uint32_t(std::clamp(part, 0.f, 1.f) * 255 + 0.5f); };
  const float a = std::clamp(colour.a, 0.f, 1.f);
  return byte(colour.r * a) | byte(colour.g * a) << 8 | byte(colour.b * a) << 16 | byte(a) << 24;
}

}  // namespace engine::inside
