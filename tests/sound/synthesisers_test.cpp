/*
 * Runs the synthesisers with fixed seeds and checks the clips' length, channels, rate and
 * loudness, and that equal seeds give equal samples. A second test measures how the wind moves
 * from the left side to the right.
 */
#include "sound/synthesisers.h"

#include <gtest/gtest.h>

namespace {

float loudest(std::span<const float> samples) {
  float most = 0;
  for (const float sample : samples) most = std::max(most, std::abs(sample));
  return most;
}

TEST(Synthesisers, make_sounds_of_the_right_length_and_loudness) {
  const struct {
    Clip (*synthesise)(Random&);
    // Seconds times 44,100: 18,522 frames are 0.42 s. Stereo clips hold twice as many samples.
    size_t frames;
    int channels;
    double limit = 1;
  } CASES[] = {
      {synthesize_shoot, 18'522, 1},
      {synthesize_explosion, 50'714, 1},  // 1.15 s are just short of 50,715
      {synthesize_thor, 59'535, 1},
      {synthesize_bungee, 34'398, 1},
      {synthesize_teleport, 27'342, 1},
      {synthesize_heal, 37'485, 2},
      {generate_pilot_death_sfx, 81'585, 2},
      {synthesize_tick, 2425, 1, 0.8},
      {synthesize_click, 1058, 1, 0.75},
      {synthesize_turn_start, 9702, 1},
      {synthesize_victory, 72'765, 1},
      {synthesize_wind_change, 41'895, 2, 0.912},
      {synthesize_thor_reposition, 15'876, 2, 0.85},
      {synthesize_weather_solar_wind, 24'255, 2},
      {synthesize_weather_mirror, 24'255, 2},
      {synthesize_weather_double_death, 24'255, 2},
      {synthesize_battle_bgm, 352'800, 1}};
  for (const auto& it : CASES) {
    SCOPED_TRACE(&it - CASES);
    Random random(7), again(7);
    const Clip clip = it.synthesise(random);
    EXPECT_EQ(clip.samples.size(), it.frames * size_t(it.channels));
    EXPECT_EQ(clip.channels, it.channels);
    EXPECT_EQ(clip.rate, 44'100);
    EXPECT_LE(loudest(clip.samples), it.limit);
    // Rejects a clip that is nearly silent, which the upper limit would let pass.
    EXPECT_GT(loudest(clip.samples), 0.4);
    EXPECT_EQ(clip.samples, it.synthesise(again).samples);
  }
}

TEST(Synthesisers, let_the_wind_blow_from_left_to_right) {
  Random random(1);
  const Clip wind = synthesize_wind_change(random);
  // Sums the squares of 10,000 frames on one side. Samples alternate left and right, so frame 5000
  // lies at 10,000 for the left and 10,001 for the right.
  const auto energy = [&](size_t from, size_t side) {
    double sum = 0;
    for (size_t i = from * 2 + side; i < (from + 10'000) * 2; i += 2)
      sum += double(wind.samples[i]) * wind.samples[i];
    return sum;
  };
  EXPECT_GT(energy(5000, 0), 1.5 * energy(5000, 1));
  EXPECT_GT(energy(28'000, 1), 1.5 * energy(28'000, 0));
}

}  // namespace
