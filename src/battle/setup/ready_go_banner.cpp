/*
 * Runs two words and a fade as one coroutine on real time, while picture() draws from the text,
 * opacity and start time that it sets. The go signal fires as "GO!" appears, before the fade.
 */
#include "battle/setup/ready_go_banner.h"

constexpr Seconds READY = 0.6, GO = 0.6, FADES = 0.4;
constexpr Seconds LANDS = 0.2;
constexpr double FROM_NEAR = 2.2, FLIES_OFF = 1.6;

Task ReadyGoBanner::run() {
  _text = {.text = "READY...", .size = 44, .colour = 0xffd700, .outline = 6};
  _alpha = 1, _word_since = now(REAL);
  co_await seconds(READY, REAL);
  _text.text = "GO!", _text.colour = 0x00e5ff;
  _word_since = now(REAL);
  go();
  co_await seconds(GO, REAL);
  co_await over(FADES, [this](double part) { _alpha = 1 - part; }, REAL);
}

Part ReadyGoBanner::picture() {
  // Each word starts at 2.2 times its size and lands within 0.2 seconds. Fading out, it grows
  // towards 1.6.
  return part(
      _text,
      {.at = {0, -90},
       .least = {600, 100},
       .across = CENTRE,
       .down = CENTRE,
       .visible = _alpha > 0,
       .order = 100,
       .alpha = _alpha,
       .scale = mix(FROM_NEAR, 1, quad_out((now(REAL) - _word_since) / LANDS)) * mix(FLIES_OFF, 1, _alpha)});
}
