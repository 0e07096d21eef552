
#include "encoded_sounds.h"
#include "engine/sounds.h"

// The decoder leaks when the head of an Ogg file is damaged. That isn't ours to mend.
extern "C" const char* __lsan_default_suppressions() {
  return "leak:libvorbis";
}

namespace {

// Makes the checksum of each page right, or hardly anything would get past it.
void mend_ogg(std::string& ogg) {
  for (size_t at = 0; at + 27 <= ogg.size() && ogg.compare(at, 4, "OggS") == 0;) {
    const size_t head = 27 + uint8_t(ogg[at + 26]);
    size_t size = head;
    for (size_t i = 27; i < head && at + i < ogg.size(); ++i) size += uint8_t(ogg[at + i]);
    if (size > ogg.size() - at) return;
    ogg.replace(at + 22, 4, 4, 0);
    uint32_t sum = 0;
    for (size_t i = at; i < at + size; ++i) {
      sum ^= uint32_t(uint8_t(ogg[i])) << 24;
      for (int bit = 0; bit < 8; ++bit) sum = sum << 1 ^ (sum >> 31 ? 0x04c11db7 : 0);
    }
    for (size_t i = 0; i < 4; ++i) ogg[at + 22 + i] = char(sum >> 8 * i);
    at += size;
  }
}

}  // namespace

// The first byte chooses: the rest is a sound by itself, or it changes single bytes of a good one.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
  static const std::string GOOD[] = {encoded(WAV).substr(0, 3000), encoded(OGG), encoded(MP3)};
  if (!size) return 0;
  const std::span<const uint8_t> rest(bytes + 1, size - 1);
  std::string sound(rest.begin(), rest.end());
  if (const int which = bytes[0] % 4; which < 3) {
    sound = GOOD[which];
    for (size_t i = 0; i + 3 <= rest.size(); i += 3)
      sound[(rest[i] << 8 | rest[i + 1]) % sound.size()] = char(rest[i + 2]);
  }
  mend_ogg(sound);
  if (const auto clip = Clip::read(sound))
    for (const float sample : clip->samples)
      if (!(sample >= -4 && sample <= 4)) __builtin_trap();
  return 0;
}
