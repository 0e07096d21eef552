#pragma once

#include "engine/canvas/pixels.h"
#include "engine/text/typesetter.h"

namespace engine::inside {

// Lays letters together, with their outlines and shadows, into one picture. A text that fades is shown as
// such: letter by letter, outlines would show through the letters and each other. Shaders too want it whole.
class Lettering {
 public:
  bool begin(Rect room);  // device pixels; what lies outside is cut off. False: too large
  // `at` is where the letter's origin lies. Letters of one colour that follow each other become one shape.
  void lay(const GlyphPicture&, Vec at, uint32_t colour);
  Rect finish();  // tells what is covered, with a clear pixel on each side
  Pixels cut_out(Rect part) const;

 private:
  void ink();  // lays the shape, in its colour, over what lies below it

  int _left = 0, _top = 0, _width = 0, _height = 0;
  std::vector<uint8_t> _shape;     // how far the letters of the present colour cover each pixel
  std::vector<uint32_t> _colours;  // what lies below them, multiplied by its alpha
  uint32_t _colour = 0;
  struct Area {
    int left = 1 << 30, top = 1 << 30, right = 0, bottom = 0;
    void add(const Area&);
  } _fresh, _covered;  // by the shape, and by everything
};

}  // namespace engine::inside
