#include "engine/core/image.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
  if (const auto image = Image::read({bytes, size})) image->resized_fast(3, 2);
  return 0;
}
