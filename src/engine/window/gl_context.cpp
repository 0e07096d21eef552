/*
 * Opens an SDL window with an OpenGL ES 3 context in it, shown or hidden, and owns both. Both
 * factories go through make(), which starts SDL's video, sets the attributes, opens the window and
 * lets renew() create the context, in that order. When a step fails it logs SDL's error and gives
 * null, and the destructor clears up what there was.
 */
#include "engine/window/gl_context.h"

#include <SDL.h>

#include "engine/core/system/system.h"

namespace engine::inside {

std::unique_ptr<GlContext> GlContext::in_window(const std::string& title, int width, int height) {
  return make(title, width, height, SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
}

std::unique_ptr<GlContext> GlContext::offscreen(int width, int height) {
  // SDL chooses its driver when video starts, so the hint must come before make().
  SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
  return make("", width, height, SDL_WINDOW_HIDDEN);
}

std::unique_ptr<GlContext> GlContext::make(const std::string& title, int width, int height, uint32_t flags) {
  std::unique_ptr<GlContext> it(new GlContext);
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
    log_line(std::string("No display: ") + SDL_GetError());
    return nullptr;
  }
  // SDL reads these when it creates the window and the context; set later, they'd change nothing
  // here.
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  // Some phones would else give 16 bits a pixel, and gradients get bands.
  for (const SDL_GLattr colour : {SDL_GL_RED_SIZE, SDL_GL_GREEN_SIZE, SDL_GL_BLUE_SIZE})
    SDL_GL_SetAttribute(colour, 8);
  const auto open = [&](int depth) {
    const int anywhere = SDL_WINDOWPOS_CENTERED;
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, depth);
    return SDL_CreateWindow(title.c_str(), anywhere, anywhere, width, height, flags | SDL_WINDOW_OPENGL);
  };
  it->_window = open(24);
  if (!it->_window) it->_window = open(16);  // all that a phone may have; it tells 65 000 corners apart
  if (it->_window && it->renew()) return it;
  log_line(std::string("No OpenGL ES 3: ") + SDL_GetError());
  return nullptr;
}

GlContext::~GlContext() {
  if (_context) SDL_GL_DeleteContext(_context);
  if (_window) SDL_DestroyWindow(_window);
  // SDL counts the starts of video, so this takes back one and leaves it running for others who
  // started it.
  if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

bool GlContext::renew() {
  // On the call from make() there's none to delete. SDL makes the new context current as it
  // creates it.
  if (_context) SDL_GL_DeleteContext(_context);
  _context = SDL_GL_CreateContext(_window);
  // A driver that is unloaded at the end leaves a leak check without the names of what it leaked.
  system::keep_loaded({"_dri.so", "libEGL", "gallium"});
  return _context;
}

void GlContext::make_current() {
  SDL_GL_MakeCurrent(_window, _context);
}

void GlContext::present() {
  SDL_GL_SwapWindow(_window);
}

int GlContext::width() const {
  int width = 0;
  SDL_GL_GetDrawableSize(_window, &width, nullptr);
  return width;
}

int GlContext::height() const {
  int height = 0;
  SDL_GL_GetDrawableSize(_window, nullptr, &height);
  return height;
}

}  // namespace engine::inside
