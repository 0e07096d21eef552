#pragma once

#include <memory>
#include <string>

struct SDL_Window;

namespace engine::inside {

// OpenGL ES 3 in a window, or on a machine without a display. It's current from the moment when it's made
// until another one is.
class GlContext {
 public:
  static std::unique_ptr<GlContext> in_window(const std::string& title, int width, int height);  // null: none
  static std::unique_ptr<GlContext> offscreen(int width, int height);
  ~GlContext();
  GlContext(const GlContext&) = delete;

  void make_current();
  void present();  // what was drawn becomes visible
  // Another context in place of this one, as after the system took it away. All that lay in it is gone.
  bool renew();

  int width() const;  // in device pixels
  int height() const;
  SDL_Window* window() const { return _window; }

 private:
  GlContext() = default;
  static std::unique_ptr<GlContext> make(const std::string& title, int width, int height, uint32_t flags);

  SDL_Window* _window = nullptr;
  void* _context = nullptr;
};

}  // namespace engine::inside
