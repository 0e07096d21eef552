#pragma once

#include <variant>

#include "engine/canvas/canvas.h"

// What a look painted, as it's kept: commands that know no scale, and the corners made of them for one scale.
namespace engine::inside {

struct Filled {
  std::vector<Outline> outlines;
  Fill fill;
};
struct Cornered {
  Outline outline;
  std::vector<Colour> colours;
};
struct Disc {
  Vec centre, radius;
  Fill fill;
};
struct Lined {
  std::vector<Vec> points;
  Stroke stroke;
};
struct Arced {
  Vec centre, radius;
  double from, to;
  Stroke stroke;
};
struct Meshed {
  std::vector<Vec> corners, on_picture;
  std::vector<Colour> colours;
  Picture picture;
};
struct Boxed {
  Box box;
  Vec size;
};
struct Pictured {
  Picture picture;
  Vec size;
};
struct Flying {
  std::vector<Spark> sparks;
  Picture picture;  // an empty one: soft-edged squares
};
struct Written {
  std::shared_ptr<const Paragraph> paragraph;
  Vec at;                           // its upper left corner
  Text style;                       // with the text itself
  std::vector<RichText::Run> runs;  // none: all of it has the style's colour and boldness
};

struct Command {
  Affine frame;  // within the part
  float alpha = 1;
  bool glows = false;
  std::variant<Boxed, Pictured, Written, Filled, Cornered, Disc, Lined, Arced, Meshed, Flying> what;
};

// As the graphics processor gets it.
struct Vertex {
  Vec at;
  uint16_t u, v;  // on the sheet, or on the box with its margin; ON_SHEET is the whole of it
  uint32_t colour;
  uint32_t more = 0;  // its box's number, or how many whole pictures to add to u and v
};
static_assert(sizeof(Vertex) == 20);
inline constexpr float ON_SHEET = 32768;  // the shaders in programs.cpp divide by it
inline uint16_t on_sheet(float part) {
  return uint16_t(std::min(1.9999f, std::max(0.f, part)) * ON_SHEET + 0.5f);  // what is no number is 0
}
inline constexpr int SHARED_SHEETS = 12;  // what has a sheet for itself is numbered from there

// Corners of a drawing that can be drawn at once.
struct Stretch {
  enum Kind : uint8_t {
    PLAIN,
    BOXED,
    GLYPHS,
    REPEATED,
    SHADED,
    // While the part isn't faded, nothing shines through these, and what they hide needn't be painted.
    INSIDE,            // of the box before it, which is painted as a whole too
    COVERING_PICTURE,  // a repeated one
  };
  Kind kind = PLAIN;
  bool quads = true;                    // four corners each; otherwise `triangles` says which belong together
  int sheet = 0;                        // 0: the shared ones
  uint32_t corners = 0, triangles = 0;  // how many
  Vec origin = {};                      // glyphs lie around it, in device pixels
  Vec size = {};                        // of a picture that a shader works on, in units
  bool repeats = false;                 // that picture, as along a line
};

// What the canvas makes of all commands together.
struct Made {
  std::vector<Vertex> corners;
  std::vector<Stretch> stretches;
  std::vector<uint32_t> triangles;
  float scale = 0;          // 0: nothing has been made yet
  float low = 0, high = 0;  // between these scales it looks as if it had been made for them
  uint32_t sheets_serial = 0, boxes_serial = 0;
  uint32_t shared = 0;  // a bit for each shared sheet that it needs
  bool shaded = false;
  bool lacks_letters = false;  // some have to wait for the next frames
  bool fades = false;          // it's made to be shown half clear
  bool layered = false;        // and would look different then: some text has an outline or a shadow
  Rect bounds = {};            // of all corners, in the part's units
  Rect solid = {};             // likewise, of its largest solid box without border or round corners

  void clear() {
    corners.clear(), stretches.clear(), triangles.clear();
    shared = 0, layered = false, solid = {};
  }
};

struct Painting {
  Made made;
  float last_scale = 0;  // at which it was shown in the frame before
  std::vector<Command> commands;
  std::string said;  // what they stand for
};

// Notes what a look paints. Without a painting it only measures.
struct Recorder {
  Palette& palette;
  Painting* painting = nullptr;
  Touched touched = {};

  Painter painter(Vec size);
  static Recorder& of(const Painter& p) { return *p._recorder; }
  static void note(const Painter& p, decltype(Command::what) what);
};

}  // namespace engine::inside
