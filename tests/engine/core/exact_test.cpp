/*
 * Holds the functions of exact against the standard library and pins down their results. One table
 * of cases feeds the first two tests: the first measures how many doubles lie between a result and
 * the long double reference, the second folds the raw bits of all results into one hash. The third
 * test pairs up special values that random numbers would hardly hit.
 */
#include <gtest/gtest.h>

#include <bit>

#include "../../golden.h"
#include "engine/core/values.h"

namespace {

struct Case {
  const char* name;
  double (*ours)(double, double);
  long double (*reference)(long double, long double);
  double low, high, low_other = 0, high_other = 0;
};
// The generic lambdas become functions of long double here, so std::sin(x) picks that overload. A
// range of -7 to 7 is a little more than one full turn each way.
const Case CASES[] = {
    {"sin", [](double x, double) { return exact::sin(x); }, [](auto x, auto) { return std::sin(x); }, -7, 7},
    {"sin of many turns",
     [](double x, double) { return exact::sin(x); },
     [](auto x, auto) { return std::sin(x); },
     -1e6,
     1e6},
    {"cos", [](double x, double) { return exact::cos(x); }, [](auto x, auto) { return std::cos(x); }, -7, 7},
    {"atan2", exact::atan2, [](auto y, auto x) { return std::atan2(y, x); }, -3000, 3000, -3000, 3000},
    {"log", [](double x, double) { return exact::log(x); }, [](auto x, auto) { return std::log(x); }, 0, 5},
    {"exp",
     [](double x, double) { return exact::exp(x); },
     [](auto x, auto) { return std::exp(x); },
     -700,
     700},
    {"pow", exact::pow, [](auto x, auto y) { return std::pow(x, y); }, 0, 20, -100, 100},
    {"pow close to 1", exact::pow, [](auto x, auto y) { return std::pow(x, y); }, 0.999, 1.001, -1e5, 1e5},
};

// Both zeros get rank 2^63 and -5e-324 gets one less, so distances also hold across zero.
uint64_t rank(double x) {  // among all doubles: neighbours differ by 1
  const auto bits = std::bit_cast<uint64_t>(x);
  return bits >> 63 ? ~bits + 1 : bits | 1ull << 63;
}

TEST(Exact, is_at_most_two_doubles_away_from_the_true_value) {
  for (const Case& it : CASES) {
    Random random(1);
    for (int n = 0; n < 20'000; ++n) {
      // As two declarations, x is drawn before y; as two arguments of one call their order would
      // be open.
      const double x = random.between(it.low, it.high), y = random.between(it.low_other, it.high_other);
      const uint64_t ours = rank(it.ours(x, y)), truth = rank(double(it.reference(x, y)));
      ASSERT_LE(std::max(ours, truth) - std::min(ours, truth), 2u) << it.name << " of " << x << ", " << y;
    }
  }
}

TEST(Exact, gives_these_very_bits_on_every_machine) {
  uint64_t hash = 0;
  for (const Case& it : CASES) {
    Random random(2);
    for (int n = 0; n < 5000; ++n) {
      const double x = random.between(it.low, it.high), y = random.between(it.low_other, it.high_other);
      // The rotation makes the order count: adding or moving a case changes the hash even if no
      // function has changed.
      hash = std::rotl(hash, 5) * 31 + std::bit_cast<uint64_t>(it.ours(x, y));
    }
  }
  EXPECT_EQ(hash, 15401386964942518239u) << IF_IT_WAS_MEANT;
}

TEST(Exact, agrees_with_the_standard_library_on_zeros_infinities_and_extremes) {
  const double values[] = {
      0.0,
      -0.0,
      1,
      -1,
      2,
      -3,
      0.5,
      -0.5,
      1e300,
      -1e300,
      5e-324,
      -5e-324,
      1e-310,
      INFINITY,
      -INFINITY,
      NAN,
      0x1p53,
      -0x1p53 - 2,
      0x1.fffffffffffffp1023};
  // NaN equals nothing and 0.0 == -0.0, so NaN and the sign are compared apart from the value.
  const auto check = [](const char* name, double x, double y, double ours, double truth) {
    EXPECT_EQ(std::isnan(ours), std::isnan(truth)) << name << ' ' << x << ' ' << y;
    if (std::isnan(ours) || std::isnan(truth)) return;
    EXPECT_EQ(std::signbit(ours), std::signbit(truth)) << name << ' ' << x << ' ' << y;
    EXPECT_DOUBLE_EQ(ours, truth) << name << ' ' << x << ' ' << y;
  };
  for (const double x : values) {
    for (const double y : values) {
      check("atan2", x, y, exact::atan2(x, y), std::atan2(x, y));
      check("pow", x, y, exact::pow(x, y), std::pow(x, y));
    }
    check("exp", x, 0, exact::exp(x), std::exp(x));
    check("log", x, 0, exact::log(x), std::log(x));
    // x - x is NaN for infinities and NaN, so these are compared too; finite values from 1e6 up
    // only have to stay within -1 and 1.
    if (std::abs(x) < 1e6 || x - x != 0) {
      check("sin", x, 0, exact::sin(x), std::sin(x));
      check("cos", x, 0, exact::cos(x), std::cos(x));
    }
    EXPECT_FALSE(std::abs(exact::sin(x)) > 1);
  }
}

}  // namespace
