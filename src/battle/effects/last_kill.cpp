/*
 * Lays two dark bars and a plate with two names over the picture for LASTS seconds. show() stores
 * the names and the start, and picture() returns nothing once the time is over, so no call is
 * needed to hide it. Both read the REAL clock; mixing it with another would make the age
 * meaningless.
 */
#include "battle/effects/last_kill.h"

#include "kit/icons.h"
#include "kit/ornaments.h"
#include "world/edge_light.h"

namespace {

constexpr Seconds COMES = 0.16, LEAVES = 0.22;
constexpr float BAR = 34;

struct FilmBars {  // above and below, as in the cinema
  void paint(Painter p) const {
    const Vec size = p.size();
    for (const float top : {0.f, size.y - BAR}) p.draw(Box{.fill = 0x050912}, {0, top, size.x, BAR});
    for (const float line : {BAR, size.y - BAR - 2})
      p.draw(Box{.fill = {0xfacc15, 0.7}}, {0, line, size.x, 2});
  }
};

}  // namespace

void LastKill::show(std::string killer, std::string victim) {
  _killer = std::move(killer), _victim = std::move(victim);
  _since = now(REAL);
}

Part LastKill::picture() {
  const Seconds age = now(REAL) - _since;
  if (age >= LASTS) return {};
  // The smaller of the rise and the fall: half at 0.08 s, full from 0.16 to 1.38 s, half again at
  // 1.49 s.
  const double shown = std::min(straight(age / COMES), straight((LASTS - age) / LEAVES));
  const auto name = [](const std::string& text, Colour colour) {
    return part(yielding(caption(text, 22, colour)), {.share = 1});
  };
  return part(
      {.alpha = shown},
      EdgeLight{{0x050a1c, 0.75}, {210, 120}, 0},
      FilmBars{},
      part(
          Plate{.rim = 0xfacc15, .body = 0x14213d, .border = 0xb8860b},
          {.at = {0, -BAR - 10},
           .least = {600, 72},
           .across = CENTRE,
           .down = END,
           .scale = 0.9 + 0.1 * (1 - std::pow(1 - shown, 2.5))},
          part(
              {.lay = ROW, .gap = 12, .inside = {22, 26, 22, 8}},
              name(_killer, 0x7de4ff),
              part(Icon{Icon::SKULL}, {.least = 26, .down = CENTRE}),
              name(_victim, 0xffc2cb)),
          part({.at = {0, -22}}, banner(GOLD, "GOLPE FINAL!", 27))));
}
