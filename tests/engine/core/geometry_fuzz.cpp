/*
 * Feeds random outlines to the cutting, the triangles and the collision queries. The bytes give
 * three sets in turn: the rock, what is taken from it, and points used as places for questions. It
 * aborts when a result breaks a rule that holds for any input; all else is left to crashes.
 */
#include <cstdlib>
#include <cstring>

#include "engine/core/geometry.h"

// Outlines of any kind, most of them small whole numbers, so that points and edges fall on each other.
static std::vector<Outline> outlines(std::span<const uint8_t>& data) {
  // Gives zeros once the bytes have run out, so every input, however short, describes something.
  const auto byte = [&] {
    if (data.empty()) return uint8_t(0);
    const uint8_t first = data[0];
    data = data.subspan(1);
    return first;
  };
  std::vector<Outline> all(byte() % 4);
  for (Outline& outline : all)
    for (int count = byte() % 16; count > 0; --count) {
      // 255 announces two raw floats, which may be NaN, infinite or huge. Other bytes are eighths:
      // 20 becomes 2.5.
      if (data.size() >= 9 && data[0] == 255) {
        float values[2];
        std::memcpy(values, &data[1], 8);
        data = data.subspan(9);
        outline.emplace_back(values[0], values[1]);
      } else {
        const int x = byte(), y = byte();
        outline.emplace_back(x / 8.0, y / 8.0);
      }
    }
  return all;
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
  std::span data(bytes, size);
  const std::vector<Outline> shapes = outlines(data), taken = outlines(data), questions = outlines(data);
  const std::vector<Outline> left = without(shapes, taken);
  // The condition is negated as a whole so that NaN, which fails every comparison, aborts too.
  for (const Outline& outline : left)
    for (const Vec point : outline)
      if (!(std::abs(point.x) <= REACH && std::abs(point.y) <= REACH)) std::abort();
  for (const auto& rock : {shapes, left}) {
    if (triangles(rock).size() % 3 != 0) std::abort();
    const Ground ground(rock);
    for (const Outline& places : questions)
      for (size_t i = 1; i < places.size(); ++i) {
        const Vec from = places[i - 1], to = places[i];
        for (const auto& hit :
             {ground.ray(from, to), ground.circle(from, to, i), ground.circle(from, to, from.x)})
          if (hit && !(hit->part >= 0 && hit->part <= 1 && std::abs(hit->normal.length() - 1) < 0.01))
            std::abort();
        // The answers don't matter here, they only have to come back.
        ground.fits(from, to.y), ground.solid(to);
      }
  }
  return 0;
}
