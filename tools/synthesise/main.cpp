/*
 * Finds the effect whose file name ends the given path, synthesises it and writes it there as a
 * WAV file; it returns 1 if there's no such effect or the writing fails.
 */
#include <CLI/CLI.hpp>
#include <fstream>

#include "sound/effects.h"

static const EffectSource* find(const std::string& path) {
  for (int i = 0; i < EFFECT_COUNT; ++i) {
    const EffectSource& source = source_of(Effect(i));
    // The slash makes the whole name count: /tmp/shoot.wav fits shoot.wav, but /tmp/reshoot.wav
    // doesn't. So the path needs a folder.
    if (source.file && source.synthesise && path.ends_with(std::string("/") + source.file)) return &source;
  }
  return nullptr;
}

int main(int count, char** words) {
  std::string file;
  CLI::App program(
      "Makes an effect from waveforms, always with the same samples.\n"
      "The build makes every effect with it that nobody has recorded.");
  program.add_option("file", file, "named like the effect: /tmp/shoot.wav")->required();
  CLI11_PARSE(program, count, words);
  const EffectSource* const source = find(file);
  if (!source) {
    log_line("No effect has such a file: " + file);
    return 1;
  }
  Random random(1);
  const std::string wav = source->synthesise(random).wav();
  if (std::ofstream(file, std::ios::binary).write(wav.data(), std::streamsize(wav.size()))) return 0;
  log_line("It could not be written: " + file);
  return 1;
}
