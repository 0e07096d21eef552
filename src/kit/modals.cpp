/*
 * Lets windows and full screens grow in, fade out and fit the free area. entered() and fade() each
 * run a course that moves _grown, and from this the pictures take their opacity and, for windows,
 * their scale. Once fading has begun it can't be turned back.
 */
#include "kit/modals.h"

#include "kit/backdrops.h"
#include "kit/captions.h"
#include "kit/safe_area.h"

constexpr Seconds GROWS = 0.18, FADES = 0.14;
constexpr double AT_FIRST = 0.92;  // of its size

// In real time: a battle may be in slow motion below it.
void Modal::entered() {
  if (!_fades) _course = over(GROWS, [this](double part) { _grown = part; }, REAL);
}

// A window is many layers, which together still hide much when each is half clear. So they go early.
double Modal::opacity() const {
  return _fades ? cubic_in(_grown) : quad_out(_grown);
}

void Modal::fade(std::function<void()> gone) {
  // A second call does nothing, and its `gone` is never called.
  if (std::exchange(_fades, true)) return;
  // Starts from the size reached so far, so a window closed while it still grows doesn't jump.
  const auto shrink = [this, gone, before = _grown](double part) {
    _grown = mix(before, 0, part);
    // Last, because `gone` may drop this modal, as Opener::close does.
    if (part == 1) gone();
  };
  _course = over(FADES, shrink, REAL);
}

Part Modal::window(const Frame& frame, Part content) {
  const Rect free = SafeAreaHelper::get_safe_content_rect(size(), safe());
  const Vec wanted = {
      std::clamp(free.w, frame.least.x, std::max(frame.least.x, frame.most.x)),
      std::clamp(free.h, frame.least.y, std::max(frame.least.y, frame.most.y))};
  // Shrinks what can't get its least size: 1020 wanted with 816 free gives 0.8.
  const double fits = std::min({1.f, free.w / wanted.x, free.h / wanted.y});
  return part(
      {},
      part(
          Box{.fill = {0x050a16, 0.78}},
          {.solid = true, .alpha = opacity()},
          on_tap(frame.firm ? Reaction<>() : [this] { closed(); })),
      part(
          exactly(free),
          titled(
              frame.title,
              std::move(content),
              {.least = wanted,
               .across = CENTRE,
               .down = CENTRE,
               .solid = true,
               .alpha = opacity(),
               .scale = fits * mix(AT_FIRST, 1, back_out(_grown))},
              frame.panel)));
}

Part Modal::full_screen(Part content, double widest) {
  const double free = SafeAreaHelper::get_safe_content_rect(size(), safe()).w;
  return part(
      Sky{},
      {.solid = true, .alpha = opacity()},
      part(
          SafeAreaHelper::apply_safe_margins_to_container({}, size(), safe()),
          part({.least = {std::min(widest, free), 0}, .across = CENTRE}, std::move(content))));
}
