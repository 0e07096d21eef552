#pragma once

#include "engine/canvas/boxes.h"
#include "engine/canvas/lettering.h"
#include "engine/canvas/mesh.h"
#include "engine/canvas/painting.h"
#include "engine/canvas/sheets.h"

namespace engine::inside {

// Turns the commands of a drawing into corners for one scale, in device pixels for each of the part's units.
class Maker {
 public:
  Maker(Sheets& sheets, Boxes& boxes) : _sheets(sheets), _boxes(boxes) {}
  void make(Painting&, float scale, bool shaded, bool fades);

 private:
  void make(const Boxed&), make(const Pictured&), make(const Written&), make(const Filled&);
  void make(const Cornered&), make(const Disc&), make(const Lined&), make(const Arced&);
  void make(const Meshed&), make(const Flying&);

  Stretch& stretch(Stretch::Kind, const Stamp*, bool quads = true, Vec origin = {});
  void quad(Vec at, Vec right, Vec down, Rect on_sheet, uint32_t colour, uint32_t more);
  void quad(const Stamp&, Rect texels, Vec at, Vec right, Vec down, uint32_t colour);
  struct BoxShape;
  BoxShape shape_of(const Boxed&, float margin, float soft_edge);
  void border_alone(const BoxShape&), inside_alone(const Boxed&, const BoxShape&);
  void box_corners(const BoxShape&, std::span<const Vec>);
  static bool trim(const Stamp&, Vec beyond, Rect& to, Rect& part);
  void stamped(const Stamp&, Rect to, Rect part, uint32_t colour);
  struct Layer;
  void each_letter(const Written&, const Layer&, auto call);
  void write(const Written&, const Layer&);
  void put_letters(const Written&, const Stamp&, Rect texels, Vec at, uint32_t colour);
  float letter_pixels(const Written&) const;  // the size of its letters
  bool write_as_one(const Written&, std::span<const Layer>);
  void corner(Vec at, Vec on_picture, uint32_t colour);
  // `size`: of one repetition, in units.
  void put_mesh(const Stamp* repeated = nullptr, Vec size = {});
  void add_triangles(Stretch&);
  void add_triangle(uint32_t a, uint32_t b, uint32_t c);  // of corners in the last stretch
  Stamp white_alone();
  // `part` of what has a sheet for itself, in parts of its size.
  static constexpr Rect ALL = {0, 0, 1, 1};
  void shaded(const Stamp&, Rect to, Rect part = ALL, const Fill& = WHITE);
  void put_shaded_mesh(const Stamp* repeated, Vec size);
  uint32_t inked(uint32_t colour) const;
  // Narrows down for which scales the drawing is good enough, in parts of the one it's made for.
  void good_between(float low, float high);

  Sheets& _sheets;
  Boxes& _boxes;
  Made* _made = nullptr;
  const Command* _command = nullptr;
  float _scale = 1;  // of the command: its own frame counts too
  Mesh _mesh;
  Lettering _lettering;
};

}  // namespace engine::inside
