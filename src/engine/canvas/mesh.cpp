/*
 * Packs a colour into four bytes, red lowest and already multiplied by alpha: half-clear white
 * becomes 0x80808080.
 */
#include "engine/canvas/mesh.h"

namespace engine::inside {

uint32_t packed(Colour colour) {
  const auto held = [](float part) { return std::min(1.f, std::max(0.f, part)); };  // what is no number is 0
  const auto byte = [&](float part) { return uint32_t(held(part) * 255 + 0.5f); };
  const float a = held(colour.a);
  return byte(colour.r * a) | byte(colour.g * a) << 8 | byte(colour.b * a) << 16 | byte(a) << 24;
}

}  // namespace engine::inside
