/*
 * Stores damaged or arbitrary bytes as a file in memory and traps when two ways of reading its
 * size disagree.
 */
#include "../core/small_jpegs.h"
#include "engine/canvas/palette.h"
#include "engine/core/files.h"
#include "engine/core/image.h"

// What a file's first bytes say about a picture's size is what decoding it finds, if it can be decoded.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
  static const std::string GOOD[] = {
      Image(9, 7).png(),
      {GREY_JPEG.begin(), GREY_JPEG.end()},
      {PROGRESSIVE_JPEG.begin(), PROGRESSIVE_JPEG.end()}};
  if (!size) return 0;
  const std::string_view rest(reinterpret_cast<const char*>(bytes) + 1, size - 1);
  std::string picture(rest);
  // Remainder 3 keeps the raw bytes.
  if (const int which = bytes[0] % 4; which < 3) {
    picture = GOOD[which];
    // Each three bytes patch one: two for the place, high byte first and wrapped to the length,
    // then the value. 1, 2, 9 puts 9 at place 258 of 300.
    for (size_t i = 0; i + 3 <= rest.size(); i += 3)
      picture[size_t(uint8_t(rest[i]) << 8 | uint8_t(rest[i + 1])) % picture.size()] = rest[i + 2];
  }
  const auto files = files_on(std::make_shared<MemoryDisk>());
  files->write("picture", picture);
  inside::Pictures pictures(*files);
  const Vec told = pictures.size("picture");
  const auto image = pictures.image("picture");
  if (image && told != Vec{image->width(), image->height()}) __builtin_trap();
  return 0;
}
