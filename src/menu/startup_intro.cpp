#include "menu/startup_intro.h"

#include "kit/buttons.h"
#include "kit/safe_area.h"

constexpr Seconds MARK_STAYS = 2.2, WAITS_FOR_FILM = 2;
constexpr int SKIP_VIBRATION = 15;  // ms
constexpr Vec MARKS_GLASS = {1920, 1080};
// Around its name there's only INK, which needs no picture. In one piece it would be so wide that it got a
// texture of its own, and that takes longer to make than all the rest of the first picture.
constexpr Rect MARKS_NAME[] = {{400, 420, 600, 240}, {1000, 420, 520, 240}};

StartupIntro::StartupIntro(const Services& services, MapLoader& maps)
    : _services(services), _film(services, maps) {
  _course = play();
}

Task StartupIntro::play() {
  co_await _services.load({MARK});  // while the window opens
  co_await seconds(MARK_STAYS, REAL);
  for (Seconds waited = 0; !_film->is_ready() && waited < WAITS_FOR_FILM;)
    waited += co_await next_frame(REAL);
  if (_film->is_ready()) {
    _shows_mark = false;
    _film->start();
    co_await _film->ended;
  }
  ended();
}

Part StartupIntro::picture() {
  return part(
      Box{.fill = INK}, {.solid = true}, _film, part({.layer = 1}, _shows_mark ? mark() : skip_key()));
}

Part StartupIntro::mark() {
  const double scale = std::max(size().x / MARKS_GLASS.x, size().y / MARKS_GLASS.y);
  return part({.across = CENTRE, .down = CENTRE, .lay = ROW}, each(MARKS_NAME, [scale](const Rect& half) {
                return part(Picture{.path = MARK, .region = half}, {.least = Vec(half.w, half.h) * scale});
              }));
}

Part StartupIntro::skip_key() {
  const auto skip = [this] {
    _services.sound.trigger_haptic(SKIP_VIBRATION);
    ended();
  };
  const SafeMargins free = SafeAreaHelper::get_safe_margins(size(), safe(), 16);
  return part(
      {.at = {-std::max(32.f, free.right + 14), -std::max(26.f, free.bottom + 16)},
       .least = {236, 54},
       .across = END,
       .down = END},
      part({}, key(KEY_SPACE), on_tap(skip)),
      part({}, key(KEY_ENTER), on_tap(skip)),
      back_button({Icon::SKIP, "AVANÇAR"}, skip, FIRE));
}
