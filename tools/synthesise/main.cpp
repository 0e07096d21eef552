#include <fstream>

#include "engine/core/command_line.h"
#include "sound/effects.h"

static const EffectSource* find(const std::string& path) {
  for (int i = 0; i < EFFECT_COUNT; ++i) {
    const EffectSource& source = source_of(Effect(i));
    if (source.file && source.synthesise && path.ends_with(std::string("/") + source.file)) return &source;
  }
  return nullptr;
}

int main(int count, char** words) {
  const std::vector<std::string> files = read_command_line(
      count,
      words,
      "synthesise FOLDER/shoot.wav makes an effect from waveforms, always with the same samples.\n"
      "The build makes every effect with it that nobody has recorded.",
      {},
      1);
  const EffectSource* const source = files.empty() ? nullptr : find(files[0]);
  if (!source) return refuse("Name the file of an effect: synthesise /tmp/shoot.wav");
  Random random(1);
  const std::string wav = source->synthesise(random).wav();
  const bool written =
      bool(std::ofstream(files[0], std::ios::binary).write(wav.data(), std::streamsize(wav.size())));
  return written ? 0 : refuse("It could not be written: " + files[0]);
}
