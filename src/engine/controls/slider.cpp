/*
 * Lets a pointer set a number from 0 to 1 by its place along a bar. slider() builds the part: Rail
 * paints from a copy of the value taken at that moment, while drag() writes through the caller's
 * pointer, which must stay valid as long as the part can be touched, and then calls moved if the
 * number changed.
 */
#include "engine/tree/touch.h"

namespace engine {

using namespace inside;

namespace {

constexpr float GRIP = 15;  // its radius, and so far the bar's ends are from the part's
constexpr double THICK = 12;

struct Rail {
  Bar bar = {};
  Picture grip = {};

  Vec least(Painter) const { return {4 * GRIP, 2 * GRIP}; }

  void paint(Painter p) const {
    const Painter dimmed = p.faded(p.enabled() ? 1 : 0.5);
    const Vec size = p.size(), middle = {GRIP + (size.x - 2 * GRIP) * float(bar.part), size.y / 2};
    const Rect groove = {2, size.y / 2 - THICK / 2, size.x - 4, THICK};
    dimmed.draw(
        Box{.fill = {WHITE, 0.14}, .corners = bar.corner + 2},
        {groove.x - 2, groove.y, groove.w + 4, THICK + 3.5});
    dimmed.draw(Box{.fill = 0x0b1030, .corners = bar.corner + 2}, groove.grown(2));
    Bar whole = bar;
    // The bar is filled up to the grip's middle, not to the value itself, because the groove
    // starts left of where the grip can go. In a width of 230 a value of 0 fills 13 / 226.
    whole.part = (middle.x - groove.x) / groove.w;
    dimmed.draw(whole, groove);
    dimmed.draw(
        Box{.fill = {WHITE, 0.3}, .corners = 2},
        {groove.x + 4, groove.y + 2, std::max(0.f, middle.x - groove.x - 8), 3});
    const float radius = p.held() ? GRIP + 1.5f : GRIP;
    if (!grip.path.empty() || grip.image) return dimmed.draw(grip, around(middle, radius * 2));
    ball(dimmed, middle, radius, p.pointed_at() || p.held());
  }

 private:
  static void ball(Painter p, Vec at, float radius, bool lit) {
    p.disc(at + Vec(0, 2.5), radius + 0.5, {BLACK, 0.4});
    p.disc(at, radius, 0x0b1030);
    p.disc(at, radius - 1.8, {0xfef9c3, 0xb45309});
    p.disc(at, radius - 4, {lit ? 0xfff3a0 : 0xfde047, lit ? 0xfacc15 : 0xeab308});
    p.disc(at - Vec(0, radius * 0.3), Vec(radius * 0.48, radius * 0.24), {WHITE, 0.55});
  }
};

// What the finger does is undone when it's taken away.
void drag(double* field, const std::function<void()>& moved, Hold hold) {
  Touch& touch = Backstage::touch(hold);
  const auto part = touch.part.lock();
  if (!part) return;
  const double before = *field;
  // Only the first call of a touch stores this. A hold that ends without a release gets it back
  // below.
  if (!touch.before) touch.before = before;
  const Vec way = hold.moved();
  if (std::abs(way.x) >= DEAD_ZONE && std::abs(way.x) > std::abs(way.y)) hold.keep();
  // The reverse of Rail's middle: in a width of 230, x = 115 gives 100 / 200 = 0.5. The 1 keeps
  // the divisor above zero in a part narrower than its grip.
  const double there = (hold.at().x - GRIP) / std::max(1.f, part->size.x - 2 * GRIP);
  *field = hold.on() || hold.released() ? std::clamp(there, 0.0, 1.0) : *touch.before;
  if (*field != before && moved) moved();
}

}  // namespace

Part slider(double* field, Place place, std::function<void()> moved, Bar look, Picture grip) {
  look.part = std::clamp(*field, 0.0, 1.0);
  return part(Rail{look, std::move(grip)}, place, follows([field, moved = std::move(moved)](Hold hold) {
                drag(field, moved, hold);
              }));
}

}  // namespace engine
