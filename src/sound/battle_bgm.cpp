/*
 * Computes the battle music sample by sample. From the time t it derives the sixteenth being
 * played and how far into it t lies; the first picks chord, bass note and lead note from the
 * tables, the second shapes each note's decay. Drums come from percussion(), and the sum goes
 * through tanh. The tables and the length of the clip hang together: 64 steps of 0.125 s are 8 s.
 */
#include "sound/synthesis.h"
#include "sound/synthesisers.h"

using namespace synthesis;
using std::exp, std::sin;

// Four bars at 120 beats a minute, in sixteenths. Frequencies are in hertz; 0 is a rest.

constexpr double CHORDS[4][3] = {
    {220, 261.63, 329.63}, {174.61, 220, 261.63}, {261.63, 329.63, 392}, {196, 246.94, 293.66}};

// No rests here: the bass is played without a check for 0, unlike the lead.
constexpr double BASS[64] = {110,    110,    220,    110,    110,    220,    110,    164.81,  //
                             110,    110,    220,    110,    146.83, 164.81, 196,    164.81,  //
                             87.31,  87.31,  174.61, 87.31,  87.31,  174.61, 87.31,  130.81,  //
                             87.31,  87.31,  174.61, 87.31,  110,    130.81, 146.83, 130.81,  //
                             130.81, 130.81, 261.63, 130.81, 130.81, 261.63, 130.81, 196,     //
                             130.81, 130.81, 261.63, 130.81, 164.81, 196,    220,    196,     //
                             98,     98,     196,    98,     98,     196,    98,     146.83,  //
                             98,     110,    123.47, 130.81, 146.83, 164.81, 196,    164.81};

constexpr double LEAD[64] = {440,    0,      523.25, 587.33, 659.25, 0,      587.33, 523.25,  //
                             440,    523.25, 659.25, 0,      587.33, 523.25, 493.88, 440,     //
                             349.23, 0,      440,    523.25, 587.33, 0,      523.25, 440,     //
                             392,    440,    523.25, 0,      493.88, 440,    392,    349.23,  //
                             523.25, 0,      659.25, 783.99, 880,    0,      783.99, 659.25,  //
                             587.33, 659.25, 783.99, 0,      659.25, 587.33, 523.25, 493.88,  //
                             392,    0,      493.88, 587.33, 659.25, 587.33, 493.88, 392,     //
                             440,    493.88, 523.25, 587.33, 659.25, 783.99, 659.25, 587.33};

// s restarts with each sixteenth and shapes the decay; odd steps have no drum.
static double percussion(int step, double s, double t) {
  if (step % 4 == 0 && s < 0.09) return wave(52 + 110 * exp(-45 * s), s) * exp(-28 * s) * 0.34;
  if (step % 4 == 2 && s < 0.035) return sin(2 * PI * 6830 * t + 4 * wave(3190, t)) * exp(-95 * s) * 0.1;
  return 0;
}

Clip synthesize_battle_bgm(Random&) {
  constexpr double STEP = 0.125;
  Phase bass_tone, lead_tone;
  return mono(8, [&](double t) {
    // At t = 2.3 this is step 18 with s = 0.05: second chord, 174.61 Hz in the bass, 440 in the
    // lead. The remainder keeps the index inside the tables should t reach 8.
    const int step = int(t / STEP) % 64;
    const double s = std::fmod(t, STEP);
    const auto& chord = CHORDS[step / 16];
    const double pad = (wave(chord[0], t) * 0.35 + wave(chord[1], t) * 0.3 + wave(chord[2], t) * 0.25) * 0.22;
    const double low = bass_tone.at(BASS[step]);
    const double bass = (sin(low) * 0.75 + sin(2 * low) * 0.25) * exp(-14 * s) * 0.36;
    double lead = 0;
    // In a rest lead_tone isn't asked at all, so 0 doesn't get to it as a frequency.
    if (LEAD[step] > 0) {
      const double high = lead_tone.at(LEAD[step]);
      lead = (sin(high) * 0.65 + sin(2 * high) * 0.25 + sin(3 * high) * 0.1) * attack(s, 0.008) *
             exp(-9.5 * s) * 0.32;
    }
    return std::tanh((pad + bass + lead + percussion(step, s, t)) * 0.85);
  });
}
