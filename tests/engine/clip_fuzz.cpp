#include "engine/sounds.h"

extern "C" int LLVMFuzzerTestOneInput(const unsigned char* data, size_t size) {
  if (const auto clip = Clip::read({data, size}))
    for (const float sample : clip->samples)
      if (!(sample >= -4 && sample <= 4)) __builtin_trap();
  return 0;
}
