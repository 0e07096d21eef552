#pragma once

#include "engine/sounds.h"

namespace engine::inside {

// Something recorded, read from any place: a clip from memory, or a long file that is decoded while it plays.
class Tape {
 public:
  virtual ~Tape() = default;
  int channels = 1, rate = 44100;
  long frames = 0;
  virtual void read(long from, std::span<float> into) = 0;  // silence where nothing can be read
};

std::unique_ptr<Tape> tape_of(std::shared_ptr<const Clip> clip);
std::unique_ptr<Tape> tape_of_file(std::string wav_ogg_or_mp3);  // null: unreadable
std::shared_ptr<const Clip> clip_of(Tape& tape);                 // all of it, decoded

}  // namespace engine::inside
