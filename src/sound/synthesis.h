#pragma once

#include <cmath>

#include "engine/sounds.h"

// What the synthesisers are built of. A sound is a function of its time, called once for each sample.
namespace synthesis {

inline constexpr int SAMPLE_RATE = 44100;

struct Sides {  // of a stereo sample
  double left = 0, right = 0;
  Sides operator*(double by) const { return {left * by, right * by}; }
  Sides& operator+=(Sides other) {
    left += other.left, right += other.right;
    return *this;
  }
};

inline double noise(Random& random) {
  return random.between(-1, 1);
}
inline double wave(double frequency, double time) {
  return std::sin(2 * PI * frequency * time);
}
inline double attack(double time, double length) {
  return std::min(1.0, time / length);
}

// Halves of a cosine: from 1 down to 0 while `part` goes from 0 to 1, and up again.
inline double falling(double part) {
  return 0.5 * (1 + std::cos(PI * std::clamp(part, 0.0, 1.0)));
}
inline double rising(double part) {
  return 1 - falling(part);
}

inline Sides panned(double value, double position) {  // equally loud everywhere; -1 is left, 1 right
  const double angle = (position + 1) * PI / 4;
  return {value * std::cos(angle), value * std::sin(angle)};
}

class Phase {  // of a tone whose frequency changes while it sounds
 public:
  double at(double frequency) { return _phase += 2 * PI * frequency / SAMPLE_RATE; }

 private:
  double _phase = 0;
};

class LowPass {  // with one pole
 public:
  double pass(double input, double alpha) { return _output += alpha * (input - _output); }

 private:
  double _output = 0;
};

class BandPass {  // a state-variable filter. The order in which its states change is part of the sound
 public:
  double pass(double input, double centre, double damping) {
    const double factor = 2 * std::sin(PI * centre / SAMPLE_RATE);
    _band += factor * (input - _low - damping * _band);
    _low += factor * _band;
    return _band;
  }

 private:
  double _low = 0, _band = 0;
};

inline float sixteen_bits(double sample) {  // as a file would hold it
  return float(int(std::clamp(sample, -1.0, 1.0) * 32767)) / 32768;
}

Clip mono(Seconds length, auto&& sample_at) {
  const int count = int(SAMPLE_RATE * length);
  Clip clip = {.channels = 1, .rate = SAMPLE_RATE};
  clip.samples.reserve(size_t(count));
  for (int i = 0; i < count; ++i) clip.samples.push_back(sixteen_bits(sample_at(double(i) / SAMPLE_RATE)));
  return clip;
}

Clip stereo(Seconds length, auto&& sample_at) {
  const int count = int(SAMPLE_RATE * length);
  Clip clip = {.channels = 2, .rate = SAMPLE_RATE};
  clip.samples.reserve(size_t(count) * 2);
  for (int i = 0; i < count; ++i) {
    const Sides sample = sample_at(double(i) / SAMPLE_RATE);
    clip.samples.push_back(sixteen_bits(sample.left));
    clip.samples.push_back(sixteen_bits(sample.right));
  }
  return clip;
}

inline Sides soft_clip(Sides sample) {
  return {std::tanh(sample.left), std::tanh(sample.right)};
}

}  // namespace synthesis
