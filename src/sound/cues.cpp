/*
 * Synthesises the short signals of menus, turns, wind and weather as functions of the time t in
 * seconds. Where a cue has several notes, each runs on its own clock d, which starts at 0 when the
 * note begins. Stereo cues give the ears filters of their own or slightly different pitches, then
 * limit the sum. Phases and filters outlive the single sample, so the lambdas rely on being called
 * in order of time.
 */
#include "sound/synthesis.h"
#include "sound/synthesisers.h"

using namespace synthesis;
using std::exp, std::max, std::min, std::pow, std::sin, std::tanh;

// Interface and turn

Clip synthesize_tick(Random&) {
  return mono(0.055, [](double t) {
    return 0.8 * (0.75 * wave(2000 - 4000 * t, t) + 0.25 * wave(3000, t)) * exp(-90 * t);
  });
}

Clip synthesize_click(Random&) {
  constexpr double LENGTH = 0.024;
  // The cube reaches 0 exactly at LENGTH, so the click needs no fade of its own.
  return mono(LENGTH, [](double t) { return 0.75 * wave(1350, t) * pow(1 - t / LENGTH, 3); });
}

Clip synthesize_turn_start(Random&) {  // a low tone, then a higher one
  constexpr double LENGTH = 0.22, FADE = 0.025;
  return mono(LENGTH, [](double t) {
    double sum = 0;
    if (t < 0.11)
      sum += (0.78 * wave(392, t) + 0.22 * wave(196, t)) * attack(t, 0.0035) * exp(-32 * t) * 0.65;
    if (const double d = t - 0.075; d >= 0)
      sum += (0.8 * wave(523.25, d) + 0.2 * wave(261.63, d)) * attack(d, 0.0035) * exp(-26 * d) * 0.74;
    return tanh(0.82 * sum * falling((t - (LENGTH - FADE)) / FADE));
  });
}

Clip synthesize_victory(Random&) {  // a fanfare
  constexpr struct {
    double frequency, begin, length;
  } NOTES[] = {{261.63, 0, 0.16}, {329.63, 0.16, 0.16}, {392, 0.32, 0.2}, {523.25, 0.52, 1.1}};
  constexpr double LENGTH = 1.65, FADE = 0.2;  // the last note is longer
  // One for each note, because two can sound at once and each must keep its own phase.
  Phase tones[std::size(NOTES)];
  return mono(LENGTH, [&](double t) {
    double sum = 0;
    for (size_t i = 0; i < std::size(NOTES); ++i) {
      const auto& note = NOTES[i];
      // Time until the note has rung out, 0.15 s after its length. At t = 0.4 the first note has
      // rest -0.09 and is skipped, the second is dying away with 0.07 left, the third is 0.08 s
      // old.
      const double d = t - note.begin, rest = note.length + 0.15 - d;
      if (d < 0 || rest <= 0) continue;
      // The note goes within a moment: at once, it would click.
      const bool trembles = note.length > 0.5 && d > 0.2;
      const double phase = tones[i].at(note.frequency + (trembles ? 3 * wave(5.5, d) : 0));
      const double tone =
          0.6 * sin(phase) + 0.35 * sin(2 * phase) + 0.15 * sin(3 * phase) + 0.08 * sin(4 * phase);
      // 0.15 s after its length a note still has exp(-0.75), about 47 %, of its strength; attack()
      // on rest takes that down over the last 5 ms.
      sum += tone * attack(d, 0.025) * exp(-5 * max(0.0, d - note.length)) * attack(rest, 0.005) * 0.65;
    }
    return tanh(0.85 * sum * falling((t - (LENGTH - FADE)) / FADE));
  });
}

// Wind and satellite

// Up from `low` by `climb` on a quarter of a sine until `peak`, then down to `end`.
static double gust(double u, double peak, double low, double climb, double end) {
  // Both branches give low + climb at the peak, so the pitch doesn't jump there. peak has to lie
  // strictly between 0 and 1, as both it and 1 - peak are divisors.
  if (u <= peak) return low + climb * sin(u / peak * PI / 2);
  return end + (low + climb - end) * falling((u - peak) / (1 - peak));
}

