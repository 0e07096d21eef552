#include "battle/setup/ready_go_banner.h"

constexpr Seconds READY = 0.6, GO = 0.6, FADES = 0.4;

Task ReadyGoBanner::run() {
  _text = {.text = "READY...", .size = 44, .colour = 0xffd700, .outline = 6};
  _alpha = 1;
  co_await seconds(READY, REAL);
  _text.text = "GO!", _text.colour = 0x00e5ff;
  go();
  co_await seconds(GO, REAL);
  co_await over(FADES, [this](double part) { _alpha = 1 - part; }, REAL);
}

Part ReadyGoBanner::picture() {
  return part(
      _text,
      {.at = {0, -90},
       .least = {600, 100},
       .across = CENTRE,
       .down = CENTRE,
       .visible = _alpha > 0,
       .order = 100,
       .alpha = _alpha});
}
