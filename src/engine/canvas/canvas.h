#pragma once

#include "engine/canvas/clip.h"
#include "engine/canvas/palette.h"
#include "engine/canvas/swarm.h"

// What the tree of parts hands over to be drawn.
namespace engine::inside {

struct Painting;
class Composer;

struct Touched {  // how a look is touched; it may paint itself accordingly
  bool held = false, pointed_at = false, focused = false, enabled = true;
  bool operator==(const Touched&) const = default;
};

// What one look has painted: commands that know no scale, and the triangles and glyphs made of them for the
// scale at which they were last shown. A part keeps its drawing as long as its look stays the same.
class Drawing {
 public:
  Drawing();
  ~Drawing();
  Drawing(Drawing&&) noexcept;
  Drawing& operator=(Drawing&&) noexcept;

  void paint(Palette&, const AnyLook&, Vec size, Touched);  // instead of what it had before
  void paint(std::span<const Spark>, const Particles&);
  bool empty() const;
  std::string said() const;  // all of its texts, a line each
  bool says(std::string_view text) const { return said().find(text) != std::string::npos; }

 private:
  friend class Composer;
  std::unique_ptr<Painting> _painting;
};

// The size that a look needs. `width` 0: by itself; otherwise the height that it needs in that width.
Vec least_of(Palette&, const AnyLook&, float width);

struct Piece {  // one drawing on the glass
  Drawing* drawing = nullptr;
  Affine place;  // from its units to the glass
  Colour tint = WHITE;
  int clip = -1;  // which of the frame's
  const char* shader = nullptr;
  std::array<float, 8> values = {};
  Vec size;  // of the part
};

struct Frame {
  std::vector<Piece> pieces;  // from the lowest to the uppermost
  std::vector<Clip> clips;    // on the glass
  Vec glass;
  Seconds time = 0;     // for the shaders
  uint64_t number = 0;  // another one when anything but the time differs from the frame before
};

// Draws frames with OpenGL ES 3, into whatever context is current. All that it keeps there can be made again.
class Canvas {
 public:
  explicit Canvas(Palette&);
  ~Canvas();

  // In device pixels. False when there was nothing to draw, because all of it stands there already.
  bool show(const Frame&, int width, int height);
  Image picture() const;             // what is shown now
  const Composer& composed() const;  // what it consists of, for benchmarks
  void redraw();  // draws the next frame even if it's the same, for another window lay before it
  void forget();  // the context was lost; the next frame makes all anew

 private:
  struct Insides;
  std::unique_ptr<Insides> _insides;
};

}  // namespace engine::inside
