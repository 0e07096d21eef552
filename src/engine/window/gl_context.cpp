#include "engine/window/gl_context.h"

#include <SDL.h>
#include <dlfcn.h>
#include <link.h>

#include "engine/core/values.h"

namespace engine::inside {

namespace {

// A driver that is unloaded at the end leaves a leak check without the names of what it leaked.
int keep_loaded(dl_phdr_info* library, size_t, void*) {
  const std::string_view name = library->dlpi_name;
  if (name.find("_dri.so") != name.npos || name.find("libEGL") != name.npos ||
      name.find("gallium") != name.npos)
    dlopen(library->dlpi_name, RTLD_LAZY | RTLD_NOLOAD | RTLD_NODELETE);
  return 0;
}

}  // namespace

std::unique_ptr<GlContext> GlContext::in_window(const std::string& title, int width, int height) {
  return make(title, width, height, SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
}

std::unique_ptr<GlContext> GlContext::offscreen(int width, int height) {
  SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
  return make("", width, height, SDL_WINDOW_HIDDEN);
}

std::unique_ptr<GlContext> GlContext::make(const std::string& title, int width, int height, uint32_t flags) {
  std::unique_ptr<GlContext> it(new GlContext);
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
    log_line(std::string("No display: ") + SDL_GetError());
    return nullptr;
  }
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
  const int anywhere = SDL_WINDOWPOS_CENTERED;
  it->_window = SDL_CreateWindow(title.c_str(), anywhere, anywhere, width, height, flags | SDL_WINDOW_OPENGL);
  if (it->_window && it->renew()) return it;
  log_line(std::string("No OpenGL ES 3: ") + SDL_GetError());
  return nullptr;
}

GlContext::~GlContext() {
  if (_context) SDL_GL_DeleteContext(_context);
  if (_window) SDL_DestroyWindow(_window);
  if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

bool GlContext::renew() {
  if (_context) SDL_GL_DeleteContext(_context);
  _context = SDL_GL_CreateContext(_window);
  dl_iterate_phdr(keep_loaded, nullptr);
  return _context;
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
