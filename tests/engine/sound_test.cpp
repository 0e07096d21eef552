/*
 * Plays synthetic tones through a mixer and judges what comes out by its loudness, its number of
 * waves and the largest jump between neighbouring samples. The tones come from tone(); listen()
 * renders the mixer block by block and splits the two sides into a Heard, whose methods measure
 * them. A mixer keeps its place between calls of listen(), so the order and length of these calls
 * decide which stretch of a sound is measured. The tests of clips, tapes and silent sounds use
 * encoded files and a disk in memory instead, and a clock that the test itself moves.
 */
#include "engine/sounds.h"

#include <gtest/gtest.h>

#include <cstring>

#include "encoded_sounds.h"
#include "engine/core/files.h"
#include "engine/sound/mixer.h"
#include "engine/sound/speaker.h"

namespace {

constexpr int RATE = 48'000;

// The peak is 0.5, so over whole waves the loudness is 0.5 / √2 ≈ 0.354, which the mixer's tests
// expect.
std::shared_ptr<const Clip> tone(double frequency, int frames, int rate = RATE) {
  const auto clip = std::make_shared<Clip>();
  clip->rate = rate;
  for (int i = 0; i < frames; ++i)
    clip->samples.push_back(float(0.5 * std::sin(2 * PI * frequency * i / rate)));
  return clip;
}

struct Heard {
  std::vector<float> left, right;
  double loudness(const std::vector<float>& side) const {
    double sum = 0;
    for (const float sample : side) sum += double(sample) * sample;
    return std::sqrt(sum / double(side.size()));
  }
  int waves() const {
    int waves = 0;
    // A wave is counted where the left side rises from below zero to zero or above, so a silent
    // side has none.
    for (size_t i = 1; i < left.size(); ++i) waves += left[i - 1] < 0 && left[i] >= 0;
    return waves;
  }
  double largest_step() const {
    double step = 0;
    for (size_t i = 1; i < left.size(); ++i) step = std::max(step, double(std::abs(left[i] - left[i - 1])));
    return step;
  }
};

Heard listen(inside::Mixer& mixer, double time) {
  Heard heard;
  for (long frames, left = std::lround(time * RATE); left > 0; left -= frames) {
    // A block has at most 480 frames, 10 ms at RATE, and two samples a frame, left before right.
    // The last one may be shorter: 0.0005 s are a single block of 24 frames.
    frames = std::min(left, 480l);
    std::vector<float> block(size_t(2 * frames));
    mixer.render(block);
    for (size_t i = 0; i < block.size(); i += 2)
      heard.left.push_back(block[i]), heard.right.push_back(block[i + 1]);
  }
  return heard;
}

TEST(Mixer, plays_at_the_given_rate_level_and_side) {
  // At -20 decibels a tenth of the amplitude is left, 0.0354. Panning keeps the nearer side as it
  // is and weakens the other: -0.5 halves the right one to 0.177.
  struct {
    Volume volume;
    int waves;
    double left, right;
  } const CASES[] = {
      {{}, 100, 0.354, 0.354},
      {{.rate = 2}, 200, 0.354, 0.354},
      {{.rate = 0.5}, 50, 0.354, 0.354},
      {{.decibels = -20}, 100, 0.0354, 0.0354},
      {{.pan = 1}, 100, 0, 0.354},
      {{.pan = -0.5}, 100, 0.354, 0.177}};
  // The second rate differs from the mixer's, yet the same tone must be heard: 1000 waves a
  // second, 100 in the 0.1 s measured.
  for (const int rate : {RATE, 22'050})
    for (const auto& it : CASES) {
      inside::Mixer mixer(RATE);
      mixer.play(inside::tape_of(tone(1000, rate, rate)), it.volume);
      listen(mixer, 0.01);  // it comes a moment late
      const Heard heard = listen(mixer, 0.1);
      if (it.left > 0) EXPECT_NEAR(heard.waves(), it.waves, 1);
      EXPECT_NEAR(heard.loudness(heard.left), it.left, 0.01);
      EXPECT_NEAR(heard.loudness(heard.right), it.right, 0.01);
    }
}

TEST(Mixer, softens_what_is_too_loud_together_instead_of_cutting_its_waves) {
  inside::Mixer mixer(RATE);
  // The four are in phase and add up to a peak of 4 × 0.5 = 2. Three end after 0.5 s, so from 1.5
  // s on the longest is alone and must have its own loudness again.
  for (const int frames : {RATE / 2, RATE / 2, RATE / 2, 3 * RATE})
    mixer.play(inside::tape_of(tone(500, frames)), {});
  const Heard all = listen(mixer, 0.5);
  EXPECT_NEAR(all.loudness(all.left), 0.8 * 0.707, 0.01);  // cut off, four would have more
  listen(mixer, 1);
  const Heard last = listen(mixer, 0.5);
  EXPECT_NEAR(last.loudness(last.left), 0.354, 0.01);
}

TEST(Mixer, ends_on_time_loops_without_a_seam_and_stops_without_a_click) {
  inside::Mixer mixer(RATE);
  // 4800 frames at half the speed take 9600, or 0.2 s: still playing after 0.19 s, over after 0.21
  // s.
  const Voice once = mixer.play(inside::tape_of(tone(500, RATE / 10)), {.rate = 0.5});
  listen(mixer, 0.19);
  EXPECT_TRUE(mixer.playing(once));
  listen(mixer, 0.02);
  EXPECT_FALSE(mixer.playing(once));
  // A wave has 48000 / 500 = 96 frames, so 24 more end the clip a quarter wave on, at its peak of
  // 0.5. Dropping from there to silence at once would be a step of 0.5, where about 0.036 is
  // allowed.
  mixer.play(inside::tape_of(tone(500, 4800 + 24)), {});  // cut off where it's loudest
  EXPECT_LT(listen(mixer, 0.15).largest_step(), 2 * PI * 500 / RATE * 0.5 * 1.1);

  // A start that is heard once, then ten whole waves in a circle
  const Voice loop = mixer.play(
      inside::tape_of(tone(500, 4800)), {.loops = true, .loop_from = 960, .loop_to = 960 + 96 * 10});
  const double smooth = 2 * PI * 500 / RATE * 0.5 * 1.05;
  EXPECT_LT(listen(mixer, 1).largest_step(), smooth);
  EXPECT_TRUE(mixer.playing(loop));
  listen(mixer, 0.0005);  // to the top of a wave
  mixer.stop(loop);
  EXPECT_FALSE(mixer.playing(loop));
  EXPECT_LT(listen(mixer, 0.1).largest_step(), smooth * 1.1);
}

// The helper copies the lowest bytes as they lie in memory, which gives the format's byte order on
// little-endian machines. The first size leaves out the eight bytes up to its own end: four
// samples are 8 bytes, so it says 44 in a file of 52.
std::string wav(int rate, const std::vector<int16_t>& samples) {
  const auto number = [](uint32_t value, int bytes) {
    return std::string(reinterpret_cast<char*>(&value), size_t(bytes));
  };
  const uint32_t size = uint32_t(samples.size() * 2);
  return "RIFF" + number(36 + size, 4) + "WAVEfmt " + number(16, 4) + number(1, 2) + number(1, 2) +
         number(uint32_t(rate), 4) + number(uint32_t(rate) * 2, 4) + number(2, 2) + number(16, 2) + "data" +
         number(size, 4) + std::string(reinterpret_cast<const char*>(samples.data()), size);
}

TEST(Clip, reads_a_file_and_survives_a_damaged_one) {
  const std::string file = wav(22'050, {0, 16'384, -16'384, 32'767});
  const auto clip = Clip::read(file);
  ASSERT_TRUE(clip);
  EXPECT_EQ(clip->rate, 22'050);
  ASSERT_EQ(clip->samples.size(), 4u);
  // Samples are divided by 32768, so -16384 becomes -0.5. Writing the clip again must give the
  // same bytes.
  EXPECT_FLOAT_EQ(clip->samples[2], -0.5f);
  EXPECT_EQ(clip->wav(), file);
  EXPECT_FALSE(Clip::read(""));
  EXPECT_FALSE(Clip::read(file.substr(0, 30)));
  EXPECT_FALSE(Clip::read(std::string(5000, 'x')));
}

TEST(Clip, reads_what_others_have_encoded) {
  for (const int format : {WAV, OGG, MP3}) {
    const auto clip = Clip::read(encoded(format));
    ASSERT_TRUE(clip) << format;
    EXPECT_EQ(clip->samples.size(), 11'025u);
    // OGG and MP3 lose some detail, hence the tolerance.
    EXPECT_NEAR(clip->samples[8], 0.5, 0.02);
  }
}

TEST(Tape, goes_on_exactly_wherever_a_loop_leads) {
  const auto alike = [](float a, float b) { return std::abs(a - b) < 1e-4; };
  for (const int format : {OGG, MP3}) {
    const auto tape = inside::tape_of_file(encoded(format));
    std::vector<float> whole(11'025), part(2000);
    tape->read(0, whole);
    // The starts jump back, overlap what was just read and leap ahead, so a decoder can't merely
    // go on from where it was. The furthest, 9000 + 2000, stays within the 11025 samples.
    for (const long from : {9000l, 3000l, 0l, 500l, 8999l}) {
      tape->read(from, part);
      EXPECT_TRUE(std::ranges::equal(part, std::span(whole).subspan(size_t(from), 2000), alike)) << from;
    }
  }
}

TEST(Sounds, without_a_loudspeaker_end_as_time_goes_on) {
  Seconds now = 100;
  const auto files = files_on(std::make_shared<MemoryDisk>());
  // 500 samples at 1000 a second last 0.5 s. The clock is moved to 0.4 s and then to 0.6 s, on
  // either side of the end.
  files->write("click.wav", wav(1000, std::vector<int16_t>(500)));
  const auto sounds = make_silent_sounds(*files, [&] { return now; });
  const Voice click = sounds->play("click.wav"), missing = sounds->play("missing.wav");
  EXPECT_FALSE(sounds->playing(missing));
  now += 0.4;
  EXPECT_TRUE(sounds->playing(click));
  now += 0.2;
  EXPECT_FALSE(sounds->playing(click));
}

}  // namespace
