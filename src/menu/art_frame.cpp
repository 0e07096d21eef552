/*
 * Lays a painted frame over a picture and shades it by the pointer: darker while held, lighter
 * while merely pointed at.
 */
#include "menu/art_frame.h"

#include "kit/surfaces.h"

namespace {

struct Frame {  // laid over the picture, whose corners it covers
  void paint(Painter p) const {
    constexpr float RADIUS = 14, EDGE = 3;
    constexpr int STEPS = 8;
    const Vec size = p.size();
    if (p.held()) p.draw(Box{.fill = {BLACK, 0.25}});
    if (!p.held() && p.pointed_at()) p.draw(Box{.fill = {WHITE, 0.1}});
    for (const int right : {0, 1})
      for (const int low : {0, 1}) {
        // All four corners are drawn as the upper left one and mirrored by the scale. The shape
        // starts just outside the corner and follows a quarter circle from (0, 14) to (14, 0), so
        // it fills what lies beyond the rounding.
        const Painter corner = p.at({size.x * right, size.y * low}).scaled({right ? -1 : 1, low ? -1 : 1});
        std::vector<Vec> outside = {{-1, -1}};
        for (int i = 0; i <= STEPS; ++i)
          outside.push_back(Vec(RADIUS) + at_angle(PI + i * PI / 2 / STEPS, RADIUS));
        corner.fill(outside, low ? 0x0d2566 : 0x123a94);  // as the panel around it
      }
    p.draw(Box{.fill = CLEAR, .corners = RADIUS, .border = EDGE, .border_colour = INK});
    p.draw(
        Box{.fill = CLEAR, .corners = RADIUS - 2, .border = 2.5, .border_colour = 0x7cc4ff},
        p.all().grown(-2));
  }
};

}  // namespace

Part framed(Part picture, Reaction<> tapped) {
  return part({.share = 1, .clips = true}, on_tap(tapped), std::move(picture), Frame{});
}
