#include <bit>

#include "engine/core/values.h"

namespace engine {

// Spreads each bit over all others, so that the seeds 1, 2 and 3 begin nothing alike.
static uint64_t spread(uint64_t bits) {
  bits = (bits ^ bits >> 32) * 0xd6e8feb86659fd93;
  bits = (bits ^ bits >> 29) * 0xc2b2ae3d27d4eb4f;
  return bits ^ bits >> 32;
}

Random::Random(uint64_t seed) {
  for (uint64_t& part : _state) part = spread(seed += 0x9e3779b97f4a7c15);
}

uint64_t Random::bits() {  // xoshiro256++
  auto& [a, b, c, d] = _state;
  const uint64_t result = std::rotl(a + d, 23) + a, shifted = b << 17;
  c ^= a, d ^= b, b ^= c, a ^= d;
  c ^= shifted;
  d = std::rotl(d, 45);
  return result;
}

static double part_of_1(uint64_t bits) {  // never 1 itself
  return double(bits >> 11) * 0x1p-53;
}
double Random::between(double low, double high) {
  return low + (high - low) * part_of_1(bits());
}
int Random::pick(int count) {
  return int((bits() >> 32) * uint64_t(std::max(count, 1)) >> 32);
}
bool Random::chance(double part) {
  return part_of_1(bits()) < part;
}

}  // namespace engine
