#pragma once

#include <memory>

#include "engine/core/values.h"

namespace engine {

struct Files;

struct Volume {
  double decibels = 0, rate = 1, pan = 0;  // -1 left, 1 right
  bool loops = false;
  int loop_from = 0, loop_to = 0;  // frames; 0: the clip's end
};

// Names a sound. It plays on without the widget that began it, and ends on time even where nothing is heard.
enum class Voice {};

struct Clip {
  std::vector<float> samples = {};  // those of a frame side by side
  int channels = 1, rate = 44100;
  static std::shared_ptr<const Clip> read(std::string wav_ogg_or_mp3);  // null: unreadable
  std::string wav() const;                                              // with 16 bits
  Seconds length() const { return double(samples.size()) / channels / rate; }
};

struct Sounds {
  virtual ~Sounds() = default;
  virtual Voice play(const std::string& path, Volume = {}) = 0;  // long ones are streamed
  virtual Voice play(std::shared_ptr<const Clip>, Volume = {}) = 0;
  virtual void change(Voice, Volume) = 0;
  virtual void stop(Voice) = 0;
  virtual void mute(bool) = 0;
  virtual bool playing(Voice) const = 0;
  virtual Seconds length(Voice) const = 0;  // of all that it plays, once; 0: it has ended, or never began
};

}  // namespace engine
