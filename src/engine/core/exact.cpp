#include <bit>
#include <limits>

#include "engine/core/values.h"

// Everything here comes from + - * /, comparisons and bits, in one fixed order, which are alike on all
// machines. An angle, a power or a logarithm is brought close to an entry of a table; a short series gives
// the rest. The compiler works the tables out, with twice the digits.
namespace engine::exact {
namespace {

constexpr double INFINITE = std::numeric_limits<double>::infinity();
constexpr double NONE = std::numeric_limits<double>::quiet_NaN();

// A number as the sum of two doubles (a double-double): the second holds what rounding takes from the first.
// It's added by Knuth's method, and multiplied by Dekker's.
struct Wide {
  double high = 0, low = 0;
};
constexpr Wide sum(double a, double b) {
  const double all = a + b, of_b = all - a;
  return {all, (a - (all - of_b)) + (b - of_b)};
}
constexpr double upper_half(double a) {  // of its digits: Veltkamp's split
  const double shifted = a * 0x8000001p0;
  return shifted - (shifted - a);
}
constexpr Wide product(double a, double b) {
  const double all = a * b, a1 = upper_half(a), a2 = a - a1, b1 = upper_half(b), b2 = b - b1;
  return {all, ((a1 * b1 - all) + a1 * b2 + a2 * b1) + a2 * b2};
}
constexpr Wide operator+(Wide a, Wide b) {
  const Wide all = sum(a.high, b.high);
  return sum(all.high, all.low + a.low + b.low);
}
constexpr Wide operator*(Wide a, Wide b) {
  const Wide all = product(a.high, b.high);
  return sum(all.high, all.low + (a.high * b.low + a.low * b.high));
}
constexpr Wide operator-(Wide a) {
  return {-a.high, -a.low};
}
constexpr Wide operator/(Wide a, double b) {
  const double first = a.high / b;
  const Wide rest = a + -product(first, b);
  return sum(first, rest.high / b);
}

// x + x³/3 + x⁵/5 …, or with signs that alternate
constexpr Wide odd_series(Wide x, int sign) {
  const Wide square = x * x * Wide{double(sign)};
  Wide all = x;
  for (int n = 3; x.high > 1e-34 || x.high < -1e-34; n += 2) {
    x = x * square;
    all = all + x / n;
  }
  return all;
}
constexpr Wide wide_log(double x) {
  return odd_series(Wide{x - 1} / (x + 1), 1) * Wide{2};
}
constexpr Wide wide_arc(Wide tangent) {
  return odd_series(tangent, -1);
}
constexpr double cut(double x, double unit) {  // to a whole number of units
  return double(int64_t(x / unit)) * unit;
}

constexpr Wide LOG_2 = wide_log(2);
// Machin's formula
constexpr Wide HALF_TURN = wide_arc(Wide{1} / 5) * Wide{16} + wide_arc(Wide{1} / 239) * Wide{-4};
constexpr Wide QUARTER = HALF_TURN / 2;

// a[0] + a[1] x + a[2] x² …, by Estrin's scheme: in pairs, which a processor works out side by side
template <size_t FROM, size_t COUNT, size_t ALL>
inline double series(const std::array<double, ALL>& a, const double* powers) {
  if constexpr (COUNT == 1)
    return a[FROM];
  else {
    constexpr size_t HALF = std::bit_ceil(COUNT) / 2;
    return series<FROM, HALF>(a, powers) +
           series<FROM + HALF, COUNT - HALF>(a, powers) * powers[std::countr_zero(HALF)];
  }
}
template <size_t COUNT>
inline double series(const std::array<double, COUNT>& a, double x) {
  const double square = x * x, powers[] = {x, square, square * square};
  return series<0, COUNT>(a, powers);
}
template <size_t COUNT>  // 1/first!, -1/(first + 2)!, …, or without a change of sign and by one
constexpr std::array<double, COUNT> factorials(int first, int by, double sign) {
  std::array<double, COUNT> all = {};
  double factorial = 1;
  for (int n = 2; n <= first; ++n) factorial *= n;
  for (double& it : all) {
    it = sign / factorial;
    for (int n = 0; n < by; ++n) factorial *= ++first;
    if (by == 2) sign = -sign;
  }
  return all;
}

// ---- Sine and cosine: quarters of a turn are taken off, then a series serves up to an eighth.

// The first two parts, times up to MANY_QUARTERS, have no rounding.
constexpr double QUARTER_1 = 0x1.921fb544p0, QUARTER_2 = 0x1.0b4611a6p-34, QUARTER_3 = 0x1.3198a2e037073p-69;
constexpr double MANY_QUARTERS = 1 << 20;
constexpr double ROUNDING = 0x1.8p52;  // added and taken away, it leaves a whole number

struct Turned {
  int quarters;
  double angle, rest;
};
inline Turned without_quarters(double angle) {
  if (std::abs(angle) <= QUARTER.high / 2) return {0, angle, 0};
  if (!(std::abs(angle) < QUARTER.high * MANY_QUARTERS))  // such an angle has lost most of its digits already
    angle = std::fmod(angle, 4 * QUARTER.high);           // has no rounding, so it's alike everywhere
  const double quarters = (angle * (1 / QUARTER.high) + ROUNDING) - ROUNDING;
  const Wide most = sum(angle - quarters * QUARTER_1, -quarters * QUARTER_2);
  const double less = most.low - quarters * QUARTER_3;
  const double left = most.high + less;
  return {int(int64_t(quarters) & 3), left, (most.high - left) + less};
}
inline double short_sin(double x, double rest) {
  static constexpr auto SERIES = factorials<8>(3, 2, -1);
  const double square = x * x;
  return x + (x * square * series(SERIES, square) + rest * (1 - square / 2));
}
inline double short_cos(double x, double rest) {
  static constexpr auto SERIES = factorials<7>(4, 2, 1);
  const double square = x * x, half = square / 2, most = 1 - half;
  return most + (((1 - most) - half) + (square * square * series(SERIES, square) - x * rest));
}
inline double sin_from(double angle, int quarters) {
  if (!(std::abs(angle) < INFINITE)) return NONE;
  const Turned it = without_quarters(angle);
  const int quarter = it.quarters + quarters;
  const double all = quarter & 1 ? short_cos(it.angle, it.rest) : short_sin(it.angle, it.rest);
  return quarter & 2 ? -all : all;
}

// ---- Angle of a point: the nearest quarter of a tangent, and what is left.

constexpr std::array<std::array<Wide, 5>, 4> ANGLES = [] {
  std::array<std::array<Wide, 5>, 4> all;
  for (int n = 0; n < 5; ++n) {
    const Wide it = n == 4 ? QUARTER / 2 : wide_arc(Wide{n / 4.0});
    all[0][n] = it;
    all[1][n] = QUARTER + -it;
    all[2][n] = HALF_TURN + -it;
    all[3][n] = QUARTER + it;
  }
  return all;
}();

// ---- Logarithm: the number is multiplied by a short one that brings it within 1/128 of 1.

constexpr int LOG_STEPS = 128;
constexpr uint64_t LOG_BEGIN =
    std::bit_cast<uint64_t>(0.703125);  // so that around 1 no power of two is taken off
constexpr double LOG_UNIT = 0x1p-42;    // sums of such units have no rounding
struct LogStep {
  double factor = 1, high = 0, low = 0;
};
constexpr std::array<LogStep, LOG_STEPS> LOGS = [] {
  std::array<LogStep, LOG_STEPS> all;
  for (int n = 0; n < LOG_STEPS; ++n) {
    const double begin = std::bit_cast<double>(LOG_BEGIN + (uint64_t(n) << 45));
    const double end = std::bit_cast<double>(LOG_BEGIN + (uint64_t(n + 1) << 45));
    if (begin == 1 || end == 1) continue;
    all[n].factor = int(1024 / (begin + end) + 0.5) / 512.0;
    const Wide log = -wide_log(all[n].factor);
    all[n].high = cut(log.high, LOG_UNIT);
    all[n].low = (log.high - all[n].high) + log.low;
  }
  return all;
}();
constexpr double LOG_2_HIGH = cut(LOG_2.high, LOG_UNIT), LOG_2_LOW = (LOG_2.high - LOG_2_HIGH) + LOG_2.low;

Wide log_of_positive(double x) {
  uint64_t bits = std::bit_cast<uint64_t>(x);
  int twos = 0;
  if (x < std::numeric_limits<double>::min()) bits = std::bit_cast<uint64_t>(x * 0x1p52), twos = -52;
  const int64_t from_begin = int64_t(bits - LOG_BEGIN);
  twos += int(from_begin >> 52);
  const LogStep& step = LOGS[from_begin >> 45 & (LOG_STEPS - 1)];
  const uint64_t near_1 = bits - (uint64_t(from_begin >> 52) << 52);
  const double near = std::bit_cast<double>(near_1), top = std::bit_cast<double>(near_1 & ~0xfffull);

  const double most = top * step.factor - 1, less = (near - top) * step.factor;
  const double r = most + less, rest = (most - r) + less;

  // r - r²/2 + r³/3 …, the square with twice the digits
  static constexpr std::array<double, 8> SERIES = {
      1 / 3.0, -1 / 4.0, 1 / 5.0, -1 / 6.0, 1 / 7.0, -1 / 8.0, 1 / 9.0, -1 / 10.0};
  const double r1 = upper_half(r), square = r1 * r1 / 2, square_rest = (r - r1) * (r + r1) / 2;
  const double whole = twos * LOG_2_HIGH + step.high;
  const double first = whole + r, second = first - square;
  const double lost = ((whole - first) + r) + ((first - second) - square);
  const double low =
      lost + (twos * LOG_2_LOW + step.low) + (rest - rest * r - square_rest) + r * r * r * series(SERIES, r);
  const double all = second + low;
  return {all, (second - all) + low};
}

// ---- Powers of e: the nearest 128th of a power of two, and what is left.

constexpr int POWERS = 128;
constexpr std::array<Wide, POWERS> ROOTS = [] {
  const Wide step = LOG_2 / POWERS;
  Wide root = {1}, term = {1};
  for (int n = 1; n < 16; ++n) {
    term = term * step / n;
    root = root + term;
  }
  std::array<Wide, POWERS> all;
  all[0] = {1};
  for (int n = 1; n < POWERS; ++n) all[n] = all[n - 1] * root;
  return all;
}();
constexpr double STEP_HIGH = cut(LOG_2.high / POWERS, 0x1p-41);
constexpr double STEP_LOW = (LOG_2.high / POWERS - STEP_HIGH) + LOG_2.low / POWERS;

inline double power_of_two(int n) {  // from -1022 to 1023
  return std::bit_cast<double>(uint64_t(n + 1023) << 52);
}
double exp_of(double x, double rest) {
  if (!(std::abs(x) < 746)) return x > 0 ? INFINITE : x < 0 ? 0 : x;
  static constexpr auto SERIES = factorials<4>(2, 1, 1);
  const double steps = (x * (POWERS / LOG_2.high) + ROUNDING) - ROUNDING;
  const double r = (x - steps * STEP_HIGH) - steps * STEP_LOW + rest;
  const int step = int(steps), twos = step >> 7;
  const Wide& root = ROOTS[step & (POWERS - 1)];
  const double all = root.high + (root.low + root.high * (r + r * r * series(SERIES, r)));
  if (twos > -1022 && twos < 1024) return all * power_of_two(twos);
  return all * power_of_two(twos / 2) * power_of_two(twos - twos / 2);
}

bool whole(double x) {
  return std::abs(x) >= 0x1p53 || x == double(int64_t(x));
}
bool odd(double x) {
  return std::abs(x) < 0x1p53 && x == double(int64_t(x)) && (int64_t(x) & 1);
}

}  // namespace

double sin(double angle) {
  if (angle == 0) return angle;  // with its sign
  return sin_from(angle, 0);
}
double cos(double angle) {
  return sin_from(angle, 1);
}

double atan2(double y, double x) {
  double beside = std::abs(x), above = std::abs(y);
  const double larger = std::max(beside, above);
  if (!(larger < 0x1p1000 && larger > 0x1p-960)) {  // rare: the numbers below would leave their range
    if (x != x || y != y) return NONE;
    if (larger == INFINITE) beside = beside == INFINITE, above = above == INFINITE;
    if (larger == 0) beside = 1;
    const double scale = larger < 1 ? 0x1p100 : 0x1p-100;
    beside *= scale, above *= scale;
  }
  const bool steep = above > beside, left = std::signbit(x);
  const double small = steep ? beside : above, large = steep ? above : beside, eight = 8 * small;
  const int step = (eight > large) + (eight > 3 * large) + (eight > 5 * large) + (eight > 7 * large);
  const double tangent = step * 0.25, r = (small - tangent * large) / (large + tangent * small);

  static constexpr std::array<double, 8> SERIES = {
      -1 / 3.0, 1 / 5.0, -1 / 7.0, 1 / 9.0, -1 / 11.0, 1 / 13.0, -1 / 15.0, 1 / 17.0};
  const double square = r * r, arc = r + r * square * series(SERIES, square);
  const Wide& angle = ANGLES[left ? (steep ? 3 : 2) : steep][step];
  return std::copysign(angle.high + (angle.low + (steep != left ? -arc : arc)), y);
}

double log(double x) {
  if (x > 0 && x < INFINITE) return log_of_positive(x).high;
  return x == 0 ? -INFINITE : x > 0 ? x : NONE;
}

double exp(double x) {
  return exp_of(x, 0);
}

static double power(double size, double times) {
  const Wide log = log_of_positive(size), power = product(log.high, times);
  return exp_of(power.high, power.low + log.low * times);
}
double pow(double x, double y) {
  if (x > 0 && x < INFINITE && std::abs(y) < 0x1p70) return power(x, y);
  if (x == 1 || y == 0) return 1;
  if (x != x || y != y) return NONE;
  const double size = std::abs(x), sign = std::signbit(x) && odd(y) ? -1 : 1;
  if (size == 0 || size == INFINITE) return (size == 0) == (y > 0) ? sign * 0 : sign * INFINITE;
  if (x < 0 && !whole(y)) return NONE;
  return sign * (size == 1 ? 1 : power(size, std::clamp(y, -0x1p70, 0x1p70)));  // far beyond any result
}

}  // namespace engine::exact
