#include "kit/screens.h"

constexpr Seconds AT_ONCE = 0.005, SHORTEST = 0.06, LONGEST = 1.2, SHORTEST_FADE = 0.04;
constexpr double NEARLY_CLOSED = 0.998;      // below a closed curtain nothing would be drawn yet
constexpr int MOST_FRAMES_OF_LOADING = 180;  // then the screen loads what is missing while it's shown
constexpr int CURTAIN_LAYER = 125;           // above those of every screen

Screens::Screens(std::function<Task(Scene)> load, std::function<Screen(Scene)> make)
    : _load(std::move(load)), _make(std::move(make)) {}

void Screens::change_scene_smooth(Scene next, Seconds duration) {
  if (duration <= AT_ONCE) {
    _change.stop();
    _loading.stop();
    _curtain = 0;
    return show(next);
  }
  if (_closes) return;
  _closes = true;
  _change = change(next, std::max(std::clamp(duration, SHORTEST, LONGEST) / 2, SHORTEST_FADE));
}

Task Screens::change(Scene next, Seconds fade) {
  _loading = _load(next);
  const double before = _curtain;  // it may still be lifting
  co_await over(fade, [=, this](double part) { _curtain = mix(before, 1, sine_out(part)); }, REAL);
  for (int frame = 0; _loading.running() && frame < MOST_FRAMES_OF_LOADING; ++frame)
    co_await next_frame(REAL);
  show(next);
  _curtain = NEARLY_CLOSED;
  co_await next_frame(REAL);  // the first one of a screen takes longer
  co_await over(fade, [this](double part) { _curtain = mix(NEARLY_CLOSED, 0, sine_in(part)); }, REAL);
}

void Screens::show(Scene next) {
  _closes = false;
  _scene = next;
  _screen = nullptr;  // the old one ends first, so that it can't undo what the new one does at its beginning
  const int number = ++_shown;
  Screen made = _make(next);
  if (number != _shown) return;  // at its beginning it has already sent the player elsewhere
  _screen = std::move(made);
  changed(next);
}

Part Screens::picture() {
  return part(
      {},
      part({.enabled = _curtain == 0}, _screen ? _screen() : Part()),
      part(Box{.fill = 0x080a14}, {.visible = _curtain > 0, .layer = CURTAIN_LAYER, .alpha = _curtain}));
}
