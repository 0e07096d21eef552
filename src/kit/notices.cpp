/*
 * Makes the short lines that tell how something went, and the sign for an empty list. status() and
 * Toast share one plate; a toast keeps its text and moves _shown from 0 to 1 and back, from which
 * its picture takes place and opacity.
 */
#include "kit/notices.h"

#include "kit/captions.h"

namespace {

constexpr Seconds COMES = 0.16, STAYS = 2.8, FADES = 0.25;
constexpr double WIDEST = 640;

Part line_on_plate(Tone tone, std::string text) {
  const Colour colour = colour_of(tone);
  return part(
      Plate{.rim = colour, .body = colour.mixed(INK, 0.86), .border = colour.mixed(INK, 0.55), .radius = 20},
      {.least = {0, 40}, .across = CENTRE, .down = CENTRE, .inside = {22, 6, 22, 8}},
      Wrapped{caption(std::move(text), 16, colour.mixed(WHITE, 0.55)), WIDEST});
}

}  // namespace

Colour colour_of(Tone tone) {
  constexpr Colour COLOURS[] = {0x4ade80, 0x38bdf8, 0xfde047, 0xf87171};
  // The tone is the index, so the colours must keep the order of the enum.
  return COLOURS[size_t(tone)];
}

Part status(Tone tone, std::string text) {
  return text.empty() ? Part() : line_on_plate(tone, std::move(text));
}

Part empty_list(Icon::Kind icon, std::string text, double widest) {
  constexpr Colour QUIET = 0x8ba3cc;
  return part(
      {.lay = COLUMN, .gap = 12, .inside = 24, .pack = CENTRE},
      part(Icon{icon, QUIET}, {.least = 64}),
      part(Wrapped{caption(std::move(text), 18, 0xc7d6f2), widest}, {.across = CENTRE}));
}

void Toast::say(Tone tone, std::string text) {
  _tone = tone;
  _text = std::move(text);
  _course = pass();
}

Task Toast::pass() {
  co_await over(COMES, [this](double part) { _shown = part; });
  co_await seconds(STAYS);
  co_await over(FADES, [this](double part) { _shown = 1 - part; });
  // Without a text, status() gives an empty part, so no plate remains.
  _text.clear();
}

Part Toast::picture() {
  // Rises by 10 as it appears and sinks again as it fades: at half, it's 5 lower and half clear.
  return part({.at = {0, 10 * (1 - _shown)}, .alpha = _shown}, status(_tone, _text));
}
