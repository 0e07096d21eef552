#pragma once

#include <condition_variable>
#include <mutex>

#include "engine/core/device.h"
#include "engine/tree/show.h"
#include "engine/window/gl_context.h"

union SDL_Event;
struct SDL_TouchFingerEvent;

namespace engine::inside {

// The game's window: what the player does there goes to the stage, and what the stage shows comes back. A
// glass is at least 1280 by 720 units; the longer side shows more.
class Window {
 public:
  Window(std::unique_ptr<GlContext> context, Stage& stage, Device& device);
  ~Window();

  bool open() const { return _open; }
  void frame();  // and waits until the next one is due, or as long as nothing happens at all
  void limit_frames(int a_second) { _limit = a_second; }
  void close() { _open = false; }
  int display() const;  // on which most of it lies

 private:
  void handle(const SDL_Event& event);
  void handle_window_event(int event);
  void mouse(const SDL_Event& event);
  void finger(const SDL_TouchFingerEvent& event, uint32_t kind);
  void key(int code, bool pressed);
  void hide(bool hidden);
  void fit();
  void rest(Seconds began, bool drawn);
  void wait_for_event(Seconds longest);
  static int on_event_added(void* window, SDL_Event* event);  // on any thread
  void follow_typing();                                       // opens and closes the on-screen keyboard
  Vec on_glass(double x, double y) const;                     // from the window's own points

  const std::unique_ptr<GlContext> _context;
  Stage& _stage;
  Device& _device;
  Canvas _canvas;
  float _scale = 1;  // device pixels in a unit
  bool _open = true, _hidden = false;
  std::vector<std::string> _forgotten;  // pictures to be decoded again when it's no longer hidden
  int _limit = 0;
  std::mutex _mutex;  // of _has_new_event
  std::condition_variable _event_added;
  bool _has_new_event = false;    // added since wait_for_event() last looked
  Rect _typed_at;                 // the field in which the player types; empty: none
  Seconds _last;                  // when the frame before began
  std::vector<int64_t> _fingers;  // whose place here is their number on the stage; the mouse is finger 0
  std::vector<Vec> _places;       // where they are, likewise
};

// How many device pixels a unit of the glass has.
float scale_of_glass(Vec pixels);

// What a phone says of its notch and corners, if it makes sense within a window of so many pixels.
Edges believable(Edges covered, Vec pixels);

}  // namespace engine::inside
