/*
 * Mixes the tapes that are playing into blocks of stereo samples. play() adds a sound and returns
 * its number, by which the other calls find it again; one mutex guards them against render(),
 * which makes the next block. There each sound fetches frames from its tape, brings them to the
 * speed and volume wanted and adds them to the block. The sum goes through a limiter, and sounds
 * that are over or stopped are removed.
 */
#include "engine/sound/mixer.h"

namespace engine::inside {

namespace {

constexpr size_t MOST_SOUNDS = 256;
constexpr Seconds FADE = 0.005;

// A Catmull-Rom curve through all four.
float interpolated(float before, float from, float to, float after, float part) {
  const float slope = 0.5f * (to - before), next_slope = 0.5f * (after - from), way = to - from;
  return from +
         part * (slope + part * (3 * way - 2 * slope - next_slope + part * (slope + next_slope - 2 * way)));
}

}  // namespace

Voice Mixer::play(std::unique_ptr<Tape> tape, Volume volume) {
  const std::lock_guard lock(_mutex);
  // Counts even if nothing is played: the number then belongs to no sound, and changing or
  // stopping it does nothing.
  ++_last;
  if (tape && tape->frames > 0 && _all.size() < MOST_SOUNDS) {
    Sounding& it = _all.emplace_back();
    it.number = _last;
    it.tape = std::move(tape);
    it.volume = volume;
    // One silent frame, because the curve also needs the frame before the first.
    it.ahead.assign(size_t(it.tape->channels), 0.f);
  }
  return Voice(_last);
}

// The caller must hold the mutex, and use the pointer only until _all changes.
Mixer::Sounding* Mixer::find(Voice voice) {
  const auto it = std::ranges::find(_all, int(voice), &Sounding::number);
  return it == _all.end() ? nullptr : &*it;
}

void Mixer::change(Voice voice, Volume volume) {
  const std::lock_guard lock(_mutex);
  if (Sounding* it = find(voice)) it->volume = volume;
}

void Mixer::stop(Voice voice) {
  const std::lock_guard lock(_mutex);
  if (Sounding* it = find(voice)) it->stopped = true;  // it fades within the next block, without a click
}

void Mixer::mute(bool mute) {
  const std::lock_guard lock(_mutex);
  _mute = mute;
}

Seconds Mixer::length(Voice voice) const {
  const std::lock_guard lock(_mutex);
  const Sounding* it = const_cast<Mixer*>(this)->find(voice);
  return it && !it->stopped && !it->over() ? double(it->tape->frames) / it->tape->rate : 0;
}

void Mixer::render(std::span<float> stereo) {
  const std::lock_guard lock(_mutex);
  std::ranges::fill(stereo, 0.f);
  for (Sounding& it : _all) it.add_to(stereo, double(stereo.size() / 2) / _rate);
  // Only after the mixing, so that a stopped sound has had its block to fade in.
  std::erase_if(_all, [](const Sounding& it) { return it.stopped || it.over(); });
  limit(stereo);
  // Comes last: muted sounds move on, and so does the limiter.
  if (_mute) std::ranges::fill(stereo, 0.f);
}

// A limiter: where many sounds meet, all grow softer together for a moment, since cut off at the top, they
// would crackle. It looks a step ahead, so everything is heard a step later.
void Mixer::limit(std::span<float> stereo) {
  constexpr float FULL = 0.8f;       // between two samples the wave may rise above both
  constexpr float RECOVERY = 0.01f;  // a step
  // Between calls, _late keeps the STEP samples that were not yet given out.
  _late.insert(_late.end(), stereo.begin(), stereo.end());
  for (size_t from = 0; from < stereo.size(); from += STEP) {
    const size_t length = std::min(STEP, stereo.size() - from);
    float peak = FULL;
    for (size_t i = from; i < from + length + STEP; ++i) peak = std::max(peak, std::abs(_late[i]));
    const float before = _gain;
    // A peak of 1.6 brings the gain to 0.5 a step before it is heard. Afterwards it recovers by a
    // hundredth of what is missing: 0.5, 0.505 and so on, never above 1.
    _gain = std::min(FULL / peak, before + (1 - before) * RECOVERY);
    for (size_t i = 0; i < length; ++i)
      stereo[from + i] = _late[from + i] * std::lerp(before, _gain, float(i) / float(length));
  }
  _late.erase(_late.begin(), _late.begin() + long(stereo.size()));
}

void Mixer::pass(Seconds time) {
  const std::lock_guard lock(_mutex);
  for (Sounding& it : _all) it.played += it.frames_in(time);
  std::erase_if(_all, [](const Sounding& it) { return it.stopped || it.over(); });
}

void Mixer::Sounding::fetch(size_t frames) {
  const size_t channels = size_t(tape->channels);
  for (size_t have = ahead.size() / channels; have < frames; have = ahead.size() / channels) {
    // A loop_to of 0 means the end of the tape, and loop_from stays below it, so a round has at
    // least one frame. Looping from 20 to 80 with next at 75, ten frames are 75 to 79 and 20 to
    // 24.
    const long loop_to = volume.loop_to > 0 ? std::min<long>(volume.loop_to, tape->frames) : tape->frames;
    const long loop_from = std::clamp<long>(volume.loop_from, 0, loop_to - 1);
    if (volume.loops && next >= loop_to) next = loop_from;
    const long rest = (volume.loops ? loop_to : tape->frames) - next;
    // The tape is at its end: silence fills the rest.
    if (rest <= 0) return ahead.resize(frames * channels, 0.f);
    const size_t count = std::min(frames - have, size_t(rest));
    ahead.resize((have + count) * channels);
    tape->read(next, std::span(ahead).subspan(have * channels));
    if (!volume.loops) fade_end(std::span(ahead).subspan(have * channels));
    next += long(count);
  }
}

// Many a tape is cut off in the middle of a wave.
void Mixer::Sounding::fade_end(std::span<float> from_next) const {
  // At 48,000 frames a second the last 240 fade: the first of them keeps its full strength, the
  // last one has 1/240.
  const long length = long(tape->rate * FADE), begin = std::max(next, tape->frames - length);
  const size_t channels = size_t(tape->channels);
  for (size_t i = size_t(begin - next) * channels; i < from_next.size(); ++i)
    from_next[i] *= float(tape->frames - next - long(i / channels)) / float(length);
}

void Mixer::Sounding::add_to(std::span<float> stereo, Seconds time) {
  const size_t count = stereo.size() / 2, channels = size_t(tape->channels);
  const double length = frames_in(time), step = length / double(count);
  // The curve at a place reads one frame before it and two after, hence three more than the whole
  // part of the furthest place.
  fetch(size_t(at + length) + 3);

  const double gain = stopped ? 0 : std::pow(10, std::clamp(volume.decibels, -120.0, 24.0) / 20);
  // In the middle both sides are full; a pan of 0.5 halves the left and leaves the right.
  const float to_left = float(gain * std::clamp(1 - volume.pan, 0.0, 1.0));
  const float to_right = float(gain * std::clamp(1 + volume.pan, 0.0, 1.0));
  // A negative left marks a sound not heard yet: it starts at its volume instead of gliding there.
  if (left < 0) left = to_left, right = to_right;
  const float left_step = (to_left - left) / float(count), right_step = (to_right - right) / float(count);
  for (size_t i = 0; i < count; ++i) {
    const double place = at + step * double(i);
    const size_t frame = size_t(place);
    const float part = float(place - double(frame));
    const auto heard = [&](size_t channel) {
      const float* from = &ahead[(frame - 1) * channels + channel];
      return interpolated(from[0], from[channels], from[2 * channels], from[3 * channels], part);
    };
    const float first = heard(0);
    stereo[2 * i] += first * (left += left_step);
    // A mono tape goes to both sides.
    stereo[2 * i + 1] += (channels > 1 ? heard(1) : first) * (right += right_step);
  }
  left = to_left;
  right = to_right;

  played += length;
  at += length;
  // One frame before the place is kept for the curve. If at goes from 1 to 442.5, 441 frames are
  // dropped and at becomes 1.5.
  const size_t gone = size_t(at) - 1;
  ahead.erase(ahead.begin(), ahead.begin() + long(gone * channels));
  at -= double(gone);
}

}  // namespace engine::inside
