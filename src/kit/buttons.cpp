#include "kit/buttons.h"

namespace {

constexpr Place BUTTON = {.least = {0, 48}, .inside = {16, 2, 16, 7}};

}  // namespace

Part button(Surface surface, std::string text, std::function<void()> tapped) {
  return part(
      Slab{surface}, BUTTON, on_tap(std::move(tapped)), caption(std::move(text), 18, WHITE, surface.ink));
}

Part back_button(std::string text, std::function<void()> tapped) {
  return part(
      Slab{RED},
      BUTTON,
      key(KEY_BACK),
      on_tap(std::move(tapped)),
      caption(std::move(text), 18, WHITE, RED.ink));
}

Part choice(Surface lit, std::string text, bool active, std::function<void()> tapped) {
  return part(
      Slab{active ? lit : NAVY, 10, 4},
      {.least = {70, 42}, .inside = {12, 2, 12, 6}},
      on_tap(std::move(tapped)),
      caption(std::move(text), 16, active ? WHITE : Colour(0xc7d6f2)));
}

Part action(Surface surface, Picture picture, std::string text, std::function<void()> tapped) {
  return part(
      Slab{surface, 14, 5.5},
      {.least = {250, 72}, .lay = ROW, .gap = 10, .inside = {12, 3, 18, 9}},
      on_tap(std::move(tapped)),
      part(std::move(picture), {.least = 60}),
      part(caption(std::move(text), 31, WHITE, surface.ink), {.share = 1}));
}
