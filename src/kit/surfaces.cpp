/*
 * Paints surfaces as stacks of filled round boxes, from the outside in, each covering most of the
 * one before so that an edge of it stays visible. Shadows and glows reach beyond the widget's own
 * rectangle. Whether it is held or pointed at is read from the painter at each paint; nothing is
 * remembered between two of them.
 */
#include "kit/surfaces.h"

#include "kit/light.h"

namespace {

Rect inset(Painter p, double by) {
  return p.all().grown(-by);
}

// Lets callers subtract insets without looking: a radius below 0 counts as 0, and an empty
// rectangle draws nothing.
void box(Painter p, Rect room, double radius, Fill fill) {
  if (!room.empty()) p.draw(Box{.fill = fill, .corners = std::max(0.0, radius)}, room);
}

// The light that lies on the upper part of everything glossy. On what is large it has no lower edge.
void gloss(Painter p, Rect on, double radius, double part, double strength) {
  constexpr double MOST = 30;
  // With a part of 0.3, a face 40 high gets 12 of light with a visible lower edge; from 100 on the
  // light stays 30 high and fades out to nothing.
  const double height = std::min(on.h * part, MOST);
  const Colour above = {WHITE, strength}, below = above.faded(height < MOST ? 1 : 0);
  box(p, {on.x, on.y, on.w, height}, std::min(radius, height / 2), {above, below});
}

// What reacts is lighter below a mouse.
double light_on(Painter p) {
  return p.pointed_at() && p.enabled() ? 0.22 : 0;
}

// Has to be drawn before the surface, which covers the middle and leaves a strong ring 3 wide,
// with a faint one beyond it up to 6.
void glow_around(Painter p, double radius, Colour glow) {
  if (glow.a <= 0) return;
  box(p, p.all().grown(6), radius + 6, glow.faded(0.3));
  box(p, p.all().grown(3), radius + 3, glow);
}

constexpr double TALL = 130;  // from here on a surface is no key any more, and its colours don't fold
constexpr Fill BRASS = {0xfff3a0, 0xb45309};

}  // namespace

void Slab::paint(Painter p) const {
  const double sunk = p.held() ? sinks() : 0, light = light_on(p);
  const Rect all = p.all();
  glow_around(p, radius, glow);
  box(p, {all.x, all.y + 3, all.w, all.h + 1}, radius + 1, {BLACK, 0.4});
  if (precious) box(p, all.grown(2), radius + 2, BRASS);
  box(p, all, radius, surface.ink);
  box(p, inset(p, 2), radius - 2, surface.lip);

  // Sinking changes its place but not its height. With a lip of 4.5 it moves down by 3.5 and ends
  // 3 above the foot; the lip's box ends 2 above it, so 1 of the lip still shows.
  const Rect rim = {2, 2 + sunk, all.w - 4, all.h - 4 - lip}, face = rim.grown(-1.6);
  box(p, rim, radius - 2, surface.rim);
  p.draw(
      Box{.fill =
              {surface.top.mixed(WHITE, 0.08 + light), surface.bottom.mixed(surface.top, 0.1 + 2 * light)},
          .fold = all.h < TALL ? 0.56 : 0,
          .corners = std::max(0.0, radius - 3.6)},
      face);
  if (rim.h > 18) gloss(p, {face.x + 3.4, face.y + 1.8, face.w - 6.8, face.h}, radius - 5, 0.3, 0.28);
}

void Plate::paint(Painter p) const {
  const Rect all = p.all();
  const double light = p.held() ? 0.3 : light_on(p);
  glow_around(p, radius, glow);
  box(p, {0, 2.5, all.w, all.h}, radius + 1.5, {BLACK, 0.55});
  box(p, all, radius, rim.mixed(BLACK, 0.45));
  box(p, {0, 0, all.w, all.h - 2.5}, radius, {rim.mixed(WHITE, 0.45), rim.mixed(BLACK, 0.2)});
  box(p, inset(p, 2.5), radius - 2.5, 0x060c1a);
  box(p, inset(p, 3.8), radius - 3.8, border);
  // The light is at most 0.3, so the darkening at the foot goes down to 0 and not below.
  box(p, inset(p, 5), radius - 5, {body.mixed(WHITE, 0.16 + light), body.mixed(BLACK, 0.3 - light)});
  gloss(p, {8, 6.5, all.w - 16, all.h - 10}, radius - 7, 0.3, 0.14);
}

void Slot::paint(Painter p) const {
  box(p, p.all(), radius, border.faded(0.85));
  box(p, inset(p, 1.6), radius - 1.6, {top, bottom});
}

void Panel::paint(Painter p) const {
  const Rect all = p.all();
  box(p, {0, 5, all.w, all.h}, 18, {BLACK, 0.42});
  box(p, all, 16, INK);
  box(p, inset(p, 2), 14, {surface.top.mixed(surface.rim, 0.6), surface.lip.mixed(surface.bottom, 0.2)});
  box(p, inset(p, 5), 11, INK);
  box(p, inset(p, 7), 9, {surface.lip.mixed(surface.bottom, 0.2), surface.lip.mixed(INK, 0.6)});
  if (head > 0) {
    const Rect top = {7, 7, all.w - 14, head};
    p.draw(
        Box{.fill = {surface.top, surface.bottom.mixed(surface.lip, 0.3)},
            .fold = 0.52,
            .corners = {9, 9, 0, 0}},
        top);
    gloss(p, {12, 10, all.w - 24, head}, 6, 0.3, 0.24);
    // Overlaps the last 2 units of the head, which ends at 7 + head, so no gap shows between them.
    box(p, {7, 5 + head, all.w - 14, 5}, 0, {0xfff3a0, 0xa8540a});
  }
  for (const int right : {0, 1})
    for (const int low : {0, 1}) {
      // The brace is written for the upper left corner. A scale of -1 mirrors it into the others,
      // so its points count inwards from whichever corner it is.
      const Painter corner = p.at({all.w * right, all.h * low}).scaled({right ? -1 : 1, low ? -1 : 1});
      const float arm = low ? 22 : 34;
      const std::vector<Vec> brace = {
          {-1, arm},
          {-1, 13},
          {0.5, 6},
          {6, 0.5},
          {13, -1},
          {arm, -1},
          {arm - 6, 7},
          {17, 7},
          {10, 10},
          {7, 17},
          {7, arm - 6}};
      corner.fill(brace, low ? 0xe08c12 : 0xfacc15);
      corner.line(brace, {.colour = INK, .width = 2, .closed = true, .round = true});
      corner.line(
          {{3, arm - 10}, {3, 15}, {6, 6}, {15, 3}, {arm - 10, 3}},
          {.colour = {0xfffbd0, low ? 0.4 : 0.9}, .width = 1.8, .round = true});
    }
}

void Card::paint(Painter p) const {
  const Rect all = p.all();
  box(p, {1, 5, all.w - 2, all.h}, 16, {BLACK, 0.5});
  box(p, all, 15, INK);
  box(p, inset(p, 1.5), 14, {border.mixed(WHITE, 0.5), border.mixed(BLACK, 0.35)});
  box(p, inset(p, 5), 11, INK);
  box(p, inset(p, 7), 9, {top.mixed(light, 0.12), bottom});
  const Colour glow = light.mixed(WHITE, 0.4);
  // On a card 200 wide the radii are 94 and 60. Being less than half the width, they stay between
  // its sides.
  for (const double radius : {0.47, 0.3})
    shine_around(p, {all.w / 2, all.h * 0.44}, all.w * radius, {glow, 0.3});
}
