#include "engine/core/image.h"

namespace {

// Eight pixels a side: a grey one, and one in colours that grows clearer in several passes.
// clang-format off
const std::vector<uint8_t> GREY_JPEG = {
    255, 216, 255, 219, 0, 67, 0, 160, 110, 120, 140, 120, 100, 160, 140, 130, 140, 180, 170, 160, 190,
    240, 255, 255, 240, 220, 220, 240, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255,
    255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255,
    255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 192, 0, 11, 8, 0, 8, 0, 8, 1, 1, 17, 0, 255,
    196, 0, 20, 0, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 255, 196, 0, 21, 16, 1, 1, 0, 0, 0,
    0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 2, 255, 218, 0, 8, 1, 1, 0, 0, 63, 0, 75, 255, 217};
const std::vector<uint8_t> JPEG_IN_PASSES = {
    255, 216, 255, 219, 0, 67, 0, 160, 110, 120, 140, 120, 100, 160, 140, 130, 140, 180, 170, 160, 190,
    240, 255, 255, 240, 220, 220, 240, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255,
    255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255,
    255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 219, 0, 67, 1, 170, 180, 180, 240, 210, 240,
    255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255,
    255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255,
    255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 194, 0,
    17, 8, 0, 8, 0, 8, 3, 1, 34, 0, 2, 17, 1, 3, 17, 1, 255, 196, 0, 20, 0, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0,
    0, 0, 0, 0, 0, 0, 0, 255, 196, 0, 21, 1, 1, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1, 255,
    218, 0, 12, 3, 1, 0, 2, 16, 3, 16, 0, 0, 1, 8, 255, 196, 0, 20, 16, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0,
    0, 0, 0, 0, 0, 0, 255, 218, 0, 8, 1, 1, 0, 1, 5, 2, 127, 255, 196, 0, 20, 17, 1, 0, 0, 0, 0, 0, 0, 0,
    0, 0, 0, 0, 0, 0, 0, 0, 0, 255, 218, 0, 8, 1, 3, 1, 1, 63, 1, 127, 255, 196, 0, 20, 17, 1, 0, 0, 0, 0,
    0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 255, 218, 0, 8, 1, 2, 1, 1, 63, 1, 127, 255, 196, 0, 20, 16, 1, 0,
    0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 255, 218, 0, 8, 1, 1, 0, 6, 63, 2, 127, 255, 196, 0, 21,
    16, 1, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1, 255, 218, 0, 8, 1, 1, 0, 1, 63, 33, 143,
    255, 218, 0, 12, 3, 1, 0, 2, 0, 3, 0, 0, 0, 16, 11, 255, 196, 0, 20, 17, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0,
    0, 0, 0, 0, 0, 0, 0, 255, 218, 0, 8, 1, 3, 1, 1, 63, 16, 127, 255, 196, 0, 21, 17, 1, 1, 0, 0, 0, 0,
    0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1, 255, 218, 0, 8, 1, 2, 1, 1, 63, 16, 175, 255, 196, 0, 20, 16, 1,
    0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 255, 218, 0, 8, 1, 1, 0, 1, 63, 16, 63, 255, 217};
// clang-format on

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
  static const std::vector<uint8_t> GOOD[] = {png(), GREY_JPEG, JPEG_IN_PASSES};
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
