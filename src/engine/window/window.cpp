/*
 * Runs a game's stage in an SDL window, frame by frame. frame() first handles the events that
 * wait, then lets the stage move on and draws it, then matches the on-screen keyboard to the field
 * in use, and at last rests until the next frame is due or something happens. Touches and clicks
 * are turned from SDL's measures into units of the glass on the way in, and fit() sets the size of
 * that glass. SDL may call on_event_added() from other threads, so _has_new_event is guarded by
 * _mutex.
 */
#include "engine/window/window.h"

#include <SDL.h>

#include "engine/controls/typing.h"
#include "engine/core/runtime.h"
#include "engine/core/system/system.h"

namespace engine::inside {

namespace {

using system::stopwatch;

constexpr Vec LEAST_GLASS = {1280, 720};
constexpr int64_t THE_MOUSE = -1, NOBODY = -2;
constexpr Seconds FRAME_IN_BACKGROUND = 1;
constexpr Seconds BETWEEN_LOOKS = 0.1;  // only SDL_PumpEvents() notices that a phone hides or shows the game

constexpr std::pair<int, Key> KEYS[] = {
    {SDLK_ESCAPE, KEY_BACK},
    {SDLK_AC_BACK, KEY_BACK},
    {SDLK_RETURN, KEY_ENTER},
    {SDLK_KP_ENTER, KEY_ENTER},
    {SDLK_SPACE, KEY_SPACE},
    {SDLK_TAB, KEY_TAB},
    {SDLK_UP, KEY_UP},
    {SDLK_DOWN, KEY_DOWN},
    {SDLK_LEFT, KEY_LEFT},
    {SDLK_RIGHT, KEY_RIGHT},
    {SDLK_1, KEY_1},
    {SDLK_2, KEY_2},
    {SDLK_3, KEY_3},
    {SDLK_F1, KEY_F1},
    {SDLK_F2, KEY_F2},
    {SDLK_F3, KEY_F3},
    {SDLK_F4, KEY_F4}};

// A desktop's keys for a text.
bool edits(Stage& stage, const SDL_Keysym& key) {
  for (const auto& [code, typed] :
       {std::pair(SDLK_BACKSPACE, BACKSPACE),
        {SDLK_DELETE, DELETE},
        {SDLK_HOME, TO_BEGIN},
        {SDLK_END, TO_END}})
    if (code == key.sym) return stage.type(typed), true;
  if (key.sym == SDLK_TAB) return stage.type(key.mod & KMOD_SHIFT ? TO_FIELD_BEFORE : TO_NEXT_FIELD), true;
  if (key.sym != SDLK_v || !(key.mod & KMOD_CTRL)) return false;
  char* const text = SDL_GetClipboardText();
  stage.type(text);
  SDL_free(text);
  return true;
}

// Several moves may come in one frame; the last one says it all.
bool is_overtaken(const SDL_Event& event) {
  if (event.type != SDL_MOUSEMOTION && event.type != SDL_FINGERMOTION) return false;
  SDL_Event next;
  // Peeking leaves the event in the queue. Just the very next one is compared, so a press between
  // two moves keeps both, and the order of events holds.
  if (SDL_PeepEvents(&next, 1, SDL_PEEKEVENT, SDL_FIRSTEVENT, SDL_LASTEVENT) != 1) return false;
  if (next.type != event.type) return false;
  // A move with a button down doesn't replace one without, nor one finger's move another's.
  return event.type == SDL_MOUSEMOTION ? next.motion.state == event.motion.state
                                       : next.tfinger.fingerId == event.tfinger.fingerId;
}

}  // namespace

float scale_of_glass(Vec pixels) {
  // The tighter side decides: 2400 by 1080 pixels give min(1.875, 1.5) = 1.5, so the glass is 1600
  // by 720 units.
  return std::min(pixels.x / LEAST_GLASS.x, pixels.y / LEAST_GLASS.y);
}

Edges believable(Edges covered, Vec pixels) {
  constexpr float ROUNDING = 2;  // pixels by which the free area may reach beyond the window
  const bool is_within =
      covered.left >= 0 && covered.top >= 0 && covered.right >= -ROUNDING && covered.bottom >= -ROUNDING;
  const bool leaves_room = covered.left + covered.right < pixels.x && covered.top + covered.bottom < pixels.y;
  // One bad side discards all four: a right edge of -1 is rounding and becomes 0, but -3 gives no
  // edges at all.
  if (!is_within || !leaves_room) return {};
  return {covered.left, covered.top, std::max(0.f, covered.right), std::max(0.f, covered.bottom)};
}

Window::Window(std::unique_ptr<GlContext> context, Stage& stage, Device& device)
    : _context(std::move(context)),
      _stage(stage),
      _device(device),
      _canvas(palette_of(stage)),
      _last(stopwatch()),
      _fingers{THE_MOUSE},
      _places(1) {
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");  // a touch is never repeated as a mouse click
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
  SDL_SetHint("SDL_ANDROID_BLOCK_ON_PAUSE", "0");
  SDL_SetHint("SDL_ANDROID_TRAP_BACK_BUTTON", "1");  // or the system closes the game
  SDL_StopTextInput();
  SDL_AddEventWatch(on_event_added, this);
  // The event carries nothing, and handle() has no case for it; that it comes is enough to end
  // wait_for_event().
  ring_when_answered([] {
    SDL_Event answered = {.type = SDL_USEREVENT};
    SDL_PushEvent(&answered);
  });
  fit();
}

Window::~Window() {
  ring_when_answered(nullptr);
  // The watch uses this window's mutex, so it must be gone before the members are.
  SDL_DelEventWatch(on_event_added, this);
}

int Window::display() const {
  return std::max(0, SDL_GetWindowDisplayIndex(_context->window()));
}

void Window::fit() {
  const Vec pixels = {_context->width(), _context->height()};
  // Kept above 0, as the lines below divide by it and a window may have no height.
  _scale = std::max(0.01f, scale_of_glass(pixels));
  _stage.resize(pixels * (1 / _scale));
  const Edges covered = believable(_device.safe_area(), pixels);
  _stage.safe = {
      covered.left / _scale, covered.top / _scale, covered.right / _scale, covered.bottom / _scale};
}

Vec Window::on_glass(double x, double y) const {
  int width = 1, height = 1;
  // Events count in window points, which on a dense display are fewer than device pixels, so
  // _scale wouldn't fit. In a window 1280 points wide with a glass of 1600 units, x = 640 lands on
  // 800.
  SDL_GetWindowSize(_context->window(), &width, &height);
  const Vec glass = _stage.glass();
  return {x / width * glass.x, y / height * glass.y};
}

void Window::frame() {
  const Seconds began = stopwatch();
  for (SDL_Event event; SDL_PollEvent(&event);) handle(event);
  _stage.keyboard = _device.keyboard() / _scale;
  // The time since the last frame began, or since rest() ended an idle wait, as that moves _last
  // too.
  const Frame& frame = show(_stage, began - std::exchange(_last, began));
  const bool drawn = !_hidden && _canvas.show(frame, _context->width(), _context->height());
  if (drawn) _context->present();
  follow_typing();
  rest(began, drawn);
}

void Window::follow_typing() {
  if (!_typed_at.empty() && !SDL_IsTextInputActive()) stop_typing(_stage);  // the player has closed it
  const Rect field = typed_at(_stage), before = std::exchange(_typed_at, field);
  if (field == before) return;
  if (field.empty()) return SDL_StopTextInput();
  int width = 1, height = 1;
  SDL_GetWindowSize(_context->window(), &width, &height);
  const Vec point = Vec(width, height) * Vec(1 / _stage.glass().x, 1 / _stage.glass().y);
  const SDL_Rect room = {
      int(field.x * point.x), int(field.y * point.y), int(field.w * point.x), int(field.h * point.y)};
  SDL_SetTextInputRect(&room);
  if (before.empty()) SDL_StartTextInput();
}

void Window::rest(Seconds began, bool drawn) {
  if (!_hidden) {
    const int rate = _limit > 0 ? _limit : std::max(30, _device.refresh_rate());
    const Seconds left = 1.0 / rate - (stopwatch() - began);
    // At 60 a second and after 5 ms of work 11.7 ms are left, cut to 11.
    if (left > 0) SDL_Delay(uint32_t(left * 1000));
    // A frame that was drawn is followed by the next at once; one that wasn't may sleep on until
    // an event or the end of the stage's idle time.
    if (drawn) return;
  }
  const Seconds longest = _hidden ? FRAME_IN_BACKGROUND : idle_time(_stage),
                left = longest - (stopwatch() - began);
  if (left <= 0) return;
  wait_for_event(left);
  const Seconds now = stopwatch();
  // The wait is told to the stage here and _last moves with it, so the next frame() doesn't count
  // it again.
  pass_idle_time(_stage, now - std::exchange(_last, now));
}

int Window::on_event_added(void* window, SDL_Event*) {
  Window& it = *static_cast<Window*>(window);
  const std::lock_guard lock(it._mutex);
  it._has_new_event = true;
  it._event_added.notify_one();
  return 0;
}

// On a desktop SDL sleeps until an event comes. Elsewhere it would look for one every millisecond; but there
// a thread of the system adds them, and so on_event_added() can wake this one.
void Window::wait_for_event(Seconds longest) {
  const std::string_view driver = SDL_GetCurrentVideoDriver();
  if (driver == "x11" || driver == "wayland") {
    // With null the event stays in the queue for the next frame() to handle.
    SDL_WaitEventTimeout(nullptr, int(longest * 1000));
    return;
  }
  const Seconds end = stopwatch() + longest;
  for (Seconds left = longest; left > 0; left = end - stopwatch()) {
    {
      // Cleared before the look at the queue: an event added between that look and the wait sets
      // it again, and the wait ends at once. Cleared afterwards, that event would lie there for up
      // to BETWEEN_LOOKS.
      const std::lock_guard lock(_mutex);
      _has_new_event = false;
    }
    SDL_PumpEvents();
    if (SDL_HasEvents(SDL_FIRSTEVENT, SDL_LASTEVENT)) return;
    std::unique_lock lock(_mutex);
    _event_added.wait_for(lock, std::chrono::duration<double>(std::min(left, BETWEEN_LOOKS)), [this] {
      return _has_new_event;
    });
  }
}

void Window::handle(const SDL_Event& event) {
  if (is_overtaken(event)) return;
  switch (event.type) {
    case SDL_QUIT:
      return close();
    case SDL_WINDOWEVENT:
      return handle_window_event(event.window.event);
    case SDL_APP_WILLENTERBACKGROUND:
      return hide(true);
    case SDL_APP_DIDENTERFOREGROUND:
      return hide(false);
    case SDL_DISPLAYEVENT:  // turned upside down, a phone has its notch elsewhere
      return fit();
    case SDL_APP_LOWMEMORY:
      palette_of(_stage).pictures.forget_pixels();
      return system::give_back_memory();
    case SDL_RENDER_DEVICE_RESET:  // the system took the GL context away, and gave another
      _canvas.forget();
      return;
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP:
      return finger(event.tfinger, event.type);
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
    case SDL_MOUSEMOTION:
    case SDL_MOUSEWHEEL:
      return mouse(event);
    case SDL_TEXTEDITING:
      return propose(_stage, event.edit.text);
    case SDL_TEXTINPUT:
      return _stage.type(event.text.text);
    case SDL_KEYDOWN:
      if (!_typed_at.empty() && edits(_stage, event.key.keysym)) return;
      if (event.key.keysym.sym == SDLK_c && event.key.keysym.mod & KMOD_CTRL)
        return _stage.press(KEY_COPY), _stage.release(KEY_COPY);
      // A held key repeats just while typing, so that an arrow key goes on through a text.
      if (event.key.repeat == 0 || !_typed_at.empty()) key(event.key.keysym.sym, true);
      return;
    case SDL_KEYUP:
      return key(event.key.keysym.sym, false);
  }
}

void Window::handle_window_event(int event) {
  switch (event) {
    case SDL_WINDOWEVENT_SIZE_CHANGED:
      return fit();
    case SDL_WINDOWEVENT_EXPOSED:
      return _canvas.redraw();
    case SDL_WINDOWEVENT_FOCUS_GAINED:
      return _device.focused(true);
    case SDL_WINDOWEVENT_FOCUS_LOST:
      // The release of a held key or button may go to another window, and would be missed here.
      _stage.cancel_all();
      return _device.focused(false);
    case SDL_WINDOWEVENT_MINIMIZED:
      return hide(true);
    case SDL_WINDOWEVENT_RESTORED:
      return hide(false);
  }
}

void Window::hide(bool hidden) {
  // Minimising and going to the background can both report one change; the pixels must be
  // forgotten once, or the second call would overwrite _forgotten.
  if (_hidden == hidden) return;
  _hidden = hidden;
  _canvas.redraw();
  if (hidden) _stage.cancel_all();
  _device.background(hidden);
  Pictures& pictures = palette_of(_stage).pictures;
  if (!hidden) return pictures.load(std::exchange(_forgotten, {}), [](bool) {});
  _forgotten = pictures.forget_pixels();
  system::give_back_memory();
}

void Window::key(int code, bool pressed) {
  for (const auto& [known, key] : KEYS)
    if (known == code) return pressed ? _stage.press(key) : _stage.release(key);
}

void Window::mouse(const SDL_Event& event) {
  if (event.type == SDL_MOUSEWHEEL) return _stage.wheel(event.wheel.y, _places[0]);
  if (event.type == SDL_MOUSEMOTION) {
    const Vec at = on_glass(event.motion.x, event.motion.y);
    _stage.point(at);
    // Measured from the old place, so _places[0] changes after it: from 100 to 110 is a drag of
    // 10.
    if (event.motion.state & SDL_BUTTON_LMASK) _stage.drag(at - _places[0], 0);
    _places[0] = at;
    return;
  }
  if (event.button.button != SDL_BUTTON_LEFT) return;
  if (event.type == SDL_MOUSEBUTTONUP) return _stage.release(0);
  _stage.press(_places[0] = on_glass(event.button.x, event.button.y), 0, MOUSE);
}

void Window::finger(const SDL_TouchFingerEvent& event, uint32_t kind) {
  auto slot = std::ranges::find(_fingers, event.fingerId);
  // A finger keeps its number while it's down, and a lifted one's place is used again: fingers get
  // 1 and 2, the first lifts, and the next to come is 1 while the other stays 2. Place 0 is never
  // free, as it holds THE_MOUSE.
  if (kind == SDL_FINGERDOWN && slot == _fingers.end()) slot = std::ranges::find(_fingers, NOBODY);
  if (slot == _fingers.end()) {
    if (kind != SDL_FINGERDOWN) return;
    slot = _fingers.insert(slot, NOBODY);
    _places.emplace_back();
  }
  const int number = int(slot - _fingers.begin());
  // SDL gives a touch as a share of the window, from 0 to 1: 0.5 on a glass of 1600 units is 800.
  const Vec glass = _stage.glass(), at = {event.x * glass.x, event.y * glass.y};
  const Vec before = std::exchange(_places[size_t(number)], at);
  *slot = kind == SDL_FINGERUP ? NOBODY : event.fingerId;
  if (kind == SDL_FINGERDOWN) return _stage.press(at, number);
  if (kind == SDL_FINGERMOTION) return _stage.drag(at - before, number);
  _stage.release(number);
}

}  // namespace engine::inside