Clip synthesize_wind_change(Random& random) {
  constexpr double LENGTH = 0.95;
  // Filters remember earlier samples; each ear has its own set, or the two noises would mix in
  // them.
  struct Ear {
    LowPass sub;
    BandPass body, whistle;
    double hear(double input, double body_centre, double whistle_centre) {
      return 0.62 * sub.pass(input, 2 * PI * 195 / SAMPLE_RATE) +
             1.18 * body.pass(input, min(body_centre, 3600.0), 0.46) +
             0.42 * whistle.pass(input, min(whistle_centre, 5200.0), 0.16);
    }
  } left, right;
  return stereo(LENGTH, [&](double t) {
    const double u = t / LENGTH;
    const double body = gust(u, 0.36, 180, 770, 320) + 42 * wave(6.4, t);
    const double whistle = gust(u, 0.44, 1150, 530, 1280) + 58 * sin(2 * PI * 8.8 * t + 0.7);
    const double to_left = noise(random), to_right = noise(random);
    // Rounding could bring the sine just below 0 at the end, and a fractional power of that would
    // be NaN.
    const double strength = pow(max(0.0, sin(PI * u)), 0.72) * (0.84 + 0.16 * sin(2 * PI * 5.2 * t - 0.5)) *
                            rising(t / 0.014) * falling((t - (LENGTH - 0.075)) / 0.075);
    const Sides place = panned(1, std::clamp(-0.58 + 1.16 * u + 0.14 * wave(3.4, t), -0.88, 0.88));
    // The wind moves from left to right; play_wind_change() swaps the channels for the other
    // direction. The 0.55 keeps the far ear from falling silent.
    const Sides heard = {
        left.hear(0.8 * to_left + 0.2 * to_right, body, whistle) * (0.55 + 0.85 * place.left),
        right.hear(0.8 * to_right + 0.2 * to_left, body, whistle) * (0.55 + 0.85 * place.right)};
    return soft_clip(heard * (1.28 * strength)) * 0.912;
  });
}

Clip synthesize_thor_reposition(Random&) {  // a soft hum that rises and falls
  constexpr double LENGTH = 0.36, ALPHA = 2 * PI * 460 / SAMPLE_RATE, LOUDEST = 0.85;
  struct Ear {
    Phase fundamental, fifth;
    LowPass first, second;
    double hear(double frequency, double fifth_frequency, double strength) {
      const double tone = 0.76 * sin(fundamental.at(frequency)) + 0.24 * sin(fifth.at(fifth_frequency));
      return second.pass(first.pass(tone * strength, ALPHA), ALPHA) * 0.78;
    }
  } left, right;
  return stereo(LENGTH, [&](double t) {
    const double u = t / LENGTH, strength = pow(sin(PI * u), 2);
    // 132 Hz up to 218, then down to 165; both halves meet at 218, so the hum doesn't jump.
    const double f = u <= 0.45 ? 132 + 86 * rising(u / 0.45) : 165 + 53 * falling((u - 0.45) / 0.55);
    const Sides place = panned(1, -0.22 + 0.44 * u);
    const Sides heard = {
        left.hear(f - 0.6, 1.498 * f, strength) * (0.65 + 0.55 * place.left),
        right.hear(f + 0.6, 1.502 * f, strength) * (0.65 + 0.55 * place.right)};
    return Sides{std::clamp(heard.left, -LOUDEST, LOUDEST), std::clamp(heard.right, -LOUDEST, LOUDEST)};
  });
}

// Weather

constexpr double WEATHER = 0.55;  // seconds

// The last 45 ms, from 0.505 s on, bring the weather cues to silence, since their notes still ring
// then.
static double weather_fade(double t) {
  return falling((t - (WEATHER - 0.045)) / 0.045);
}

