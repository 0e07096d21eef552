#pragma once

#include <memory>

#include "engine/core/values.h"

namespace engine {

class Image {  // RGBA pixels with straight alpha
 public:
  Image(int width, int height);
  static std::shared_ptr<Image> read(std::span<const uint8_t> png_or_jpeg);  // null: unreadable
  static std::shared_ptr<Image> read(const std::string& png_or_jpeg);
  int width() const { return _width; }
  int height() const { return _height; }
  Colour pixel(int x, int y) const;  // clear outside
  void set(int x, int y, Colour);
  void copy(const Image&, int x, int y);   // replaces what lies there
  void blend(const Image&, int x, int y);  // lays it over
  Image part(Rect) const;
  Image resized(int width, int height) const;       // Lanczos, weighted by alpha, so that edges get no fringe
  Image resized_fast(int width, int height) const;  // bilinear
  Rect visible() const;                             // the box of all pixels that aren't clear
  std::string png() const;

  std::span<uint8_t> bytes() { return _bytes; }  // four a pixel, row by row
  std::span<const uint8_t> bytes() const { return _bytes; }

 private:
  int _width, _height;
  std::vector<uint8_t> _bytes;
};

}  // namespace engine
