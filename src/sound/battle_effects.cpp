/*
 * Synthesises the sounds of shots, blasts and pilots, each as a function from the time t in
 * seconds to a sample. A sound is a sum of layers with a pitch and a decay of their own, squeezed
 * at the end by tanh or soft_clip. Phases and filters stand outside the lambdas because they carry
 * state from one sample to the next, so the samples have to be computed in order.
 */
#include "sound/synthesis.h"
#include "sound/synthesisers.h"

using namespace synthesis;
using std::exp, std::max, std::min, std::pow, std::sin, std::tanh;

Clip synthesize_shoot(Random& random) {
  constexpr double LENGTH = 0.42;
  Phase body, sub;
  return mono(LENGTH, [&](double t) {
    double click = 0;
    if (t < 0.025)
      click = exp(-280 * t) * (wave(max(200.0, 2400 - 40'000 * t), t) * 0.85 + noise(random) * 0.5);
    const double phase = body.at(75 + 305 * exp(-18 * t));
    const double punch = (sin(phase) + 0.35 * sin(2 * phase)) * exp(-12 * t);
    // The fractional power needs t <= LENGTH: of a negative base it would be NaN.
    const double low = sin(sub.at(35 + 30 * exp(-7 * t))) * pow(1 - t / LENGTH, 1.4) * 0.95;
    return tanh(0.9 * (click + 0.75 * punch + 0.85 * low));
  });
}

Clip synthesize_explosion(Random& random) {
  constexpr double LENGTH = 1.15;
  std::array<double, 35> crackles;
  // Drawn once, before the first sample, so that a crackle keeps its place. They're unsorted,
  // hence the loop below goes through them all.
  for (double& begin : crackles) begin = random.between(0.15, 0.95);
  LowPass rumble;
  Phase sub;
  return mono(LENGTH, [&](double t) {
    const double u = t / LENGTH, roll = pow(1 - u, 1.6);
    const double impact = t < 0.04 ? noise(random) * exp(-120 * t) * 1.2 : 0;
    // Angular cutoff per sample; width / (1 + width) turns it into a low-pass coefficient between
    // 0 and 1. The cutoff falls from 220 Hz and rests at 40 after about 0.61 s.
    const double width = 2 * PI * max(40.0, 220 * exp(-2.8 * t)) / SAMPLE_RATE;
    const double rumbling = rumble.pass(noise(random), width / (1 + width)) * roll * 2.6;
    const double low = sin(sub.at(48 * (1 - 0.4 * u))) * roll * 0.6;
    double debris = 0;
    for (const double begin : crackles)
      if (t >= begin && t - begin < 0.008) debris += noise(random) * exp(-450 * (t - begin)) * 0.28;
    return tanh(0.88 * (0.6 * impact + 0.75 * rumbling + 0.5 * low + debris));
  });
}

Clip synthesize_thor(Random& random) {
  constexpr double LENGTH = 1.35, THUNDER = 0.08;
  Phase tremolo, hum, thunder;
  const auto swell = [](double part) { return sin(min(1.0, part) * PI / 2); };
  return mono(LENGTH, [&](double t) {
    const double trembling = 0.5 + 0.5 * sin(tremolo.at(24)), phase = hum.at(60);
    const double buzz =
        (0.5 * sin(phase) + 0.35 * sin(2 * phase) + 0.25 * sin(3 * phase) + 0.15 * sin(5 * phase)) *
        trembling * exp(-2.5 * t);
    double zap = 0;
    if (t < 0.45) {
      // One draw gives size and sign. In about 35 of 100 samples just the sign is kept, at full
      // strength, which makes the zap harsher than plain noise.
      const double crackle = noise(random);
      zap = (random.chance(0.35) ? std::copysign(1, crackle) : crackle) * swell(t / 0.05) * exp(-5.5 * t) *
            0.95;
    }
    double roll = 0;
    // 1.27 is LENGTH - THUNDER, so the roll fades to nothing just as the clip ends; change one and
    // the others must follow.
    if (const double s = t - THUNDER; s > 0)
      roll = sin(thunder.at(max(28.0, 65 - 25 * s))) * swell(s / 0.06) * pow(1 - s / 1.27, 1.5) * 0.9;
    return tanh(0.92 * (0.4 * buzz + 0.7 * zap + 0.8 * roll));
  });
}

Clip synthesize_bungee(Random& random) {
  constexpr double FALL = 0.48, THUD = 0.45;
  Phase falling_tone, thud;
  return mono(0.78, [&](double t) {
    double sum = 0;
    if (const double v = t / FALL; v < 1) sum += sin(falling_tone.at(420 - 320 * v)) * pow(1 - v, 0.9) * 0.45;
    if (const double d = t - THUD; d >= 0)
      sum += (0.8 * sin(thud.at(max(35.0, 95 - 180 * d))) + 0.2 * noise(random)) * exp(-14 * d) * 0.9;
    return tanh(0.85 * sum);
  });
}

Clip synthesize_teleport(Random&) {
  constexpr double LENGTH = 0.62;
  Phase modulator, carrier;
  return mono(LENGTH, [&](double t) {
    const double u = t / LENGTH;
    // Up to 3.5, so the carrier swings by up to 140 Hz around its climb from 200 to 1600.
    const double wobble = 3.5 * sin(modulator.at(30 + 150 * u));
    const double tone = sin(carrier.at(200 + 1400 * pow(u, 1.8) + 40 * wobble));
    return tanh(0.85 * tone * sin(PI * u) * pow(1 - 0.3 * u, 1.2));
  });
}

Clip synthesize_heal(Random&) {
  constexpr double NOTES[] = {659.25, 830.61, 987.77, 1318.51};
  return stereo(0.85, [&](double t) {
    Sides sum;
    for (int k = 0; k < 4; ++k) {
      const double f = NOTES[k], d = t - 0.08 * k, pan = -0.3 + 0.2 * k;
      // Later notes begin later still, so none of them can sound yet.
      if (d < 0) break;
      const double strength = sin(attack(d, 0.012) * PI / 2) * exp(-4.5 * d);
      const double left = wave(f, d) + 0.3 * wave(2 * f, d) + 0.1 * wave(3 * f, d);
      // A few hertz off the left ear, which makes the two sides drift against each other and sound
      // wide.
      const double right = wave(f + 2.5, d) + 0.3 * wave(2 * f + 4, d) + 0.1 * wave(3 * f + 6, d);
      sum += Sides{left * (0.5 - 0.5 * pan), right * (0.5 + 0.5 * pan)} * strength;
    }
    return soft_clip(sum * 0.65);
  });
}

// The pilot's soul rises: a pop, a bell, a harp and a choir.

static double pop(double t, Phase& tone) {
  if (t >= 0.15) return 0;
  const double phase = tone.at(68 + 117 * exp(-t / 0.032));
  // The cosine closes the pop between 0.11 and 0.15 s, with 0.71 at 0.13, and reaches 0 where the
  // function starts to return 0.
  return (sin(phase) + 0.16 * sin(2 * phase)) * attack(t, 0.0035) * exp(-t / 0.042) *
         std::cos(0.5 * PI * std::clamp((t - 0.11) / 0.04, 0.0, 1.0)) * 0.42;
}

static double bell(double t) {
  if (t >= 0.36) return 0;
  const double strokes = wave(1567.98, t) * exp(-t / 0.14) + 0.78 * wave(2093, t) * exp(-t / 0.115);
  return strokes * (1 - exp(-t / 0.0022)) * 0.14;
}

static Sides harp(double t) {
  constexpr double NOTES[] = {
      523.251, 659.255, 783.991, 987.767, 1174.659, 1318.51, 1567.982, 1975.533, 2093.005};
  Sides sum;
  if (t > 1.78) return sum;
  for (int k = 0; k < 9; ++k) {
    const double f = NOTES[k], d = t - (0.09 + 0.06 * k);
    if (d < 0) break;
    // Higher strings die sooner: 0.6 s for the lowest, about 0.41 for the highest, which has four
    // times its frequency.
    const double decay = 0.6 * pow(NOTES[0] / f, 0.28);
    const double pluck = wave(f, d) * exp(-d / decay) + 0.4 * wave(2 * f, d) * exp(-d / (0.45 * decay)) +
                         0.16 * wave(3 * f, d) * exp(-d / (0.25 * decay));
    sum += panned(pluck * (1 - exp(-d / 0.0028)), -0.36 + 0.72 * k / 8);
  }
  return sum * (falling((t - 1.55) / 0.23) * 0.19);
}

static Sides choir(double t, Phase& beat) {
  constexpr struct {
    double frequency, weight;
  } VOICES[] = {{261.626, 0.9}, {391.995, 0.85}, {523.251, 1}, {659.255, 0.82}};
  Sides sum;
  if (t < 0.16 || t > 1.83) return sum;
  const double s = t - 0.16;
  // One shared phase is multiplied by each voice's frequency, so the vibrato bends all voices in
  // proportion. It mustn't be folded back after a full turn: the factors aren't whole numbers, and
  // the voices would jump.
  const double phase = beat.at(1 + 0.0035 * attack(s, 0.28) * wave(5.2, s));  // of 1 Hz, with vibrato
  for (const auto& voice : VOICES) {
    const double left = 0.998 * voice.frequency * phase, right = 1.002 * voice.frequency * phase;
    sum += Sides{sin(left) + 0.35 * sin(2 * left), sin(right) + 0.35 * sin(2 * right)} * voice.weight;
  }
  return sum * (rising(s / 0.24) * falling((s - 0.88) / 0.79) * 0.075);
}

Clip generate_pilot_death_sfx(Random&) {
  constexpr double LENGTH = 1.85;
  Phase pop_tone, choir_beat;
  return stereo(LENGTH, [&](double t) {
    const double middle = pop(t, pop_tone), ring = bell(t);
    Sides sum = {middle + 0.48 * ring, middle + 0.52 * ring};
    sum += harp(t);
    sum += choir(t, choir_beat);
    return soft_clip(sum * (0.9 * rising(t / 0.004) * falling((t - (LENGTH - 0.055)) / 0.055)));
  });
}