Clip synthesize_weather_solar_wind(Random& random) {  // a bright chord over a flare
  constexpr struct {
    double frequency, begin, pan, gain;
  } NOTES[] = {
      {587.33, 0, -0.28, 0.42},
      {739.99, 0.04, 0.24, 0.36},
      {880, 0.08, -0.14, 0.38},
      {1174.66, 0.12, 0.3, 0.34}};
  LowPass left, right;
  return stereo(WEATHER, [&](double t) {
    const double arch = sin(PI * t / WEATHER);
    const double alpha = min(0.45, 2 * PI * (650 + 1850 * arch) / SAMPLE_RATE);
    // In braces the left side is evaluated first, so the order of the two draws is fixed and the
    // same seed gives the same clip.
    Sides sum = {left.pass(noise(random), alpha), right.pass(noise(random), alpha)};
    sum = sum * (arch * 0.14);
    for (const auto& note : NOTES) {
      const double f = note.frequency, d = t - note.begin;
      if (d < 0) break;
      const Sides place = panned(note.gain * attack(d, 0.008) * exp(-5.6 * d), note.pan);
      sum +=
          {(wave(f, d) + 0.32 * wave(2 * f, d) + 0.12 * wave(3 * f, d)) * place.left,
           (wave(1.002 * f, d) + 0.32 * wave(2.003 * f, d) + 0.12 * wave(3.004 * f, d)) * place.right};
    }
    return soft_clip(sum * (0.92 * weather_fade(t)));
  });
}

Clip synthesize_weather_mirror(Random&) {  // glass bells fall from right to left
  constexpr struct {
    double frequency, begin, pan;
  } BELLS[] = {{1479.98, 0, 0.55}, {1244.51, 0.07, 0.2}, {987.77, 0.14, -0.2}, {1975.53, 0.22, -0.55}};
  return stereo(WEATHER, [&](double t) {
    const double u = t / WEATHER, arch = sin(PI * u), glass = 1860 - 920 * arch;
    Sides sum = panned(sin(2 * PI * glass * t + 1.1 * wave(2.5 * glass, t)) * arch * 0.22, 0.65 - 1.3 * u);
    for (const auto& bell : BELLS) {
      const double f = bell.frequency, d = t - bell.begin;
      if (d < 0) break;
      // 2.414 isn't a whole number, so the overtones don't fit the pitch and it sounds like glass;
      // with exp(-18 * d) they go quickly and a purer tone is left.
      const double ring = sin(2 * PI * f * d + 0.65 * exp(-18 * d) * wave(2.414 * f, d));
      sum += panned(ring * attack(d, 0.004) * exp(-8.4 * d) * 0.38, bell.pan);
    }
    return soft_clip(sum * (0.9 * weather_fade(t)));
  });
}

Clip synthesize_weather_double_death(Random&) {  // a falling bass, a harsh stab of brass and an alarm
  Phase sub;
  return stereo(WEATHER, [&](double t) {
    const double phase = sub.at(42 + 66 * exp(-14 * t));
    const double low =
        (sin(phase) + 0.28 * sin(2 * phase)) * attack(t, 0.005) * pow(1 - t / WEATHER, 1.25) * 0.72;
    const double brass = 0.34 * attack(t, 0.012) * exp(-4.8 * t);
    // 130.81 Hz here and 185 on the right are a tritone apart, a ratio of 1.414, which makes the
    // stab harsh. The alarm's two tones have the same ratio.
    const double left = wave(130.81, t) + 0.45 * wave(261.63, t) + 0.22 * wave(392.44, t);
    const double right = wave(185, t) + 0.4 * wave(370, t) + 0.18 * wave(555, t);
    double alarm = 0;
    if (const double d = t - 0.06; d >= 0)
      alarm = (wave(523.25, d) + 0.35 * wave(739.99, d)) * attack(d, 0.004) * exp(-9.5 * d) * 0.28;
    const Sides sum = {low + left * brass + 0.9 * alarm, low + right * brass + 1.1 * alarm};
    return soft_clip(sum * (0.92 * weather_fade(t)));
  });
}
