#pragma once

#include <mutex>

#include "engine/sound/tape.h"

namespace engine::inside {

// Everything that sounds, added up. It knows no loudspeaker. Where there is one, its thread calls render();
// without one, pass() moves the sounds on, and each still ends when it should.
class Mixer {
 public:
  explicit Mixer(int rate) : _rate(rate) {}

  Voice play(std::unique_ptr<Tape> tape, Volume volume);
  void change(Voice voice, Volume volume);
  void stop(Voice voice);
  void mute(bool mute);
  bool playing(Voice voice) const { return length(voice) > 0; }
  Seconds length(Voice voice) const;  // 0: it doesn't play

  void render(std::span<float> stereo);  // left and right side by side
  void pass(Seconds time);               // without a sound

 private:
  struct Sounding {
    int number = 0;
    std::unique_ptr<Tape> tape;
    Volume volume;
    bool stopped = false;
    double played = 0;         // frames of the tape
    long next = 0;             // the frame of the tape that follows those ahead
    std::vector<float> ahead;  // as they're heard one after the other, over the loop's seam too
    double at = 1;             // where it is among those ahead; one before is kept for the curve between them
    float left = -1, right = -1;  // how loud it was at the end of the last block; below 0: there was none

    bool over() const { return !volume.loops && played >= double(tape->frames); }
    double frames_in(Seconds time) const { return time * tape->rate * std::clamp(volume.rate, 0.01, 100.0); }
    void fetch(size_t frames);
    void fade_end(std::span<float> from_next) const;
    void add_to(std::span<float> stereo, Seconds time);
  };

  Sounding* find(Voice voice);
  void limit(std::span<float> stereo);

  const int _rate;
  mutable std::mutex _mutex;  // the loudspeaker asks from its own thread
  std::vector<Sounding> _all;
  int _last = 0;
  bool _mute = false;

  static constexpr size_t STEP = 128;                   // samples: 64 frames, 1.3 ms
  std::vector<float> _late = std::vector<float>(STEP);  // mixed, and not yet heard
  float _gain = 1;                                      // by which the limiter multiplies everything
};

}  // namespace engine::inside
