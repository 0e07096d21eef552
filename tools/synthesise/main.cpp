// synthesise FOLDER/shoot.wav      makes an effect from waveforms
//
// The build makes every effect with it that nobody has recorded. The same one always has the same samples.
#include <cstdio>
#include <fstream>

#include "sound/effects.h"

static const EffectSource* find(const std::string& path) {
  for (int i = 0; i < EFFECT_COUNT; ++i) {
    const EffectSource& source = source_of(Effect(i));
    if (source.file && source.synthesise && path.ends_with(std::string("/") + source.file)) return &source;
  }
  return nullptr;
}

int main(int count, char** words) {
  const EffectSource* const source = count == 2 ? find(words[1]) : nullptr;
  if (!source) {
    std::fprintf(stderr, "Name the file of an effect: synthesise /tmp/shoot.wav\n");
    return 2;
  }
  Random random(1);
  const std::string wav = source->synthesise(random).wav();
  if (std::ofstream(words[1], std::ios::binary).write(wav.data(), std::streamsize(wav.size()))) return 0;
  std::fprintf(stderr, "It could not be written: %s\n", words[1]);
  return 2;
}
