/*
 * Answers what the game asks of its device by handing it on to the system layer, to SDL or to the
 * attached window. A frame limit and the wish to close are also kept here, so they may come before
 * attach(), which passes them to the window. Until then refresh_rate() asks about display 0.
 */
#include "engine/window/desktop.h"

#include <SDL.h>

#include "engine/core/system/system.h"
#include "engine/window/window.h"

namespace engine::inside {

void Desktop::open_link(const std::string& url) {
  for (const char* scheme : {"https://", "http://", "mailto:"})
    if (url.starts_with(scheme)) return system::open_link(url);
  log_line("No link to open: " + url);
}

void Desktop::attach(Window& window) {
  _window = &window;
  window.limit_frames(_frame_limit);
  if (_closed) window.close();
}

void Desktop::limit_frames(int a_second) {
  _frame_limit = a_second;
  if (_window) _window->limit_frames(a_second);
}

void Desktop::close() {
  _closed = true;
  if (_window) _window->close();
}

void Desktop::copy(const std::string& text) {
  SDL_SetClipboardText(text.c_str());
}

int Desktop::refresh_rate() const {
  SDL_DisplayMode mode;
  const int display = _window ? _window->display() : 0;
  // SDL gives 0 for an unknown rate, so that counts as a failure and becomes 60.
  return SDL_GetCurrentDisplayMode(display, &mode) == 0 && mode.refresh_rate > 0 ? mode.refresh_rate : 60;
}

double Desktop::wall_clock() const {
  ++here.times_asked;  // a picture that shows it is asked again
  return system::wall_clock();
}
Seconds Desktop::stopwatch() const {
  return system::stopwatch();
}
Day Desktop::local_day() const {
  return system::local_day();
}
std::string Desktop::unique_id() const {
  return system::machine_id();
}
std::string Desktop::system_name() const {
  return system::name();
}
std::string Desktop::system_version() const {
  return system::version();
}
std::string Desktop::locale() const {
  const std::string language = system::setting("LANG");  // "pt_BR.UTF-8"
  // Without a dot find() gives npos, and substr() keeps it all.
  return language.substr(0, language.find('.'));
}
std::string Desktop::setting(const char* name) const {
  return system::setting(name);
}

}  // namespace engine::inside
