/*
 * Checks the small value types, easing curves, random numbers and text functions that the engine
 * builds on. Each test takes numbers that can be worked out by hand, and the edges: empty, NaN,
 * out of range, broken bytes.
 */
#include "engine/core/values.h"

#include <gtest/gtest.h>

TEST(Colour, reads_the_usual_hexadecimal_form) {
  // The highest of the three bytes is red and the lowest blue. Opacity isn't part of the number
  // and is full.
  const Colour gold = 0xfcd34d;
  EXPECT_FLOAT_EQ(gold.r, 0xfc / 255.f);
  EXPECT_FLOAT_EQ(gold.b, 0x4d / 255.f);
  EXPECT_EQ(gold.a, 1);
}

TEST(Vec, turns_clockwise_on_the_glass) {
  // As y grows downwards, a quarter turn takes (2, 0) to (0, 2).
  const Vec down = Vec(2, 0).turned(PI / 2);
  EXPECT_NEAR(down.x, 0, 1e-6);
  EXPECT_FLOAT_EQ(down.y, 2);
  EXPECT_FLOAT_EQ(at_angle(2.5, 3).angle(), 2.5);
  EXPECT_FLOAT_EQ(at_angle(2.5, 3).length(), 3);
}

TEST(Rect, joins_others_and_ignores_empty_ones) {
  const Rect box(10, 20, 30, 40);
  EXPECT_EQ(box.with({}), box);
  EXPECT_EQ(Rect().with(box), box);
  // The box spans 10 to 40 by 20 to 60, the other 0 to 5 by 50 to 100. Together that is 0 to 40 by
  // 20 to 100, so 40 wide and 80 high.
  EXPECT_EQ(box.with({0, 50, 5, 50}), Rect(0, 20, 40, 80));
  EXPECT_TRUE(box.holds({10, 20}));
  EXPECT_FALSE(box.holds({40, 20})) << "or two neighbours would both be touched";
}

TEST(EasingCurves, begin_at_0_and_end_at_1_also_when_time_runs_over) {
  for (const auto curve :
       {straight,
        sine_in,
        sine_out,
        sine_both,
        quad_in,
        quad_out,
        quad_both,
        cubic_in,
        cubic_out,
        cubic_both,
        back_in,
        back_out,
        back_both,
        elastic_in,
        elastic_out}) {
    for (const double early : {-7.0, 0.0, std::nan("")}) EXPECT_EQ(curve(early), 0);
    for (const double late : {1.0, 7.0}) EXPECT_EQ(curve(late), 1);
    // Finds jumps inside a curve: no thousandth of the time may move it by 0.04 or more.
    for (double t = 0; t < 1; t += 0.001) EXPECT_LT(std::abs(curve(t + 0.001) - curve(t)), 0.04);
  }
  EXPECT_FLOAT_EQ(quad_out(0.5), 0.75);
  EXPECT_FLOAT_EQ(cubic_both(0.25), 0.0625);
  EXPECT_LT(back_in(0.3), 0);
  EXPECT_GT(back_out(0.7), 1);
  EXPECT_GT(elastic_out(0.12), 1.1);
}

TEST(Random, gives_the_same_numbers_everywhere_and_others_for_each_seed) {
  Random one(1), same(1), other(2);
  // Pins the generator itself, as a change to it would give other numbers for the same seed.
  EXPECT_EQ(one.bits(), 2428466203619793864u);
  same.bits();
  for (int n = 0; n < 9; ++n) EXPECT_EQ(one.bits(), same.bits());
  int alike = 0;
  // Counts the bits that agree. Of 6400, unrelated numbers share about half.
  for (int n = 0; n < 100; ++n) alike += 64 - std::popcount(one.bits() ^ other.bits());
  EXPECT_NEAR(alike, 3200, 200);
}

TEST(Random, is_even_in_its_range) {
  // Seeds of all zeros and all ones would show a generator that mixes them badly.
  for (const uint64_t seed : {uint64_t(0), uint64_t(1), ~uint64_t(0)}) {
    Random random(seed);
    std::map<int, int> found;
    int hits = 0;
    double sum = 0;
    for (int n = 0; n < 70'000; ++n) {
      ++found[random.pick(7)];
      hits += random.chance(0.25);
      const double it = random.between(-3, 5);
      ASSERT_TRUE(it >= -3 && it < 5);
      sum += it;
    }
    EXPECT_EQ(found.size(), 7u);
    // 70'000 picks among 7 give 10'000 each. Likewise a quarter of them are hits, and the mean of
    // -3 to 5 is 1.
    for (const auto& [pick, times] : found) EXPECT_NEAR(times, 10'000, 400) << pick;
    EXPECT_NEAR(hits, 17'500, 500);
    EXPECT_NEAR(sum / 70'000, 1, 0.04);
    EXPECT_EQ(random.pick(0), 0);
    EXPECT_FALSE(random.chance(0));
    EXPECT_TRUE(random.chance(1));
  }
}

TEST(Text, formats_values_alike_in_every_locale) {
  const char* before = setlocale(LC_ALL, nullptr);
  setlocale(LC_ALL, "pt_BR.UTF-8");  // where it's installed, a comma
  EXPECT_EQ(format_text("{} HITS!", 3), "3 HITS!");
  EXPECT_EQ(format_text("{}", 1e6), "1000000");
  EXPECT_EQ(format_text("{}", -0.0), "0");
  // A float gets the shortest digits that identify it as a float. Widened to double first, it
  // would show its rounding error.
  EXPECT_EQ(format_text("{} {}", 0.1f, 0.1), "0.1 0.1");
  // 0.25 lies exactly between 0.2 and 0.3 and goes to the even digit.
  EXPECT_EQ(format_text("{:+}/{:+}/{:+.1f}", 12, -12, 0.25), "+12/-12/+0.2");
  EXPECT_EQ(format_text("{:02}:{:02}", 4.0, 31), "04:31");
  EXPECT_EQ(format_text("{:.1f}%", 50), "50.0%");
  // Width counts letters: the first word has six bytes but fills its four places.
  EXPECT_EQ(format_text("[{:>4}|{:<4}]", "ação", 7), "[ação|7   ]");
  EXPECT_EQ(format_text("{} é {}", std::string("Zé"), std::string_view()), "Zé é ");
  setlocale(LC_ALL, before);
}

TEST(Text, changes_letters_beyond_ascii) {
  EXPECT_EQ(upper_case("ação já, Ñandú 🎯"), "AÇÃO JÁ, ÑANDÚ 🎯");
  EXPECT_EQ(lower_case("É O FIM"), "é o fim");
  EXPECT_EQ(upper_case("a\xff\xc3"), "A\xff\xc3") << "broken bytes stay";
  EXPECT_EQ(trimmed(" \t é o fim\n "), "é o fim");
  EXPECT_EQ(trimmed("  "), "");
}
