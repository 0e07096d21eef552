/*
 * Paints two backgrounds by laying smaller rounded boxes on larger ones, so that the rims left
 * showing become outline and border. Well also changes with focus, pointing, holding and being
 * disabled, while Sheet asks for no such state.
 */
#include "engine/controls.h"

// What controls lie on.
namespace engine {

namespace {

// Insets can use up a small room, and then nothing is drawn, or a small radius, and then the
// corners are square.
void box(Painter p, Rect room, double radius, Fill fill) {
  if (!room.empty()) p.draw(Box{.fill = fill, .corners = std::max(0.0, radius)}, room);
}

constexpr Colour INK = 0x0b1030, LIT = 0xfde047;

}  // namespace

void Well::paint(Painter p) const {
  const Rect all = p.all();
  const bool lit = p.focused();
  const Colour edge = lit ? LIT : p.pointed_at() || p.held() ? border.mixed(WHITE, 0.45) : border;
  const Painter dimmed = p.faded(p.enabled() ? 1 : 0.5);
  if (lit) box(dimmed, all.grown(2.5), radius + 2.5, LIT.faded(0.28));
  box(dimmed, {0, 1.5, all.w, all.h}, radius, {WHITE, 0.13});  // the light on the lower lip
  box(dimmed, all, radius, INK);
  box(dimmed, all.grown(-1.2), radius - 1.2, edge);
  box(dimmed, all.grown(-2.8), radius - 2.8, {top, bottom});
  // A shade under the upper edge, 6 high at most: a well 16 high gets 4.
  box(dimmed, {2.8, 2.8, all.w - 5.6, std::min(6.f, all.h / 4)}, radius - 2.8, {BLACK, 0.3});
}

void Sheet::paint(Painter p) const {
  const Rect all = p.all();
  p.draw(Box{.fill = INK, .corners = radius, .shadow = {{BLACK, 0.55}, {0, 6}, 16}}, all);
  box(p, all.grown(-1.5), radius - 1.5, {border, border.mixed(0x1d3fa0, 0.8)});
  box(p, all.grown(-3.5), radius - 3.5, {top, bottom});
}

}  // namespace engine
