#pragma once

#include <GLES3/gl3.h>

#include <map>

#include "engine/canvas/composer.h"

namespace engine {
struct Files;
}

namespace engine::inside {

// What runs on the graphics processor. The short program draws pictures, letters and shapes; the long one
// boxes too. A part's own shader is a text in src/shaders, with this frame around it:
//
//   vec4 shown(vec2 at);     to be written: the colour at a place in the picture, from (0, 0) to (1, 1);
//                            it is asked where the picture isn't clear, and up to an eighth of it beyond
//   vec4 pixel(vec2 at);     the picture's own colour there; clear outside
//   float value(int i);      the part's values
//   float time;              in seconds
//   vec2 size;               of the picture as it's painted, in units
//   vec2 device_pixel;       its size in parts of the picture
//
// Colours are multiplied by their alpha: vec4(colour * alpha, alpha). With an alpha of 0 they only add light.
// It works on each picture, text, box and shape that the part's look paints, one by one; a shape is a white
// picture as large as itself. Along a line its picture, or a white square, repeats: at.x goes on beyond 1.
// What flies stays as it is.
class Programs {
 public:
  explicit Programs(const Files& resources) : _resources(resources) {}

  static constexpr int BOXES_UNIT = 1;  // where the boxes' texture is bound; sheets are at 0

  void begin_frame(Vec glass, size_t corners);
  // Corners tell their places on the texture within a square. `room` is its size, in parts of the texture.
  void use_plain(Vec room), use_boxed(Vec room), use_inside();
  void use(const Batch& shaded, Seconds time);
  void cut(std::span<const Clip::Side>, float height);  // what is drawn from now on; `height`: the glass's
  void prepare(std::string_view path);                  // a part's shader, before it's needed
  void forget() { _programs[0].clear(), _programs[1].clear(); }

 private:
  struct Program {
    GLuint name = 0;
    GLint glass = -1, room = -1, size = -1, time = -1, values = -1, repeats = -1, sides = -1;
  };
  Program& program(std::string_view name, std::string_view corner, std::string_view pixel);
  const Program& shader(std::string_view name);
  void use(const Program&, Vec room);

  const Files& _resources;
  std::array<float, 3> _glass = {};                          // its size, and the number of corners on it
  std::map<std::string, Program, std::less<>> _programs[2];  // the second ones are cut
  std::array<std::array<float, 3>, Clip::MOST_SIDES> _sides = {};
  bool _cuts = false;
};

}  // namespace engine::inside
