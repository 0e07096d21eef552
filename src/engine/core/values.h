#pragma once

#include <algorithm>
#include <concepts>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// Fields may be named in any order: {.share = 1, .least = {48, 48}}
#pragma clang diagnostic ignored "-Wreorder-init-list"

// Plain values that everything else speaks in. y points down, angles are in radians.
namespace engine {

using Seconds = double;
inline constexpr double PI = 3.14159265358979323846;

template <class T>
concept Number = std::integral<T> || std::floating_point<T>;

struct Vec {
  float x = 0, y = 0;
  constexpr Vec() = default;
  constexpr Vec(Number auto both) : Vec(both, both) {}
  constexpr Vec(Number auto x, Number auto y) : x(float(x)), y(float(y)) {}
  bool operator==(const Vec&) const = default;
  Vec& operator+=(Vec);
  float length() const, angle() const;
  Vec turned(double angle) const;
};
Vec operator+(Vec, Vec), operator-(Vec, Vec), operator*(Vec, double), operator*(Vec, Vec);
Vec at_angle(double angle, double length);

struct Rect {
  float x = 0, y = 0, w = 0, h = 0;
  constexpr Rect() = default;
  constexpr Rect(Number auto x, Number auto y, Number auto w, Number auto h)
      : x(float(x)), y(float(y)), w(float(w)), h(float(h)) {}
  bool operator==(const Rect&) const = default;
  bool empty() const { return w <= 0 || h <= 0; }
  bool holds(Vec) const;
  Vec centre() const;
  Rect grown(double by) const;
  Rect with(Rect other) const;  // both; an empty one counts for nothing
};
Rect around(Vec centre, Vec size);

// What lies along the four sides of a box: widths of its edges, inwards, or the radii of its corners,
// clockwise from the upper left.
struct Edges {
  float left = 0, top = 0, right = 0, bottom = 0;
  constexpr Edges() = default;
  constexpr Edges(Number auto all) : Edges(all, all, all, all) {}
  constexpr Edges(Number auto left, Number auto top, Number auto right, Number auto bottom)
      : left(float(left)), top(float(top)), right(float(right)), bottom(float(bottom)) {}
  bool operator==(const Edges&) const = default;
};
using Corners = Edges;

struct Colour {  // 0xfcd34d, or {0xfcd34d, 0.5} when it is half clear
  float r = 1, g = 1, b = 1, a = 1;
  constexpr Colour() = default;
  constexpr Colour(std::integral auto rgb)
      : r((rgb >> 16 & 255) / 255.f), g((rgb >> 8 & 255) / 255.f), b((rgb & 255) / 255.f) {}
  constexpr Colour(Colour solid, std::floating_point auto alpha) : Colour(solid) { a = float(alpha); }
  bool operator==(const Colour&) const = default;
  Colour faded(double by) const;
  Colour mixed(Colour other, double part) const;
};
inline constexpr Colour WHITE = 0xffffff, BLACK = 0x000000, CLEAR = {0, 0.0};

struct Points : std::span<const Vec> {  // for the length of one call: {a, b, c}, an array or a vector
  using span::span;
  Points(std::initializer_list<Vec> points) : span(points.begin(), points.size()) {}
};

// Easing curves from 0 to 1. What goes in is held within 0 and 1, so a time can be put in as it is:
// quad_out((age - 0.5) / 0.2)
float straight(double), sine_in(double), sine_out(double), sine_both(double), quad_in(double);
float quad_out(double), quad_both(double), cubic_in(double), cubic_out(double), cubic_both(double);
float back_in(double), back_out(double), back_both(double), elastic_in(double), elastic_out(double);
float mix(double from, double to, double part);

class Random {  // the same seed gives the same numbers on every phone
 public:
  explicit Random(uint64_t seed);
  uint64_t bits();
  double between(double low, double high);
  int pick(int count);  // 0 to count - 1
  bool chance(double part);

 private:
  uint64_t _state[4];
};

// The rules of a match take these: the C library's differ from phone to phone. Vec stands on them too.
namespace exact {
double sin(double), cos(double), atan2(double y, double x), pow(double, double), exp(double), log(double);
}

struct Shown {  // a number or a text
  double number = 0;
  std::string_view text = {};
  bool is_text = false;
  Shown(Number auto number) : number(double(number)) {}
  Shown(std::convertible_to<std::string_view> auto const& text) : text(text), is_text(true) {}
};
template <size_t VALUES>
struct Pattern {
  std::string_view text;
  consteval Pattern(const char* text) : text(text) {
    size_t values = 0, end = 0;
    for (size_t at; (at = this->text.find_first_of("{}", end)) != this->text.npos; ++values) {
      end = this->text.find_first_not_of(":+-0123456789.f<>", at + 1);
      if (text[at] != '{' || text[end] != '}') throw "only {} with signs and digits, like {:+} and {:.1f}";
      ++end;
    }
    if (values != VALUES) throw "as many values as {}";
  }
};
// format_text("{} HITS!", 3) gives "3 HITS!", {:+} shows a plus, {:02} and {:.1f} digits. A wrong number of
// values doesn't compile.
std::string format_all(std::string_view pattern, std::initializer_list<Shown> values);
template <class... Values>
std::string format_text(Pattern<sizeof...(Values)> pattern, const Values&... values) {
  return format_all(pattern.text, {values...});
}
std::string trimmed(const std::string&), upper_case(const std::string&), lower_case(const std::string&);
void log_line(const std::string&);

}  // namespace engine

// The game's rooms speak these words as their own.
using namespace engine;
