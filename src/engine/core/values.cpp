/*
 * Arithmetic for points, boxes and colours, and the curves that turn a share of time into a share
 * of movement. Each curve passes its input through held. Of the quad, cubic and back curves only
 * the beginning is written out; out mirrors it, and both joins the two. Sines, angles and powers
 * come from exact, so that they agree on every phone.
 */
#include "engine/core/values.h"

namespace engine {

Vec& Vec::operator+=(Vec by) {
  return *this = *this + by;
}
float Vec::length() const {
  return float(std::sqrt(double(x) * x + double(y) * y));
}
float Vec::angle() const {
  return float(exact::atan2(y, x));
}
Vec Vec::turned(double angle) const {
  const double across = exact::cos(angle), down = exact::sin(angle);
  return {x * across - y * down, x * down + y * across};
}
Vec operator+(Vec a, Vec b) {
  return {a.x + b.x, a.y + b.y};
}
Vec operator-(Vec a, Vec b) {
  return {a.x - b.x, a.y - b.y};
}
Vec operator*(Vec a, double by) {
  return {a.x * by, a.y * by};
}
Vec operator*(Vec a, Vec b) {
  return {a.x * b.x, a.y * b.y};
}
Vec at_angle(double angle, double length) {
  return {exact::cos(angle) * length, exact::sin(angle) * length};
}

bool Rect::holds(Vec point) const {
  // The right and bottom edges are outside, so of two boxes sharing an edge only one holds a point
  // on it.
  return point.x >= x && point.y >= y && point.x < x + w && point.y < y + h;
}
Vec Rect::centre() const {
  return {x + w / 2, y + h / 2};
}
Rect Rect::grown(double by) const {
  return {x - by, y - by, w + 2 * by, h + 2 * by};
}
Rect Rect::with(Rect other) const {
  if (empty()) return other;
  if (other.empty()) return *this;
  const float left = std::min(x, other.x), top = std::min(y, other.y);
  return {left, top, std::max(x + w, other.x + other.w) - left, std::max(y + h, other.y + other.h) - top};
}
Rect around(Vec centre, Vec size) {
  return {centre.x - size.x / 2, centre.y - size.y / 2, size.x, size.y};
}

Colour Colour::faded(double by) const {
  return {*this, a * by};
}
Colour Colour::mixed(Colour other, double part) const {
  Colour both;
  both.r = mix(r, other.r, part), both.g = mix(g, other.g, part), both.b = mix(b, other.b, part);
  both.a = mix(a, other.a, part);
  return both;
}

static double held(double t) {
  // NaN, as from 0.0 / 0, fails the comparison and becomes 0.
  return t > 0 ? std::min(t, 1.0) : 0;
}
// A curve that begins fast is one that ends slowly, seen from its end; and both halves make a third.
static float out(float (*in)(double), double t) {
  return 1 - in(1 - held(t));
}
static float both(float (*in)(double), double t) {
  t = held(t);
  // quad_both(0.25) is 0.5 * 0.5 / 2 = 0.125 and quad_both(0.75) is 1 - 0.125 = 0.875.
  return t < 0.5 ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2;
}
static float back(double t, double reach) {
  t = held(t);
  // Negative until t passes reach / (reach + 1), so whoever uses it must bear values outside 0 to
  // 1.
  return float(t * t * ((reach + 1) * t - reach));
}
static float far_back_in(double t) {
  // This dips to about -0.2; both halves that to -0.1, as deep as back_in goes.
  return back(t, 2.5949095);
}

float straight(double t) {
  return float(held(t));
}
float sine_in(double t) {
  return float(1 - exact::cos(held(t) * PI / 2));
}
float sine_out(double t) {
  return float(exact::sin(held(t) * PI / 2));
}
float sine_both(double t) {
  return float((1 - exact::cos(held(t) * PI)) / 2);
}
float quad_in(double t) {
  return float(held(t) * held(t));
}
float quad_out(double t) {
  return out(quad_in, t);
}
float quad_both(double t) {
  return both(quad_in, t);
}
float cubic_in(double t) {
  return float(held(t) * held(t) * held(t));
}
float cubic_out(double t) {
  return out(cubic_in, t);
}
float cubic_both(double t) {
  return both(cubic_in, t);
}
float back_in(double t) {
  return back(t, 1.70158);
}
float back_out(double t) {
  return out(back_in, t);
}
float back_both(double t) {
  return both(far_back_in, t);
}
float elastic_in(double t) {
  return out(elastic_out, t);
}
float elastic_out(double t) {
  t = held(t);
  // The formula misses the end: at 1 it gives about 1.0005, and a movement would stop beside its
  // goal.
  if (t == 0 || t == 1) return float(t);
  return float(1 + exact::pow(2, -10 * t) * exact::sin((t - 0.075) * 2 * PI / 0.3));
}
float mix(double from, double to, double part) {
  // The part isn't held, so curves that overshoot still do: mix(10, 20, 1.1) is 21.
  return float(from + (to - from) * part);
}

}  // namespace engine
