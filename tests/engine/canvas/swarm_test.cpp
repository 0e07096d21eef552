/*
 * Steps a swarm of particles through simulated time, frame by frame, and checks how many sparks
 * there are, where they stand and how they look. A test describes the particles it wants in a
 * Flight, runs it for some seconds and reads the sparks back in the coordinates of the part that
 * carries them. Between two runs it may change the wish or the part, and the same swarm goes on
 * from where it was.
 */
#include "engine/canvas/swarm.h"

#include <gtest/gtest.h>

using namespace engine::inside;

namespace {

constexpr Seconds FRAME = 1 / 60.0;

struct Flight {
  Particles wanted;
  Affine part = {};
  Vec size = {};
  Swarm swarm = {};

  void run(Seconds time, Seconds frame = FRAME) {
    // Rounds to whole frames, so 2.1 s at 0.7 s a frame makes 3 steps. The wish is handed over
    // before each step, so a change shows from the next run on.
    for (int left = int(std::round(time / frame)); left > 0; --left) {
      swarm.follow(wanted);
      swarm.advance(frame, part, size);
    }
  }
  std::span<const Spark> sparks() { return swarm.sparks(part); }
  size_t count() { return sparks().size(); }
};

TEST(Particles, fly_in_an_even_stream_at_any_frame_rate) {
  for (const Seconds frame : {1 / 144.0, 1 / 60.0, 0.1, 0.7}) {
    // 50 sparks that live 0.5 s make 100 a second, and at a speed of 100 they stand 1 apart. A
    // frame of 0.7 s even outlasts a whole life.
    Flight it{{.amount = 50, .life = 0.5, .speed = 100}};
    it.run(2.1, frame);
    EXPECT_NEAR(it.count(), 50, 1) << frame;
    std::vector<float> gaps;
    for (size_t i = 1; i < it.count(); ++i) gaps.push_back(it.sparks()[i - 1].at.x - it.sparks()[i].at.x);
    for (const float gap : gaps) EXPECT_NEAR(gap, 1, 0.01) << frame;  // one each 0.01 s
  }
}

TEST(Particles, burst_and_end) {
  Flight once{{.amount = 30, .life = 0.5, .burst = 1, .again = false}};
  EXPECT_FALSE(once.swarm.burning());
  once.run(FRAME);
  EXPECT_EQ(once.count(), 30);
  once.run(0.4);
  EXPECT_EQ(once.count(), 30);
  once.run(0.2);
  EXPECT_EQ(once.count(), 0);
  EXPECT_FALSE(once.swarm.burning());

  // One frame in which none are wanted lets the single burst go off again.
  once.wanted.amount = 0;
  once.run(FRAME);
  once.wanted.amount = 7;
  once.run(FRAME);
  EXPECT_EQ(once.count(), 7);
}

TEST(Particles, finish_when_no_more_are_wanted) {
  Flight it{{.amount = 40, .life = 1}};
  it.run(2);
  it.wanted.amount = 0;
  it.run(0.5);
  EXPECT_NEAR(it.count(), 20, 1);
  EXPECT_TRUE(it.swarm.burning());
  it.run(0.6);
  EXPECT_FALSE(it.swarm.burning());
}

TEST(Particles, may_begin_as_if_they_had_flown_for_a_while) {
  Flight fresh{{.amount = 40, .life = 2}}, old{{.amount = 40, .life = 2, .already = 1000}};
  fresh.run(FRAME), old.run(FRAME);
  EXPECT_EQ(fresh.count(), 1);
  EXPECT_NEAR(old.count(), 40, 1);
}

TEST(Particles, stay_behind_or_come_along) {
  for (const bool stay : {true, false}) {
    Flight it{{.amount = 1, .life = 10, .burst = 1, .stay = stay}};
    it.part = {{0, 2}, {-2, 0}, {100, 50}};  // turned by a quarter, and twice as large
    it.size = {20, 10};
    it.run(FRAME);
    EXPECT_NEAR(it.sparks()[0].at.x, 10, 0.01);
    EXPECT_NEAR(it.sparks()[0].at.y, 5, 0.01);
    EXPECT_NEAR(it.sparks()[0].size, 4, 0.01);
    EXPECT_NEAR(it.sparks()[0].turn, 0, 0.01);
    it.part.origin = {300, 50};
    it.run(FRAME);
    EXPECT_NEAR(it.sparks()[0].at.x, 10, 0.01);
    // The part moved by 200 along the world's x. That is its own y after the quarter turn, at half
    // the length: 5 + 200 / 2 = 105.
    EXPECT_NEAR(it.sparks()[0].at.y, stay ? 105 : 5, 0.01);
  }
}

TEST(Particles, fall_to_the_worlds_ground_though_their_part_is_turned) {
  Flight it{{.amount = 1, .life = 10, .burst = 1, .pull = {0, 100}}};
  it.part = {{0, 1}, {-1, 0}, {}};
  it.run(1);
  const Vec in_world = it.part(it.sparks()[0].at);
  EXPECT_NEAR(in_world.x, 0, 0.01);
  // Half of 100 times 1² is 50. Summing the speed up frame by frame would end about 0.8 off, far
  // beyond the tolerance.
  EXPECT_NEAR(in_world.y, 50, 0.01);
}

TEST(Particles, change_while_those_under_way_go_on) {
  Flight it{{.amount = 10, .life = 1, .colours = {0xff0000}}};
  it.run(1);
  it.wanted.colours = {0x0000ff};
  it.wanted.size = 9;
  it.run(0.5);
  // The front is the oldest, set off before the change, and the back is the newest.
  EXPECT_EQ(it.sparks().front().colour, Colour(0xff0000));
  EXPECT_EQ(it.sparks().front().size, 4);
  EXPECT_EQ(it.sparks().back().colour, Colour(0x0000ff));
  EXPECT_EQ(it.sparks().back().size, 9);
}

TEST(Particles, fade_without_getting_darker) {
  Flight it{{.amount = 1, .life = 1, .burst = 1, .colours = {WHITE, CLEAR}}};
  it.run(0.5);
  EXPECT_NEAR(it.sparks()[0].colour.a, 0.5, 0.02);
  EXPECT_NEAR(it.sparks()[0].colour.r, 1, 0.01);
}

TEST(Particles, take_anything) {
  const Particles cases[] = {
      {.life = 0},
      {.life = -1},
      {.life = NAN},
      {.amount = -5},
      {.amount = 2'000'000'000},
      {.life = 1e-9},
      {.life = 1e12},
      {.already = NAN},
      {.already = 1e15},
      {.burst = 9},
      {.burst = NAN},
      {.colours = {}}};
  for (const Particles& wanted : cases) {
    Flight it{wanted};
    it.run(0.2);
    for (const Seconds frame : {0.0, -1.0, double(NAN), 1e9}) it.swarm.advance(frame, it.part, {});
    // A matrix of zeros has no inverse, yet the sparks are still asked for.
    it.part = {{0, 0}, {0, 0}, {0, 0}};
    EXPECT_LE(it.count(), 20'000);
  }
}

}  // namespace
