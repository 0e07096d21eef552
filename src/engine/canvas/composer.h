#pragma once

#include "engine/canvas/maker.h"

namespace engine::inside {

struct Batch {  // triangles drawn at once
  Stretch::Kind kind = Stretch::PLAIN;
  bool solid = false;
  int sheet = 0;  // 0: the shared ones
  int clip = -1;
  uint32_t first = 0, count = 0;  // corners in Composer::triangles
  const char* shader = nullptr;
  std::array<float, 8> values = {};
  Vec size = {};
  bool repeats = false;  // the picture that it works on
};

// Puts a frame together from what its drawings keep, and makes anew what has changed or is shown at another
// scale. It needs no display.
class Composer {
 public:
  explicit Composer(Palette& palette) : _maker(sheets, boxes), sheets(palette) {}

  void compose(const Frame&, int width, int height);
  bool finished() const { return _unfinished == 0; }
  void forget();

 private:
  Maker _maker;

 public:
  Sheets sheets;
  Boxes boxes;
  std::vector<Vertex> corners;
  std::vector<uint32_t> triangles;
  std::vector<Batch> batches;  // the solid ones first, beginning with the uppermost
  std::vector<Clip> clips;     // in device pixels

 private:
  void add(const Piece&);
  void put_solid_first();
  bool hides_all(const Piece&) const;
  void keep_sheets(const Piece&);
  bool in_sight(const Rect& bounds, const Affine& place, int clip) const;
  void prepare(Painting&, float scale, const Piece&);
  bool valid(Made&) const;
  void add(
      const Stretch&,
      const Piece&,
      const Affine& place,
      float made_for,
      const Vertex* first_corner,
      const uint32_t* first_triangle);
  bool covers(const Stretch&, const Piece&) const;

  struct Pass {  // from the lowest to the uppermost
    std::vector<uint32_t> triangles;
    std::vector<Batch> batches;
  };
  Batch& batch(Pass&, const Stretch&, const Piece&);

  Pass _solid, _others;
  Vec _ratio;              // device pixels a unit
  Rect _glass;             // in device pixels
  int _remakes_left = 0;   // that may still happen in this frame only to look sharper
  int _arrivals_left = 0;  // likewise, of what is new and still faint
  int _unfinished = 0;     // drawings that could look sharper, or lack something
};

}  // namespace engine::inside
