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

  // Nothing shines through. It's only known of an image that was read, until somebody changes it.
  bool is_solid() const { return _is_solid; }

  // The same image, but only the pixels within visible() take memory: around a pilot or a blast, most are
  // clear.
  static std::shared_ptr<const Image> trimmed(std::shared_ptr<const Image>);
  size_t memory() const { return _bytes.size(); }
  std::span<uint8_t> bytes();  // of all pixels, trimmed or not: four each, row by row

 private:
  bool is_trimmed() const { return _kept.width < _width || _kept.height < _height; }
  void each_row(const Image& other, int64_t x, int64_t y, auto do_row);

  int _width, _height;
  struct {
    int x, y, width, height;
  } _kept;  // all around it is clear
  std::vector<uint8_t> _bytes;
  bool _is_solid = false;
};

}  // namespace engine
