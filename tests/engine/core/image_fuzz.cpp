#include "engine/core/image.h"
#include "small_jpegs.h"

namespace {

std::vector<uint8_t> png() {
  Image image(9, 7);
  for (int y = 0; y < 7; ++y)
    for (int x = 0; x < 9; ++x) image.set(x, y, {Colour(x * y * 4321), x / 8.0});
  const std::string png = image.png();
  return {png.begin(), png.end()};
}

// Makes the checksum of each part right, or hardly anything would get past it.
void mend_png(std::vector<uint8_t>& png) {
  for (size_t at = 8; at + 12 <= png.size();) {
    const size_t size = png[at] << 24 | png[at + 1] << 16 | png[at + 2] << 8 | png[at + 3];
    if (size > png.size() - at - 12) return;
    uint32_t sum = ~0u;
    for (size_t i = at + 4; i < at + 8 + size; ++i) {
      sum ^= png[i];
      for (int bit = 0; bit < 8; ++bit) sum = sum >> 1 ^ (sum & 1 ? 0xedb88320 : 0);
    }
    at += 8 + size;
    for (int shift = 24; shift >= 0; shift -= 8) png[at++] = uint8_t(~sum >> shift);
  }
}

}  // namespace

// The first byte chooses: the rest is a picture by itself, or it changes single bytes of a good one.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
  static const std::vector<uint8_t> GOOD[] = {png(), GREY_JPEG, PROGRESSIVE_JPEG};
  if (!size) return 0;
  const std::span<const uint8_t> rest(bytes + 1, size - 1);
  std::vector<uint8_t> picture(rest.begin(), rest.end());
  if (const int which = bytes[0] % 4; which < 3) {
    picture = GOOD[which];
    for (size_t i = 0; i + 3 <= rest.size(); i += 3)
      picture[(rest[i] << 8 | rest[i + 1]) % picture.size()] = rest[i + 2];
  }
  if (!picture.empty() && picture[0] != 0xff) mend_png(picture);
  if (const auto image = Image::read(picture)) image->resized_fast(3, 2);
  return 0;
}
